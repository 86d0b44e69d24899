/*
 * Puts accents, arrows, braces and other decorated symbols into a formula and checks the model's
 * text as well as the size of what is drawn. A test mounts a formula with the caret in it, inserts
 * or clicks something, types, and compares. insert(), type() and press() each wait for the
 * editor's updater, since model and layout are read directly afterwards, without polling.
 */
import { afterEach, expect, test } from "vitest";
import { userEvent } from "vitest/browser";
import type { MathEditor } from "../editor-view/editor/MathEditor.tsx";
import { modelFactory } from "../model/records/modelFactory.ts";
import type { Block } from "../model/records/types.ts";
import { symbolRegistry } from "../symbols/symbolRegistry.ts";
import type { SymbolInfo } from "../symbols/types.ts";
import { composite, enter, mountEditor, readText, unmountEditor } from "./mountedEditor.tsx";

afterEach(() => unmountEditor());

/**
 * Without content the formula is empty, and in both cases the caret starts in its value.
 */
const formula = (content?: string | Block) =>
  mountEditor({
    model: modelFactory.createEditorWith(
      composite("\\inline-math", content ? { mathValue: content } : {}),
    ),
    selected: enter(["mathValue"]),
  });

async function insert(editor: MathEditor, command: string, isExpanded = false): Promise<void> {
  // Spreads the registry's entry into a new object, so that isExpanded is not written into the
  // shared one.
  editor.insertBySymbolInfo({ ...(symbolRegistry.getByName(command) as SymbolInfo), isExpanded });
  await editor.rootBatchUpdater.waitFree();
}

/**
 * Returns the content of the formula without the \inline-math around it. Text that is not one such
 * formula comes back unchanged, and without keys nothing is typed.
 */
async function type(editor: MathEditor, keys = ""): Promise<string> {
  if (keys) await userEvent.keyboard(keys);
  await editor.rootBatchUpdater.waitFree();
  return readText(editor.getModel()).replace(/^\\inline-math\{(.*)\}$/, "$1");
}

const find = (selector: string) => document.querySelector(selector) as HTMLElement;
const rect = (selector: string) => find(selector).getBoundingClientRect();
async function press(editor: MathEditor, selector: string): Promise<void> {
  // Forced, so the click does not wait for the element to pass the checks for being visible and
  // uncovered.
  await userEvent.click(find(selector), { force: true });
  await editor.rootBatchUpdater.waitFree();
}

test.each([
  ["\\dot", "\\dot{cb}d"],
  ["\\vec", "\\overrightarrow{cb}d"],
  ["\\underline-double", "\\underline-double{cb}d"],
  ["\\xRightarrow", "\\xRightarrow{cb}{}d", true],
  ["\\underbrace", "\\underbrace{cb}{}d", true],
  ["\\brace-empty-pair", "{cb\\right.d"],
])("%s is inserted with the caret in it, and left with the arrow keys", async (...args) => {
  const [command, expected, isExpanded] = args;
  const editor = await formula();
  await insert(editor, command, isExpanded as boolean | undefined);
  // Typing "ab", going left and deleting leaves "b" with the caret before it, and "c" makes "cb".
  // The first arrow right passes the "b", the second leaves the symbol, so "d" lands outside.
  expect(await type(editor, "ab{ArrowLeft}{Backspace}c{ArrowRight}{ArrowRight}d")).toBe(expected);
});

test.each([
  ["\\widehat", ".wide-hat-symbol > symbol path"],
  ["\\overrightarrow", "arrow-symbol path"],
  ["\\overline", "line-border path"],
  ["\\underarc", ".under-arc-symbol > symbol path"],
  ["\\underbrace", "horizontal-brace > *"],
  ["\\overbrace", "horizontal-brace > *"],
])("what stands over or under a value grows with it: %s", async (command, drawing) => {
  const editor = await formula(composite(command, { value: "mm" }));
  const before = rect(drawing).width;
  await type(editor, "{ArrowRight}{End}mmmmmmmm");
  // The outer block is the formula and the one inside it is the decorated symbol.
  const value = rect("compositeblock compositeblock").width;
  // Makes sure that the value more than doubled the old width, or a drawing of fixed size could
  // pass the next check.
  expect(before).toBeLessThan(value / 2);
  expect(Math.abs(rect(drawing).width - value)).toBeLessThan(6);
});

test("the arrow offers labels, which then have the caret and widen it", async () => {
  const editor = await formula();
  await insert(editor, "\\rightarrow");
  await type(editor, "{ArrowLeft}");
  await press(editor, ".arrow-like-symbol > add");
  // Pressing the add button has moved the caret into the first label, and the second stays empty.
  expect(await type(editor, "long label")).toBe("\\rightarrow{long label}{}");
  const width = () => rect("middle > inside").width;
  const before = width();
  await type(editor, "{Backspace}{Backspace}{Backspace}");
  expect(width()).toBeLessThan(before);
});

test("a group folds to a summary that the user writes, and unfolds again", async () => {
  const editor = await formula(composite("\\math-mode-group", { value: "a+b" }));
  await type(editor, "{ArrowRight}");
  await press(editor, ".settings-show-hide");
  // Folding puts the caret into the summary, so the letter goes there and not into `a+b`.
  expect(await type(editor, "S")).toBe("\\math-mode-group{ ?S }");
  await press(editor, ".unfold");
  expect(await type(editor)).toBe("\\math-mode-group{a+b}");
  await press(editor, ".settings-show-hide");
  // The summary is kept while the group is unfolded, and returns when it is folded again.
  expect(await type(editor)).toBe("\\math-mode-group{ ?S }");
});

test("a box is ticked with a click, and a tally takes its number from its field", async () => {
  const blocks = [composite("\\checkbox"), composite("\\tallymarks")];
  const model = modelFactory.createEditorWithSingleLineBlocks(blocks);
  const editor = await mountEditor({ model, selected: { lineIndex: 0, charIndex: 1 } });
  await press(editor, ".regular-checkbox");
  // The number's field is reached by clicking the drawn tally.
  await press(editor, ".tally-marks-symbols > svg");
  const five = rect(".tally-marks-symbols > svg").width;
  await userEvent.fill(find(".tally-marks-symbols input"), "75");
  await userEvent.keyboard("{Enter}");
  await editor.rootBatchUpdater.waitFree();
  // The 75 typed into the field ends up as 50 in the model.
  expect(editor.getModel().lines[0]?.blocks).toMatchObject([{ checked: true }, { value: 50 }]);
  expect(rect(".tally-marks-symbols > svg").width).toBeGreaterThan(8 * five);
});
