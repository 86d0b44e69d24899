import type { SymbolMap } from "./types.ts";

interface ProgramParts {
  /** The input as a Python expression; the program calls it "oriExpr". */
  readonly expression: string;
  readonly symbols: SymbolMap;
  readonly assumptions?: string | undefined;
  readonly postProcess?: string | undefined;
}

/** Puts a program together around what an operation runs. */
export const pGen = {
  toCodeWithRunExp(_parts: ProgramParts, _runExpression: string): string {
    throw new Error("not yet");
  },
};
