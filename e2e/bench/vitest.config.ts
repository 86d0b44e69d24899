import { defineConfig } from "vitest/config";
// For what it adds to Node 20.
import "../../vitest.config.ts";

// The runner compiles the sources and shows a failure; the bench judges nothing by itself.
export default defineConfig({
  test: {
    include: ["e2e/bench/*.bench.ts"],
    fileParallelism: false,
    testTimeout: 120_000,
    disableConsoleIntercept: true,
    reporters: ["dot"],
  },
});
