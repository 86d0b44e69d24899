/*
 * Types into a mounted editor through real key presses, synthetic events and input method
 * commands, and compares the resulting document in a compact text form. Most tests are tables of a
 * description, the keys and the expected text, run by one short body that mounts an editor, types
 * and reads the model back. Where a result can come after the keys have been handled, the text is
 * polled instead of read once. The editor is mounted anew for each case and unmounted afterwards,
 * so carets, undo steps and pending input don't carry over.
 */
import { afterEach, describe, expect, test } from "vitest";
import { cdp, userEvent } from "vitest/browser";
import type { MathEditor } from "../editor-view/editor/MathEditor.tsx";
import { modelFactory } from "../model/records/modelFactory.ts";
import type { Block, CursorRoute, EditorModel } from "../model/records/types.ts";
import {
  composite,
  enter,
  line,
  mountEditor,
  mountLines,
  readText,
  typeWithoutPause,
  unmountEditor,
} from "./mountedEditor.tsx";

afterEach(() => unmountEditor());

/**
 * The form is the command's name with one pair of braces per part, and a line break between lines.
 * For x^2 in a formula it gives \inline-math{x\power{2}}.
 */
const textOf = (editor: MathEditor) => readText(editor.getModel());
const edit = (content?: string | Block, selected?: CursorRoute) =>
  mountEditor({ model: modelFactory.createEditorWith(content), selected });
/**
 * Starts with the caret at the front of the formula's content, so a test that wants to type behind
 * given content has to move first.
 */
const formula = (content?: string | Block) =>
  edit(composite("\\inline-math", content ? { mathValue: content } : {}), enter(["mathValue"]));

/**
 * Only the second cell is given; the first is empty and reads as the leading {} in the expected
 * texts.
 */
const fractionInCell = () =>
  composite("\\table", {
    "0_1": composite("\\inline-math", { mathValue: composite("\\frac") }),
  });
const makeHeading = "{Control>}{Alt>}1{/Alt}{/Control}";
/**
 * The route names one part per level: the cell, the formula in it, and the numerator of its
 * fraction.
 */
const numerator = enter(["0_1", "mathValue", "value"]);

describe("typing", () => {
  // The letters repeat after 11, so neighbours differ and a lost, doubled or swapped key changes
  // the text.
  const letters = Array.from({ length: 200 }, (_, index) => "abcdefghijk"[index % 11]).join("");

  test.each([
    ["on a line", undefined, undefined, letters],
    [
      "in a fraction in a table cell",
      fractionInCell(),
      numerator,
      `\\table{}{\\inline-math{\\frac{${letters}}{}}}`,
    ],
  ])("200 keys without a pause arrive in order %s", async (_place, block, route, expected) => {
    const editor = await edit(block, route);
    await userEvent.keyboard(letters);
    expect(textOf(editor)).toBe(expected);
    // The page is checked as well as the model, since either could lag behind or lose letters by
    // itself.
    expect(document.querySelector("math-type")?.textContent).toContain(letters);
  });

  test("keys that need the caret wait for it, and all others behind them", async () => {
    const editor = await edit();
    const input = editor.getHiddenInput() as HTMLTextAreaElement;
    // Enters text as the browser would, by filling the hidden input and sending the event, but
    // without giving the editor time in between.
    const type = (text: string) => {
      input.value = text;
      input.dispatchEvent(new InputEvent("input", { bubbles: true }));
    };
    const left = { key: "ArrowLeft", keyCode: 37, bubbles: true, cancelable: true };
    // All five events are sent without a pause. The arrow puts the caret between a and d, so b and
    // c must wait for it: handled too early, they would give adbc instead of abcd.
    for (const letter of "ad") type(letter);
    input.dispatchEvent(new KeyboardEvent("keydown", left));
    for (const letter of "bc") type(letter);
    await expect.poll(() => textOf(editor)).toBe("abcd");
  });

  // With text in the line below the picture a new line goes in between; an empty line there is
  // used as it is.
  test.each([
    ["a new line below", "below", "\n\\image-container\nnext\nbelow"],
    ["the empty line below", undefined, "\n\\image-container\nnext"],
  ])("behind a selected picture goes to %s", async (_place, text, expected) => {
    const lines = [
      modelFactory.createEmptyLine(),
      modelFactory.createLineFromBlock(composite("\\image-container")),
      text ? modelFactory.createPureTextLine(text) : modelFactory.createEmptyLine(),
    ];
    const model = { ...modelFactory.createEmptyEditor(), lines };
    const selected = { lineIndex: 1, charIndex: 0, controlled: true };
    const editor = await mountEditor({ model, selected });
    await userEvent.keyboard("next");
    await expect.poll(() => textOf(editor)).toBe(expected);
  });

  test("a letter typed with AltGr is a letter, also where it comes as Ctrl and Alt", async () => {
    const editor = await edit("mail", enter([], 4));
    const input = editor.getHiddenInput() as HTMLTextAreaElement;
    const key = { key: "@", keyCode: 81, ctrlKey: true, altKey: true, modifierAltGraph: true };
    // Code 65 is the A key, so with Ctrl and Alt set this could be taken for the shortcut that
    // selects all.
    const selectAll = { ...key, key: "ą", keyCode: 65, bubbles: true, cancelable: true };
    // dispatchEvent returns false if a listener prevents the default. True means the key was left
    // to the browser, which can then enter the letter.
    expect(input.dispatchEvent(new KeyboardEvent("keydown", selectAll))).toBe(true);
    expect(editor.getEditState().extendedMainSelected).toBeUndefined();
  });
});

// The first two texts mix right-to-left and left-to-right words, so the visual edge and the
// logical end of the line differ. The signs typed after each key must enclose the text in logical
// order.
test.each(["مرحبا Anna", "Anna مرحبا", "one two"])(
  "Home and End lead to the ends of %s",
  async (text) => {
    const editor = await edit(text, enter([], 3));
    await userEvent.keyboard("{End}>{Home}<");
    expect(textOf(editor)).toBe(`<${text}>`);
  },
);

// The final x shows where the caret ended up. Another key in between starts the count anew: in
// {End}y{End} the second End stays in the formula. With Shift the caret doesn't leave the formula
// either, so in the last case Shift and Home select its whole content and x replaces it.
test.each([
  ["{End}{End}{End}", "a \\inline-math{bc\\index{m}} dx"],
  ["{Home}{Home}{Home}", "xa \\inline-math{bc\\index{m}} d"],
  ["{ArrowLeft}{End}{End}", "a \\inline-math{bc\\index{m}x} d"],
  ["{End}y{End}", "a \\inline-math{bc\\index{m}yx} d"],
  ["{Shift>}{End}{End}{End}{/Shift}", "a \\inline-math{bc\\index{m}x} d"],
  ["{End}{Shift>}{Home}{Home}{/Shift}", "a \\inline-math{x} d"],
])(
  "pressed again without Shift, Home and End lead out of an index and its formula: %s",
  async (keys, expected) => {
    const editor = await edit("a  d", enter([], 2));
    // The dollar opens a formula between the two blanks, and _m gives it an index, so the keys
    // start two levels deep.
    await userEvent.keyboard(`$bc_m${keys}x`);
    await expect.poll(() => textOf(editor)).toBe(expected);
  },
);

describe("in mathematics", () => {
  // A script holds what can be read as one unit and then lets the next character out. In
  // y_12^2.5.z the number takes one decimal point, and the second ends it. The power is written
  // before the index, whichever was typed first, and moving the caret also ends a number.
  test.each([
    ["a script takes one character", "x^2y", "x\\power{2}y"],
    ["and a sign before it", "x^-1y", "x\\power{-1}y"],
    ["or a number", "x^10+y_12^2.5.z^.5", "x\\power{10}+y\\power-index{2.5}{12}.z\\power{.5}"],
    ["or what its bracket holds", "e^-(x^2/(2a))+1", "e\\power{-(x\\power{2}/(2a))}+1"],
    ["or what its braces hold", "a_{{i1}^{{2^{{n}}b", "a\\power-index{2\\power{n}}{i1}b"],
    [
      "and the power of a power",
      "e^-x^2y^a^(b+1)^3c",
      "e\\power{-x\\power{2}}y\\power{a\\power{(b+1)\\power{3}}}c",
    ],
    ["or the index of an index", "a_n_12^3b", "a\\power-index{3}{n\\index{12}}b"],
    ["Backspace takes the last digit", "x^12{Backspace}34y", "x\\power{134}y"],
    ["a digit typed later isn't part of it", "x^1{ArrowLeft}{ArrowRight}0", "x\\power{1}0"],
    ["brackets become delimiters", "(a)", "(a)"],
    ["a bracket goes around what is selected", "ab{Shift>}{ArrowLeft}{/Shift}(c", "a(b)c"],
  ])("%s", async (_name, keys, expected) => {
    const editor = await formula();
    await userEvent.keyboard(keys);
    expect(textOf(editor)).toBe(`\\inline-math{${expected}}`);
  });

  // What ^ opens is in the first pair of braces and what _ opens in the second, so _0^1 reads as
  // {1}{0}. A limit goes on through equations and open brackets. A blank, Tab or a move of the
  // caret ends it, and \max, which has no limits, gets an index instead.
  test.each([
    ["both limits", "\\int", "_0^1x^2", "\\int{1}{0}x\\power{2}"],
    ["in the other order", "\\int", "^10_-∞x", "\\int{10}{-∞}x"],
    ["what belongs there, whichever is open", "\\bigcup", "_i=1^10A", "\\bigcup{10}{i=1}A"],
    ["nothing behind a blank", "\\int", "_0 ^1 2x", "\\int{1}{0}2x"],
    ["nor with a sign", "\\int", "_0^1 -x", "\\int{1}{0}-x"],
    ["what an equation holds", "\\sum", "_k = 1^n-1 a_k", "\\sum{n-1}{k=1}a\\index{k}"],
    ["a mended letter", "\\sum", "_j{Backspace}k=1^n", "\\sum{n}{k=1}"],
    ["brackets and bars", "\\int", "_|z|=(a+b)c", "\\int{}{|z|=(a+b)}c"],
    ["what braces hold", "\\sum", "_{{i j^2}^{{n}a", "\\sum{n}{ij\\power{2}}a"],
    ["a power below a word", "\\lim", "_x→0^+f", "\\lim{x→0\\power{+}}f"],
    ["a number in that", "\\lim", "_n→2^10f", "\\lim{n→2\\power{10}}f"],
    ["what a word's index holds", "\\max", "_(x,y)∈A f", "\\max\\index{(x,y)∈A}f"],
    ["what replaces a deleted one", "\\lim", "_2{Backspace}{Backspace}{Backspace}_5", "\\lim{}{5}"],
    ["nothing behind a Tab", "\\sum", "_k=1^n{Tab}2", "\\sum{n}{k=1}2"],
    ["nothing once the caret has left", "\\sum", "_k{ArrowRight}=1", "\\sum{}{k}=1"],
  ])("a limit takes %s", async (_name, command, keys, expected) => {
    const editor = await formula(composite(command));
    // The caret starts in front of the command and has to pass that point before the limits can be
    // typed.
    await userEvent.keyboard(`{ArrowRight}${keys}`);
    expect(textOf(editor)).toBe(`\\inline-math{${expected}}`);
  });

  test.each([
    ["\\binom", "0_0"],
    ["\\fracslashed", "value"],
    ["\\prescript", "powerValue"],
    ["\\bra\\ket", "value"],
    ["\\int", "from"],
  ])("Tab goes through the parts of %s and leaves it", async (command, first) => {
    // The limits are given as empty parts here so that Tab has two stops, as in the other
    // commands.
    const block = composite(command, command === "\\int" ? { from: "", to: "" } : {});
    const content = composite("\\inline-math", { mathValue: block });
    const editor = await edit(content, enter(["mathValue", first]));
    // The 3 has to end up behind the block: the second Tab leaves it instead of going back to the
    // first part.
    await userEvent.keyboard("1{Tab}2{Tab}3");
    expect(textOf(editor)).toBe(`\\inline-math{${block.text}{1}{2}3}`);
  });

  test("a script that the caret has left takes nothing more and throws nobody out", async () => {
    const editor = await formula(composite("\\frac", { value: "nn", sub1: "m" }));
    await userEvent.keyboard("^");
    const letters = document.querySelectorAll(".fraction block, compositeblock block");
    // Looks for the element by its text, as the selector also matches the denominator and the
    // empty script.
    const target = [...letters].find((block) => block.textContent === "nn") as HTMLElement;
    // A click close to the left edge puts the caret before nn, so the typed letters must come
    // first: abnn. The script opened by ^ stays empty, and the second letter must land beside the
    // first.
    await userEvent.click(target, { position: { x: 1, y: 3 } });
    await userEvent.keyboard("ab");
    expect(textOf(editor)).toBe("\\inline-math{\\power{}\\frac{abnn}{m}}");
  });

  test("Backspace marks a fraction first, and any other key lets it off", async () => {
    const editor = await formula(composite("\\frac", { value: "n", sub1: "m" }));
    // The first Backspace behind a fraction only marks it for deletion. Moving away and back
    // clears the mark, so two more presses are needed below: one to mark and one to delete.
    await userEvent.keyboard("{ArrowRight}{Backspace}");
    expect(editor.getEditState().confirmDeleted).toBeTruthy();
    await userEvent.keyboard("{ArrowRight}{ArrowLeft}");
    expect(editor.getEditState().confirmDeleted).toBeFalsy();
    await userEvent.keyboard("{Backspace}{Backspace}");
    expect(textOf(editor)).toBe("\\inline-math{}");
  });
});

test("a command and the sign that ended its name are two steps to undo", async () => {
  const editor = await edit(
    composite("\\inline-math", { mathValue: "a" }),
    enter(["mathValue"], 1),
  );
  // The plus ends the name of the command and is also a character of its own. The first undo takes
  // only the plus, the second the whole symbol, without going back through the letters of its
  // name.
  await typeWithoutPause([..."\\alpha+"]);
  await expect.poll(() => textOf(editor)).toBe("\\inline-math{a𝛼+}");
  await userEvent.keyboard("{Control>}z{/Control}");
  expect(textOf(editor)).toBe("\\inline-math{a𝛼}");
  await userEvent.keyboard("{Control>}z{/Control}");
  expect(textOf(editor)).toBe("\\inline-math{a}");
});

test("undo and redo give each state back exactly, with its caret", async () => {
  const editor = await edit(fractionInCell(), numerator);
  // Takes the model and both ends of the selection, so a step that restores the text but misplaces
  // the caret is noticed.
  const read = () => {
    const { mainModel, mainSelected, extendedMainSelected } = editor.getEditState();
    return { mainModel, mainSelected, extendedMainSelected };
  };
  const states = [read()];
  for (const key of ["a", "b", "{Shift>}{ArrowLeft}{/Shift}", "c", "{Backspace}", "d"]) {
    await userEvent.keyboard(key);
    // A moved caret takes the place of the state that it moved in.
    const isSameModel = read().mainModel === states.at(-1)?.mainModel;
    // With -1 the last state is replaced, with the length a new one is added. The keys below thus
    // give six states for seven readings: empty, a, ab with its selection, ac, a and ad.
    states.splice(isSameModel ? -1 : states.length, 1, read());
  }
  expect(textOf(editor)).toBe("\\table{}{\\inline-math{\\frac{ad}{}}}");
  // The last state is the current one, so going back starts with the one before it.
  for (const state of states.slice(0, -1).reverse()) {
    await userEvent.keyboard("{Control>}z{/Control}");
    expect(read()).toEqual(state);
  }
  for (const state of states.slice(1)) {
    await userEvent.keyboard("{Control>}y{/Control}");
    // Redo is compared by its model alone; the caret isn't checked on the way forward.
    expect(read().mainModel).toEqual(state.mainModel);
  }
});

describe("an input method", () => {
  // Sends the composition through the browser's DevTools protocol, because synthetic keyboard
  // events don't start a real one. Each call replaces the text composed so far and puts the caret
  // at its end.
  const compose = (text: string) =>
    cdp().send("Input.imeSetComposition", {
      text,
      selectionStart: text.length,
      selectionEnd: text.length,
    });

  test("replaces what it has composed with each update", async () => {
    const editor = await edit("ab", enter([], 1));
    for (const text of ["n", "ni", "你", "你ha", "你好"]) {
      await compose(text);
      expect(textOf(editor)).toBe(`a${text}b`);
    }
    // Commits a text other than the one last composed: it has to replace 你好, not follow it.
    await cdp().send("Input.insertText", { text: "你们" });
    await userEvent.keyboard("c");
    expect(textOf(editor)).toBe("a你们cb");
  });

  test("leaves no half-written word to undo", async () => {
    const editor = await edit("a", enter([], 1));
    for (const text of ["n", "ni", "ni hao"]) await compose(text);
    await cdp().send("Input.insertText", { text: "你好" });
    // The empty text at the end cancels this second composition, which mustn't leave a step of its
    // own. A single undo therefore takes back the committed word.
    for (const text of ["s", "sh", ""]) await compose(text);
    await userEvent.keyboard("{Control>}z{/Control}");
    expect(textOf(editor)).toBe("a");
    await userEvent.keyboard("{Control>}y{/Control}");
    expect(textOf(editor)).toBe("a你好");
  });

  test("has its signs replaced, and undo gives them back", async () => {
    const editor = await edit("a", enter([], 1));
    // The arrow is put in while the composition is still open. The first undo gives back the typed
    // signs, the second removes the whole composition.
    for (const text of ["b", "b-", "b->"]) await compose(text);
    expect(textOf(editor)).toBe("ab→");
    await userEvent.keyboard("{Control>}z{/Control}");
    await expect.poll(() => textOf(editor)).toBe("ab->");
    await userEvent.keyboard("{Control>}z{/Control}");
    await expect.poll(() => textOf(editor)).toBe("a");
  });

  test("ends when its text leaves a script", async () => {
    const editor = await formula();
    await userEvent.keyboard("x^");
    await compose("é");
    // The script takes one character, so y belongs behind it. The composition has to end there, or
    // its text could be written again in the new place.
    await userEvent.keyboard("y");
    expect(textOf(editor)).toBe("\\inline-math{x\\power{é}y}");
  });
});

describe("in text", () => {
  // Within a formula, this adds a line to it, where Enter alone can end it.
  const newLine = "{Shift>}{Enter}{/Shift}";
  const shift = (key: string) => `{Control>}{Shift>}${key}{/Shift}{/Control}`;

  // The same signs can mean different things: 5+-2 becomes 5±2, but Na+-Ion keeps both. In the
  // cases with several word deletions, the presses have to take the formula and the line break as
  // well as the words. The arrow and ± are put in while typing, so no closing key is needed.
  test.each([
    ["a dollar opens a formula", "a$x^2{ArrowRight}b", "a\\inline-math{x\\power{2}}b"],
    [
      "Enter splits a line and Backspace joins it",
      "ab{ArrowLeft}{Enter}c{Enter}{Backspace}",
      "a\ncb",
    ],
    ["words are removed as a whole", "one two three{Control>}{Backspace}{/Control}", "one two "],
    [
      "also before a formula and a line",
      "one{Enter}two $x{ArrowRight} b{Control>}{Backspace}{Backspace}{Backspace}{Backspace}{Backspace}{/Control}",
      "one",
    ],
    [
      "and behind the caret",
      "one{Enter}$x{ArrowRight} b{Control>}{Home}{Delete}{Delete}{Delete}{Delete}{/Control}",
      "",
    ],
    ["a typed arrow is one", "a->b", "a→b"],
    ["an ion and a value keep their signs", "Na+-Ion, U:-1 V, 5+-2", "Na+-Ion, U:-1 V, 5±2"],
    ["(mod n) is a sign in formulas", "$(mod n$(mod n", "\\inline-math{(\\mod\u2009n}(mod n"],
    ["Home and End reach the ends of the line", "b{Home}a{End}c", "abc"],
    ["a duplicated line takes the caret", "ab{Shift>}{Alt>}{ArrowDown}{/Alt}{/Shift}c", "ab\nabc"],
  ])("%s", async (_name, keys, expected) => {
    const editor = await edit();
    await userEvent.keyboard(keys);
    expect(textOf(editor)).toBe(expected);
  });

  // Text typed at the end of the line goes in front of the sign, and splitting the line there
  // takes the sign along to the new last line. One step to the right from there leads to a line
  // below, which is made if there is none. Only Delete with nothing behind it removes the sign.
  test.each([
    ["End leads before it", "{Home}{End}on{Enter}Next", "Soon\nNext\\qed"],
    ["also with a selection", "{Home}{Shift>}{End}{/Shift}on", "on\\qed"],
    ["so does the end of the document", "{Home}{Control>}{End}{/Control}on", "Soon\\qed"],
    ["and Down", "{Home}{Enter}{End}{ArrowDown}{ArrowDown}on", "\nSoon\\qed"],
    ["Right leads behind it, to the next line", "{End}{ArrowRight}Next", "So\\qed\nNext"],
    ["Enter in an empty line, too", "{End}{Enter}{Enter}Next", "So\\qed\nNext"],
    ["a line joins before it", "{End}{ArrowRight}Next{Home}{Backspace}, ", "So, Next\\qed"],
    ["a heading comes below it", `{End}{Enter}${makeHeading}Next`, "So\\qed\nNext"],
    [
      "whose line isn't one on second thought",
      `{Home}a{Enter}${makeHeading}${makeHeading}`,
      "a\nSo\\qed",
    ],
    [
      "Delete brings the next line before it",
      "{End}{ArrowRight}Next{ArrowUp}{End}{Delete}, ",
      "So, Next\\qed",
    ],
    [
      "and leaves it behind an empty one",
      "{End}{ArrowRight}a{Backspace}{ArrowUp}{End}{Delete}on",
      "Soon\\qed",
    ],
    ["unless it is the last thing", "{End}{Delete}on", "Soon"],
  ])("the sign that ends a proof stays last: %s", async (_name, keys, expected) => {
    const editor = await mountLines([line("So", composite("\\qed"))]);
    await userEvent.keyboard(keys);
    expect(textOf(editor)).toBe(expected);
  });

  // Enter leaves a formula of one line, but in one that already has two it adds a third. When the
  // formula is empty, Enter removes it and breaks the line where it was.
  test.each([
    ["Enter breaks the line behind a formula", "$x^{{2{Enter}b", "\\inline-math{x\\power{2}}\nb"],
    ["and before it", "$x{ArrowLeft}{Enter}b", "\nb\\inline-math{x}"],
    ["an empty one is gone then", "$x{Backspace}{Enter}b", "\nb"],
    ["one of two lines goes on", `$x${newLine}y{Enter}z`, "\\inline-math{x\ny\nz}"],
    ["a dollar ends a root with its formula", "$\\sqrt{Enter}x$b", "\\inline-math{\\sqrt{x}}b"],
    [
      "and takes selected words out of it",
      `$x is y{ArrowLeft}{Shift>}${"{ArrowLeft}".repeat(4)}{/Shift}$.`,
      "\\inline-math{x} is .\\inline-math{y}",
    ],
  ])("%s", async (_name, keys, expected) => {
    const editor = await edit();
    await userEvent.keyboard(keys);
    await expect.poll(() => textOf(editor)).toBe(expected);
  });

  test("a formula that came from LaTeX ends like a typed one", async () => {
    // The display mode is taken off, so this differs from a typed formula by its command but is
    // set in the line like one.
    const read = composite("\\math-container", { mathValue: "x" });
    const editor = await edit({ ...read, displayMode: undefined }, enter(["mathValue"], 1));
    await userEvent.keyboard("{Enter}b");
    expect(textOf(editor)).toBe("\\math-container{x}\nb");
  });

  test("an editor for one formula keeps its lines in that", async () => {
    const editor = await mountEditor({ oneMode: "math-mode", multiline: true });
    // With no text around the formula, Enter stays inside, and the dollar over a selection has
    // nothing to turn into text, so yz stays as it is.
    await userEvent.keyboard("x>0{Enter}yz{Shift>}{ArrowLeft}{/Shift}$");
    expect(textOf(editor)).toBe("\\inline-math{x>0\nyz}");
  });

  test("Tab behind a formula leads to the next cell, through its fraction first", async () => {
    const fractionAlone = composite("\\inline-math", { mathValue: composite("\\frac") });
    const table = composite("\\table", { "0_0": fractionAlone, "0_1": "" });
    const editor = await edit(table, enter(["0_0", "mathValue", "value"]));
    // The first Tab goes to the denominator, the second behind the fraction, and the third to the
    // next cell. Shift and Tab lead back to the start of the first cell, which puts the a before
    // the formula.
    await userEvent.keyboard("1{Tab}2{Tab}x{Tab}b{Shift>}{Tab}{/Shift}a");
    const fraction = "\\inline-math{\\frac{1}{2}x}";
    expect(textOf(editor)).toBe(`\\table{a${fraction}}{b}`);
  });

  test("a list grows with Enter and ends at its empty item", async () => {
    const editor = await edit();
    // After b, the first Enter adds an empty item. The other two add no line but bring that item
    // out of its indent and then out of the list, so three lines remain and the last has no style.
    await userEvent.keyboard(`${shift("7")}a{Enter}{Tab}b{Enter}{Enter}{Enter}c`);
    const { lines } = editor.getModel() as EditorModel;
    expect(lines.map(({ style }) => style)).toEqual([
      { listType: "order" },
      { listType: "order", indentIndex: 1 },
      undefined,
    ]);
  });

  test("bold waits for the next text, and switches off where all is bold", async () => {
    const bold = "{Control>}b{/Control}";
    const editor = await edit();
    const styles = () => editor.getModel().lines[0]?.blocks.map(({ text, style }) => [text, style]);
    // Switching bold with nothing selected changes no existing text; it applies to what is typed
    // next, here to bc but not to d.
    await userEvent.keyboard(`a${bold}bc${bold}d`);
    expect(styles()).toEqual([
      ["a", undefined],
      ["bc", { isBold: true }],
      ["d", undefined],
    ]);
    // A mixed selection becomes bold as a whole, and its three blocks merge into one. Only now
    // that everything is bold does the same key switch it off.
    await userEvent.keyboard(`{Control>}a{/Control}${bold}`);
    expect(styles()).toEqual([["abcd", { isBold: true }]]);
    await userEvent.keyboard(bold);
    expect(styles()).toEqual([["abcd", undefined]]);
  });

  test("goes on behind a formula in its style", async () => {
    const bold = "{Control>}b{/Control}";
    const editor = await edit();
    // Makes six blocks: a formula and a letter, three times over. Bold is switched off behind the
    // second letter, so the first four are bold, the formulas included, and the last two aren't.
    await userEvent.keyboard(`${bold}$x{ArrowRight}a$x{ArrowRight}b${bold}$x{ArrowRight}c`);
    const styles = editor.getModel().lines[0]?.blocks.map(({ style }) => style?.isBold ?? false);
    expect(styles).toEqual([true, true, true, true, false, false]);
  });

  // The sign ↶ marks where undo is pressed. What comes back must stay as typed even if the next
  // key would complete a replacement again: in a==↶=b the third sign joins the two restored ones
  // without turning into another sign.
  test.each([
    ["an arrow", "a->↶b", "a->b"],
    ["a sign that another one begins with", "a==↶=b", "a===b"],
    ["a bullet", "- ↶a", "- a"],
    ["a formula", "for $↶5", "for $5"],
    ["a group", "$\\ln{{x}↶^2", "\\inline-math{\\ln{x}\\power{2}}"],
    ["a displayed one", "so $$↶5", "so $$5"],
    ["a word over a selection, which comes back", "ab{Shift>}{ArrowLeft}{/Shift}$↶", "ab"],
  ])("undo gives back what was typed, and it stays: %s", async (_name, keys, expected) => {
    const editor = await edit();
    await userEvent.keyboard(keys.replace("↶", "{Control>}z{/Control}"));
    await expect.poll(() => textOf(editor)).toBe(expected);
  });

  // The arrow depends on what follows: 2 and .5 make the minus part of a number, while a blank or
  // a letter makes <- an arrow. So the choice can be made only after the next key.
  test.each([
    ["x<-2", "x<-2"],
    ["x<-.5", "x<-.5"],
    ["x<- 2", "x← 2"],
    ["x<-y", "x←y"],
    ["$x<-2", "\\inline-math{x<-2}"],
    ["$i<-i", "\\inline-math{i\\leftarrowi}"],
    ["$x <- 2", "\\inline-math{x\\leftarrow2}"],
  ])("a minus behind less belongs to its number: %s", async (keys, expected) => {
    const editor = await edit();
    await userEvent.keyboard(keys);
    await expect.poll(() => textOf(editor)).toBe(expected);
  });

  const [wordBefore, left] = ["{Control>}{Backspace}{/Control}", "{ArrowLeft}"];
  // Each case gives the text right after the deletion and the text once the caret has moved on.
  // Removing bc from a bc d leaves two blanks while the caret is between them, where a new word
  // could be typed; End then drops one. A blank that was typed before the question mark itself is
  // kept.
  test.each([
    ["between words", `a bc d${left.repeat(2)}${wordBefore}`, "a  d", "a d"],
    ["before a comma", `a bc, d${left.repeat(3)}${wordBefore}`, "a , d", "a, d"],
    ["before a question mark", `a b c? d${left.repeat(3)}${wordBefore.repeat(2)}`, "a ? d", "a? d"],
    ["before one with a blank", `a bc ?${left.repeat(2)}${wordBefore}{Delete}`, "a ?", "a ?"],
    ["at the start", `bc d${left.repeat(2)}${wordBefore}`, " d", "d"],
  ])("the blank of a removed word goes with the caret: %s", async (_name, keys, now, later) => {
    const editor = await edit();
    await userEvent.keyboard(keys);
    await expect.poll(() => textOf(editor)).toBe(now);
    await userEvent.keyboard("{End}");
    await expect.poll(() => textOf(editor)).toBe(later);
    // What is typed there is a step of its own.
    await userEvent.keyboard("x{Control>}z{/Control}");
    await expect.poll(() => textOf(editor)).toBe(later);
  });

  test.each([
    ["Right", "{ArrowRight}"],
    ["Up", "{ArrowUp}"],
    ["Backspace", "{Backspace}"],
  ])("an empty formula that is left by %s is gone, for undo as well", async (_name, key) => {
    const editor = await edit();
    await userEvent.keyboard("{Enter}ab{ArrowLeft}$");
    expect(textOf(editor)).toBe("\na\\inline-math{}b");
    // Each of the three keys leaves the formula without anything having been typed in it.
    await userEvent.keyboard(key);
    await expect.poll(() => textOf(editor)).toBe("\nab");
    // Two undos take back c and then b. If opening or removing the empty formula were a step, the
    // second would bring the formula back instead.
    await userEvent.keyboard("{End}c{Control>}zz{/Control}");
    await expect.poll(() => textOf(editor)).toBe("\na");
  });
});
