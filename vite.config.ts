import { fileURLToPath } from "node:url";
import { defineConfig } from "vite";

export default defineConfig({
  base: "./",
  define: { global: "globalThis" },
  // The chart engine brings a large style sheet for maps, which our charts have none of, and Save as
  // HTML would pack it. They get the sheet of charts in its place.
  resolve: {
    alias: {
      "maplibre-gl/dist/maplibre-gl.css": fileURLToPath(
        new URL("renderer/plot/charts/charts.css", import.meta.url),
      ),
    },
  },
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
    rolldownOptions: {
      input: { main: "index.html", chartEditor: "chart-editor/index.html" },
      // The PDF writer knows the patterns of a drawing by the name of their class.
      output: { keepNames: true },
    },
  },
});
