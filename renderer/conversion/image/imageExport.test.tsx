import { afterEach, beforeAll, expect, test } from "vitest";
import { page } from "vitest/browser";
import { mountEditor, unmountEditor } from "../../editor-tests/mountedEditor.tsx";
import type { MathEditor } from "../../editor-view/MathEditor.tsx";
import { mathFontsDataHolder } from "../../model/mathFontsDataHolder.ts";
import { modelFactory } from "../../model/modelFactory.ts";
import type { MathFontFamilyId } from "../../model/types.ts";
import { fontCssLoader } from "../../services/fonts/fontCssLoader.ts";
import { fontsDataLoader } from "../../services/fonts/fontsDataLoader.ts";
import { fontsInfo } from "../../services/fonts/fontsInfo.ts";
import { LatexParser } from "../LatexParser.ts";
import { findMathAreaBounds } from "./mathAreaBounds.ts";
import { svgExporter } from "./svgExporter.ts";
import type { CommonExportOptions, ExportTarget } from "./types.ts";

beforeAll(async () => {
  await page.viewport(1000, 800);
  mathFontsDataHolder.setFontsInfo(fontsInfo);
  mathFontsDataHolder.setFontsDataLoader(fontsDataLoader);
  const sheet = document.createElement("link");
  sheet.rel = "stylesheet";
  sheet.href = "/fonts/fonts.css";
  const loaded = new Promise((resolve) => {
    sheet.onload = resolve;
  });
  document.head.append(sheet);
  await loaded;
});
afterEach(unmountEditor);

const formulas = {
  fractions: String.raw`\frac{a+\frac{b}{c}}{1+\frac{x}{1+\frac{y}{z}}} - \binom{n}{k}`,
  scripts: String.raw`x_{i}^{2} + e^{-\frac{x^2}{2}} + a_{n_k} + f'(x)`,
  roots: String.raw`\sqrt{x} + \sqrt[3]{\frac{a}{b}} + \sqrt{1+\sqrt{1+x}}`,
  matrices: String.raw`\begin{pmatrix} a & b \\ c & d \end{pmatrix} + \begin{vmatrix} 1 & 2 \\ 3 & 4 \end{vmatrix} + \begin{Bmatrix} 1 & 2 \\ 3 & 4 \\ 5 & 6 \end{Bmatrix}`,
  delimiters: String.raw`\left\{ \frac{\frac{a}{b}}{\frac{c}{d}} \right\} \left\lfloor \frac{\frac{a}{b}}{\frac{c}{d}} \right\rfloor \left\langle \frac{a}{b} \right\rangle \left\| \frac{a}{b} \right\|`,
  operators: String.raw`\sum_{i=1}^{n} i + \int_0^1 x dx + \prod_{k} k + \lim_{x \to 0} \sin x + \varliminf_{n} a + \varlimsup_{n} a`,
  more: String.raw`\dot{x} + \ddot{x} + \tilde{x} + \bar{x} + \oint + \iint + \bigcup_{i} A_i + \left( \frac{a}{b} \middle| c \right) + \begin{cases} a & x>0 \\ b & x<0 \end{cases} + \begin{array}{c|c} a & b \\ \hline c & d \end{array} + \stackrel{a}{=} + \big( \Big( \bigg( \Bigg(`,
  accents: String.raw`\hat{a} + \vec{v} + \overline{AB} + \underline{c} + \widehat{abc} + \overbrace{a+b+c} + \underbrace{a+b+c+d+e+f}_{n}`,
  arrows: String.raw`A \xrightarrow{f+g} B \to C + \overrightarrow{AB} + \overleftarrow{CD} + \boxed{E=mc^2} + \cancel{x}`,
  text: String.raw`\text{if } x \in \mathbb{R} \text{ and } \mathcal{F} + \mathbf{v} + \mathfrak{g} + \boldsymbol{x}`,
};

async function show(latex: string, mathFontName: MathFontFamilyId): Promise<MathEditor> {
  await fontCssLoader.loadFontFullName(mathFontName);
  const lines = new LatexParser().parse(`$$${latex}$$`);
  const model = { ...modelFactory.createEditorWith(lines), pageSettings: { mathFontName } };
  const editor = await mountEditor({
    model: model as never,
    style: { width: 700 },
    rootEditorStyle: { fontSize: 16 },
    shouldFocusOnCreated: false,
  });
  await document.fonts.ready;
  await new Promise((resolve) => setTimeout(resolve, 100));
  await editor.rootBatchUpdater.waitFree();
  return editor;
}

function request(editor: MathEditor, options: Partial<CommonExportOptions> = {}) {
  const element = document.querySelector(".math-container-symbol") as HTMLElement;
  const target: ExportTarget = { type: "math-export", element };
  return svgExporter.exportSvg(target, {
    baseFamily: editor.getPageSettings().mathFontName as MathFontFamilyId,
    subMathFont: "default",
    padding: 2,
    transparent: false,
    bgColor: "#FFF",
    vectorTextNoExtraBorder: true,
    dzc: editor.getFixedContextHandler().getMtFuncs().getDocZoomContainer(),
    rootUpdater: editor.rootBatchUpdater,
    ...options,
  });
}

/** The math area as the page shows it, cut out as the export does. */
async function takePicture(editor: MathEditor): Promise<HTMLCanvasElement> {
  const dzc = editor.getFixedContextHandler().getMtFuncs().getDocZoomContainer();
  const element = document.querySelector(".math-container-symbol") as HTMLElement;
  const bounds = findMathAreaBounds(
    element,
    2 + (document.querySelector("[style*=Libertinus]") ? 0.3 : 0),
    dzc,
  );
  const root = dzc.mtElement as HTMLElement;
  const base64 = await page.screenshot({ element: root, save: false });
  const image = await loadImage(`data:image/png;base64,${base64}`);
  const canvas = document.createElement("canvas");
  canvas.width = bounds.right - bounds.left;
  canvas.height = bounds.bottom - bounds.top;
  const context = canvas.getContext("2d") as CanvasRenderingContext2D;
  context.fillStyle = "white";
  context.fillRect(0, 0, canvas.width, canvas.height);
  context.drawImage(image, -bounds.left, -bounds.top);
  return canvas;
}

async function loadImage(source: string): Promise<HTMLImageElement> {
  const image = new Image();
  image.src = source;
  await image.decode();
  return image;
}

/** How many dark pixels of one picture have no dark one of the other within a pixel. */
function countStrays(a: HTMLCanvasElement, b: HTMLCanvasElement): number {
  const [darkA, darkB] = [a, b].map((canvas) => {
    const { data } = (canvas.getContext("2d") as CanvasRenderingContext2D).getImageData(
      0,
      0,
      canvas.width,
      canvas.height,
    );
    return (x: number, y: number, limit: number) =>
      x >= 0 &&
      y >= 0 &&
      x < canvas.width &&
      y < canvas.height &&
      (data[4 * (y * canvas.width + x)] ?? 255) < limit;
  }) as [Dark, Dark];
  const neighbours = [-1, 0, 1].flatMap((x) => [-1, 0, 1].map((y) => [x, y] as const));
  let strays = 0;
  for (let y = 0; y < a.height; y++) {
    for (let x = 0; x < a.width; x++) {
      if (darkA(x, y, 110) && !neighbours.some(([dx, dy]) => darkB(x + dx, y + dy, 225))) strays++;
      if (darkB(x, y, 110) && !neighbours.some(([dx, dy]) => darkA(x + dx, y + dy, 225))) strays++;
    }
  }
  return strays;
}
type Dark = (x: number, y: number, limit: number) => boolean;

test.each(["Asana", "LatinModern", "ThickerLm", "Sans", "StixTwo", "Fira", "Libertinus"] as const)(
  "look %s",
  async (family) => {
    const sheet = document.createElement("div");
    sheet.style.cssText = "background:#eef;width:1200px";
    for (const [name, latex] of Object.entries(formulas)) {
      const editor = await show(latex, family);
      const shown = await takePicture(editor);
      const output = request(editor);
      const { data } = await output.getSvgText();
      const { data: exported } = await output.drawToCanvas(document.createElement("canvas"), 1);
      unmountEditor();
      console.log(
        family,
        name,
        "strays",
        countStrays(shown, exported),
        shown.width,
        exported.width,
        data.length,
        (data.match(/<text[^>]*>[^<]*/g) ?? []).join("|").slice(0, 600),
      );
      for (const c of [shown, exported]) {
        c.style.cssText = `zoom:${Math.min(2, 590 / c.width)};image-rendering:pixelated;vertical-align:top;margin:2px`;
      }
      sheet.append(shown, exported, document.createElement("br"));
    }
    document.body.append(sheet);
    await page.viewport(1250, 1400);
    await page.screenshot({
      element: sheet,
      path: `/work/wt-imageexport/node_modules/.shots/${family}.png`,
    });
    sheet.remove();
    await page.viewport(1000, 800);
    expect(1).toBe(1);
  },
);
