/*
 * Runs the insert, remove, Enter and paste edits on small document models and compares what comes
 * back, mostly as one line of text. A case builds its model with the fixture helpers, stateOf
 * turns caret paths into an editing state, the edit runs on that state, and describeResult prints
 * the new model and its caret. That text carries no ids, styles or text direction, so tests about
 * these look into the returned model instead. Where several edits follow each other, the model
 * from one result goes into the state for the next. The metadata set before the first test is
 * shared by them all.
 */
import { beforeAll, describe, expect, test } from "vitest";
import { setModelNeighbours } from "../records/modelNeighbours.ts";
import { modelQueries } from "../records/modelQueries.ts";
import type {
  Block,
  BlockStyle,
  EditingContext,
  EditorModel,
  EditResult,
  InputShortcut,
  LineModel,
  ShortcutMatcher,
} from "../records/types.ts";
import { cursorPlacement } from "./cursorPlacement.ts";
import { composite, editorOf, lineOf, pathOf, show, stateOf, text } from "./editorFixture.ts";
import { insertRemoveOps } from "./insertRemoveOps.ts";

// A result reads "ab·[\frac value:x]⏎next @ 0/1": the lines with their blocks, then the caret, or
// both ends of a selection.

beforeAll(() => {
  // The two values decide what Backspace asks for at the start of an element. In the cases below,
  // "all" at the value of a fraction asks for the whole composite, while "only" at the from of a
  // sum asks for that element by its key.
  const all = { onRemove: "all" } as const;
  const only = { onRemove: "only" } as const;
  const elements = { value: all, sub1: all, from: only, theorem: all, mathValue: all };
  // The stub answers for any name with the same elements, so a composite needs no entry of its own
  // here. The spreads come last to override that answer: for \int the elements are replaced, not
  // merged, which leaves it only from and to. The hook runs after the case tables have been built,
  // so a table must not depend on this lookup while it is being put together.
  setModelNeighbours({
    getMetaDataByName: (text) => ({
      text,
      elements,
      ...(text === "\\frac" && { keyInsertOnSelection: "value" }),
      ...(text === "\\int" && {
        elements: { from: only, to: only },
        keyInsertOnSelection: "from",
      }),
      ...(text === "\\over" && { noInnerInsert: true }),
    }),
  });
});

/**
 * Taken from the removing edit because that one has the widest answer: nothing, a changed model,
 * or just a place whose removal is asked for.
 */
type Result = ReturnType<typeof insertRemoveOps.removeCurrent>;
type Edit = (state: EditingContext) => Result;
/**
 * A pair of carets is a selection. Its first path is the end where the caret is and the second the
 * other end, so a selection may be given backwards or forwards. An undefined result says that the
 * edit has nothing to do.
 */
type Case = readonly [
  name: string,
  model: EditorModel,
  caret: string | readonly [caret: string, other: string],
  edit: Edit,
  result: string | undefined,
];

/**
 * The name is skipped, since test.each has already used it for the title.
 */
function check([, model, caret, edit, expected]: Case): void {
  const [at, other] = typeof caret === "string" ? [caret] : caret;
  expect(describeResult(edit(stateOf(model, at, other)))).toBe(expected);
}

/**
 * Gives one text for each kind of answer, so that a single toBe covers them. An answer with
 * "selected" has to be told apart first, because it is printed as a request and not as a model. A
 * caret without a second end prints one path, since the missing end is filtered out.
 */
function describeResult(result: Result): string | undefined {
  if (!result) return undefined;
  if ("selected" in result) return `remove ${JSON.stringify(result.selected)}`;
  const { editorModel, editorSelected, editorExtendedSelected } = result;
  const ends = [editorSelected, editorExtendedSelected].filter((end) => !!end).map(pathOf);
  return `${show(editorModel)} @ ${ends.join(" to ")}`;
}

/**
 * Only prepares the edit; it runs once check has made the state. The extra fields are laid over
 * that state, which is how the shortcut cases hand in their matcher.
 */
const type =
  (input: string | Block, fields?: Partial<EditingContext>): Edit =>
  (state) =>
    insertRemoveOps.insertInput(input, { ...state, ...fields });
/**
 * Passes no third argument, so these cases show what happens when nothing is known about where the
 * lines were copied. Cases that depend on it call insertLines themselves.
 */
const paste =
  (...lines: LineModel[]): Edit =>
  (state) =>
    insertRemoveOps.insertLines(lines, state);
const enter: Edit = (state) => insertRemoveOps.insertNewLine(state);
const backspace: Edit = (state) => insertRemoveOps.removeCurrent(state);
const del: Edit = (state) => insertRemoveOps.removeCurrentForDelete(state);

/**
 * Puts the blocks into the one line of an inline formula, so each caret path in such a case starts
 * with 0/0/mathValue.
 */
const inMath = (...blocks: readonly (string | Block)[]) =>
  editorOf(composite("\\inline-math", { mathValue: editorOf(lineOf(...blocks)) }));
const frac = (value = "", sub1 = "") => composite("\\frac", { value, sub1 });
const heading = (content: string) => ({
  ...lineOf(content),
  style: { listType: "section" } as const,
});
const display = () => composite("\\math-container", { mathValue: "" }, { displayMode: true });
/**
 * Cell keys are row_column, counted from zero: one row and two columns give 0_0 and 0_1.
 */
const matrix = () => composite("\\matrix", { "0_0": "a", "0_1": "b" }, { row: 1, column: 2 });

describe("behind a centred table with a caption", () => {
  // A function rather than a constant, so that the table in the document and the one pasted beside
  // it are separate objects.
  const table = () =>
    composite("\\latex-table", { "0_0": "a", caption: "b" }, { row: 1, column: 1 });
  const inBlock = [1, "center"];
  const below = [2, undefined];

  test.each<[string, Edit, typeof below | typeof inBlock]>([
    ["words begin a line below that is aligned as the text above", type("x"), below],
    ["so does Enter", enter, below],
    ["a blank stays beside it", type(" "), inBlock],
    ["so does another table", paste(lineOf(table())), inBlock],
  ])("%s", (_name, edit, expected) => {
    const centred = { ...lineOf(table()), style: { align: "center" } as const };
    const result = edit(stateOf(editorOf(lineOf("a"), centred), "1/1")) as EditResult;
    const { lineIndex } = result.editorSelected;
    expect([lineIndex, result.editorModel.lines[lineIndex]?.style?.align]).toEqual(expected);
  });
});

// Caret numbers count characters as a reader sees them, and a composite counts as one. A joiner
// typed at 0/1 between two emoji makes them a single character, so the caret is still 0/1 but now
// behind both. In the same way an accent that melts into the "e" before it does not move the
// caret.
describe("typing", () => {
  // What happens to a selection depends on the metadata set above. With "b" of "abc" selected, a
  // new \frac takes it into value, the key named by keyInsertOnSelection, and the caret goes on to
  // the empty sub1. \over has noInnerInsert, so there "b" is dropped and the caret enters the
  // empty value.
  test.each<Case>([
    [
      "joins the text on its left",
      editorOf(lineOf("ab", frac(), "c")),
      "0/2",
      type("x"),
      "abx·[\\frac value: sub1:]·c @ 0/3",
    ],
    [
      "else the text on its right",
      editorOf(lineOf(frac(), "c")),
      "0/1",
      type("x"),
      "[\\frac value: sub1:]·xc @ 0/2",
    ],
    [
      "else starts a text",
      editorOf(lineOf(frac())),
      "0/1",
      type("x"),
      "[\\frac value: sub1:]·x @ 0/2",
    ],
    ["a combining mark leaves the caret", editorOf("eb"), "0/1", type("\u0301"), "e\u0301b @ 0/1"],
    [
      "a joiner makes one character of two",
      editorOf("👩👧"),
      "0/1",
      type("\u200d"),
      "👩\u200d👧 @ 0/1",
    ],
    ["replaces a selection", editorOf("abc", "def"), ["1/1", "0/1"], type("x"), "axef @ 0/2"],
    [
      "enters a new fraction",
      editorOf("ab"),
      "0/1",
      type(frac()),
      "a·[\\frac value: sub1:]·b @ 0/1/value/0/0",
    ],
    [
      "puts the selection into it and goes on below",
      editorOf("abc"),
      ["0/1", "0/2"],
      type(frac()),
      "a·[\\frac value:b sub1:]·c @ 0/1/sub1/0/0",
    ],
    [
      "opens a limit for it",
      editorOf("abc"),
      ["0/1", "0/2"],
      type(composite("\\int")),
      "a·[\\int from:b to:]·c @ 0/1/to/0/0",
    ],
    [
      "drops it where a composite takes none",
      editorOf("abc"),
      ["0/1", "0/2"],
      type(composite("\\over", { value: "" })),
      "a·[\\over value:]·c @ 0/1/value/0/0",
    ],
    [
      "a theorem stands alone",
      editorOf("abc"),
      "0/1",
      type(composite("\\theorem", { theorem: "" })),
      "a⏎[\\theorem theorem:]⏎bc @ 1/0/theorem/0/0",
    ],
    [
      "a theorem takes an empty line, and leaves one to write on",
      editorOf(lineOf()),
      "0/0",
      type(composite("\\theorem", { theorem: "" })),
      "[\\theorem theorem:]⏎ @ 0/0/theorem/0/0",
    ],
    [
      "display math at the start of a line",
      editorOf("abc"),
      "0/0",
      type(display()),
      "[\\math-container mathValue:]⏎abc @ 0/0/mathValue/0/0",
    ],
    [
      "a table above a heading stays out of it",
      editorOf(heading("abc")),
      "0/0",
      type(composite("\\table", { "0_0": "" })),
      "[\\table 0_0:]⏎abc @ 0/0/0_0/0/0",
    ],
    [
      "a formula below a heading starts no other one",
      editorOf(heading("abc")),
      "0/3",
      (state) => {
        // The printed text has no styles, so this case looks at them inside its edit and then
        // hands the result on for the usual comparison. The heading at the end of which the
        // formula is typed must stay the only section: neither the formula's line nor the empty
        // line below it may inherit the list type.
        const result = type(display())(state) as EditResult;
        expect(result.editorModel.lines.map(({ style }) => style?.listType)).toEqual([
          "section",
          undefined,
          undefined,
        ]);
        return result;
      },
      "abc⏎[\\math-container mathValue:]⏎ @ 1/0/mathValue/0/0",
    ],
    [
      "a bracket goes around the selection",
      inMath("x+1y"),
      ["0/0/mathValue/0/0", "0/0/mathValue/0/3"],
      type("("),
      "[\\inline-math mathValue:(·x+1·)·y] @ 0/0/mathValue/0/5",
    ],
    [
      "a bar too",
      inMath("x"),
      ["0/0/mathValue/0/1", "0/0/mathValue/0/0"],
      type("|"),
      "[\\inline-math mathValue:\\left|·x·\\right|] @ 0/0/mathValue/0/3",
    ],
    [
      "but takes the place of words",
      inMath(composite("\\text", { textValue: "5 kg" })),
      ["0/0/mathValue/0/0/textValue/0/2", "0/0/mathValue/0/0/textValue/0/4"],
      type("("),
      "[\\inline-math mathValue:[\\text textValue:5 (]] @ 0/0/mathValue/0/0/textValue/0/3",
    ],
    [
      "an index joins the power before it",
      inMath(composite("\\power", { powerValue: "2" })),
      "0/0/mathValue/0/1",
      type(composite("\\index", { indexValue: "" })),
      "[\\inline-math mathValue:[\\power-index powerValue:2 indexValue:]] @ 0/0/mathValue/0/0/indexValue/0/0",
    ],
    [
      "a power joins the index behind it",
      inMath(composite("\\index", { indexValue: "i" })),
      "0/0/mathValue/0/0",
      type(composite("\\power", { powerValue: "" })),
      "[\\inline-math mathValue:[\\power-index powerValue: indexValue:i]] @ 0/0/mathValue/0/0/powerValue/0/0",
    ],
    [
      "a power becomes the upper limit",
      inMath(composite("\\int")),
      "0/0/mathValue/0/1",
      type(composite("\\power", { powerValue: "" })),
      "[\\inline-math mathValue:[\\int from: to:]] @ 0/0/mathValue/0/0/from/0/0",
    ],
    ["'- ' starts a list", editorOf("-"), "0/1", type(" "), " @ 0/0"],
    [
      "but not in an element",
      editorOf(composite("\\theorem", { theorem: "-" })),
      "0/0/theorem/0/1",
      type(" "),
      "[\\theorem theorem:- ] @ 0/0/theorem/0/2",
    ],
  ])("%s", (...args) => check(args));

  test("goes on below a formula in the format of its paragraph", () => {
    const style = { align: "justify" } as const;
    const model = editorOf({ ...lineOf("ab"), style }, display(), "cd");
    const result = insertRemoveOps.insertInput("x", stateOf(model, "1/1"));
    expect(result?.editorModel.lines.map((line) => line.style)).toEqual([
      style,
      undefined,
      style,
      undefined,
    ]);
  });

  // The refusal is an exception, not an undefined result, so a caller has to send a line break to
  // insertNewLine instead. The second input is the first half of a surrogate pair, which alone is
  // no character.
  test("refuses control characters and changes nothing", () => {
    const state = stateOf(editorOf("ab"), "0/1");
    expect(() => insertRemoveOps.insertInput("\n", state)).toThrow("command characters");
    expect(() => insertRemoveOps.insertInput("\ud83d", state)).toThrow("SurrogatePair");
  });

  const link = { hyperLink: "https://example.org" };
  const bold = { mathType: "\\mathbf" };
  // At the end of a link the typed letter goes to the text on its right, giving "ab" and "xc".
  // Between two blocks with the same hyperLink it is still inside the link, even though one of
  // them is bold, and joins the left one. Behind a coloured math font it becomes a block of its
  // own, joining neither neighbour.
  test.each([
    ["a link ends at its edge", editorOf(lineOf(text("ab", link), "c")), "0/2", ["ab", "xc"]],
    ["and goes on inside", editorOf(lineOf(text("ab", link), "c")), "0/1", ["axb", "c"]],
    [
      "and between two parts of one link",
      editorOf(lineOf(text("ab", link), text("c", { ...link, isBold: true }))),
      "0/2",
      ["abx", "c"],
    ],
    [
      "a math font ends at its edge",
      editorOf(lineOf(text("ab", { ...bold, color: "red" }), "c")),
      "0/2",
      ["ab", "x", "c"],
    ],
  ])("%s", (_name, model, caret, texts) => {
    const result = insertRemoveOps.insertInput("x", stateOf(model, caret));
    expect(result?.editorModel.lines[0]?.blocks.map((block) => block.text)).toEqual(texts);
  });

  // The selection from 0/3 to 0/4 is just the italic blank, with bold text on its left. The letter
  // must take the style of what it replaces and not that of its neighbour. toStrictEqual matters
  // here: toEqual would also accept a leftover isBold key whose value is undefined.
  test("over a styled placeholder takes its style and nothing else", () => {
    const model = editorOf(lineOf(text("To:", { isBold: true }), text(" ", { isItalic: true })));
    const result = insertRemoveOps.insertInput("x", stateOf(model, "0/4", "0/3"));
    expect(result?.editorModel.lines[0]?.blocks[1]).toMatchObject({ text: "x" });
    expect(result?.editorModel.lines[0]?.blocks[1]?.style).toStrictEqual({ isItalic: true });
  });

  // The first strong letter alone does not decide. "12. " has no letters and turns, and "PDF הוא "
  // turns although it begins with Latin ones, while " means peace" stays as it is even when the
  // Hebrew letter is put in front of it.
  test.each([
    ["", 0, "rtl"],
    ["12. ", 4, "rtl"],
    ["a ", 2, undefined],
    ["PDF הוא ", 8, "rtl"],
    ["The word שלום", 13, undefined],
    [" means peace", 0, undefined],
  ])("a Hebrew letter in %j at %i has the line run %s", (before, index, textDirection) => {
    const result = insertRemoveOps.insertInput("ש", stateOf(editorOf(before), `0/${index}`));
    expect(result?.editorModel.lines[0]?.style?.textDirection).toBe(textDirection);
  });

  // The direction of the surrounding line counts as well. In the table above a line "a " does not
  // turn at a Hebrew letter, but "pH " in a theorem does when the line that holds the theorem
  // already runs to the left. The cell's line gets a direction of its own.
  test("a word of another script may begin a cell of a text that runs to the left", () => {
    const theorem = lineOf(composite("\\theorem", { theorem: "pH " }));
    const model = editorOf({ ...theorem, style: { textDirection: "rtl" } });
    const result = insertRemoveOps.insertInput("ש", stateOf(model, "0/0/theorem/0/3"));
    expect(result?.editorModel.lines[0]?.blocks[0]).toMatchObject({
      elements: { theorem: { lines: [{ style: { textDirection: "rtl" } }] } },
    });
  });

  test.each([
    ["In שלום the", undefined],
    ["He said בוקר טוב and left", undefined],
    ["Die יונה (Taube) ist", undefined],
    ["GitHub הוא אתר של microsoft", "rtl"],
    ["PDF הוא פורמט Web", "rtl"],
    ["NASA היא סוכנות National Aeronautics", "rtl"],
    ["שלום Microsoft", "rtl"],
  ])("the line %j, typed, runs %s", (typed, textDirection) => {
    // Letters are typed one at a time because the direction is judged anew as a line grows. Only
    // the direction after the last letter is compared, so a line may run differently on the way
    // there.
    let model = editorOf("");
    for (const [index, letter] of [...typed].entries()) {
      model =
        insertRemoveOps.insertInput(letter, stateOf(model, `0/${index}`))?.editorModel ?? model;
    }
    expect(model.lines[0]?.style?.textDirection).toBe(textDirection);
  });

  test.each([
    ["This is English once more", undefined],
    ["deep learning הוא", "rtl"],
    ["NASA היא", "rtl"],
    ["Google maps הוא שירות מפות", "rtl"],
  ])("below a line that has turned by itself %j runs %s", (typed, textDirection) => {
    // One Hebrew letter in an empty line turns it, and Enter behind that letter opens the line
    // under test. Typing starts at 1/0, so whatever the new line takes over from the one above has
    // to give way again when English follows.
    const turned = insertRemoveOps.insertInput("ש", stateOf(editorOf(""), "0/0"))?.editorModel;
    let model = insertRemoveOps.insertNewLine(stateOf(turned as EditorModel, "0/1"))
      ?.editorModel as EditorModel;
    for (const [index, letter] of [...typed].entries()) {
      model =
        insertRemoveOps.insertInput(letter, stateOf(model, `1/${index}`))?.editorModel ?? model;
    }
    expect(model.lines[1]?.style?.textDirection).toBe(textDirection);
  });

  test("turns a line to the right once", () => {
    const turned = insertRemoveOps.insertInput("ש", stateOf(editorOf(""), "0/0"))?.editorModel;
    // An automatic turn sets three things together: the direction, the alignment to the right and
    // the mark rtla on the line itself, outside its style.
    expect(turned?.lines[0]).toMatchObject({
      style: { textDirection: "rtl", align: "right" },
      rtla: true,
    });
    const line = turned?.lines[0] as LineModel;
    // The copy keeps rtla while its direction is set back to "ltr", as when someone undoes the
    // turn by hand. The mark then stops the next Hebrew letter from turning the line a second
    // time.
    const back = { ...line, style: { textDirection: "ltr" } } as const;
    const again = insertRemoveOps.insertInput("ש", stateOf(editorOf(back), "0/1"))?.editorModel;
    expect(again?.lines[0]?.style).toEqual({ textDirection: "ltr" });
  });
});

describe("typed shortcuts", () => {
  // Marks where the caret goes once a shortcut has been replaced. The marker itself does not stay
  // in the document; one with a style leaves a selected blank for the text to come, which is why
  // "!!" ends in a selection from 0/2 to 0/3.
  const marker = (style?: BlockStyle) => composite("\\cursor-placement", {}, { style });
  // Several sequences are chosen to be the end of ordinary words: "eps" of "steps", "nn" of
  // "runn", "inst" of "against". Only "if " carries the flag that asks for the start of a line or
  // a space before it. When sequences share an ending, the earlier entry wins.
  const shortcuts: readonly InputShortcut[] = [
    shortcut("->", lineOf("→")),
    shortcut("if ", lineOf(text("if", { mathType: "\\mathbf" }), " "), true),
    shortcut("1/", lineOf(composite("\\frac", { value: "1", sub1: editorOf(marker()) }))),
    shortcut("inst", lineOf("Institute")),
    shortcut("ae", lineOf("ä")),
    shortcut("eps", lineOf("ε")),
    shortcut("nn", lineOf(frac())),
    shortcut("sh", lineOf("ш")),
    shortcut("sq", lineOf("²")),
    shortcut("!!", lineOf("<", marker({ isBold: true }), ">")),
  ];
  // This matcher only compares endings and does not look at the flag or at the letters before the
  // sequence. When "elsif " or "against" stays as typed, it is therefore insertRemoveOps that has
  // turned the match down.
  const shortcutMatcher = createMatcher(shortcuts);
  const typeWith = (input: string) => type(input, { shortcutMatcher });

  // For "(ins" and a typed "t" the match covers four letters, three of them already in the line.
  // They give way to the nine of "Institute", and the caret lands at 1 + 9 = 10. In the
  // composition cases the two numbers are the start and the count of the characters replaced: 2
  // and 1 take out the "é" behind "a" and the fraction.
  test.each<Case>([
    ["replace the sequence", editorOf("a-b"), "0/2", typeWith(">"), "a→b @ 0/2"],
    ["also when it arrives at once", editorOf("a"), "0/1", typeWith("->"), "a→ @ 0/2"],
    [
      "also of letters that each come with the style chosen for them",
      editorOf(text("a-", { isBold: true })),
      "0/2",
      type(text(">", { isBold: true }), { shortcutMatcher }),
      "a→ @ 0/2",
    ],
    [
      "put the caret at the marker",
      editorOf("a1b"),
      "0/2",
      typeWith("/"),
      "a·[\\frac value:1 sub1:]·b @ 0/1/sub1/0/0",
    ],
    ["select a styled marker", editorOf("a!"), "0/2", typeWith("!"), "a<· ·> @ 0/2 to 0/3"],
    ["words start at the line", editorOf("if"), "0/2", typeWith(" "), "if·  @ 0/3"],
    ["or behind a space", editorOf("x if"), "0/4", typeWith(" "), "x ·if·  @ 0/5"],
    ["not behind a letter", editorOf("elsif"), "0/5", typeWith(" "), "elsif  @ 0/6"],
    ["letters stand for a word", editorOf("(ins"), "0/4", typeWith("t"), "(Institute @ 0/10"],
    ["not for a part of one", editorOf("agains"), "0/6", typeWith("t"), "against @ 0/7"],
    ["letters stand for one anywhere", editorOf("Ka"), "0/2", typeWith("e"), "Kä @ 0/2"],
    ["but for no sign in a word", editorOf("step"), "0/4", typeWith("s"), "steps @ 0/5"],
    ["in another script for its words", editorOf("маs"), "0/3", typeWith("h"), "маш @ 0/3"],
    ["a power goes behind a unit", editorOf("ms"), "0/2", typeWith("q"), "m² @ 0/2"],
    ["nor for a formula", editorOf("run"), "0/3", typeWith("n"), "runn @ 0/4"],
    [
      "also where its beginning is bold",
      editorOf(lineOf(text("aga", { isBold: true }), "ins")),
      "0/6",
      typeWith("t"),
      "aga·inst @ 0/7",
    ],
    [
      "in a formula they stand anywhere",
      editorOf(composite("\\inline-math", { mathValue: "ains" })),
      "0/0/mathValue/0/4",
      typeWith("t"),
      "[\\inline-math mathValue:aInstitute] @ 0/0/mathValue/0/10",
    ],
    [
      "nor in code",
      editorOf(composite("\\code-section", { code: "-" })),
      "0/0/code/0/1",
      typeWith(">"),
      "[\\code-section code:->] @ 0/0/code/0/2",
    ],
    [
      "end a composition",
      editorOf("a-"),
      "0/2",
      (state) =>
        insertRemoveOps.replaceTextForComposition("->", 1, 1, { ...state, shortcutMatcher }),
      "a→ @ 0/2",
    ],
    [
      "a composition that is deleted leaves nothing",
      editorOf(lineOf("a", frac(), "é")),
      "0/3",
      (state) => insertRemoveOps.replaceTextForComposition("", 2, 1, state),
      "a·[\\frac value: sub1:] @ 0/2",
    ],
  ])("%s", (...args) => check(args));

  // An undefined second entry means that the line has to stay exactly as typed. Those rows hold
  // look-alikes such as formulas of R, addresses, command options, table rules and code, where a
  // replacement would damage the text.
  test.each([
    ["``Yes, ``no'''' on pages 3--5, (1--2) ", "“Yes, “no”” on pages 3–5, (1–2) "],
    ["n=3--5 -3--5 1/2--3/4 ages:3--5 '90--95 ", "n=3–5 -3–5 1/2–3/4 ages:3–5 '90–95 "],
    ["a---b, (c)---“d” --- e.\n", "a—b, (c)—“d” — e.⏎"],
    ["§3--4, p.1--2~5--10kg\nWell--- so 3--5", "§3–4, p.1–2~5–10kg⏎Well— so 3–5"],
    [
      "1--2--3, 2020-01-01--2020-02-01, (i)--(iii) 5.--7. §3--§4 ",
      "1–2–3, 2020-01-01–2020-02-01, (i)–(iii) 5.–7. §3–§4 ",
    ],
    [
      "Prof.~A, J.~W.~B (z.~B. 5~km) Lemma~3 ",
      "Prof.\u00a0A, J.\u00a0W.\u00a0B (z.\u00a0B. 5\u00a0km) Lemma\u00a03 ",
    ],
    ["y~x mpg~wt y~1 lm(Sales~1) Mon~Fri 3~5 ~5 a/~user PROGRA~1 ", undefined],
    ["http://a.b/3--4 a.org/2021---report f_3--5.txt x2--3 f(a)--(b) ", undefined],
    ["git --help a--b i-- ----- 5-- ", undefined],
    ["| a | --- | --- | ", undefined],
    ["``code`` ```js 5'' f''(x) “x'' ", undefined],
  ])(
    "quotes, dashes and blanks of LaTeX are printed once they are sure to be: %s",
    (keys, shown) => {
      const typeAll = (model: EditorModel, caret: string) => {
        // The state is carried from key to key along with the caret of each result. A caret
        // counted from the keys would go wrong after the first replacement, since "---" becomes
        // one character and the line gets shorter.
        let state = stateOf(model, caret);
        for (const key of keys) {
          // insertInput throws on a line break, so that key has to go through Enter.
          const edit = key === "\n" ? enter(state) : insertRemoveOps.insertInput(key, state);
          const { editorModel, editorSelected } = edit as EditResult;
          state = stateOf(editorModel, editorSelected);
        }
        return show(state.model);
      };
      expect(typeAll(editorOf(""), "0/0")).toBe(shown ?? keys);
      // The same keys in a code section must come out untouched, whether or not the row expects a
      // replacement in text. Replacing only the first line break is enough for the expected
      // string, because no row has more than one.
      const code = typeAll(editorOf(composite("\\code-section", { code: "" })), "0/0/code/0/0");
      expect(code).toBe(`[\\code-section code:${keys.replace("\n", "⏎")}]`);
    },
  );

  test("quotes around a formula are printed, and undo gets them as typed", () => {
    const formula = composite("\\inline-math", { mathValue: "x" });
    // The text "``if " has five characters, the formula counts as one and " is'" has four, so 0/10
    // is right behind the first closing quote. The second one completes the pair, and both ends
    // are printed at once although a formula lies between them.
    const state = stateOf(editorOf(lineOf("``if ", formula, " is', b")), "0/10");
    const edit = insertRemoveOps.insertInput("'", state) as EditResult;
    expect(describeResult(edit)).toBe("“if ·[\\inline-math mathValue:x]· is”, b @ 0/9");
    // As typed, the caret would be at 0/11. Printing makes one character out of two at each end,
    // which gives the 0/9 above. The typed version is a full result with its own caret, so undo
    // can return to it.
    expect(describeResult(edit.customData?.asTyped)).toBe(
      "``if ·[\\inline-math mathValue:x]· is'', b @ 0/11",
    );
  });

  test("a dash between formulas is printed when the second one begins", () => {
    const formula = (value: string) => composite("\\inline-math", { mathValue: value });
    // The dashes stay as they are until something follows them: 0/3 is behind the formula and two
    // hyphens. The empty formula makes them one dash, so it stands at index 2 and the caret goes
    // inside it.
    const state = stateOf(editorOf(lineOf(formula("x"), "--")), "0/3");
    const edit = insertRemoveOps.insertInput(formula(""), state) as EditResult;
    expect(describeResult(edit)).toBe(
      "[\\inline-math mathValue:x]·–·[\\inline-math mathValue:] @ 0/2/mathValue/0/0",
    );
  });

  test("each use has ids and a marker of its own", () => {
    // Both uses draw on the same line object in the shortcut list. Inserting has to copy it with
    // new ids, otherwise two blocks in a document could answer to one id. The use after that shows
    // that taking out the marker has not changed the list's own line.
    const use = () => typeWith("/")(stateOf(editorOf("1"), "0/1")) as EditResult;
    const ids = [use(), use()].map(({ editorModel }) => editorModel.lines[0]?.blocks[0]?.id);
    expect(new Set(ids).size).toBe(2);
    expect(describeResult(use())).toBe("[\\frac value:1 sub1:] @ 0/0/sub1/0/0");
  });
});

describe("Enter", () => {
  const checkbox = () => composite("\\checkbox");
  // In a checklist the checkbox is the first character of its line. Enter behind "ab" at 0/3
  // therefore opens a line that already has one and puts the caret at 1/1, behind it. An item with
  // nothing but its checkbox loses it instead, which is the way out of the list.
  test.each<Case>([
    ["splits a line", editorOf("ab"), "0/1", enter, "a⏎b @ 1/0"],
    [
      "adds a row to a grid",
      editorOf(matrix()),
      "0/0/0_1/0/0",
      enter,
      "[\\matrix 0_0:a 0_1:b 1_0: 1_1:] @ 0/0/1_1/0/0",
    ],
    [
      "splits a cell of a table",
      editorOf(composite("\\table", { "0_0": "ab" }, { row: 1, column: 1 })),
      "0/0/0_0/0/1",
      enter,
      "[\\table 0_0:a⏎b] @ 0/0/0_0/1/0",
    ],
    [
      "goes on with a checklist",
      editorOf(lineOf(checkbox(), "ab")),
      "0/3",
      enter,
      "[\\checkbox]·ab⏎[\\checkbox] @ 1/1",
    ],
    [
      "leaves both items of one their checkbox",
      editorOf(lineOf(checkbox(), "ab")),
      "0/1",
      enter,
      "[\\checkbox]⏎[\\checkbox]·ab @ 1/1",
    ],
    ["ends a checklist", editorOf(lineOf(checkbox())), "0/1", enter, " @ 0/0"],
  ])("%s", (...args) => check(args));

  // With the caret at 0/0 the new line is the empty one above. The old line must remain the very
  // same object, hence toBe, so its id and numbering stay with the content. The new line takes the
  // list type but neither the skip nor the reset index, which belong to that one item.
  test("the content keeps its line, the new one its format", () => {
    const style = { listType: "order", listTypeSkip: true, listItemResetIndex: 3 } as const;
    const line = { ...lineOf("ab"), style };
    const result = insertRemoveOps.insertNewLine(stateOf(editorOf(line), "0/0"));
    const [above, below] = result?.editorModel.lines ?? [];
    expect(below).toBe(line);
    expect(above?.style).toEqual({ listType: "order" });
  });
});

describe("Backspace and Delete", () => {
  const division = composite("\\longdivision", { value: "1", r_0: "a", r_3: "b" });
  // The comparison is between strings, so the order of the fields counts: line and character
  // first, then key or keys, as in the answer of the edit.
  const atParent = (fields: object) =>
    `remove ${JSON.stringify({ lineIndex: 0, charIndex: 0, ...fields })}`;
  // At the edge of an element the edit does not remove anything but names what would have to go.
  // For row r_3 of the division that is the pair r_2 and r_3, although the model has no r_2. With
  // true as its second argument removeCurrent gives undefined in that place instead of asking.
  test.each<Case>([
    [
      "remove a whole composite",
      editorOf(lineOf("a", frac("x"), "b")),
      "0/2",
      backspace,
      "ab @ 0/1",
    ],
    ["on both sides", editorOf(lineOf("a", frac("x"), "b")), "0/1", del, "ab @ 0/1"],
    ["remove a whole character", editorOf("a🇫🇷b"), "0/2", backspace, "ab @ 0/1"],
    ["join lines", editorOf("ab", "cd"), "1/0", backspace, "abcd @ 0/2"],
    ["join lines from above", editorOf("ab", "cd"), "0/2", del, "abcd @ 0/2"],
    ["stop at the ends", editorOf("ab"), "0/0", backspace, undefined],
    [
      "empty selected cells",
      editorOf(matrix()),
      ["0/0/0_1/0/0", "0/0/0_0/0/1"],
      backspace,
      "[\\matrix 0_0: 0_1:] @ 0/0/0_0/0/0",
    ],
    ["ask for the composite", editorOf(frac("x")), "0/0/value/0/0", backspace, atParent({})],
    [
      "remove only the empty first line of a formula",
      editorOf(composite("\\math-container", { mathValue: editorOf(lineOf(), "c=d", "e") })),
      "0/0/mathValue/0/0",
      backspace,
      "[\\math-container mathValue:c=d⏎e] @ 0/0/mathValue/0/0",
    ],
    [
      "remove a sign in a formula that ends a proof in text",
      editorOf(
        composite("\\math-container", {
          mathValue: editorOf(lineOf("a", composite("\\qed")), "b"),
        }),
      ),
      "0/0/mathValue/0/1",
      del,
      "[\\math-container mathValue:a⏎b] @ 0/0/mathValue/0/1",
    ],
    [
      "remove only its empty last line",
      editorOf(composite("\\math-container", { mathValue: editorOf("a", "c=d", lineOf()) })),
      "0/0/mathValue/2/0",
      del,
      "[\\math-container mathValue:a⏎c=d] @ 0/0/mathValue/1/3",
    ],
    [
      "ask for the element",
      editorOf(composite("\\sum", { from: "x" })),
      "0/0/from/0/1",
      del,
      atParent({ key: "from" }),
    ],
    ["ask for the row", editorOf(matrix()), "0/0/0_1/0/0", backspace, atParent({ key: "0_1" })],
    [
      "ask for a step of a division",
      editorOf(division),
      "0/0/r_3/0/0",
      backspace,
      atParent({ keys: ["r_2", "r_3"] }),
    ],
    ["ask for the whole division", editorOf(division), "0/0/value/0/0", backspace, atParent({})],
    [
      "don't ask when told so",
      editorOf(frac("x")),
      "0/0/value/0/0",
      (state) => insertRemoveOps.removeCurrent(state, true),
      undefined,
    ],
  ])("%s", (...args) => check(args));
});

describe("inserting lines", () => {
  // A rule cannot share its line with text. Pasted into the middle of "ad" it splits the line and
  // leaves the caret at 2/0 before "d"; at the start it goes above the line, and an empty line is
  // used up rather than left over.
  const rule = () => lineOf(composite("\\horizontal-line"));
  test.each<Case>([
    ["within a line", editorOf("ad"), "0/1", paste(lineOf("bc")), "abcd @ 0/3"],
    [
      "over several lines",
      editorOf("ad"),
      "0/1",
      paste(lineOf("b"), lineOf("m"), lineOf("c")),
      "ab⏎m⏎cd @ 2/1",
    ],
    [
      "a block that stands alone",
      editorOf("ad"),
      "0/1",
      paste(rule()),
      "a⏎[\\horizontal-line]⏎d @ 2/0",
    ],
    [
      "above the line at its start",
      editorOf("ad"),
      "0/0",
      paste(rule()),
      "[\\horizontal-line]⏎ad @ 1/0",
    ],
    [
      "in place of an empty line",
      editorOf(lineOf()),
      "0/0",
      paste(rule()),
      "[\\horizontal-line] @ 0/1",
    ],
    [
      "as one line at a script in text",
      editorOf(composite("\\super-script", { tsuperValue: "" })),
      "0/0/tsuperValue/0/0",
      paste(lineOf("a"), lineOf("b")),
      "[\\super-script tsuperValue:a b] @ 0/0/tsuperValue/0/3",
    ],
    [
      "characters may join at the seam",
      editorOf("ab"),
      "0/1",
      paste(lineOf("\u0301c")),
      "a\u0301cb @ 0/2",
    ],
  ])("%s", (...args) => check(args));

  // The format at the caret fills in only what a pasted text does not set. "x" has no style and
  // melts into the bold red "a"; "y" becomes bold but keeps its blue, so it needs a block of its
  // own and splits the old text.
  test("inserted text takes the format it lands in and leaves the given lines alone", () => {
    const given = lineOf("x", text("y", { color: "blue" }));
    const model = editorOf(lineOf(text("ab", { isBold: true, color: "red" })));
    const result = insertRemoveOps.insertLines([given], stateOf(model, "0/1"));
    expect(result?.editorModel.lines[0]?.blocks.map(({ text, style }) => [text, style])).toEqual([
      ["ax", { isBold: true, color: "red" }],
      ["y", { isBold: true, color: "blue" }],
      ["b", { isBold: true, color: "red" }],
    ]);
    // The caller may paste the same lines again, so the merged style must go onto a copy.
    expect(given.blocks[0]?.style).toBeUndefined();
  });

  // The whole line is compared, id included. An empty line gives way to the pasted heading instead
  // of taking over its blocks, since a reference that points to the heading's id would otherwise
  // lose it.
  test("a heading that comes into an empty line stays what references know", () => {
    const heading = { ...lineOf("A"), style: { listType: "section" } } as const;
    const table = lineOf(composite("\\table", {}));
    const result = insertRemoveOps.insertLines(
      [heading, table],
      stateOf(editorOf(lineOf()), "0/0"),
    );
    expect(result?.editorModel.lines[0]).toEqual(heading);
  });

  // The last pasted line normally joins the text behind the caret, as "c" and "d" do in "ab⏎m⏎cd".
  // Here that would pull "B" into the plain line "a" and cost it its heading, so "B" keeps a line
  // of its own.
  test("a section that comes in front of a heading leaves that a heading", () => {
    const heading = { ...lineOf("A"), style: { listType: "section" } } as const;
    const state = stateOf(editorOf({ ...lineOf("B"), style: heading.style }), "0/0");
    const result = insertRemoveOps.insertLines([heading, lineOf("a")], state);
    expect(
      result?.editorModel.lines.map(({ blocks, style }) => [blocks[0]?.text, style?.listType]),
    ).toEqual([
      ["A", "section"],
      ["a", undefined],
      ["B", "section"],
    ]);
  });

  test("copied cells go over cells, from the top left one on", () => {
    // isTabularCellsSelected is what makes the matrix count as a set of cells; it is not put into
    // the cell as a nested matrix. Two rows starting at 0_1 need one row more than the target has,
    // so the grid grows: "x" goes to 0_1, "y" to 1_1, and the new 1_0 stays empty.
    const envelope = {
      isTextMode: false,
      isTabularCellsSelected: true,
      isPureText: false,
      lines: [lineOf(composite("\\matrix", { "0_0": "x", "1_0": "y" }, { row: 2, column: 1 }))],
    };
    const state = stateOf(inMath(matrix()), "0/0/mathValue/0/0/0_1/0/1");
    const result = insertRemoveOps.insertLines(envelope.lines, state, envelope);
    expect(describeResult(result)).toBe(
      "[\\inline-math mathValue:[\\matrix 0_0:a 0_1:x 1_0: 1_1:y]] @ 0/0/mathValue/0/0/0_1/0/0",
    );
  });

  const marker = (style?: BlockStyle) => composite("\\cursor-placement", {}, { style });
  test.each([
    [
      "a styled marker is selected",
      [lineOf("a", marker({ isBold: true }), "b")],
      "0/0",
      "a· ·bxy @ 0/1 to 0/2",
    ],
    [
      "a marker in an element",
      [lineOf(composite("\\frac", { value: "1", sub1: editorOf(lineOf("n", marker())) }))],
      "0/1",
      "x·[\\frac value:1 sub1:n]·y @ 0/1/sub1/0/1",
    ],
    ["a marker on a later line", [lineOf("a"), lineOf("b", marker(), "c")], "0/2", "xya⏎bc @ 1/1"],
    [
      "below the caret's line",
      [lineOf(composite("\\theorem", { theorem: editorOf(marker()) }))],
      "0/1",
      "x⏎[\\theorem theorem:]⏎y @ 1/0/theorem/0/0",
    ],
  ])("%s", (_name, lines, caret, expected) => {
    // The marker is taken out beforehand and its place is known only within the new lines.
    // insertAround has to move that place to where the lines end up: in "xy" at 0/1 a fraction
    // makes it start with 0/1, while a theorem, which needs its own line, makes it start with 1/0.
    const marked = cursorPlacement.processCursorReplacement(lines);
    const result = insertRemoveOps.insertAround(stateOf(editorOf("xy"), caret), () => marked);
    expect(describeResult(result)).toBe(expected);
  });
});

test.each([
  ["an empty line", lineOf(), "0/0", { listType: "section" }],
  [
    "an empty line of justified text",
    { ...lineOf(), style: { align: "justify" as const } },
    "0/0",
    { align: "justify", listType: "section" },
  ],
  ["the end of a sentence", lineOf("As in "), "0/6", undefined],
])("a heading pasted at %s", (_place, line, caret, style) => {
  // An empty line becomes the heading and adds the list type to the alignment it already has. A
  // line with words keeps its own format, so the title just continues the sentence.
  const result = paste(heading("Title"))(stateOf(editorOf(line), caret)) as EditResult;
  expect(result.editorModel.lines[0]?.style).toEqual(style);
});

test("a section that is moved keeps its heading, and so does the one that it comes to stand above", () => {
  const section = (id: string): LineModel[] => [
    { id, blocks: [text(id)], style: { listType: "section" } },
    { id: `${id} text`, blocks: [text(`about ${id}`)] },
  ];
  const [alpha = [], beta = [], gamma = []] = ["Alpha", "Beta", "Gamma"].map(section);
  const model = editorOf(...alpha, ...beta, ...gamma, lineOf(text("end")));
  const selected = stateOf(model, "4/0", "6/0");
  const cut = insertRemoveOps.getSelectionData(selected);
  const rest = insertRemoveOps.removeSelection(selected)?.editorModel as EditorModel;
  const moved = insertRemoveOps.insertLines(cut, stateOf(rest, "2/0"))?.editorModel;
  expect(moved?.lines.slice(0, 6)).toEqual([...alpha, ...gamma, ...beta]);
});

test("whole lines keep their format beside a bold one; a piece and a plain text take that", () => {
  const state = stateOf(editorOf(lineOf(text("Title", { isBold: true }))), "0/0");
  const isBold = (edit: EditResult | undefined) =>
    edit?.editorModel.lines.map(({ blocks }) => blocks[0]?.style?.isBold ?? false);
  // The empty second line stands for a break behind "a", which makes "a" a whole line with a
  // format of its own. Without it "a" is a piece that merges into the bold title, and with
  // isPureText it has no format to keep.
  const lines = [lineOf("a"), lineOf()];
  expect(isBold(insertRemoveOps.insertLines(lines, state))).toEqual([false, true]);
  expect(isBold(insertRemoveOps.insertLines([lineOf("a")], state))).toEqual([true]);
  const plain = { lines, isPureText: true, isTextMode: true, isTabularCellsSelected: false };
  expect(isBold(insertRemoveOps.insertLines(lines, state, plain))).toEqual([true, true]);
});

test("plain text behind the words of an item goes on with its list, what was copied as it was", () => {
  const item: LineModel = { ...lineOf("two"), style: { listType: "order", listItemResetIndex: 3 } };
  const lines = [lineOf("a"), lineOf("b")];
  // Hides the helper of the same name within this test. The first line always merges into the
  // item, so only the second one tells the two apart: plain text goes on with the list but without
  // the reset index, which would start the numbering again.
  const paste = (isPureText: boolean) => {
    const copied = { lines, isPureText, isTextMode: true, isTabularCellsSelected: false };
    const result = insertRemoveOps.insertLines(lines, stateOf(editorOf(item), "0/3"), copied);
    return result?.editorModel.lines.map(({ style }) => style);
  };
  expect(paste(true)).toEqual([item.style, { listType: "order" }]);
  expect(paste(false)).toEqual([item.style, undefined]);
});

describe("behind a bold word", () => {
  const model = editorOf(lineOf(text("a ", { isBold: true }), "b"));
  const added = lineOf("c");
  const isLastBold = (edit: EditResult | undefined) =>
    edit?.editorModel.lines[0]?.blocks.at(-1)?.style?.isBold ?? false;

  test("a replaced or enclosed plain word stays plain", () => {
    // Only "b" is selected, with the bold "a " directly on its left. The format must come from the
    // replaced word, even though the caret position taken alone would give bold.
    const state = stateOf(model, "0/3", "0/2");
    const enclose = (lines: readonly LineModel[]) => ({ lines });
    expect(isLastBold(insertRemoveOps.replaceLines(state, true, [added]))).toBe(false);
    expect(isLastBold(insertRemoveOps.insertAround(state, enclose))).toBe(false);
  });

  // A chosen style whose isBold key is present but undefined says that bold was switched off. That
  // is different from no chosen style at all, which lets the bold text go on.
  test.each([
    ["goes on in its format", undefined, true],
    ["but for what was chosen", { isBold: undefined }, false],
  ])("new content %s", (_how, chosenStyle, expected) => {
    const state = stateOf(editorOf(lineOf(text("a ", { isBold: true }))), "0/2", undefined, {
      chosenStyle,
    });
    const plain = {
      lines: [added],
      isPureText: true,
      isTextMode: true,
      isTabularCellsSelected: false,
    };
    expect(isLastBold(insertRemoveOps.insertLines([added], state, plain))).toBe(expected);
    expect(isLastBold(insertRemoveOps.insertAround(state, () => ({ lines: [added] })))).toBe(
      expected,
    );
  });
});

test("LaTeX source that is deleted as a whole takes its block along", () => {
  const model = editorOf(lineOf("a", composite("\\raw-latex", { rawLatexValue: "bc" })));
  // Removes the source from its start up to the given character. A first step of one leaves "c" in
  // its block; at two nothing would be left, and the block goes instead of staying empty.
  const removeTo = (end: string) =>
    show(
      (del(stateOf(model, `0/1/rawLatexValue/0/${end}`, "0/1/rawLatexValue/0/0")) as EditResult)
        .editorModel,
    );
  expect([removeTo("1"), removeTo("2")]).toEqual(["a·[\\raw-latex rawLatexValue:c]", "a"]);
});

test("joined rows keep a number, which references know", () => {
  // A tagId is what a reference points to, so it should outlast the joining of its row. The lower
  // number moves up when the upper row has none; if both have one, the upper stays. Removing a
  // selection across the break follows the same rule.
  const numbered = (id: string) =>
    ({ ...lineOf("b"), tagInfo: { type: "auto", tagId: id } }) as const;
  const tagOf = (model: EditorModel) =>
    (backspace(stateOf(model, "1/0")) as EditResult).editorModel.lines[0]?.tagInfo?.tagId;
  expect(tagOf(editorOf("a", numbered("lower")))).toBe("lower");
  expect(tagOf(editorOf(numbered("upper"), numbered("lower")))).toBe("upper");
  const selected = stateOf(editorOf("ab", numbered("lower")), "0/1", "1/0");
  const rest = insertRemoveOps.removeSelection(selected)?.editorModel;
  expect(rest?.lines[0]?.tagInfo?.tagId).toBe("lower");
});

test("an empty line that is joined with the one below leaves that one as it was", () => {
  const heading = { id: "h", blocks: [text("Title")], style: { listType: "section" } } as const;
  const model = editorOf(lineOf(), heading);
  // For an array toMatchObject also compares the length, so this asks for exactly one remaining
  // line, with the id and the style of the heading. The empty line has to go as a whole; joining
  // the heading into it would lose both.
  expect(del(stateOf(model, "0/0"))).toMatchObject({ editorModel: { lines: [heading] } });
  expect(backspace(stateOf(model, "1/0"))).toMatchObject({ editorModel: { lines: [heading] } });
});

test("Tab in code moves the selected lines and both ends of the selection", () => {
  const code = editorOf(composite("\\code-section", { code: editorOf("a", "  b", lineOf()) }));
  // The selection reaches from 0/1 to 1/3, so the empty third line stays as it is. Each shifted
  // line gets two blanks and each end moves with its own line, to 0/3 and 1/5. Backwards "a" has
  // no blanks to give and its end stays at 0/1, while the end in "  b" goes from 3 to 1.
  const ends = ["0/0/code/1/3", "0/0/code/0/1"] as const;
  const shifted = insertRemoveOps.insertTabForCodeSection(stateOf(code, ...ends), false);
  expect(describeResult(shifted)).toBe(
    "[\\code-section code:  a⏎    b⏎] @ 0/0/code/1/5 to 0/0/code/0/3",
  );
  const back = insertRemoveOps.insertTabForCodeSection(stateOf(code, ...ends), true);
  expect(describeResult(back)).toBe("[\\code-section code:a⏎b⏎] @ 0/0/code/1/1 to 0/0/code/0/1");
});

function shortcut(
  sequence: string,
  line: LineModel,
  startAtLineOrWhiteSpace = false,
): InputShortcut {
  // Text and formulas get the same line, so differences between the two modes in the cases come
  // from the edit and not from the shortcut.
  return {
    id: sequence,
    shortcut: { type: "char-sequence", sequence, startAtLineOrWhiteSpace },
    textModeLine: line,
    mathModeLine: line,
  };
}

function createMatcher(shortcuts: readonly InputShortcut[]): ShortcutMatcher {
  const find = (before: string) => {
    // Looks for a sequence at the end of the text up to and including the new character. The
    // deleted count is the length of the whole sequence, typed character included, even though
    // that one is not in the model yet.
    const data = shortcuts.find(({ shortcut: { sequence } }) => before.endsWith(sequence));
    const blocks = data?.textModeLine?.blocks ?? [];
    // A single block without a type is plain text, and its length is what will be inserted, nine
    // for "Institute". Any other line reports a fixed 3 that is not measured from its blocks.
    const isPlain = blocks.length === 1 && !blocks[0]?.type;
    const count = isPlain ? (blocks[0]?.text.length ?? 0) : 3;
    return (
      data && {
        data,
        replacementInfo: {
          deletedCount: data.shortcut.sequence.length,
          textModeInsertedCount: count,
          mathModeInsertedCount: count,
          singleTextModeTextOnly: isPlain,
          singleMathModeTextOnly: isPlain,
        },
      }
    );
  };
  return {
    // The text may go on behind the caret, so it is cut at the offset before the typed character
    // is added. For "a-b" with ">" typed at 2 that gives "a->", and the "b" is not seen.
    matchSequenceByInsertedOneChar: (sequence, typed, offset) =>
      find(sequence.substring(0, offset) + typed),
    matchSequence: (before, composed) => find(before.substring(0) + composed.substring(0)),
  };
}

// The second line belongs to the first by its listTypeSkip. Joined with "two" it would turn that
// item into a continuation without a number, so "two" stays on its own line, with the caret before
// it at 2/0.
test("an item of several lines stays whole in front of another one", () => {
  const style = { listType: "order" } as const;
  const item = [
    { ...lineOf("one"), style },
    { ...lineOf("rest"), style: { ...style, listTypeSkip: true } },
  ];
  const two = { ...lineOf("two"), style };
  const result = insertRemoveOps.insertLines(item, stateOf(editorOf(two), "0/0"));
  expect(describeResult(result)).toBe("one⏎rest⏎two @ 2/0");
  expect(result?.editorModel.lines.map((line) => line.style?.listTypeSkip)).toEqual([
    undefined,
    true,
    undefined,
  ]);
});

test("whatever is cut and pasted at once comes back as it was", () => {
  const display = (value: string) =>
    composite("\\math-container", { mathValue: value }, { displayMode: true });
  const styled = (line: LineModel, listType: "section" | "unorder") => ({
    ...line,
    style: { listType },
  });
  // Mixes what has rules of its own at a seam: styled text, display formulas, a table, an empty
  // line, bullets, a heading and a numbered item with a reset. The neighbours matter as much as
  // the lines, since a selection may begin in one kind and end in another.
  const model = editorOf(
    lineOf("ab", text("cd", { isBold: true }), "ef"),
    lineOf(display("x")),
    lineOf("gh"),
    lineOf(composite("\\table", { "0_0": "1", "0_1": "2" }, { row: 1, column: 2 })),
    lineOf(display("y")),
    lineOf(),
    styled(lineOf("item"), "unorder"),
    styled(lineOf(frac("a", "b"), "second"), "unorder"),
    styled(lineOf("Title"), "section"),
    { ...lineOf("four"), style: { listType: "order", listItemResetIndex: 3 } },
    { ...lineOf("five"), style: { listType: "order" } },
  );
  // A line of n characters has n + 1 places for the caret, so even the empty line gives one. With
  // each composite counted as one character this makes 46 places.
  const places = model.lines.flatMap(({ blocks }, lineIndex) =>
    Array.from({ length: modelQueries.getTotalChar(blocks) + 1 }, (_, charIndex) => ({
      lineIndex,
      charIndex,
    })),
  );
  // Ids are left out because what is pasted may get new ones; everything else has to match.
  const plain = ({ lines }: EditorModel) =>
    JSON.stringify(lines, (key, value) => (key === "id" ? undefined : value));
  // Pairs each place with the later ones, which covers every selection that is not empty exactly
  // once. Differences are collected instead of asserted one by one, so a failure lists all the
  // affected selections with what came out.
  const changed = places.flatMap((from, index) =>
    places.slice(index + 1).flatMap((to) => {
      const state = stateOf(model, to, from);
      const cut = insertRemoveOps.getSelectionData(state);
      const rest = insertRemoveOps.removeSelection(state) as EditResult;
      // The paste goes to the caret that the cut has left. A cut is the one case where lines and
      // remainder belong together, which ownsRest tells, and isFromLineStart says whether the
      // first line was taken from its beginning or is only the rest of one.
      const pasted = insertRemoveOps.insertLines(
        cut,
        stateOf(rest.editorModel, rest.editorSelected),
        {
          lines: cut,
          isTextMode: true,
          isPureText: false,
          isTabularCellsSelected: false,
          ownsRest: true,
          isFromLineStart: from.charIndex === 0,
        },
      );
      // If the paste has no result, the shortened document is compared, so missing content counts
      // as a difference.
      const result = pasted?.editorModel ?? rest.editorModel;
      const isSame = plain(result) === plain(model);
      return isSame ? [] : [`${pathOf(from)} to ${pathOf(to)}: ${show(result)}`];
    }),
  );
  expect(changed).toEqual([]);
});

test("lines below a proof are taken away without its sign", () => {
  const model = editorOf(lineOf("clear", composite("\\qed")), "next", "last");
  // The selection starts at 0/5, between "clear" and the sign that ends the proof, and reaches to
  // the end of "next". The sign lies inside it but stays with its proof: only the line below goes,
  // and the caret is put behind the sign at 0/6.
  const state = stateOf(model, "1/4", "0/5");
  const rest = insertRemoveOps.removeSelection(state);
  expect(describeResult(rest)).toBe("clear·[\\qed]⏎last @ 0/6");
  // Reads from the same state after the removal, which works only because the edit returns a new
  // model and leaves the old one alone.
  const taken = insertRemoveOps.getSelectionData(state);
  expect(taken.flatMap(({ blocks }) => blocks.map(({ text }) => text))).toEqual(["next"]);
});

test.each(["section", "unorder"] as const)(
  "the break behind a line of a %s brings no other",
  (listType) => {
    const first = { ...lineOf("first"), style: { listType } };
    // The selection is the break behind "first" and the word "moved", so the copied lines start
    // with the empty rest of a list line. Pasted before "last", that rest becomes an empty line
    // and "moved" joins "last". The empty line must not bring the list type along, or a second
    // heading or bullet would appear.
    const state = stateOf(editorOf(first, lineOf("moved"), lineOf("last")), "1/5", "0/5");
    const lines = insertRemoveOps.getSelectionData(state);
    const rest = insertRemoveOps.removeSelection(state) as EditResult;
    const pasted = insertRemoveOps.insertLines(lines, stateOf(rest.editorModel, "1/0"), {
      lines,
      isTextMode: true,
      isPureText: false,
      isTabularCellsSelected: false,
      isFromLineStart: false,
    });
    expect(describeResult(pasted)).toBe("first⏎⏎movedlast @ 2/5");
    expect(pasted?.editorModel.lines.map(({ style }) => style?.listType)).toEqual([
      listType,
      undefined,
      undefined,
    ]);
  },
);
