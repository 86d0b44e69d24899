import { fileURLToPath } from "node:url";
import { defineConfig, type Plugin } from "vite";

// The PDF writer knows the patterns of a drawing by their class's name, which the minifier takes away:
// whatever had a pattern came out black.
const pdfPatterns: Plugin = {
  name: "pdf-patterns",
  transform: {
    filter: { id: /svg-to-pdfkit/ },
    handler(code) {
      const named = code.replace(
        "new (function PDFPattern() {})()",
        "{ constructor: { name: 'PDFPattern' } }",
      );
      if (named === code && code.includes("PDFPattern")) this.error("It makes its patterns anew");
      return named;
    },
  },
};

export default defineConfig({
  base: "./",
  plugins: [pdfPatterns],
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
    rolldownOptions: { input: { main: "index.html", chartEditor: "chart-editor/index.html" } },
  },
});
