import type { loadPyodide } from "pyodide";
import { PythonRunner } from "./PythonRunner.ts";

interface RuntimeSource {
  readonly loadPyodide: typeof loadPyodide;
  /** What the set-up made: the runtime and SymPy. */
  readonly folder: string;
}

type ReportProgress = (loaded: number, total: number) => void;

/** Loads Python, then SymPy, then the prelude. */
export const pythonRuntimeLoader = {
  async load(source: RuntimeSource, reportProgress: ReportProgress): Promise<PythonRunner> {
    const start = performance.now();
    reportProgress(0, 2);
    // Without `jsglobals` Python would reach the page's side through its module "js".
    const runtime = await source.loadPyodide({ indexURL: source.folder, jsglobals: {} });
    reportProgress(1, 2);
    await runtime.loadPackage("sympy", {
      messageCallback: (message) => console.log(message),
      errorCallback: (message) => console.error(message),
    });
    reportProgress(2, 2);
    const runner = new PythonRunner(runtime);
    console.log(`time take: ${((performance.now() - start) / 1000).toFixed(2)}s`);
    return runner;
  },
};
