/*
 * Checks how pageSlotter spreads lines and footnotes over pages of a fixed height. stack turns
 * plain heights, with options where a case needs them, into lines, and small helpers give it the
 * lines of tables, exercises and paragraphs. describe runs the slotter and writes the pages as
 * short texts, which the cases compare. The footnotes are real elements in the document, made once
 * and shared by the cases, because their heights are measured.
 */
import { expect, test } from "vitest";
import { brokenTable } from "./fitToColumn.ts";
import { pageSlotter } from "./pageSlotter.ts";
import type { ContentLine, PrintLine, PrintSubLine } from "./types.ts";

/**
 * The cases fix what fits: 500 + 498 = 998 does, 999 does not. Footnotes take 10 pixels more than
 * their own lines, so 800 + 108 with the 80 of footnote a, 988 in all, is the most for such a
 * page.
 */
const pageHeight = 1000;

interface LineOptions {
  readonly notes?: readonly string[];
  readonly className?: string;
  readonly type?: "table-line";
  /** Of its table. */
  readonly row?: number;
  /** The block that it is a part of. */
  readonly unit?: object;
  /**
   * Lines without words count as blank, and blank ones that no longer fit are dropped before a
   * break or at the end: 980 and three blank lines of 15 give the single page "980 15".
   */
  readonly text?: string;
  /** Of the block that stands alone on it. */
  readonly block?: string;
  readonly isBold?: boolean;
  /** Above it. */
  readonly room?: number;
  /** Of the visual lines of its paragraph. */
  readonly place?: readonly [index: number, count: number];
}

/** Lines of the given heights below each other, the last one with words; 0 is a page break. */
function stack(...heights: readonly (number | readonly [number, LineOptions])[]): PrintLine[] {
  let top = 0;
  return heights.map((given, index) => {
    const [
      height,
      {
        notes = [],
        className = "",
        text = index === heights.length - 1 ? "end" : "",
        block,
        isBold,
        room = 0,
        type,
        row = 0,
        unit,
        place: [subLineIndex, subLineCount] = [0, 1],
      },
    ] = typeof given === "number" ? [given, {} as LineOptions] : given;
    const rect = { left: 0, right: 100, top, bottom: top + height };
    top += height;
    // Breaks below each other count once, and one at the end opens no page: 100, 0, 0, 100, 0
    // gives two pages. A break at the very start leaves the first page empty.
    if (height === 0) return { type: "page-break-line", rect };
    const lineHtml = document.createElement("line");
    lineHtml.className = className;
    lineHtml.textContent = text;
    // The margin can be computed only while the line is in the document. It is not added to the
    // rect, so room changes no height in the expected pages.
    if (room > 0) {
      lineHtml.dataset.psc = "1";
      lineHtml.style.marginTop = `${room}px`;
      document.body.append(lineHtml);
    }
    const createBlock = (name: string, content = "") => {
      const blockHtml = document.createElement("compositeblock");
      blockHtml.className = name;
      blockHtml.innerHTML = content;
      return { type: "non-text-block", blockHtml, rect };
    };
    const blocks = notes.map((id) =>
      createBlock("footnote-symbol", `<span data-footnote-id="${id}"></span>`),
    );
    if (block) blocks.push(createBlock(block));
    const textBlockHtml = document.createElement("block");
    textBlockHtml.style.fontWeight = "bold";
    // Only bold lines get a text block. Its weight is set inline, because the block itself never
    // enters the document.
    const words = isBold ? [{ type: "text-block", textBlockHtml }] : [];
    // With nine lines and rows 0 or 1, linePositionResolver takes no line for the last of its
    // block; row 0 with place 0 counts as the first.
    const common = {
      rect,
      levels: unit ? [{ block: unit }] : [],
      lineIndex: row,
      nOfLines: 9,
      subLineIndex,
      subLineCount,
      leadingSpacing: 0,
      trailingSpacing: 0,
    };
    // A table line has no subLine, so notes, text, block and isBold have no effect on it.
    return type
      ? ({ ...common, type, trs: [] } as unknown as ContentLine)
      : ({
          ...common,
          type: "text-mode-line",
          subLine: { lineHtml, blocks: [...blocks, ...words] } as unknown as PrintSubLine,
        } as unknown as ContentLine);
  });
}

const noteLine = 20;

function createFootnote(id: string, lineCount: number): HTMLElement {
  const container = document.createElement("div");
  container.dataset.footnoteId = id;
  for (let left = lineCount; left > 0; left -= 1) {
    const block = container.appendChild(document.createElement("block"));
    Object.assign(block.style, { display: "block", height: `${noteLine}px` });
  }
  return document.body.appendChild(container);
}

/**
 * Their heights are 80, 40 and 1200 pixels; the last one is more than a page holds and has to be
 * cut.
 */
const footnotes = [createFootnote("a", 4), createFootnote("b", 2), createFootnote("tall", 60)];
/**
 * Such a line moves with the next one: 800 + 50 + 200 is too much, so 50 goes along with 200.
 * Before a line of 990 it stays, as 50 + 990 would fit on no page.
 */
const heading = { className: "worksheet-keep-next" };
const picture = { block: "diagram" };
const words = { text: "Words" };

const latexTable = document.createElement("compositeblock");
latexTable.className = brokenTable;
/**
 * The rows share one unit object, which makes them one table. Four rows are 360 high: behind 800
 * they move together and leave 200 white, but behind 700 that would be 300, so three rows stay and
 * one moves.
 */
const rows = (count: number) => {
  const unit = { blockHtml: latexTable, rect: { top: 0, bottom: count * 90 } };
  return Array.from({ length: count }, () => [90, { type: "table-line", unit }] as const);
};
/**
 * The unit is as high as its lines together, and the first line is the heading. 30, 90 and 900
 * make 1020, too much for one page, so the exercise is broken; its heading still moves with the
 * 90, although 950 + 30 would fit.
 */
const exercise = (...heights: readonly number[]) => {
  const bottom = heights.reduce((sum, height) => sum + height, 0);
  const blockHtml = document.createElement("compositeblock");
  const unit = { type: "exercise-block", blockHtml, rect: { top: 0, bottom } };
  return heights.map(
    (height, index) => [height, { unit, className: index ? "" : "exercise-heading" }] as const,
  );
};

const paragraph = (...heights: readonly number[]) =>
  heights.map((height, index) => [height, { place: [index, heights.length] }] as const);

/**
 * Four visual lines of 20 that all carry the given text. If it ends with a question mark, the last
 * two go along with the picture behind them; otherwise the paragraph stays whole and the picture
 * moves alone.
 */
const longText = (text: string) =>
  [0, 1, 2, 3].map((index) => [20, { text, place: [index, 4] }] as const);

/** Pages as the heights of their lines, pieces as "height@position", and their footnotes, those that
 * are cut with their number of lines. */
function describe(lines: readonly PrintLine[]): readonly string[] {
  // A footnote counts as cut when its part on the page is lower than its whole content: 60 of the
  // 80 pixels of footnote a read "a:3", and the rest overleaf reads "a:1".
  return pageSlotter
    .slot(lines, footnotes, pageHeight)
    .map((page) =>
      [
        ...page.lines.map(({ line, piece }) =>
          piece ? `${piece.height}@${piece.linePosition}` : line.rect.bottom - line.rect.top,
        ),
        ...page.footnoteItems.map(({ contentHtml, fnHeight, id }) =>
          fnHeight < contentHtml.offsetHeight ? `${id}:${fnHeight / noteLine}` : id,
        ),
      ].join(" "),
    );
}

test.each([
  ["fills a page to its last pixel but one", stack(500, 498, 10), ["500 498", "10"]],
  ["moves a line that would touch the end", stack(500, 499), ["500", "499"]],
  ["cuts a line taller than a page", stack(2500, 100), ["1000@0", "1000@1000", "500@2000 100"]],
  ["begins it in the room that is left", stack(300, 2500), ["300 700@0", "1000@700", "800@1700"]],
  [
    "shows the last border of tall rows",
    stack([1500, { type: "table-line" }]),
    ["1000@0", "501@1000"],
  ],
  ["breaks where the user says, once", stack(100, 0, 0, 100, 0), ["100", "100"]],
  [
    "begins a tall line on the page behind a break",
    stack(100, 0, 1500),
    ["100", "1000@0", "500@1000"],
  ],
  ["leaves a page free before a first break", stack(0, 100), ["", "100"]],
  ["counts the footnotes of a page", stack(800, [108, { notes: ["a"] }], 1), ["800 108 a", "1"]],
  ["moves a line with its footnotes", stack(800, [109, { notes: ["a"] }]), ["800", "109 a"]],
  [
    "cuts a footnote where the page would stay white",
    stack(700, [220, { notes: ["a"] }], 100),
    ["700 220 a:3", "100 a:1"],
  ],
  ["goes on with footnotes overleaf", stack([900, { notes: ["a", "b"] }], 100), ["900 a", "100 b"]],
  [
    "cuts a footnote taller than a page",
    stack(500, [20, { notes: ["tall", "b"] }], 100),
    ["500 20 tall:23", "100 tall:37 b"],
  ],
  [
    "keeps a worksheet's heading with its exercise",
    stack(800, [50, heading], 200),
    ["800", "50 200"],
  ],
  [
    "keeps a table's first row with its second",
    stack(800, [100, { type: "table-line" }], [150, { type: "table-line", row: 1 }]),
    ["800", "100 150"],
  ],
  [
    "keeps headings with their text",
    stack(800, [50, { className: "root section" }], [50, { className: "section" }], 100, 10),
    ["800", "50 50 100 10"],
  ],
  [
    "keeps bold words behind an empty line with their text",
    stack([770, words], 30, [50, { isBold: true }], [150, words]),
    ["770 30", "50 150"],
  ],
  [
    "keeps bold words with more room above them than others with their text",
    stack([800, words], [50, { isBold: true, room: 10 }], [150, words]),
    ["800", "50 150"],
  ],
  [
    "keeps bold words below a table with their text",
    stack([800, { type: "table-line" }], [50, { isBold: true }], [150, words]),
    ["800", "50 150"],
  ],
  [
    "keeps a title of two bold lines with its text",
    stack([740, words], 30, [50, { isBold: true }], [50, { isBold: true }], [150, words]),
    ["740 30", "50 50 150"],
  ],
  [
    "leaves a bold total below its sum",
    stack([800, { ...words, room: 10 }], [50, { isBold: true, room: 10 }], [150, words]),
    ["800 50", "150"],
  ],
  [
    "leaves bold lines below each other",
    stack([800, words], [50, { isBold: true }], [50, { isBold: true }], [150, words]),
    ["800 50 50", "150"],
  ],
  [
    "keeps headings with text that ends its page",
    stack(940, [40, heading], [20, { text: "Short" }], 0, 100),
    ["940", "40 20", "100"],
  ],
  [
    "keeps headings with text that moves for its footnote",
    stack(850, [50, heading], [40, { notes: ["a"] }]),
    ["850", "50 40 a"],
  ],
  [
    "keeps headings with text that has a footnote taller than a page",
    stack(950, [40, heading], [40, { notes: ["tall"] }]),
    ["950", "40 40 tall:45", "tall:15"],
  ],
  [
    "leaves no line of a paragraph alone",
    stack(950, ...paragraph(20, 21, 22, 23), 830, ...paragraph(30, 31, 32, 33)),
    ["950 20 21", "22 23 830 30 31", "32 33"],
  ],
  [
    "moves the line before the last one, too, and three lines as one",
    stack(930, ...paragraph(20, 21, 22, 23), 870, ...paragraph(30, 31, 32)),
    ["930 20 21", "22 23 870", "30 31 32"],
  ],
  [
    "keeps a question with its picture",
    stack(800, [50, heading], [50, { text: "Read the clock. " }], [200, picture]),
    ["800", "50 50 200"],
  ],
  [
    "keeps no text with another task",
    stack(900, [50, { text: "What time is it?" }], [200, { block: "exercise-symbol" }]),
    ["900 50", "200"],
  ],
  [
    "keeps the end of a long question with its picture",
    stack(800, ...longText("What time is it?"), [200, picture]),
    ["800 20 20", "20 20 200"],
  ],
  [
    "takes no long text apart for another picture",
    stack(800, ...longText("It is late."), [200, picture]),
    ["800 20 20 20 20", "200"],
  ],
  ["keeps a LaTeX table whole", stack(800, ...rows(4)), ["800", "90 90 90 90"]],
  ["breaks it where much would stay white", stack(700, ...rows(4)), ["700 90 90 90", "90"]],
  ["keeps an exercise whole", stack(800, ...exercise(30, 90, 90)), ["800", "30 90 90"]],
  [
    "breaks it where much would stay white",
    stack(600, ...exercise(30, 90, 90, 90, 90, 90)),
    ["600 30 90 90 90 90", "90"],
  ],
  [
    "keeps the heading of one taller than a page with its question",
    stack(950, ...exercise(30, 90, 900)),
    ["950", "30 90", "900"],
  ],
  ["needs no page for blank lines above a break", stack(980, 15, 15, 0, 50), ["980 15", "50"]],
  ["nor for those at the end", stack(980, 15, 15, [15, { text: "" }]), ["980 15"]],
  ["keeps no heading with more than a page", stack(800, [50, heading], 990), ["800 50", "990"]],
] as const)("%s", (_name, lines, expected) => {
  expect(describe(lines)).toEqual(expected);
});
