import { join } from "node:path";
import { loadPyodide } from "pyodide";
import { buildPythonPackages } from "../../scripts/pythonPackages.mjs";
import type { PythonRunner } from "./PythonRunner.ts";
import { pythonRuntimeLoader } from "./pythonRuntimeLoader.ts";

let runner: Promise<PythonRunner> | undefined;

/** For tests in Node: the real runtime with SymPy and the prelude, started once for a test file. It
 * takes some seconds, and half a minute where the set-up hasn't run. */
export function startPython(): Promise<PythonRunner> {
  runner ??= start();
  return runner;
}

async function start() {
  if (!(await buildPythonPackages())) throw new Error("SymPy is missing on this machine.");
  const folder = join(import.meta.dirname, "../../resources/python/");
  return pythonRuntimeLoader.load({ loadPyodide, folder }, () => {});
}
