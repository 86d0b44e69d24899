// Measures typing and opening in the built application and prints what they cost.
import { run, setUp } from "./setup.mjs";

await setUp({ all: false });
await run("npm", ["run", "--silent", "build"]);
await run("npm", [
  "exec",
  "--",
  "vitest",
  "run",
  "--config",
  "e2e/bench/vitest.config.ts",
  "--root",
  ".",
]);
