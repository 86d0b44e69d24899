/*
 * Builds the content of the welcome document as an editor model in memory. Content passes from the
 * inside outwards: blocksOf turns strings and blocks into a list of blocks, composite wraps such
 * lists into the editors of a formula or table block, and line puts the finished blocks into a
 * line of the page. The helpers share no state of their own; ids for numbered formulas come from
 * idGenerator. Several helpers are constants, so createWelcomeDocument can be called only once
 * this module has finished loading.
 */
import { idGenerator } from "./idGenerator.ts";
import { modelFactory } from "./modelFactory.ts";
import { newDocumentVersion } from "./savedDocument.ts";
import type {
  Block,
  BlockStyle,
  CompositeBlock,
  EditorModel,
  LineModel,
  LineStyle,
} from "./types.ts";

export const welcomeDocumentName = "Welcome Document";

/** A text, a block, or several of them in one line. */
type Content = string | Block | readonly (string | Block)[];

/** The first document of a new store: the first five minutes, shown in what they teach. */
export function createWelcomeDocument(): EditorModel {
  // The order of this array is the order on the page. The entries are finished line models,
  // because heading, item, table and line all return one.
  const lines = [
    line(text("Welcome to Tolvane Notebook", { fontSize: "\\LARGE", isBold: true }), {
      align: "center",
    }),
    line("Text and mathematics live on one page. This one is yours: click into it and try.", {
      align: "center",
    }),

    heading("Mathematics"),
    line([
      "Press ",
      key("$"),
      " in the middle of a sentence and a formula begins, like ",
      math(["a", power("2"), "+b", power("2"), "=c", power("2")]),
      ". The ",
      key("→"),
      " key, or ",
      key("Tab"),
      ", leads out of it again, and out of a fraction or root in it; a second ",
      key("$"),
      " leads out at its end. Powers and indices end by themselves. In a formula, everything has a ",
      "name that begins with a backslash:",
    ]),
    table([
      [text("You want", { isBold: true }), text("You type in a formula", { isBold: true })],
      [math(["x", power("2"), "+x", index("1")]), keys("x", "^", "2", "+", "x", "_", "1")],
      [math(fraction("a", "b")), keys("\\frac", "Enter", "a", "Tab", "b")],
      [math(root("x")), keys("\\sqrt", "Enter", "x")],
      [math(["e", power("2x")]), keys("e", "^", "{2x}")],
      [math(sum("i=1", "n")), keys("\\sum", "_", "i=1", "^", "n")],
      [math([composite("\\sin", {}), "x"]), keys("\\sin", "Enter", "x")],
      [math(["α", "⩽", "β"]), keys("\\alpha", "Enter", "<", "=", "\\beta", "Enter")],
      [math(["a", "⇔", "b"]), keys("a", "\\equivalent", "Enter", "b")],
      [
        math(
          matrix("(", [
            ["a", "b"],
            ["c", "d"],
          ]),
        ),
        keys("\\begin{pmatrix}a&b\\\\c&d\\end{pmatrix}", "Enter"),
      ],
    ]),
    line([
      "For a formula on a line of its own, type ",
      key("\\equation"),
      " at the end of the text before it. In the formula, ",
      key("\\tag"),
      " gives it a number, and ",
      key("\\ref"),
      " in the text refers to that:",
    ]),
    line(
      numbered([
        "x=",
        fraction(["-b±", root(["b", power("2"), "-4ac"])], "2a"),
        "        ",
        sum("k=1", "n"),
        "k=",
        fraction("n(n+1)", "2"),
      ]),
    ),

    heading("Text"),
    item(["Headings and lists are in the bar above the page. ", key("Enter"), " twice ends them."]),
    item([
      key("\\table"),
      " makes a table, like the one above. ",
      key("Tab"),
      " goes to its next cell.",
    ]),
    item([
      key("\\image"),
      " puts in a picture, ",
      key("\\plot"),
      " draws functions and data, ",
      key("\\diagram"),
      " everything else, with a library of scientific figures.",
    ]),
    item([
      key("\\exercise"),
      " adds a question with its solution, ",
      key("\\answer"),
      " lines to write on.",
    ]),
    item([key("\\footnote"), " adds a footnote, ", key("\\bibliography"), " keeps your sources."]),
    item([key("\\cas-dialog"), " in a formula solves, simplifies or integrates it."]),
    item([key("Ctrl+Z"), " takes back whatever went wrong."]),

    heading("Your documents"),
    line([
      key("Ctrl+S"),
      " saves, on a Mac ",
      key("Cmd+S"),
      ". Everything stays on this computer. The two buttons above the list on the left make a new ",
      "document and a new directory. A double click in the list opens a document; drag documents ",
      "into directories to keep them in order.",
    ]),
    line(
      "Print | Save as PDF is in the menu, and so is Quick Start, which lets you practise formulas.",
    ),
  ];
  // The version is written after the spread, so it wins over one the factory might have set.
  return { ...modelFactory.createEditorWith(lines), version: newDocumentVersion };
}

// Lines

function line(content: Content, style?: LineStyle): LineModel {
  // blocksOf comes first, so callers may pass a bare string, one block or a mixed list.
  const created = modelFactory.createLineFromBlocks(blocksOf(content));
  // Without a style the factory's line is returned as it is, with no empty style key added; with
  // one, the given style replaces the line's whole style and is not merged into it.
  return style ? { ...created, style } : created;
}

/**
 * Passed to line by table alone, to set the table apart from the text around it.
 */
const spaced: LineStyle = { pSpacing: { before: 0.6, after: 0.6 } };
const heading = (title: string) => line(title, { listType: "section", indentIndex: 0 });
const item = (content: Content) => line(content, { listType: "unorder" });

/**
 * The grid block becomes the sole block of its own line.
 */
function table(rows: readonly (readonly Content[])[]): LineModel {
  // The two widths belong to two columns, so the rows passed in need two cells, as in the table
  // above. The cast is needed because columnWidths is added to what grid returns.
  return line({ ...grid("\\table", rows), columnWidths: [160, 360] } as CompositeBlock, spaced);
}

// Blocks

const text = (value: string, style?: BlockStyle): Block =>
  modelFactory.createTextBlock(value, style && { style });

/** With a little room at both sides, which keeps it in one line, on a grey for light and dark paper. */
const key = (name: string) => text(`\u202f${name}\u202f`, { bgColor: [140, 160, 185, 0.2] });

/** What is pressed one after the other. */
const keys = (...names: readonly string[]) =>
  names.flatMap((name, place) => (place === 0 ? [key(name)] : ["  ", key(name)]));

/**
 * A formula inside running text: the content ends up in one nested editor under mathValue, so the
 * returned block can stand between strings in a line.
 */
const math = (content: Content) => composite("\\inline-math", { mathValue: content });

/**
 * A displayed formula with an automatic number. It does not go through composite, since the tag
 * belongs to the line inside the formula and composite gives no access to that line.
 */
function numbered(content: Content): Block {
  const formula = modelFactory.createLineFromBlocks(blocksOf(content));
  // A fresh tag id is drawn at each call, so two numbered formulas do not share one.
  const tagInfo = { type: "auto", tagId: idGenerator.nextTagId() } as const;
  // elements follows the spread and so replaces whatever elements the factory's block has. The
  // editor holds one line, the formula with its tagInfo.
  return {
    ...modelFactory.createComposite("\\math-container"),
    elements: { mathValue: modelFactory.createEditorWith([{ ...formula, tagInfo }]) },
    displayMode: true,
  };
}

/**
 * The base is not part of the block: it stands before it in the same list, as in ["x",
 * power("2")].
 */
const power = (value: Content) => composite("\\power", { powerValue: value });
const index = (value: Content) => composite("\\index", { indexValue: value });
const root = (value: Content) => composite("\\sqrt", { value });
/**
 * value is the numerator and sub1 the denominator: fraction("a", "b") stores a under value and b
 * under sub1.
 */
const fraction = (value: Content, sub1: Content) => composite("\\frac", { value, sub1 });
/**
 * The upper bound is stored under from and the lower one under to: sum("k=1", "n") gives from "n"
 * and to "k=1". The summand is not included and follows as the next part of the content.
 */
const sum = (lower: Content, upper: Content) => composite("\\sum", { from: upper, to: lower });
/**
 * The bracket is stored on the block beside the cells, not as a cell.
 */
const matrix = (bracket: string, rows: readonly (readonly Content[])[]) =>
  ({ ...grid("\\matrix", rows), bracket }) as CompositeBlock;

/**
 * Cells are keyed by row and column, both from zero. For [["a", "b"], ["c", "d"]] the keys are
 * 0_0, 0_1, 1_0 and 1_1, with row 2 and column 2.
 */
function grid(command: string, rows: readonly (readonly Content[])[]): CompositeBlock {
  const cells = rows.flatMap((row, rowIndex) =>
    row.map((content, column) => [`${rowIndex}_${column}`, content]),
  );
  // The column count is read from the first row, so all rows must be equally long. Without rows it
  // is undefined.
  return {
    ...composite(command, Object.fromEntries(cells)),
    row: rows.length,
    column: rows[0]?.length,
  };
}

/**
 * Turns named contents into a block whose elements are editors of a single line. Since a content
 * may itself hold composites, formulas nest: the root inside a fraction is built first and then
 * passed in as a block.
 */
function composite(command: string, elements: Readonly<Record<string, Content>>): CompositeBlock {
  const editors = Object.entries(elements).map(([name, content]) => [
    name,
    modelFactory.createEditorWithSingleLineBlocks(blocksOf(content)),
  ]);
  // The new elements replace those of the factory's block entirely, so an element that the caller
  // leaves out is not filled in from there.
  return { ...modelFactory.createComposite(command), elements: Object.fromEntries(editors) };
}

/**
 * Wrapping and then flattening by one level brings the three forms of content to one list: "2a"
 * gives one text block, and ["-b±", root("x")] gives a text block followed by the root. Strings
 * get no style; blocks pass through unchanged.
 */
function blocksOf(content: Content): Block[] {
  return [content].flat().map((part) => (typeof part === "string" ? text(part) : part)) as Block[];
}
