/*
 * Gathers what the parts of a document report while LatexConverter writes its body: commands,
 * preamble lines, theorem keys and kept definitions. The sets drop repeats and keep the order of
 * first insertion. Each conversion makes its own collector and asks for the theorem definitions
 * after the body, since a later part can still add a key.
 */
import { theoremRules } from "../../model/records/theoremRules.ts";
import type { TheoremInfo } from "../../model/records/types.ts";
import type { ConvertedInfo } from "../../symbols/types.ts";
import { KeptDefinitions } from "./keptDefinitions.ts";

/** What the composites of one conversion ask for besides their own text. */
export class ConvertedInfoCollector implements ConvertedInfo {
  private readonly unSupported = new Set<string>();
  private readonly preambleLines = new Set<string>();
  private readonly theorems = new Set<string>();
  readonly kept = new KeptDefinitions();
  theoremInfo: TheoremInfo | undefined;

  get unSupportedLatexes(): readonly string[] {
    return [...this.unSupported];
  }
  get preambles(): readonly string[] {
    return [...this.preambleLines];
  }
  get theoremKeys(): readonly string[] {
    return [...this.theorems];
  }

  addUnSupportedLatex(command: string): void {
    this.unSupported.add(command);
  }

  addKept(source: string, isWhole: boolean): void {
    this.kept.add(source, isWhole);
  }

  addPreable(text: string): void {
    this.preambleLines.add(text);
  }

  addRequiredTheorem(key: string, theoremInfo: TheoremInfo | undefined): void {
    this.theorems.add(key);
    // Keys add up, but the last call decides the info, even when it passes undefined.
    this.theoremInfo = theoremInfo;
  }

  getTheoremDefinition(): string {
    const { theoremInfo, theoremKeys } = this;
    return theoremKeys.length > 0 ? theoremRules.toLatex(theoremKeys, theoremInfo) : "";
  }
}
