/*
 * Tests the formatting toolbar together with a mounted editor. The editor hands its toolbar to
 * requestRenderToolbar, and mount renders it into a separate React root that is made anew for each
 * test. A test then sets a selection with select, clicks buttons with press or types, and reads
 * the outcome from the model, the computed styles or the pressed state of the buttons. The toolbar
 * lags behind the editor, so the helpers wait through shown before anything is read from it.
 */
import { createRoot, type Root } from "react-dom/client";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import type { MathEditorProps } from "../editor-view/editor/editorProps.ts";
import { registerEditorHandlers } from "../editor-view/editor/handlers.ts";
import type { MathEditor } from "../editor-view/editor/MathEditor.tsx";
import { modelFactory } from "../model/records/modelFactory.ts";
import type { BlockStyle, CursorRoute, LineModel } from "../model/records/types.ts";
import { formatHandlers } from "../toolbar/formatHandlers.ts";
import { batchedUpdates } from "../ui/dom/batchedUpdates.ts";
import "../ui/theme.css";
import {
  composite,
  enter,
  line,
  mountLines,
  readText,
  unmountEditor,
  whenDrawn,
} from "./mountedEditor.tsx";

// Runs once when the module loads, before a test mounts an editor.
registerEditorHandlers(formatHandlers);

let host: HTMLElement;
let root: Root;
beforeEach(async () => {
  await page.viewport(1000, 700);
  host = document.body.appendChild(document.createElement("div"));
  root = createRoot(host);
});
// The editor goes first, as it renders into this root through its callback; then the root is
// unmounted, and its element is removed last.
afterEach(() => {
  unmountEditor();
  root.unmount();
  host.remove();
});

/**
 * The given props are spread last and can replace the defaults. The toolbar arrives through the
 * callback after mounting, so the wait makes sure that it is there when a test begins.
 */
async function mount(lines: readonly LineModel[], props: MathEditorProps = {}) {
  const editor = await mountLines(lines, {
    requestRenderToolbar: (toolbar) => root.render(toolbar),
    style: { width: 400 },
    ...props,
  });
  await vi.waitUntil(() => host.querySelector("selection-settings"));
  return editor;
}

const at = (charIndex: number): CursorRoute => ({ lineIndex: 0, charIndex });

/**
 * Without an anchor this sets a caret, with one a range from the anchor to main. setSelection
 * takes the anchor first.
 */
async function select(editor: MathEditor, main: CursorRoute, anchor?: CursorRoute) {
  batchedUpdates.in(() => editor.setSelection(anchor, main));
  await shown();
}

/** The toolbar follows its drawn editor after a pause, which this one is longer than. */
async function shown() {
  await whenDrawn();
  await new Promise((resolve) => setTimeout(resolve, 150));
}

/**
 * The cast hides that nothing may be found. Tests that expect an element to be absent rely on
 * getting null here.
 */
const find = (selector: string) => document.querySelector<HTMLElement>(selector) as HTMLElement;
/**
 * Compares the beginning of the title, so further text after the name does no harm.
 */
const button = (title: string) => find(`[title^="${title}"]`);
const press = async (title: string) => {
  await vi.waitUntil(() => button(title));
  await userEvent.click(button(title));
  await shown();
};
const isOn = (title: string) => button(title).getAttribute("aria-pressed") === "true";

/** The first line in short: each text with its style. */
const styledTexts = (editor: MathEditor): [string, BlockStyle][] =>
  (editor.getModel().lines[0]?.blocks ?? []).map(({ text, style = {} }) => [
    text,
    JSON.parse(JSON.stringify(style)),
  ]);

test("a toggle styles the selection, shows it, and the typing goes on in the text", async () => {
  const editor = await mount([line("one two")]);
  await select(editor, at(3), at(0));
  await press("Bold");
  await press("Underline");
  expect(styledTexts(editor)).toEqual([
    ["one", { isBold: true, textDecoration: "underline" }],
    [" two", {}],
  ]);
  // Underline and strike-through are values of the same textDecoration, so choosing one switches
  // the other off, while bold is independent of both.
  await press("StrikeThrough");
  expect([isOn("Bold"), isOn("Underline"), isOn("StrikeThrough")]).toEqual([true, false, true]);
  await press("Bold");
  await press("StrikeThrough");
  // With its styles gone "one" equals its neighbour again, and the two have to become one block.
  expect(styledTexts(editor)).toEqual([["one two", {}]]);
  // The word is still selected and the focus is back in the text, so the letter replaces "one".
  await userEvent.keyboard("x");
  expect(readText(editor.getModel())).toBe("x two");
});

test("cells of a bold table can be made plain", async () => {
  const table = composite("\\table", { "0_0": "one", "0_1": "two" });
  // The bold belongs to the table and not to its cells, so switching it off in a cell has to
  // override what the cell inherits.
  const editor = await mount([line({ ...table, style: { isBold: true } })]);
  const cell = (key: string, charIndex: number) => ({ ...at(0), key, selected: at(charIndex) });
  // The first range lies within the text of one cell, the second reaches over two cells. The
  // second press of Bold restores the state the next round starts from.
  for (const from of [cell("0_0", 0), cell("0_1", 0)]) {
    await select(editor, cell("0_0", 3), from);
    expect(isOn("Bold")).toBe(true);
    await press("Bold");
    expect(isOn("Bold")).toBe(false);
    await press("Bold");
    expect(isOn("Bold")).toBe(true);
  }
});

test.each([
  ["\\table", "0_0"],
  ["\\boxed-container", "value"],
  ["\\inline-boxed", "value"],
  ["\\theorem", "theorem"],
])("an underline of everything can be taken off a word in %s", async (command, key) => {
  const editor = await mount([line("before"), line(composite(command, { [key]: "one two" }))]);
  // Selects the whole document, so the underline is applied to the block from outside, not to the
  // text in it.
  await userEvent.keyboard("{Control>}a{/Control}");
  await press("Underline");
  const inside = (charIndex: number) => ({ ...at(0), lineIndex: 1, key, selected: at(charIndex) });
  await select(editor, inside(3), inside(0));
  expect(isOn("Underline")).toBe(true);
  await press("Underline");
  expect(isOn("Underline")).toBe(false);
  // CSS draws the decoration of an element through its descendants, and they can't switch it off.
  const drawn = [...document.querySelectorAll("compositeblock, compositeblock block")].map(
    (element) => getComputedStyle(element).textDecorationLine,
  );
  // For that reason the container itself must have none, and the line is left to the texts: "one"
  // without it, " two" with it.
  expect(drawn).toEqual(["none", "none", "underline"]);
});

test("one line goes along a whole formula, and a striking one through its parts as well", async () => {
  const fraction = composite("\\frac", { value: "1-2", sub1: "n" });
  const mathValue = modelFactory.createEditorWith([line("a-b+", fraction)]);
  const area = { ...composite("\\inline-math"), elements: { mathValue } };
  await mount([line("so ", area)]);
  const formula = find(".math-container-symbol").getBoundingClientRect();
  // The lines of a formula are elements of their own, which are measured instead of a CSS
  // decoration.
  const rules = () =>
    [...document.querySelectorAll("formula-rule")].map((rule) => rule.getBoundingClientRect());
  await userEvent.keyboard("{Control>}a{/Control}");
  await press("Underline");
  const [below, ...others] = rules();
  // Underlining gives a single line for the whole formula, none for the numerator or the
  // denominator.
  expect(others).toEqual([]);
  expect(below?.left).toBeCloseTo(formula.left, 0);
  // The precision of -1 allows a difference below 5 pixels, that of 0 on the left one below half a
  // pixel.
  expect(below?.right).toBeCloseTo(formula.right, -1);
  expect(below?.top).toBeGreaterThan(find(".denominator block").getBoundingClientRect().bottom - 5);
  const own = [...document.querySelectorAll(".math-container-symbol, .math-container-symbol *")];
  // No part may carry a decoration of its own, or it would be drawn in addition to the rule.
  expect(new Set(own.map((part) => getComputedStyle(part).textDecorationLine))).toEqual(
    new Set(["none"]),
  );
  await press("StrikeThrough");
  const [through] = rules();
  // One line for the whole formula and two more for its parts, the numerator and the denominator.
  expect(rules()).toHaveLength(3);
  expect(through?.width).toBeCloseTo(formula.width, -1);
  expect(through?.top).toBeLessThan(find(".denominator").getBoundingClientRect().top + 5);
});

test("a font of everything holds for what is added to a table, and a word can be without it", async () => {
  const table = composite("\\table", { "0_0": "one" }, { row: 1, column: 2 });
  // The second cell is empty when the font is chosen for everything, so there is no text in it
  // that could keep the font.
  const editor = await mount([line("before"), line(table)]);
  const cell = (key: string, charIndex: number) => ({
    ...at(0),
    lineIndex: 1,
    key,
    selected: at(charIndex),
  });
  const choose = async (font: string) => {
    await userEvent.click(find(".font-select .input-container"));
    // The name can occur more than once on the page, and the last match is taken.
    await userEvent.click(page.getByText(font, { exact: true }).last());
    await shown();
  };
  await userEvent.keyboard("{Control>}a{/Control}");
  await choose("Courier New");
  await select(editor, cell("0_0", 3), cell("0_0", 0));
  // Takes the font off "one" alone; the table's own must stay for the other cell.
  await choose("(font default)");
  await select(editor, cell("0_1", 0));
  await userEvent.keyboard("two");
  await shown();
  const fonts = [...document.querySelectorAll("compositeblock block")].map(
    (element) => getComputedStyle(element).fontFamily.split(",")[0],
  );
  // Typing into the empty cell takes up the font of the whole. A computed family name with a space
  // in it comes back in quotes.
  expect(fonts).toEqual(["Arial", '"Courier New"']);
});

test("a style chosen at the caret shows at once and is that of the next text", async () => {
  const editor = await mount([line("ab")]);
  await select(editor, at(1));
  // Nothing is selected, so the style is kept for what is typed next and the texts stay as they
  // are.
  await press("Italic");
  expect(isOn("Italic")).toBe(true);
  await userEvent.keyboard("x");
  await shown();
  expect(styledTexts(editor)).toEqual([
    ["a", {}],
    ["x", { isItalic: true }],
    ["b", {}],
  ]);
  // Away from the new letter the button shows the style of the text at the caret again.
  await select(editor, at(0));
  expect(isOn("Italic")).toBe(false);
});

// The size is stored as a factor of the 16 pixels around it: 12 / 16 = 0.75, and an empty field
// means 1. The limits show in the last two cases: 0 becomes 1 / 16 = 0.0625, and 1000 becomes 500
// / 16 = 31.25.
test.each([
  ["12px", { value: 0.75 }],
  ["", { value: 1 }],
  ["0", { value: 0.0625 }],
  ["1000", { value: 31.25 }],
])('the own size "%s" is kept in relation to the text around it', async (typed, fontSize) => {
  // The model is given as a prop because it has to bring the page's font size along.
  const editor = await mount([line("one")], {
    model: { ...modelFactory.createEditorWith([line("one")]), pageSettings: { fontSize: 16 } },
  });
  await select(editor, at(3), at(0));
  await userEvent.click(find(".font-size-select .input-container"));
  await userEvent.fill(find(".custom-font-size input"), typed);
  await userEvent.click(find(".custom-font-size button"));
  expect(styledTexts(editor)).toEqual([["one", { fontSize }]]);
});

test("undo and redo tell whether there is something, and leave the caret in the text", async () => {
  const editor = await mount([line("a")]);
  const isReady = (title: string) => !button(title).hasAttribute("aria-disabled");
  expect([isReady("Undo"), isReady("Redo")]).toEqual([false, false]);
  await select(editor, at(1));
  await userEvent.keyboard("b");
  await shown();
  await press("Undo");
  expect(readText(editor.getModel())).toBe("a");
  expect([isReady("Undo"), isReady("Redo")]).toEqual([false, true]);
  await press("Redo");
  // Typed without a click into the text, and it must land behind the restored "b".
  await userEvent.keyboard("c");
  expect(readText(editor.getModel())).toBe("abc");
});

test("typing on in one style draws nothing in the toolbar", async () => {
  const editor = await mount([line("ab")]);
  await select(editor, at(1));
  // The first letter is typed before observing, so whatever the start of typing changes in the
  // toolbar doesn't count.
  await userEvent.keyboard("x");
  await shown();
  const changes = vi.fn();
  const observer = new MutationObserver(changes);
  observer.observe(find('[data-slot="SelectionSettings"]'), {
    subtree: true,
    childList: true,
    attributes: true,
    characterData: true,
  });
  await userEvent.keyboard("several words");
  await shown();
  // Disconnecting drops records that haven't been delivered, which is why the wait comes before
  // it.
  observer.disconnect();
  expect(readText(editor.getModel())).toBe("axseveral wordsb");
  expect(changes).not.toHaveBeenCalled();
});

test("a copied style goes to the next text that is selected, and only to that", async () => {
  const editor = await mount([line("one two")]);
  await select(editor, at(3), at(0));
  await press("Bold");
  await press("Copy Style");
  expect(isOn("Copy Style")).toBe(true);
  await select(editor, at(7), at(4));
  // A selection set by code comes without mouse events, so the release that ends a selection made
  // by mouse is sent by hand.
  document.dispatchEvent(new MouseEvent("mouseup"));
  await shown();
  expect(styledTexts(editor).at(-1)).toEqual(["two", { isBold: true }]);
  // The style is used up by one selection, and the button goes off by itself.
  expect(isOn("Copy Style")).toBe(false);
});

test("a copied style brings nothing into a formula that its toolbar doesn't offer", async () => {
  const editor = await mount([line("one"), line(composite("\\inline-math", { mathValue: "xy" }))]);
  await select(editor, at(3), at(0));
  await press("Bold");
  await press("Underline");
  await press("Copy Style");
  // enter gives a route in the first line, so the line is replaced with that of the formula.
  const inFormula = (charIndex: number) => ({
    ...enter(["mathValue"], charIndex),
    lineIndex: 1,
  });
  await select(editor, inFormula(2), inFormula(0));
  document.dispatchEvent(new MouseEvent("mouseup"));
  await shown();
  const [formula] = editor.getModel().lines[1]?.blocks ?? [];
  const text = formula?.type === "composite" && formula.elements.mathValue?.lines[0]?.blocks[0];
  expect(text).toMatchObject({ text: "xy", style: { isBold: true } });
  // Bold and underline were both copied, but only bold may arrive.
  expect(text).not.toHaveProperty("style.textDecoration");
});

test("in mathematics the toolbar offers math fonts; twice display style is none", async () => {
  // This root is the formula and hides the React root of the same name within the test.
  const root = composite("\\sqrt", { value: composite("\\frac") });
  const editor = await mount([line(composite("\\inline-math", { mathValue: root }))]);
  // The whole square root is selected, and the effect is read from the fraction inside it.
  await select(editor, enter(["mathValue"], 1), enter(["mathValue"]));
  const isSmall = () => find(".fraction-symbol").matches(".frac-inline");
  expect(isSmall()).toBe(true);
  const inner = () => {
    const [block] = editor.getModel().lines[0]?.blocks ?? [];
    return block?.type === "composite" && block.elements.mathValue?.lines[0]?.blocks[0]?.style;
  };
  // Two backslashes reach the selector, where CSS reads them as one.
  await press("\\\\displaystyle");
  expect(inner()).toMatchObject({ mathModeType: "\\displaystyle" });
  expect(isSmall()).toBe(false);
  await press("\\\\displaystyle");
  // The second press has to take the style off again, which makes the fraction small as before.
  expect(inner()).not.toMatchObject({ mathModeType: "\\displaystyle" });
  expect(isSmall()).toBe(true);
  expect(find(".font-size-select")).toBeNull();
});

test("an address is typed to its end while somebody else writes before it", async () => {
  const editor = await mount([line("see here")], { inColMode: true });
  await select(editor, at(8), at(4));
  await userEvent.keyboard("{Control>}k{/Control}");
  await vi.waitUntil(() => document.activeElement?.getAttribute("placeholder") === "Link");
  await userEvent.keyboard("example");
  await whenDrawn();
  // The other writer puts two characters, "I ", before the word, so its range moves from 4 and 8
  // to 6 and 10.
  const [selected, extendedSelected] = [at(10), at(6)];
  const model = { ...editor.getModel(), lines: [line("I see here")] };
  // The update replaces model and selection while the address is half typed. The field must keep
  // both its focus and "example".
  editor.colIncrementUpdate({ model, selection: { selected, extendedSelected } });
  await shown();
  await userEvent.keyboard(".org{Enter}");
  await shown();
  // The link lands on the moved word, not on the characters that now stand at 4 to 8.
  expect(styledTexts(editor)).toEqual([
    ["I see ", {}],
    ["here", { hyperLink: "example.org" }],
  ]);
});

test("a link is typed with its text, told of at the caret, changed and removed as a whole", async () => {
  const editor = await mount([line("go ")]);
  await select(editor, at(3));
  await userEvent.keyboard("{Control>}k{/Control}");
  // Without a selection there is no text to link, so the text is asked for first and Tab leads on
  // to the address.
  await vi.waitUntil(() => document.activeElement?.getAttribute("placeholder") === "Text");
  await userEvent.keyboard("here{Tab}example.org{Enter}");
  await shown();
  expect(styledTexts(editor)).toEqual([
    ["go ", {}],
    ["here", { hyperLink: "example.org" }],
  ]);
  // Makes the second half of "here" bold, which splits the link into two blocks with the same
  // address.
  await select(editor, at(7), at(5));
  await press("Bold");
  await select(editor, at(4));
  // The popup can be in the document while still hidden, so its visibility is awaited and not just
  // its presence.
  await vi.waitUntil(() => find(".ui-link-popup")?.checkVisibility({ visibilityProperty: true }));
  await userEvent.click(find(".ui-link-popup button"));
  await vi.waitUntil(() => document.activeElement?.getAttribute("placeholder") === "Link");
  await userEvent.keyboard("other.org{Enter}");
  await shown();
  // The caret was in the first half alone, yet both blocks get the new address.
  expect(styledTexts(editor).map(([, style]) => style.hyperLink)).toEqual([
    undefined,
    "other.org",
    "other.org",
  ]);
  // Who goes on writing doesn't replace the link.
  await userEvent.keyboard(".");
  await shown();
  expect(styledTexts(editor).at(-1)).toEqual([".", { isBold: true }]);
  await select(editor, at(4));
  await vi.waitUntil(() => find(".ui-link-popup")?.checkVisibility({ visibilityProperty: true }));
  await userEvent.click(find(".ui-link-popup button:last-child"));
  await shown();
  // Removing works on the whole link too, and with no link left at the caret the popup goes away.
  expect(styledTexts(editor).some(([, style]) => style.hyperLink)).toBe(false);
  expect(find(".ui-link-popup")).toBeNull();
});
