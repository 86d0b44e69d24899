import { defineConfig } from "vite";

export default defineConfig({
  base: "./",
  define: { global: "globalThis" },
  worker: {
    format: "es",
    rolldownOptions: { output: { entryFileNames: "workers/[name].js" } },
  },
  build: {
    outDir: "dist/page",
    target: "chrome140",
    sourcemap: true,
    rolldownOptions: { input: { main: "index.html" } },
  },
});
