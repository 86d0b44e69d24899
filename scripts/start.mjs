// Sets up what is missing, builds, and opens the window.
import { run, setUp } from "./setup.mjs";

setUp();
run("npm", ["run", "build"]);
run("node", ["dist/main/index.js"]);
