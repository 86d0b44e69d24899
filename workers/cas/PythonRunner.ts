import type { PyodideAPI } from "pyodide";
import angles from "./angles.py?raw";
import certainRoots from "./certainRoots.py?raw";
import complexUnknowns from "./complexUnknowns.py?raw";
import congruences from "./congruences.py?raw";
import countingEquations from "./countingEquations.py?raw";
import exponentials from "./exponentials.py?raw";
import integrals from "./integrals.py?raw";
import oddRoots from "./oddRoots.py?raw";
import operations from "./operations.py?raw";
import { prelude } from "./prelude.ts";
import programRunner from "./programRunner.py?raw";

export type PythonRuntime = Pick<PyodideAPI, "globals" | "runPython" | "setStderr" | "setStdout">;
type Namespace = PythonRuntime["globals"];

/** Runs Python in the embedded runtime: generated programs and, in a namespace of its own, raw code
 * as it was typed. */
export class PythonRunner {
  private readonly runtime: PythonRuntime;
  private readonly programNames: Namespace;

  /** The runtime has loaded SymPy. */
  constructor(runtime: PythonRuntime) {
    this.runtime = runtime;
    this.programNames = runtime.runPython("{'__name__': 'programs'}");
    runtime.runPython(
      [
        ...[prelude, integrals, oddRoots, angles, exponentials, congruences, certainRoots],
        ...[complexUnknowns, countingEquations],
        ...[operations, programRunner],
      ].join("\n"),
      { globals: this.programNames },
    );
    runtime.globals.update(this.programNames);
  }

  /** After a crash, or when somebody typed "exit", the runtime refuses everything. */
  get hasStopped(): boolean {
    try {
      return !this.runtime.runPython;
    } catch {
      return true;
    }
  }

  /** Gives the result, which the program ends with as JSON, and everything it wrote. */
  async run(program: string): Promise<readonly [dump: unknown, log: string]> {
    const output: string[] = [];
    this.setOutputHandlers(output);
    try {
      const text = this.call("___tvRunProgram", program);
      return [JSON.parse(text), [...output, text].join("\n")];
    } catch (error) {
      // The user reads "No solution found" without the name of Python's class.
      throw new Error((error as Error).message.replace(/^[\w.]+: /, ""), { cause: error });
    }
  }

  /** Gives the last expression's value as text, or what went wrong. */
  async runRaw(code: string): Promise<string> {
    try {
      return this.call("___tvRunRaw", code);
    } catch (error) {
      return (error as Error).message;
    }
  }

  private setOutputHandlers(lines: string[]) {
    const handler = { batched: (line: string) => void lines.push(line) };
    this.runtime.setStdout(handler);
    this.runtime.setStderr(handler);
  }

  private call(name: "___tvRunProgram" | "___tvRunRaw", source: string): string {
    // JSON's notation of a text is Python's, too.
    const code = `${name}(${JSON.stringify(source)})`;
    try {
      return this.runtime.runPython(code, { globals: this.programNames });
    } catch (error) {
      throw withoutTraceback(error as Error);
    }
  }
}

/** Python's own words on what went wrong, without the lines of SymPy that led there. */
function withoutTraceback(error: Error): Error {
  const lastPlace = error.message.lastIndexOf('\n  File "');
  const [words] = /^\S.*/ms.exec(error.message.slice(lastPlace + 1)) ?? [error.message];
  return new Error(words.trim(), { cause: error });
}
