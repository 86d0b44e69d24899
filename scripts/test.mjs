// Everything that has to hold before a change lands. All steps run, so that one look shows every
// fault; the exit code is that of the first failure. The tests come last and start the built
// application, too.
import { orExit, run, StepError, setUp } from "./setup.mjs";

await orExit(setUp({ all: true }));

/** @type {StepError[]} */
const failures = [];
await attempt("npm", ["run", "--silent", "check"]);
await attempt("npm", ["run", "--silent", "build"]);
await attempt("npm", ["exec", "--", "vitest", "run"]);
for (const failure of failures) console.error(failure.message);
process.exit(failures[0]?.exitCode ?? 0);

/** @param {string} command @param {string[]} args */
async function attempt(command, args) {
  try {
    await run(command, args);
  } catch (error) {
    if (!(error instanceof StepError)) throw error;
    failures.push(error);
  }
}
