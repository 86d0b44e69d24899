/*
 * Sorts a typed line into clearing the log, dumping a result as blocks, or plain Python, and tells
 * the caller what to log and what to wait for. The answer is a promise, so the log can be written
 * before the engine has finished.
 */
import type { CasEngineClient } from "./casEngine.ts";
import type { CasBlocks } from "./types.ts";

export interface SympyAnswer {
  readonly text: string;
  /** Of a line that begins with "#add", when its result could be read. */
  readonly dump: CasBlocks | undefined;
}

export interface SympyRun {
  readonly commandLogs: readonly string[];
  readonly clearLog: boolean;
  readonly runResult: Promise<SympyAnswer> | undefined;
}

/** What a typed line means: Python, or one of the terminal's own words. */
export class SympyTerminalRunner {
  private readonly casEngine: Pick<CasEngineClient, "runRawCode">;

  constructor(casEngine: Pick<CasEngineClient, "runRawCode">) {
    this.casEngine = casEngine;
  }

  run(typed: string): SympyRun {
    const line = typed.trim();
    if (line === "#clear") return { commandLogs: [], clearLog: true, runResult: undefined };
    // Tested before plain Python, for which "#add" would be a mere comment.
    if (line.startsWith("#add")) return this.runDump(line);
    return { commandLogs: [line], clearLog: false, runResult: this.request(line, false) };
  }

  private runDump(line: string): SympyRun {
    // "#add(x+1)" becomes "__tvDumpExpr=___tvSympyExprDump(x+1)"; the line after it turns the dump
    // into JSON.
    const call = line.replace("#add", "__tvDumpExpr=___tvSympyExprDump");
    const code = `${call}\njson.dumps(__tvDumpExpr)`;
    return { commandLogs: [line, code], clearLog: false, runResult: this.request(code, true) };
  }

  private async request(code: string, wantsDump: boolean): Promise<SympyAnswer> {
    const [text, dump] = await this.casEngine.runRawCode(code, wantsDump);
    return { text, dump };
  }
}
