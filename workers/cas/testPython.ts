import type { PythonRunner } from "./PythonRunner.ts";

/** For tests in Node: the real runtime with SymPy and the prelude, started once for a test file. */
export function startPython(): Promise<PythonRunner> {
  throw new Error("not yet");
}
