// From a drawn document to its printed pages.
import "../editor-view/editor.css";
import { afterEach, expect, test } from "vitest";
import { composite, editorOf, lineOf } from "../model/editorFixture.ts";
import type { Block, CompositeBlock, LineModel, LineStyle } from "../model/types.ts";
import { footnotePrinter } from "../print/footnotePrinter.ts";
import { pageSlotter } from "../print/pageSlotter.ts";
import { PrintBlockFinder } from "../print/printBlockFinder.ts";
import { printCloner } from "../print/printCloner.ts";
import { PrintLineBuilder } from "../print/printLineBuilder.ts";
import { PrintPageBuilder } from "../print/printPageBuilder.ts";
import "../print/print.css";
import { mountLines, unmountEditor } from "./mountedEditor.tsx";

afterEach(() => {
  unmountEditor();
  document.body.replaceChildren();
});

const contentHeight = 200;
const info = {
  pageWidth: 340,
  pageHeight: contentHeight + 40,
  paddingLeft: 20,
  paddingRight: 20,
  paddingTop: 20,
  paddingBottom: 20,
  pageCountingShift: 1,
};

async function print(lines: readonly LineModel[]) {
  const editor = await mountLines(lines, { style: { width: 300 } });
  const element = editor.getMathTypeHtmlElement() as HTMLElement;
  const copy = await printCloner.cloneForPrint(editor.rootBatchUpdater, element, 300);
  document.body.append(copy);
  const found = PrintLineBuilder.construct(PrintBlockFinder.parse(copy));
  const footnotes = footnotePrinter.findMtFootnotes(copy);
  const slotted = pageSlotter.slot(found, footnotes, contentHeight);
  const paged = PrintPageBuilder.createDom(copy, slotted, info);
  document.body.append(paged.mathType);
  return { copy, found, slotted, pages: paged.areaContainers };
}

const styled = (style: LineStyle, ...content: (string | Block)[]): LineModel => ({
  ...lineOf(...content),
  style,
});

const numbers = (count: number, from = 0) =>
  Array.from({ length: count }, (_, index) => `${from + index}`.padStart(4, "w")).join(" ");
const fraction = (value: string) => composite("\\frac", { value, sub1: "n" });
const formula = (command: string, ...lines: LineModel[]): CompositeBlock => ({
  ...composite(command, { mathValue: editorOf(...lines) }),
  displayMode: true,
});
const grid = (command: string, row: number, column: number) => {
  const cells = Array.from({ length: row * column }, (_, index) => [
    `${Math.floor(index / column)}_${index % column}`,
    `c${index}`,
  ]);
  return composite(command, Object.fromEntries(cells), { row, column } as object);
};
const mathLines = (count: number) =>
  Array.from({ length: count }, (_, index) => lineOf(fraction(`x${index}`), "=y"));

const documents: Readonly<Record<string, readonly LineModel[]>> = {
  "a long paragraph": [lineOf(numbers(300))],
  "justified text with a formula in it": [
    styled(
      { align: "justify" },
      numbers(40),
      composite("\\inline-math", { mathValue: editorOf(lineOf(fraction("a"))) }),
      numbers(100, 40),
    ),
  ],
  "list items and headings": Array.from({ length: 6 }, (_, index) => [
    styled({ listType: "section" }, `Title ${index}`),
    styled({ listType: "order" }, numbers(20, 20 * index)),
  ]).flat(),
  "displayed formulas": [
    lineOf(numbers(20)),
    lineOf(formula("\\math-container", ...mathLines(12))),
    lineOf(numbers(20)),
    lineOf(formula("\\multiline", ...mathLines(8))),
  ],
  "a formula of many lines alone in its line of text": [
    lineOf(" ", composite("\\inline-math", { mathValue: editorOf(...mathLines(12)) }), " "),
  ],
  "aligned equations and a table": [
    lineOf(grid("\\align", 16, 2)),
    lineOf(grid("\\gather", 16, 1)),
    lineOf(grid("\\table", 20, 2)),
  ],
  "paragraphs with room between them": Array.from({ length: 12 }, (_, index) =>
    styled({ pSpacing: { before: 1.5, after: 0.5 } }, numbers(20, 20 * index)),
  ),
};

test.each(Object.entries(documents))(
  "%s: nothing is lost, doubled or cut",
  async (_name, lines) => {
    const { copy, pages } = await print(lines);
    const textOf = (element: Element) => (element.textContent ?? "").replace(/\s/g, "");
    expect(pages.length).toBeGreaterThan(1);
    expect(pages.map(textOf).join("")).toBe(textOf(copy));
    const room = pages.map((page) => {
      const last = page.lastElementChild?.getBoundingClientRect().bottom ?? 0;
      return page.getBoundingClientRect().top + info.paddingTop + contentHeight - last;
    });
    // No page is more than full, and only the last may be mostly empty.
    expect(Math.min(...room)).toBeGreaterThan(-3);
    expect(Math.max(...room.slice(0, -1))).toBeLessThan(60);
  },
);
