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
    // The minifier drops the comments that tell Save as HTML which rules to leave out.
    cssMinify: false,
    sourcemap: true,
    rolldownOptions: { input: { main: "index.html", chartEditor: "chart-editor/index.html" } },
  },
});
