import { createRoot } from "react-dom/client";
import { afterEach, beforeAll, expect, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { diagramOf } from "../diagram/diagramFixture.ts";
import { registerShapeLibrary } from "../diagram-shapes/shapeLibrary.ts";
import {
  composite,
  enter,
  line,
  mountEditor,
  unmountEditor,
} from "../editor-tests/mountedEditor.tsx";
import { registerEditorHandlers } from "../editor-view/editor/handlers.ts";
import type { MathEditor } from "../editor-view/editor/MathEditor.tsx";
import type { DocZoomContainer } from "../editor-view/types.ts";
import { zoomRectGeometry } from "../editor-view/zoomRectGeometry.ts";
import { mathFontsDataHolder } from "../model/fonts/mathFontsDataHolder.ts";
import { modelFactory } from "../model/records/modelFactory.ts";
import type { LineModel, MathFontFamilyId, PageSettings } from "../model/records/types.ts";
import { plotTraceFactory } from "../plot/charts/plotTraceFactory.ts";
import { functionPlotContent } from "../plot/functionPlotContent.tsx";
import { missingFontFamilies } from "../services/fonts/fontAvailability.ts";
import { fontCssLoader } from "../services/fonts/fontCssLoader.ts";
import { fontsDataLoader } from "../services/fonts/fontsDataLoader.ts";
import { fontsInfo } from "../services/fonts/fontsInfo.ts";
import { formatHandlers } from "../toolbar/formatHandlers.ts";
import { modalService } from "../ui/dialogs/modalService.tsx";
import { batchedUpdates } from "../ui/dom/batchedUpdates.ts";
import "../ui/theme.css";
import { LatexParser } from "../conversion/reading/LatexParser.ts";
import { conversionHandlers } from "../equation-image/conversionHandlers.ts";
import { exportStateStore } from "./exportStateStore.ts";
import { findMathAreaBounds } from "./mathAreaBounds.ts";
import { svgExporter } from "./svgExporter.ts";
import type { CommonExportOptions } from "./types.ts";

beforeAll(async () => {
  await page.viewport(1100, 800);
  registerEditorHandlers({ ...formatHandlers, ...conversionHandlers });
  registerShapeLibrary({ plots: functionPlotContent, charts: plotTraceFactory });
  mathFontsDataHolder.setFontsInfo(fontsInfo);
  mathFontsDataHolder.setFontsDataLoader(fontsDataLoader);
});
afterEach(() => {
  unmountEditor();
  vi.restoreAllMocks();
});

async function show(
  lines: readonly LineModel[],
  mathFontName: MathFontFamilyId = "Asana",
  docZoomPercentage?: number,
): Promise<MathEditor> {
  await fontCssLoader.loadFontFullName(mathFontName);
  const pageSettings = { mathFontName } as PageSettings;
  const editor = await mountEditor({
    model: { ...modelFactory.createEditorWith(lines), pageSettings },
    style: { width: 700 },
    shouldFocusOnCreated: false,
    docZoomPercentage,
  });
  // Drawings follow their content when its letters have come
  await document.fonts.ready;
  await new Promise(requestAnimationFrame);
  await new Promise(requestAnimationFrame);
  await editor.rootBatchUpdater.waitFree();
  return editor;
}

const findArea = () => document.querySelector(".math-container-symbol") as HTMLElement;

function request(
  editor: MathEditor,
  options: Partial<CommonExportOptions> = {},
  element = findArea(),
) {
  const handler = editor.getFixedContextHandler();
  const common = exportStateStore.getCommonExportOptions(exportStateStore.getInitState(), handler);
  return svgExporter.exportSvg(element, { ...common, ...options });
}

// The picture beside the page

/** The math area as the page shows it, cut out as the export does. */
async function photograph(
  editor: MathEditor,
  findBounds = (zoom: DocZoomContainer) => findMathAreaBounds(findArea(), 2, zoom),
): Promise<HTMLCanvasElement> {
  const zoom = editor.getFixedContextHandler().getMtFuncs().getDocZoomContainer();
  const { bottom, left, right, top } = findBounds(zoom);
  const photo = await page.screenshot({ element: zoom.mtElement as HTMLElement, save: false });
  const image = new Image();
  image.src = `data:image/png;base64,${photo}`;
  await image.decode();
  const canvas = document.createElement("canvas");
  Object.assign(canvas, { width: right - left, height: bottom - top });
  canvas.getContext("2d")?.drawImage(image, -left, -top);
  return canvas;
}

/** The dark pixels of each picture that have no ink of the other within a pixel. */
function countStrays(first: HTMLCanvasElement, second: HTMLCanvasElement): number {
  const { height, width } = first;
  const [a, b] = [first, second].map((canvas) => {
    const data = canvas.getContext("2d")?.getImageData(0, 0, width, height).data;
    return (x: number, y: number) =>
      x >= 0 && x < width ? (data?.[4 * (y * width + x) + 1] ?? 255) : 255;
  }) as [(x: number, y: number) => number, (x: number, y: number) => number];
  const around = [-1, 0, 1].flatMap((x) => [-1, 0, 1].map((y) => [x, y] as const));
  const isStray = (from: typeof a, to: typeof a, x: number, y: number) =>
    from(x, y) < 110 && around.every(([dx, dy]) => to(x + dx, y + dy) > 225);
  let strays = 0;
  for (let pixel = 0; pixel < width * height; pixel++) {
    const [x, y] = [pixel % width, Math.floor(pixel / width)];
    if (isStray(a, b, x, y) || isStray(b, a, x, y)) strays++;
  }
  return strays;
}

const formulas = {
  fractions: String.raw`\frac{a+\frac{b}{c}}{1+\frac{x}{1+\frac{y}{z}}} - \binom{n}{k}`,
  scripts: String.raw`x_{i}^{2} + e^{-\frac{x^2}{2}} + a_{n_k} + f'(x)`,
  roots: String.raw`\sqrt{x} + \sqrt[3]{\frac{a}{b}} + \sqrt{1+\sqrt{1+x}}`,
  grids: String.raw`\begin{pmatrix} a & b \\ c & d \end{pmatrix} + \begin{array}{c|c} a & b \\ \hline c & d \end{array} + \begin{cases} a & x>0 \\ b & x<0 \end{cases}`,
  delimiters: String.raw`\left\{ \frac{\frac{a}{b}}{\frac{c}{d}} \right\} \left\lfloor \frac{\frac{a}{b}}{\frac{c}{d}} \right\rfloor \left\langle \frac{a}{b} \middle| \frac{a}{b} \right\rangle + \Bigg(`,
  operators: String.raw`\sum_{i=1}^{n} i + \int_0^1 x dx + \lim_{x \to 0} \sin x + \varliminf_{n} a + \varlimsup_{n} a + \varinjlim_{n} a`,
  accents: String.raw`\hat{a} + \ddot{x} + \vec{v} + \overline{AB} + \widehat{abc} + \underbrace{a+b+c+d+e+f}_{n}`,
  arrows: String.raw`A \xrightarrow{f+g} B \to C + \overrightarrow{AB} + \overleftarrow{CD} + \boxed{E=mc^2} + \cancel{x}`,
  styles: String.raw`x \in \mathbb{R} + \mathcal{F} + \mathbf{v} + \mathfrak{g} + \boldsymbol{x} + \mathit{ab} + \uline{a-\frac{b}{c}} + \sout{a-b}`,
};

test.for(["Asana", "LatinModern", "StixTwo"] as const)(
  "formulas in %s look as on the page, without a font",
  async (family, { skip }) => {
    if ((await missingFontFamilies()).has(family)) skip("This font can't be had here");
    for (const [name, latex] of Object.entries(formulas)) {
      const editor = await show(new LatexParser().parse(`$$${latex}$$`), family);
      const photo = await photograph(editor);
      const output = request(editor);
      const { data, height, width } = await output.drawToCanvas(
        document.createElement("canvas"),
        1,
      );
      expect([width, height], name).toEqual([photo.width, photo.height]);
      // A sign in the wrong place or size has many
      expect(countStrays(photo, data), name).toBeLessThan(5);
      expect((await output.getSvgText()).data, name).not.toContain("<text");
      unmountEditor();
    }
  },
);

test("a picture taken of a zoomed document is as large, its lines as thick", async () => {
  const measure = async (zoom: number) => {
    const editor = await show(new LatexParser().parse(`$$${formulas.fractions}$$`), "Asana", zoom);
    const { data, width } = await request(editor).getSvgText();
    unmountEditor();
    return [width, ...Array.from(data.matchAll(/<line .*?stroke-width="(.*?)"/g), ([, w]) => w)];
  };
  const unzoomed = await measure(100);
  expect(unzoomed.slice(1)).toEqual(["1", "1", "1", "1"]);
  for (const zoom of [50, 150]) expect(await measure(zoom), `${zoom} %`).toEqual(unzoomed);
});

test("letters that only the machine's fonts have stay text, and an empty area has a small picture", async () => {
  const editor = await show(new LatexParser().parse(String.raw`$$x \text{ and 漢&⃣ } y$$`));
  const { data } = await request(editor).getSvgText();
  expect(data).toMatch(/<text [^>]*font-family="[^"]*Arial[^"]*"[^>]*>漢&amp;⃣<\/text>/);
  expect(new DOMParser().parseFromString(data, "image/svg+xml").querySelector("parsererror")).toBe(
    null,
  );
  unmountEditor();

  const empty = { ...composite("\\math-container"), displayMode: true };
  const { data: image, width } = await request(
    await show([modelFactory.createLineFromBlock(empty)]),
  ).getImageBlob(3);
  expect(width).toBe(24);
  expect((await createImageBitmap(image)).width).toBe(72);
});

test("a diagram with turned labels, colours, images, plots and charts looks as on the page", async () => {
  const canvas = Object.assign(document.createElement("canvas"), { width: 8, height: 8 });
  canvas.getContext("2d")?.fillRect(0, 0, 4, 8);
  const stops = [
    { pos: 0, color: "#000" },
    { pos: 100, color: "#fff" },
  ];
  const text = (id: string, x: number, data: object, content = "turned") => ({
    ...modelFactory.createEditorWith(content),
    id,
    isTextMode: true,
    shape: { data: { p: { x, y: 120 }, ...data } },
  });
  const image = { p1: { x: 10, y: 10 }, p2: { x: 60, y: 60 }, url: canvas.toDataURL() };
  const box = { p1: { x: 200, y: 10 }, p2: { x: 280, y: 60 } };
  const plot = functionPlotContent.createFunctionPlot(
    { id: "dp_p", type: "plot" } as never,
    { p1: { x: 400, y: 10 }, p2: { x: 640, y: 190 } },
    { x: 120, y: -90 },
  );
  const chart = {
    id: "dp_c",
    type: "plotly",
    data: { p1: { x: 60, y: 200 }, p2: { x: 400, y: 380 }, rotation: 10 },
    plotlyData: plotTraceFactory.create("bar"),
  };
  const diagram = diagramOf(
    {
      settings: { diagramHeight: 420, grid: true } as never,
      shapes: [
        chart,
        plot,
        { id: "dp_i", type: "image", data: image } as never,
        { id: "dp_r", type: "rectangle", data: box, style: { fillColor: { stops } } } as never,
        {
          id: "da_l",
          data: [
            { x: 80, y: 20 },
            { x: 180, y: 60 },
          ],
          head: ">",
          shaft: "--",
        } as never,
      ],
    },
    text("de_a", 60, { rotation: 30 }),
    text("de_b", 180, { flipX: true, skewX: 20 }),
    text("de_c", 300, {}, "plain"),
  );
  const editor = await show([modelFactory.createLineFromBlock(diagram)]);
  const element = document.querySelector("math-diagram") as HTMLElement;
  await vi.waitUntil(
    () => element.querySelector(".test-plot-expression path") && element.querySelector("img[src]"),
    20_000,
  );
  const photo = await photograph(editor, (zoom) => zoomRectGeometry.getBCRect(element, zoom));
  const output = request(editor, {}, element);
  const { data } = await output.drawToCanvas(document.createElement("canvas"), 1);
  expect(countStrays(photo, data)).toBeLessThan(5);
  expect((await request(editor, { noGrid: true }, element).getSvgText()).data).not.toContain(
    "<pattern",
  );
  expect(document.querySelectorAll("position-container")).toHaveLength(3);
});

test("a drawing of somebody else leaves as a picture, in which no script runs", async () => {
  const script = "<script>alert(1)</script>";
  const drawing = `<svg xmlns="http://www.w3.org/2000/svg" width="9" height="9">${script}</svg>`;
  const image = {
    ...composite("\\inline-image"),
    url: `data:image/svg+xml,${encodeURIComponent(drawing)}`,
  };
  const label = {
    ...modelFactory.createEditorWith(image),
    id: "de_a",
    isTextMode: true,
    shape: { data: { p: { x: 60, y: 60 } } },
  };
  const editor = await show([modelFactory.createLineFromBlock(diagramOf({}, label))]);
  const element = document.querySelector("math-diagram") as HTMLElement;
  const { data } = await request(editor, {}, element).getSvgText();
  expect(data).toContain("<image");
  expect(data).not.toContain("<script");
});

test("only the preview gives up on many lines", async () => {
  const lines = Array.from({ length: 101 }, () => line("x"));
  const block = composite("\\math-container");
  const mathValue = modelFactory.createEditorWith(lines);
  const area = { ...block, displayMode: true, elements: { mathValue } };
  const editor = await show([modelFactory.createLineFromBlock(area)]);
  const preview = await request(editor, { throwIfLinesMoreThan: 100 }).getSvgText();
  expect(preview.data).toContain("Data is big, preview unavailable");
  const { data } = await request(editor).getSvgText();
  expect(data.match(/<path /g)).toHaveLength(101);
});

test("the toolbar exports the formula at the caret, and keys copy it", async () => {
  const [toolbar, modals] = [0, 1].map(() => {
    const host = document.body.appendChild(document.createElement("div"));
    return createRoot(host);
  }) as [ReturnType<typeof createRoot>, ReturnType<typeof createRoot>];
  const ModalContainer = modalService.getModalDialogContainer();
  batchedUpdates.in(() => modals.render(<ModalContainer />));
  const editor = await mountEditor({
    model: modelFactory.createEditorWith(new LatexParser().parse("text $a$ and $\\frac{b}{c}$")),
    requestRenderToolbar: (element) => toolbar.render(element),
  });
  batchedUpdates.in(() =>
    editor.setSelection(undefined, { ...enter(["mathValue"]), charIndex: 11 }),
  );
  await vi.waitUntil(() => document.querySelector(".save-as-svg"));

  const files: [string, Blob][] = [];
  vi.spyOn(URL, "createObjectURL").mockImplementation((file) => {
    files.push(["", file as Blob]);
    return "#";
  });
  vi.spyOn(HTMLAnchorElement.prototype, "click").mockImplementation(function (this: HTMLElement) {
    (files.at(-1) as [string, Blob])[0] = (this as HTMLAnchorElement).download;
  });
  await userEvent.click(page.getByRole("button", { name: "Image", exact: true }));
  await userEvent.click(page.getByRole("radio", { name: "PDF" }));
  await userEvent.click(page.getByRole("button", { name: "Export", exact: true }));
  await vi.waitUntil(() => files[0]?.[0]);
  const [name, file] = files[0] as [string, Blob];
  expect(name).toMatch(/^math-2[-\d]+\.pdf$/);
  expect(await file.text()).toMatch(/^%PDF-/);
  await userEvent.click(page.getByRole("button", { name: "Close" }).last());

  const writeText = vi.spyOn(navigator.clipboard, "writeText").mockResolvedValue();
  editor.requestFocusWithoutScroll();
  await userEvent.keyboard("{Control>}{Shift>}g{/Shift}{/Control}");
  await vi.waitUntil(() => writeText.mock.calls.length > 0);
  expect(writeText.mock.calls[0]?.[0]).toMatch(/^<svg .*<line .*<\/svg>$/);
  await vi.waitUntil(() => !document.querySelector("modal-dialog"));

  await userEvent.click(page.getByRole("button", { name: "Latex", exact: true }));
  const source = page.getByRole("textbox", { name: "LaTeX source" });
  await expect.element(source).toHaveValue("$\\frac{b}{c}$");
  await userEvent.click(page.getByRole("radio", { name: "MathML" }));
  await expect.element(page.getByRole("textbox", { name: "MathML source" })).toBeVisible();
  await userEvent.click(page.getByRole("button", { name: "Close" }).last());
  toolbar.unmount();
  modals.unmount();
});
