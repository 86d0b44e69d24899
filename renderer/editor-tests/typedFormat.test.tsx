/*
 * Checks which format typed or pasted text takes on: that of its neighbours, of what it replaces,
 * or one just chosen. Most documents are given in a short notation with signs for formats; write
 * turns a line of it into a model, keys are sent to the mounted editor, and read turns the model
 * back into the notation for comparison. The table and typeface tests build their blocks directly.
 * Results are polled, as the model may lag behind the keys.
 */
import { afterEach, expect, test } from "vitest";
import { userEvent } from "vitest/browser";
import { modelFactory } from "../model/records/modelFactory.ts";
import type { Block, BlockStyle, EditorModel, LineModel } from "../model/records/types.ts";
import { composite, line, mountLines, unmountEditor } from "./mountedEditor.tsx";

// "Give *500* mg" is bold in its middle, "<here>" a link, "=this=" marked, "~this~" in Times, "x²" a formula, "# " begins a heading.

afterEach(() => unmountEditor());

const styles: Readonly<Record<string, BlockStyle>> = {
  "*": { isBold: true },
  "<": { hyperLink: "https://a.example" },
  "=": { bgColor: [255, 255, 0] },
  "~": { fontName: "ptm" },
};

function write(text: string): LineModel {
  // The plain-text alternative stops at an x, and a lone x matches nothing and is dropped, so
  // plain text in this notation can't hold that letter. An empty line matches nothing at all and
  // gives a line without blocks.
  const parts =
    text.replace(/^# /, "").match(/\*[^*]+\*|=[^=]+=|<[^>]+>|~[^~]+~|x²|[^*<=~x]+/g) ?? [];
  const blocks = parts.map((part): Block => {
    if (part === "x²") return composite("\\inline-math", { mathValue: "x" });
    const style = styles[part.charAt(0)];
    return modelFactory.createTextBlock(style ? part.slice(1, -1) : part, style && { style });
  });
  return { ...line(...blocks), ...(text.startsWith("# ") && { style: { listType: "section" } }) };
}

/**
 * Each block is wrapped on its own, so neighbours of equal format that were not merged show up: de
 * and b as two bold blocks read *de**b*, not *deb*. Bold goes outermost, then the typeface, and a
 * link hides a background colour.
 */
function read({ lines }: EditorModel): string {
  const readBlock = ({ style, text, type }: Block) => {
    if (type) return "x²";
    const marked = style?.hyperLink ? `<${text}>` : style?.bgColor ? `=${text}=` : text;
    const set = style?.fontName ? `~${marked}~` : marked;
    return style?.isBold ? `*${set}*` : set;
  };
  return lines
    .map(({ blocks, style }) => (style?.listType ? "# " : "") + blocks.map(readBlock).join(""))
    .join("/");
}

const right = (count: number) => "{ArrowRight}".repeat(count);
/**
 * On "Give *500* mg", select(5, 3) goes right past "Give " and extends over 500; the signs of the
 * notation don't count as characters.
 */
const select = (from: number, count: number) => `${right(from)}{Shift>}${right(count)}{/Shift}`;
const bold = "{Control>}b{/Control}";
const all = "{Control>}a{/Control}";
const undo = "{Control>}z{/Control}";
const emptyLine = "{ArrowDown}{Shift>}{ArrowDown}{/Shift}";

// Each row has a name, the lines before, the keys and the lines after, with / between lines; the
// caret starts at the front. Text typed over a selection takes the format of the first selected
// letter, not of the one before it: in "Dose *500* mg", select(8, 3) takes " mg", so " g now" is
// plain although bold 500 stands before it.
test.each([
  // Where nothing was chosen or removed
  ["behind a letter", "a*b*c", `${right(2)}de`, "a*bde*c"],
  ["at a line's start", "*b*c", "de", "*deb*c"],
  ["behind a link, and inside", "a<bc>d", `${right(2)}e${right(1)}f`, "a<bec>fd"],
  ["behind a formula that text follows", "ax²*b*", "{End}{ArrowLeft}c", "ax²*cb*"],
  // In place of a selection
  ["over bold text", "Give *500* mg", `${select(5, 3)}250`, "Give *250* mg"],
  ["over its first letter", "Give *500* mg", `${select(5, 1)}2`, "Give *200* mg"],
  ["over plain text behind it", "Dose *500* mg", `${select(8, 3)} g now`, "Dose *500* g now"],
  ["over both", "a *b* c", `${select(2, 3)}de`, "a *de*"],
  ["over several lines", "a *b*/c", `${select(2, 3)}de`, "a *de*"],
  ["over all lines", "*a*/b", `${all}c`, "c"],
  ["over what was just made bold", "a __", `${select(2, 2)}${bold}bc`, "a *bc*"],
  [
    "over a part of a link, and all of it",
    "<abc> <d>",
    `${select(1, 1)}x${select(2, 1)}e`,
    "<axc> e",
  ],
  // Where something was removed
  ["behind Delete", "a *b* c", `${select(2, 1)}{Delete}de`, "a *de* c"],
  ["behind Backspace", "a *bc*", "{End}{Backspace}{Backspace}de", "a *de*"],
  ["behind Backspace of a plain letter", "*a*b", "{End}{Backspace}cd", "*a*cd"],
  ["behind Backspace of all lines", "*a*/b", `${all}{Backspace}c{Enter}d`, "c/d"],
  ["and of one", "*a*", `${all}{Backspace}c`, "*c*"],
  ["but not elsewhere", "a *b*cd", `${select(2, 1)}{Delete}${right(1)}{ArrowLeft}e`, "a ecd"],
  ["behind a sign by its name", "*a*", "{End} \\\\alpha{Enter}b", "*a 𝛼b*"],
  [
    "and by its name, switched off or on",
    "*a*/b",
    `{End}${bold}\\\\alpha{Enter}c{ArrowDown}{End}${bold}\\\\alpha{Enter}d`,
    "*a*𝛼c/b*𝛼d*",
  ],
  // In a new line
  ["behind Enter", "*a*", "{End}{Enter}b{Enter}{Enter}c", "*a*/*b*//*c*"],
  ["behind Enter, switched off", "*a*", `{End}{Enter}${bold}b`, "*a*/b"],
  ["behind Enter at a marked word", "a =b=", "{End}{Enter}c", "a =b=/c"],
  ["behind Enter at a link's end", "<a>", "{End}{Enter}b", "<a>/b"],
  ["behind Enter at a heading's end", "# *a*", "{End}{Enter}b", "# *a*/b"],
  ["but not in a heading", "*a*", "{End}{Enter}{Control>}{Alt>}1{/Alt}{/Control}b", "*a*/# b"],
  ["in an item that a dash begins", "*a*", "{End}{Enter}- b", "*a*/# *b*"],
  // In an empty line that the caret comes back to
  ["between others", "~a~///~b~", "{ArrowDown}c{ArrowDown}{Enter}d", "~a~/~c~//~d~/~b~"],
  ["before another typeface", "~a~//b", "{ArrowDown}c", "~a~/c/b"],
  ["below a title", "*a*/", "{ArrowDown}b", "*a*/b"],
  ["below a heading", "# ~a~/", "{ArrowDown}b", "# ~a~/b"],
  ["below a heading among others", "~a~/# b/", "{ArrowDown}{ArrowDown}c", "~a~/# b/~c~"],
  ["that a removal has emptied", "~a~/b", "{ArrowDown}{End}{Backspace}c", "~a~/c"],
  // In an empty line that was selected when a format was chosen
  [
    "made bold, and the next",
    "a////b",
    `${emptyLine}${bold}{ArrowLeft}c{ArrowDown}d`,
    "a/*c*/d//b",
  ],
  [
    "made bold among others",
    "a///b",
    `${all}${bold}{ArrowLeft}{ArrowDown}c{Enter}d`,
    "*a*/*c*/*d*//*b*",
  ],
  ["made bold, in its place", "a///b", `${emptyLine}${bold}c`, "a/*c*/b"],
  ["made bold, all at once", "//", `${all}${bold}a{Enter}b`, "*a*/*b*"],
  ["made bold, behind Enter", "a//b", `${all}${bold}{ArrowRight}{ArrowUp}{Enter}c`, "*a*//*c*/*b*"],
  ["made bold twice", "a///b", `${emptyLine}${bold}${bold}{ArrowLeft}c`, "a/c//b"],
  ["made bold and undone", "a///b", `${emptyLine}${bold}${undo}{ArrowLeft}c`, "a/c//b"],
])("typed text has the format of its place: %s", async (_place, before, keys, after) => {
  const editor = await mountLines(before.split("/").map(write));
  await userEvent.keyboard(keys);
  await expect.poll(() => read(editor.getModel() as EditorModel)).toBe(after);
});

test.each([
  ["behind the caret", "{ArrowLeft}"],
  ["while they are selected", ""],
])("a format chosen for empty cells holds for what is typed there: %s", async (_when, keys) => {
  const editor = await mountLines([line(composite("\\table", {}, { row: 1, column: 3 }))]);
  const middle = "{Control>}{Shift>}e{/Shift}{/Control}";
  // The selection spans the first two of three cells, so a and b are bold and c isn't. The second
  // shortcut must not cancel the bold that waits in the empty cells.
  await userEvent.keyboard(`{ArrowRight}{Shift>}{ArrowRight}{/Shift}${bold}${middle}`);
  await userEvent.keyboard(`${keys}a{Tab}b{Tab}c`);
  const cells = () => {
    const [table] = editor.getModel()?.lines[0]?.blocks ?? [];
    return table?.type === "composite"
      ? Object.values(table.elements).map((cell) => cell && read(cell))
      : [];
  };
  await expect.poll(cells).toEqual(["*a*", "*b*", "c"]);
});

test("pasted text has the format that was chosen for it, and typed text goes on in that", async () => {
  const editor = await mountLines([write("*a*")]);
  // Bold is switched off behind the bold a. The pasted b and c have to keep that choice across the
  // line break, and so does the d typed next, which gives *a*b/cd.
  await userEvent.keyboard(`{End}${bold}`);
  const clipboardData = new DataTransfer();
  clipboardData.setData("text/plain", "b\nc");
  editor
    .getHiddenInput()
    ?.dispatchEvent(new ClipboardEvent("paste", { clipboardData, bubbles: true }));
  await userEvent.keyboard("d");
  await expect.poll(() => read(editor.getModel() as EditorModel)).toBe("*a*b/cd");
});

const times = { fontName: "ptm" } as const;

// The last column is the typeface that z should have. It goes on around a formula, in a theorem
// and in an empty table; undefined means that code, or a cell beside one with text, doesn't take
// it over.
test.each([
  ["behind a formula", composite("\\align"), "{Control>}{End}{/Control}", "ptm"],
  ["before a formula", composite("\\align"), "{ArrowRight}{ArrowRight}", "ptm"],
  ["in a theorem", composite("\\theorem"), "{ArrowDown}", "ptm"],
  ["in a cell", composite("\\table"), "{ArrowDown}", "ptm"],
  ["in a cell beside others", composite("\\table", { "0_1": "b" }), "{ArrowDown}", undefined],
  ["in code", composite("\\code-section"), "{ArrowDown}", undefined],
])("the typeface of the text around goes on %s", async (_place, block, keys, fontName) => {
  const text = modelFactory.createTextBlock("a", { style: times });
  const editor = await mountLines([line(text), line(block)]);
  await userEvent.keyboard(`${keys}z`);
  // Looks into composites at any depth: each is replaced by the typed block inside it, or by
  // undefined, and the first block that contains z is returned.
  const findTyped = (lines: readonly LineModel[]): Block | undefined =>
    lines
      .flatMap(({ blocks }) => blocks)
      .map((part) =>
        part.type === "composite"
          ? findTyped(Object.values(part.elements).flatMap((element) => element?.lines ?? []))
          : part,
      )
      .find((part) => part?.text.includes("z"));
  // This poll has to come first: while z is missing, the optional chain below gives undefined too,
  // and the rows that expect undefined would pass without any typed text.
  await expect.poll(() => findTyped(editor.getModel()?.lines ?? [])?.text).toBe("z");
  expect(findTyped(editor.getModel()?.lines ?? [])?.style?.fontName).toBe(fontName);
});
