// From a drawn document to its printed pages.
import "../editor-view/editor.css";
import { afterEach, expect, test } from "vitest";
import { at, diagramOf, line } from "../diagram/diagramFixture.ts";
import { composite, editorOf, lineOf } from "../model/edit/editorFixture.ts";
import type { Block, CompositeBlock, LineModel, LineStyle } from "../model/records/types.ts";
import { fitToColumn } from "../print/fitToColumn.ts";
import { footnotePrinter } from "../print/footnotePrinter.ts";
import { pageSlotter } from "../print/pageSlotter.ts";
import { PrintBlockFinder } from "../print/printBlockFinder.ts";
import { printCloner } from "../print/printCloner.ts";
import { PrintLineBuilder } from "../print/printLineBuilder.ts";
import { placeMeasuredMarks } from "../print/printMeasuredMarks.ts";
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

async function print(lines: readonly LineModel[], docZoomPercentage = 100, screenWidth = 300) {
  const editor = await mountLines(lines, {
    style: { width: screenWidth },
    footnoteEnabled: true,
    docZoomPercentage,
  });
  const element = editor.getMathTypeHtmlElement() as HTMLElement;
  // The list of footnotes is drawn right behind the document.
  const count = (selector: string) => element.querySelectorAll(selector).length;
  await expect.poll(() => count(".footnote-mt-container")).toBe(count(".footnote-symbol"));
  const copy = await printCloner.cloneForPrint(editor.rootBatchUpdater, element, 300);
  document.body.append(copy);
  fitToColumn(copy, contentHeight, screenWidth);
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
const withCaption = (table: CompositeBlock, capPos: "above" | "below"): CompositeBlock => {
  const elements = { ...table.elements, caption: editorOf("Caption") };
  return { ...table, ...{ capPos }, elements };
};
const mathLines = (count: number) =>
  Array.from({ length: count }, (_, index) => lineOf(fraction(`x${index}`), "=y"));

/** Where each visual line of each text begins. The blank at a wrap is a narrow box of its own. */
const findStarts = (element: HTMLElement, origin: number) =>
  [...element.querySelectorAll("block")]
    .filter(({ textContent }) => textContent?.trim())
    .flatMap((block) => {
      const rects = [...block.getClientRects()];
      return rects
        .filter(({ top, width }) => !rects.some((rect) => rect.top === top && rect.width > width))
        .map(({ left }) => left - origin);
    });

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
  "lines broken within their paragraphs": Array.from({ length: 12 }, (_, index) =>
    lineOf(numbers(12, 20 * index), composite("\\line-break", {}), numbers(3, 20 * index + 12)),
  ),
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
  "LaTeX tables taller than a page": [
    lineOf("before"),
    lineOf(withCaption(grid("\\latex-table", 20, 2), "above")),
    lineOf(
      composite("\\theorem", {
        theorem: editorOf("before", lineOf(grid("\\latex-table", 20, 2)), "behind"),
      }),
    ),
  ],
  "tables with captions": [
    lineOf(withCaption(grid("\\table", 6, 2), "above")),
    lineOf(withCaption(grid("\\table", 6, 2), "below")),
  ],
  "formulas, lists and right to left text inside other blocks": [
    styled({ listType: "order" }, formula("\\math-container", ...mathLines(8))),
    lineOf(
      composite("\\text-mode-group", {
        value: editorOf(
          lineOf(numbers(60)),
          styled({ listType: "unorder" }, numbers(60, 60)),
          lineOf(formula("\\math-container", ...mathLines(8))),
        ),
      }),
    ),
    styled({ textDirection: "rtl", align: "right" }, "אבג דהו ".repeat(60)),
    styled({ align: "center" }, numbers(60)),
  ],
  theorems: Array.from({ length: 4 }, (_, index) =>
    lineOf(
      composite("\\theorem", {
        theorem: editorOf(
          lineOf(numbers(30, 100 * index)),
          lineOf(formula("\\math-container", ...mathLines(3))),
          lineOf(numbers(20, 100 * index + 30)),
        ),
      }),
    ),
  ),
  "theorems that begin with a list": Array.from({ length: 6 }, (_, index) => {
    const item = styled({ listType: "order" }, numbers(20, 20 * index));
    return lineOf(composite("\\theorem", { theorem: editorOf(item, item) }));
  }),
  "justified theorems with room behind their paragraphs": Array.from({ length: 4 }, (_, index) => {
    const style = { align: "justify", pSpacing: { before: 0, after: 1 } } as const;
    const content = editorOf(styled(style, numbers(30, 100 * index)));
    return lineOf(composite("\\theorem", { theorem: content }));
  }),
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
    const content = copy.getBoundingClientRect();
    const inPages = pages.flatMap((page) =>
      findStarts(page, page.getBoundingClientRect().left + info.paddingLeft),
    );
    expect(inPages).toEqual(
      findStarts(copy, content.left).map((left) => expect.closeTo(left, -0.4)),
    );
    // No page is more than full, and only the last may be mostly empty.
    expect(Math.min(...room)).toBeGreaterThan(-3);
    expect(Math.max(...room.slice(0, -1))).toBeLessThan(80);
  },
);

test("the space below the last line takes it to no other page", async () => {
  const lines = Array.from({ length: 30 }, (_, index) => lineOf(`${index}`));
  const [full] = (await print(lines)).slotted;
  const fitting = lines.slice(1, full?.lines.length);
  const last = styled({ pSpacing: { before: 0, after: 5 } }, "last");
  expect((await print([...fitting, last])).pages).toHaveLength(1);
});

test("what says only how LaTeX numbers the appendix is not printed", async () => {
  const kept = { type: "unknown-command", id: "u", text: "\\appendix" } as const;
  const { pages } = await print([lineOf("One"), lineOf(kept), lineOf("Two")]);
  expect(pages.map(({ textContent }) => textContent)).toEqual(["OneTwo"]);
});

test("a dark document is light on paper, and its footnotes too", async () => {
  const note: Block = { ...composite("\\footnote"), fnLines: [lineOf("note")] };
  const editor = await mountLines([lineOf("text", note)], {
    footnoteEnabled: true,
    darkMode: true,
  });
  const dark = () => document.querySelectorAll("math-type.dark-mode").length;
  await expect.poll(dark).toBe(2);
  editor.drawForPaper(true);
  await expect.poll(dark).toBe(0);
  editor.drawForPaper(false);
  await expect.poll(dark).toBe(2);
});

test("footnotes stand at the foot of the page that refers to them", async () => {
  const note = (text: string): Block => ({ ...composite("\\footnote"), fnLines: [lineOf(text)] });
  const tall = grid("\\latex-table", 16, 1);
  const { pages } = await print([
    lineOf("first", note("one"), numbers(35)),
    lineOf(
      composite("\\inline-math", { mathValue: editorOf(lineOf("x", note("two"))) }),
      numbers(20),
    ),
    styled({ listType: "section" }, "third", note("three")),
    lineOf({ ...tall, elements: { ...tall.elements, "2_0": editorOf(lineOf(note("four"))) } }),
  ]);
  const sections = pages.map((page) => page.querySelector<HTMLElement>(".doc-footnote-container"));
  expect(sections.map((section) => section?.textContent.replace(/\s+/g, ""))).toEqual([
    "1one",
    "2two",
    "3three4four",
    ...[undefined, undefined],
  ]);
  for (const section of sections.slice(0, 3)) {
    const { bottom = 0, top = 0 } = section?.getBoundingClientRect() ?? {};
    const page = section?.parentElement?.getBoundingClientRect() as DOMRect;
    expect(page.bottom - bottom).toBeCloseTo(info.paddingBottom, 0);
    const text = section?.previousElementSibling?.getBoundingClientRect() as DOMRect;
    expect(text.bottom).toBeLessThan(top + 3);
  }
});

test("the lines of a formula are as far apart as on the screen", async () => {
  const { copy, pages } = await print([lineOf(formula("\\math-container", ...mathLines(2)))]);
  const [drawn, printed] = [copy, pages[0]].map((element) => {
    const lines = element?.querySelectorAll(".math-container-symbol line") ?? [];
    const [first, second] = Array.from(lines, (line) => line.getBoundingClientRect());
    return (second?.top ?? 0) - (first?.bottom ?? 0);
  });
  expect(drawn).toBeGreaterThan(3);
  expect(printed).toBeCloseTo(drawn ?? 0, 0);
});

test("a formula taller than a page goes on over the next ones", async () => {
  const tall = composite(
    "\\matrix",
    Object.fromEntries(Array.from({ length: 30 }, (_, index) => [`${index}_0`, `r${index}`])),
    { row: 30, column: 1 } as object,
  );
  const { pages } = await print([
    ...Array.from({ length: 9 }, () => lineOf("before")),
    lineOf(formula("\\math-container", lineOf(tall))),
    lineOf("behind"),
  ]);
  const visibleRows = pages.map((page) => {
    const { top, bottom } = page.getBoundingClientRect();
    return [...page.querySelectorAll("td")]
      .filter((cell) => {
        const rect = cell.getBoundingClientRect();
        const middle = (rect.top + rect.bottom) / 2;
        const view = cell.closest(".print-as-area-container")?.getBoundingClientRect();
        return (
          view &&
          middle > Math.max(top + 20, view.top) &&
          middle < Math.min(bottom - 20, view.bottom)
        );
      })
      .map((cell) => cell.textContent.trim());
  });
  expect(visibleRows.flat()).toEqual(Array.from({ length: 30 }, (_, index) => `r${index}`));
  expect(pages.at(-1)?.lastElementChild?.textContent).toBe("behind");
  // Its first row doesn't fit there, and the tips of its brackets alone don't show.
  expect(pages[0]?.querySelector("td")).toBeNull();
});

test("footnotes of a box taller than a page stand below the part that refers to them", async () => {
  const note = (text: string): Block => ({ ...composite("\\footnote"), fnLines: [lineOf(text)] });
  const { pages } = await print([
    lineOf(
      composite("\\boxed-container", {
        value: editorOf(lineOf("a", note("one"), numbers(100)), lineOf(numbers(20), note("two"))),
      }),
    ),
  ]);
  const notes = pages.map(
    (page) => page.querySelector(".doc-footnote-container")?.textContent?.replace(/\s+/g, "") ?? "",
  );
  expect([notes[0], notes.slice(1, -1).join(""), notes.at(-1)]).toEqual(["1one", "", "2two"]);
  const section = pages[0]?.querySelector(".doc-footnote-container")?.getBoundingClientRect();
  const box = pages[0]?.querySelector(".print-as-area-container")?.getBoundingClientRect();
  expect(box?.bottom).toBeLessThan((section?.top ?? 0) + 3);
});

test("a cell taller than a page is cut between its rows of text", async () => {
  const { pages } = await print([
    lineOf("before"),
    lineOf(
      composite(
        "\\table",
        {
          "0_0": editorOf(lineOf(numbers(120))),
          "0_1": editorOf(lineOf(numbers(99))),
        },
        { row: 1, column: 2 } as object,
      ),
    ),
  ]);
  const rows = pages.flatMap((page) => {
    const view = page.querySelector(".print-as-area-container")?.getBoundingClientRect();
    return [...page.querySelectorAll("td block")].flatMap((block) =>
      [...block.getClientRects()].map(
        ({ bottom, top }) => view && Math.min(bottom, view.bottom) - Math.max(top, view.top),
      ),
    );
  });
  const height = Math.max(...rows.map((row) => row ?? 0));
  const cut = rows.filter((row = 0) => row > 1 && row < height - 1);
  expect(cut).toEqual([]);
});

test("rows beside a merged cell that is taller than a page are cut between them", async () => {
  const cells = Array.from({ length: 60 }, (_, row) => [
    [`${row}_0`, editorOf(lineOf(`${row}`))],
    [`${row}_1`, { ...editorOf(lineOf("")), ...(row === 0 ? { rowSpan: 60 } : { hidden: true }) }],
  ]).flat();
  const table = composite("\\table", Object.fromEntries(cells), { row: 60, column: 2 } as object);
  const { pages } = await print([lineOf("before"), lineOf(table)]);
  const shown = pages.map((page) => {
    const view = page.querySelector(".print-as-area-container")?.getBoundingClientRect();
    return [...page.querySelectorAll("td:first-child")]
      .map((cell) => cell.getBoundingClientRect())
      .map(({ bottom, top, height }) => {
        const { bottom: end = 0, top: start = 0 } = view ?? {};
        return (Math.min(bottom, end) - Math.max(top, start)) / height;
      })
      .filter((part) => part > 0.1);
  });
  expect(shown.length).toBeGreaterThan(1);
  expect(shown.flat().length).toBe(60);
  expect(Math.min(...shown.flat())).toBeGreaterThan(0.9);
});

test("what is wider than the paper gets as wide, and a number leaves its formula free", async () => {
  const tagged = (text: string) => ({ ...lineOf(text), tagInfo: { type: "auto", tagId: text } });
  const table = composite("\\table", { "0_0": "a", "0_1": "b" }, {
    ...{ row: 1, column: 2 },
    columnWidths: [300, 100],
    style: { left: 40 },
  } as object);
  const size = { imageSize: { width: 600, height: 60 }, url: "data:," };
  const shapes = [line("da1", at(200, 9), at(340, 9))];
  const { pages } = await print([
    lineOf(formula("\\math-container", tagged("a=b"))),
    lineOf(formula("\\math-container", tagged("x=abcdefghijklmnopqrstuvwxyzabcdef"))),
    lineOf(formula("\\math-container", tagged("x=abcdefghijklmnopqrstuvwxyz".repeat(3)))),
    lineOf(table),
    lineOf(composite("\\image-container", {}, size as object)),
    lineOf(diagramOf({ shapes, settings: { grid: true } })),
  ]);
  const right = (pages[0]?.getBoundingClientRect().left ?? 0) + 320;
  const rectsOf = (selector: string) =>
    pages
      .flatMap((page) => [...page.querySelectorAll(selector)])
      .map((element) => element.getBoundingClientRect());
  for (const rect of rectsOf("block, td, .image-content, .shapes-region, .grid-layer"))
    expect(rect.right).toBeLessThan(right + 2);
  const [grid] = rectsOf(".grid-layer") as [DOMRect];
  expect(grid.width).toBeCloseTo(300, 0);
  expect(grid.right).toBeCloseTo(right, 0);
  const [first, second] = rectsOf("td") as [DOMRect, DOMRect];
  expect(first.width / second.width).toBeCloseTo(3, 0);
  const [picture] = rectsOf(".image-content") as [DOMRect];
  expect(picture.width / picture.height).toBeCloseTo(10, 0);
  const formulas = rectsOf(".math-container-symbol line > block:last-child");
  expect(
    rectsOf("ref-tag").map((tag, index) => tag.top > (formulas[index]?.bottom ?? 0) - 3),
  ).toEqual([false, true, true]);
});

test("where a line of two directions wraps, a comma stays beside its word", async () => {
  const { pages } = await print([
    styled({ textDirection: "rtl" }, `אבג ${"Word, ".repeat(40)}דהו`),
  ]);
  const commas = pages.flatMap((page) =>
    Array.from(page.querySelectorAll("block"), ({ firstChild }) => {
      const text = firstChild as Text;
      const range = document.createRange();
      const leftOf = (index: number) => {
        range.setStart(text, index);
        range.setEnd(text, index + 1);
        return range.getBoundingClientRect().left;
      };
      const comma = text.data.lastIndexOf("d,") + 1;
      return comma > 0 && leftOf(comma) > leftOf(comma - 1);
    }),
  );
  expect(commas.length).toBeGreaterThan(3);
  expect(commas.slice(0, -1)).not.toContain(false);
});

test("a picture taller than the paper gets smaller, and its caption stays with it", async () => {
  const size = { url: "data-resources/a.png", imageSize: { width: 100, height: 500 } };
  const picture = composite("\\image-container", { caption: "Tall" }, size as object);
  const { pages } = await print([lineOf("before"), lineOf(picture), lineOf("behind")]);
  expect(pages.map(({ textContent }) => textContent?.match(/before|Tall|behind/g))).toEqual([
    ["before"],
    ["Tall"],
    ["behind"],
  ]);
});

test("a formula of which the editor draws only a part is copied whole", async () => {
  const rows = Array.from({ length: 180 }, (_, index) => `row${index}`);
  const cells = { "0_0": editorOf(...rows) };
  const aligned = composite("\\align", cells, { row: 1, column: 1 } as object);
  const editor = await mountLines([lineOf(aligned)], { deplayRenderEnabled: true });
  const element = editor.getMathTypeHtmlElement() as HTMLElement;
  expect(element.querySelector("lazy-line")).not.toBeNull();
  const copy = await printCloner.cloneForPrint(editor.rootBatchUpdater, element, 300);
  expect(copy.textContent?.match(/row\d+/g)).toEqual(rows);
});

test("a document prints in its own size, however it is looked at", async () => {
  const inline = composite("\\inline-math", { mathValue: editorOf(lineOf(fraction("a"))) });
  const findAt = async (zoom: number) => {
    const { copy } = await print([lineOf(numbers(20), inline)], zoom);
    const starts = findStarts(copy, copy.getBoundingClientRect().left);
    unmountEditor();
    return starts;
  };
  const plain = await findAt(100);
  expect(await findAt(200)).toEqual(plain.map((start) => expect.closeTo(start, 0)));
});

test("a drawing in the middle of a wider screen stands in the middle of the paper", async () => {
  const drawing = lineOf(diagramOf({ shapes: [line("da1", at(130, 9), at(230, 9))] }));
  const { pages } = await print([drawing], 100, 360);
  const [page] = pages as [HTMLElement];
  const shapes = page.querySelector(".shapes-region") as Element;
  const { left, width } = shapes.getBoundingClientRect();
  const start = page.getBoundingClientRect().left + info.paddingLeft;
  expect(left + width / 2 - start).toBeCloseTo(150, 0);
});

test("marks that are placed by measuring keep to the lines of their page", async () => {
  const blank = composite("\\underline-section", { ulvalue: editorOf(lineOf("Name:")) });
  const lines = [
    lineOf("so", composite("\\qed")),
    lineOf(blank),
    // Its entries are made for print.
    lineOf(composite("\\table-of-content")),
    styled({ listType: "section" }, "First"),
    lineOf(diagramOf({ shapes: [line("da1", at(20, 9), at(310, 9))] })),
  ];
  const { pages } = await print(lines);
  const page = pages[0] as HTMLElement;
  const rectOf = (selector: string) =>
    (page.querySelector(selector) as HTMLElement).getBoundingClientRect();
  (page.querySelector(".toc-page-number-symbol > span") as HTMLElement).textContent = "1234";
  placeMeasuredMarks(page.closest("math-type") as HTMLElement);
  expect(rectOf(".qed-real").right).toBeCloseTo(rectOf("line").right, 0);
  expect(rectOf(".role-lines-container path").right).toBeCloseTo(rectOf("line").right, 0);
  // Drawn for a wider page.
  expect(rectOf(".shapes-region").right).toBeCloseTo(rectOf("line").right, 0);
  const leader = rectOf(".toc-underline-placeholder-symbol path");
  expect(leader.width).toBeGreaterThan(50);
  expect(leader.right).toBeCloseTo(rectOf(".toc-page-number-symbol").left, 0);
});
