/** Runs Python in the embedded runtime. */
export class PythonRunner {
  /** Gives the dump and the log; fails when Python raises. */
  async run(_program: string): Promise<readonly [dump: unknown, log: string]> {
    throw new Error("not yet");
  }

  /** Gives the last expression's value or the failure as text. */
  async runRaw(_code: string): Promise<string> {
    throw new Error("not yet");
  }
}
