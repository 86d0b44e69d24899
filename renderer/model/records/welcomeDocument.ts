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
      " key leads out of it again. In a formula, everything has a name that begins with a backslash:",
    ]),
    table([
      [text("You want", { isBold: true }), text("You type in a formula", { isBold: true })],
      [math(["x", power("2"), "+x", index("1")]), keys("x", "^", "2", "+", "x", "_", "1")],
      [math(fraction("a", "b")), keys("\\frac", "Enter", "a", "Tab", "b")],
      [math(root("x")), keys("\\sqrt", "Enter", "x")],
      [math(["α", "⩽", "β"]), keys("\\alpha", "Enter", "<", "=", "\\beta", "Enter")],
    ]),
    line(["A formula on a line of its own is ", key("\\math-container"), ", typed in the text:"]),
    line(
      displayed([
        "x=",
        fraction(["-b±", root(["b", power("2"), "-4ac"])], "2a"),
        "        ",
        sum("k=1", "n"),
        "k=",
        fraction("n(n+1)", "2"),
        "        ",
        "A=",
        matrix([
          ["1", "0"],
          ["0", "1"],
        ]),
      ]),
    ),

    heading("Text"),
    item(["Headings, lists and styles are in the bar above the page."]),
    item([
      key("\\table"),
      " makes a table, like the one above. ",
      key("Tab"),
      " goes to its next cell.",
    ]),
    item([
      key("\\plot"),
      " draws functions and data, ",
      key("\\diagram"),
      " everything else, ",
      key("\\bibliography"),
      " keeps your sources.",
    ]),
    item([key("\\cas-dialog"), " in a formula solves, simplifies or integrates it."]),
    item([key("Ctrl+Z"), " takes back whatever went wrong."]),

    heading("Your documents"),
    line([
      key("Ctrl+S"),
      " saves, on a Mac ",
      key("Cmd+S"),
      ". Everything stays on this computer. The two buttons above the list on the left make a new ",
      "document and a new directory; drag documents into directories to keep them in order.",
    ]),
    line("Quick Start in the menu goes through all of this step by step."),
  ];
  return { ...modelFactory.createEditorWith(lines), version: newDocumentVersion };
}

// Lines

function line(content: Content, style?: LineStyle): LineModel {
  const created = modelFactory.createLineFromBlocks(blocksOf(content));
  return style ? { ...created, style } : created;
}

const spaced: LineStyle = { pSpacing: { before: 0.6, after: 0.6 } };
const heading = (title: string) => line(title, { listType: "section", indentIndex: 0 });
const item = (content: Content) => line(content, { listType: "unorder" });

function table(rows: readonly (readonly Content[])[]): LineModel {
  return line({ ...grid("\\table", rows), columnWidths: [160, 360] } as CompositeBlock, spaced);
}

// Blocks

const text = (value: string, style?: BlockStyle): Block =>
  modelFactory.createTextBlock(value, style && { style });

/** With a little room at both sides, on the grey of a key. */
const key = (name: string) => text(`\u2009${name}\u2009`, { bgColor: [232, 236, 241] });

/** What is pressed one after the other. */
const keys = (...names: readonly string[]) =>
  names.flatMap((name, place) => (place === 0 ? [key(name)] : ["  ", key(name)]));

const math = (content: Content) => composite("\\inline-math", { mathValue: content });
const displayed = (content: Content): Block => ({
  ...composite("\\math-container", { mathValue: content }),
  displayMode: true,
});

const power = (value: Content) => composite("\\power", { powerValue: value });
const index = (value: Content) => composite("\\index", { indexValue: value });
const root = (value: Content) => composite("\\sqrt", { value });
const fraction = (value: Content, sub1: Content) => composite("\\frac", { value, sub1 });
const sum = (lower: Content, upper: Content) => composite("\\sum", { from: upper, to: lower });
const matrix = (rows: readonly (readonly Content[])[]) =>
  ({ ...grid("\\matrix", rows), bracket: "[" }) as CompositeBlock;

function grid(command: string, rows: readonly (readonly Content[])[]): CompositeBlock {
  const cells = rows.flatMap((row, rowIndex) =>
    row.map((content, column) => [`${rowIndex}_${column}`, content]),
  );
  return {
    ...composite(command, Object.fromEntries(cells)),
    row: rows.length,
    column: rows[0]?.length,
  };
}

function composite(command: string, elements: Readonly<Record<string, Content>>): CompositeBlock {
  const editors = Object.entries(elements).map(([name, content]) => [
    name,
    modelFactory.createEditorWithSingleLineBlocks(blocksOf(content)),
  ]);
  return { ...modelFactory.createComposite(command), elements: Object.fromEntries(editors) };
}

function blocksOf(content: Content): Block[] {
  return [content].flat().map((part) => (typeof part === "string" ? text(part) : part)) as Block[];
}
