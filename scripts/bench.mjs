// Measures typing and opening in the built application and prints what they cost.
import { run, setUp } from "./setup.mjs";

await setUp({ all: false });
run("npm", ["run", "--silent", "build"]);
run("npm", [
  "exec",
  "--",
  "vitest",
  "run",
  "--config",
  "e2e/bench/vitest.config.ts",
  "--root",
  ".",
]);
