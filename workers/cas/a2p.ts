import type { CasTree } from "./types.ts";

/** Writes an expression tree as one Python expression. */
export class PythonWriter {
  setSymbolOverrides(_names: ReadonlySet<string> | undefined): void {}

  convert(_tree: CasTree): string {
    throw new Error("not yet");
  }

  /** Nothing when the assumption is no inequality. */
  convertInequalityAssumption(_tree: CasTree): string | undefined {
    throw new Error("not yet");
  }
}
