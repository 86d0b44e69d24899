// Everything that has to hold before a change lands: set-up, checks, tests, build.
import { run, setUp } from "./setup.mjs";

setUp();
run("npm", ["run", "check"]);
run("npm", ["run", "build"]);
run("npx", ["vitest", "run"]);
