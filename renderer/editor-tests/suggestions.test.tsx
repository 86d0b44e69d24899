/*
 * Types into a mounted editor in a real browser and checks the box of suggestions that a backslash
 * opens: which names it offers in text, in mathematics and in other blocks, what it inserts, and
 * what becomes of the typed text when it closes. Tests start from edit() or formula(), send keys,
 * and compare the string that textOf() makes of the model with the expected one. Where the model
 * may lag behind the keys they poll for the result. The editor is unmounted after each test.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from "vitest";
import { cdp, userEvent } from "vitest/browser";
import type { MathEditorProps } from "../editor-view/editor/editorProps.ts";
import type { MathEditor } from "../editor-view/editor/MathEditor.tsx";
import { modelFactory } from "../model/records/modelFactory.ts";
import type { Block, CursorRoute } from "../model/records/types.ts";
import { keydownStack } from "../ui/dom/keydownStack.ts";
import "../ui/theme.css";
import {
  composite,
  enter,
  line,
  mountEditor,
  readText,
  typeWithoutPause,
  unmountEditor,
} from "./mountedEditor.tsx";

afterEach(() => unmountEditor());

const textOf = (editor: MathEditor) => readText(editor.getModel());
/**
 * The route of the caret has to fit the content, as enter() names an element inside the block. A
 * model among the props replaces the one made from the content, because props are spread last.
 */
const edit = (content?: string | Block, selected?: CursorRoute, props: MathEditorProps = {}) =>
  mountEditor({ model: modelFactory.createEditorWith(content), selected, ...props });
const formula = (props?: MathEditorProps) =>
  edit(composite("\\inline-math"), enter(["mathValue"]), props);

const isOpen = () => document.querySelector(".auto-complete-container") !== null;
const names = () =>
  [...document.querySelectorAll(".symbol-name")].map(({ textContent }) => textContent);
/** What a screen reader tells of the list. */
const selectedName = () => {
  // The focused element names the selected row by its id, so this follows the selection without
  // the focus moving into the list.
  const id = document.activeElement?.getAttribute("aria-activedescendant") ?? "";
  return document.getElementById(id)?.querySelector(".symbol-name")?.textContent;
};
/**
 * Takes the first row whose text begins with the name, so a longer name that begins alike and
 * stands higher in the list would be found instead.
 */
const rowOf = (name: string) =>
  [...document.querySelectorAll<HTMLElement>(".symbol-container")].find((row) =>
    row.textContent?.startsWith(name),
  ) as HTMLElement;

/**
 * Splits a string into single keys: "b{Tab}" gives "b" and "Tab". Braces count as a key name only
 * around plain word characters, so "{x+1}" is typed letter by letter. A lone letter in braces
 * needs a second pair: "{{R}}" gives "{", "R" and "}", while "{R}" would give just "R".
 */
const keysOf = (text: string) =>
  (text.match(/\{\w+\}|./g) ?? []).map((key) => (key.length > 1 ? key.slice(1, -1) : key));

test.each([
  ["opens the suggestions", false, "\\inline-math{𝜋}"],
  ["is a sign where the settings say so", true, "\\inline-math{\\pi}"],
])("a backslash of an on-screen keyboard %s", async (_name, isDisabled, expected) => {
  const complexObject = { disableDefaultSuggesstionHotkey: isDisabled };
  const editor = await formula({ settings: { complexObject } });
  // insertText puts in text without key events, as on-screen keyboards do, so a handler for
  // keydown alone would miss the backslash. The box must be open before the next letter is sent,
  // or that letter could land in the formula.
  for (const text of "\\pi") {
    await cdp().send("Input.insertText", { text });
    if (!isDisabled) await vi.waitUntil(isOpen);
  }
  if (!isDisabled) await userEvent.keyboard("{Enter}");
  expect(textOf(editor)).toBe(expected);
});

describe("typing faster than the page draws, every key reaches its place", () => {
  // Some rows correct or leave a name on the way. After \sqrrt, two Backspaces and a t leave \sqrt
  // in the box, so Enter puts a root between a and b and x goes into it. Tab takes the suggestion
  // and moves on as well: after \alpha in a numerator the caret is in the denominator. Escape
  // keeps a finished sign such as \beta but drops \proof, which would begin a block.
  test.each([
    ["$\\frac{Enter}a{Tab}b", "\\inline-math{\\frac{a}{b}}"],
    ["$ab{ArrowLeft}\\sqrrt{Backspace}{Backspace}t{Enter}x", "\\inline-math{a\\sqrt{x}b}"],
    ["$\\fra{ArrowDown}{Escape}c", "\\inline-math{c}"],
    ["$f\\epsilom+\\beta{Tab}b", "\\inline-math{f\\epsilom+𝛽}b"],
    ["$\\frac{Enter}\\alpha{Tab}\\beta{Escape}+1", "\\inline-math{\\frac{𝛼}{𝛽+1}}"],
    ["Let $x^2$ be, $3\\$+1$.", "Let \\inline-math{x\\power{2}} be, \\inline-math{3$+1}."],
    ["\\section Intro{Enter}Text", "Intro\nText"],
    ["\\proof{Enter}x", "Proof. x\\qed"],
    ["\\proof{Enter}x\\qed{Enter}y", "Proof. x\\qed\ny"],
    ["\\proof{Enter}x\\section{Enter}y", "Proof. x\\qed\ny"],
    ["\\proof{Enter}x{Enter}\\lemma{Enter}y", "Proof. x\\qed\n\\theorem{y}\n"],
    ["\\proof{Enter}x\\proof{Enter}y", "Proof. x\\qed\nProof. y\\qed"],
    ["\\theorem{Enter}a{Enter}b{Enter}{Enter}c", "\\theorem{a\nb}\nc"],
    ["a\\proof{Escape}b", "ab"],
    ["$\\int_0^1x", "\\inline-math{\\int{1}{0}x}"],
    ["$\\alpha+\\beta x\\vec2", "\\inline-math{𝛼+𝛽x\\overrightarrow{2}}"],
    [
      "$\\frac{x^2+\\sqrt{{a+b}+y}}{z-1}{",
      "\\inline-math{\\frac{x\\power{2}+\\sqrt{{a+b}+y}}{z-1}{}",
    ],
    ["$\\sin{x+1}", "\\inline-math{\\sin{x+1}}"],
    ["$\\infty {ArrowRight}, $\\beta{ArrowRight}b", "\\inline-math{∞}, \\inline-math{𝛽}b"],
    ["$t\\in [a\\cup[b\\mathbb{{R}}[x]", "\\inline-math{t∈[a∪[bℝ[x]}"],
    ["$a\\ \\det b\\$+1\\ c\\ {ArrowRight}d", "\\inline-math{a \\detb$+1 c }d"],
    // More than names: LaTeX, also where mathematics has to begin.
    ["$\\sqrt[3]{x+1}-\\mathrm{d+}{Enter}y", "\\inline-math{\\sqrt{3}{x+1}-d+y}"],
    ["a\\sqrt{Enter}x{ArrowRight}{ArrowRight}b", "a\\math-container{\\sqrt{x}}b"],
    ["a\\alpha_1 x^2{Enter}b", "a\\math-container{𝛼\\index{1}x\\power{2}}b"],
    ["a \\notasign{Enter}{Escape}b", "a b"],
    ["C:\\temp\\old{Escape}.", "C:\\temp\\old."],
    ["a\\le{Enter}b\\in{Enter}c\\inline-b{Enter}d", "a≤b∈c\\inline-boxed{d}"],
    ["$\\partial f\\not equal{Enter}", "\\inline-math{∂f≠}"],
    ["a\\inline-math{Enter}\\alpha{Enter}b", "a\\inline-math{𝛼b}"],
  ])("%s", async (keys, expected) => {
    const editor = await edit();
    await typeWithoutPause(keysOf(keys));
    // The keys are sent without waiting for the page, so the model may reach its final text later.
    // Whether the box has closed is read only after that.
    await expect.poll(() => textOf(editor)).toBe(expected);
    expect(isOpen()).toBe(false);
  });
});

describe("what is offered", () => {
  test("text gets what stands in text, mathematics its symbols, an unknown name nothing", async () => {
    await edit();
    await userEvent.keyboard("\\");
    expect(names().slice(0, 2)).toEqual(["\\inline-math", "\\math-container"]);
    expect(names()).not.toContain("\\frac");
    await userEvent.keyboard("{Escape}$\\");
    expect(names()).toContain("\\frac");
    // Enter on a name without suggestions neither inserts nor closes: the list is empty and the
    // box stays open for corrections.
    await userEvent.keyboard("qqqqqqqq{Enter}");
    expect(names()).toEqual([]);
    expect(isOpen()).toBe(true);
  });

  test("a caption has no room for a drawing, however its name is typed", async () => {
    await edit(composite("\\image-container", { caption: "" }), enter(["caption"]));
    await userEvent.keyboard("\\diagram");
    expect(names()).toEqual([]);
  });

  test("a piece of LaTeX takes commands as they are typed", async () => {
    const editor = await edit(composite("\\raw-latex"), enter(["rawLatexValue"]));
    // In the key syntax of userEvent "{{" types one brace, so the box receives \textbf{new}. Enter
    // then takes the command without adding a line break.
    await userEvent.keyboard("\\textbf{{new}{Enter} \\small a");
    expect(textOf(editor)).toBe("\\raw-latex{\\textbf{new} \\small a}");
  });

  test("a box of Z notation gets its signs, by name and by kind", async () => {
    const editor = await edit(composite("\\z-schema"), enter(["symDec"]));
    // The first sign is found by its name. For the second nothing is typed after the backslash:
    // Tab turns to a group of signs, ArrowRight moves within it and Enter inserts. Two Tabs lead
    // on to a group that has \frac.
    await userEvent.keyboard("\\dom{Enter}f\\{Tab}{ArrowRight}{Enter}g");
    expect(textOf(editor)).toBe("\\z-schema{}{domf⇸g}{}");
    await userEvent.keyboard("\\{Tab}{Tab}");
    expect(names()).toContain("\\frac");
  });

  test("the last choice is on top, then what was chosen most", async () => {
    await formula();
    // \beta is chosen twice and \delta once, but \delta was the last, so it comes first and \beta
    // follows by its count.
    await userEvent.keyboard("\\beta{Enter}\\beta{Enter}\\delta{Enter}\\");
    expect(names().slice(0, 2)).toEqual(["\\delta", "\\beta"]);
  });

  test.each([
    ["code", composite("\\code-section"), enter(["rawCode"]), {}],
    ["an editor for plain text", undefined, undefined, { plainTextOnly: true }],
  ])("nothing in %s, where the key types its character", async (_place, block, selected, props) => {
    const editor = await edit(block, selected, props);
    await userEvent.keyboard("\\");
    expect(isOpen()).toBe(false);
    expect(textOf(editor)).toContain("\\");
  });
});

describe("the box", () => {
  const below = vi.fn();
  // Stacked before the editor is mounted, so a box opened later has its handler above this one and
  // has to hold back the Escape it uses.
  beforeEach(() => keydownStack.stack(below));
  afterEach(() => keydownStack.remove(below));

  test("closes alone with Escape and gives the keyboard back", async () => {
    const editor = await formula();
    await userEvent.keyboard("\\fr");
    // Forgets calls from the keys typed so far, so that the check below is about Escape alone.
    below.mockClear();
    await userEvent.keyboard("{Escape}");
    expect(below).not.toHaveBeenCalled();
    await userEvent.keyboard("x");
    expect(textOf(editor)).toBe("\\inline-math{x}");
  });

  test("searches for the sign that is typed over the text", async () => {
    const editor = await formula();
    // Control+A selects what is typed in the box, not the document, so "+" replaces "\lambda" as
    // the search and x stays in the formula.
    await userEvent.keyboard("x\\lambda{Control>}a{/Control}+{Enter}");
    expect(textOf(editor)).toBe("\\inline-math{x+}");
  });

  test("inserts the pressed row, whatever keys have selected", async () => {
    const editor = await formula();
    await userEvent.keyboard("\\greek");
    await userEvent.hover(rowOf("\\beta"));
    await userEvent.hover(rowOf("\\gamma"));
    expect(selectedName()).toBe("\\gamma");
    await userEvent.keyboard("{ArrowUp}{ArrowUp}");
    // The arrow keys have moved the selection away from \gamma. The event is dispatched directly,
    // without a pointer move that could select the row again, so the pressed row itself has to
    // decide.
    rowOf("\\gamma").dispatchEvent(new MouseEvent("mousedown", { bubbles: true }));
    expect(textOf(editor)).toBe("\\inline-math{𝛾}");
  });

  // \alp is the beginning of a known name and \frac lacks its parts, so both vanish, as does
  // \mathbb with its brace still open. \epsilom begins no known name and is kept as plain
  // characters.
  test.each([
    ["\\mathbb{{R}", "\\inline-math{ℝ}"],
    ["\\mathbb{{R", "\\inline-math{}"],
    ["\\alpha ", "\\inline-math{𝛼}"],
    ["\\left(1\\right)", "\\inline-math{(1)}"],
    ["\\epsilom", "\\inline-math{\\epsilom}"],
    ["\\alp", "\\inline-math{}"],
    ["\\frac", "\\inline-math{}"],
  ])(
    "a press elsewhere keeps what was typed, but no half names and no lack of parts: %s",
    async (typed, expected) => {
      const editor = await formula();
      await userEvent.keyboard(typed);
      document.body.dispatchEvent(new MouseEvent("mousedown", { bubbles: true }));
      await expect.poll(isOpen).toBe(false);
      expect(textOf(editor)).toBe(expected);
    },
  );

  // In text a sign with a character of its own, such as ≤ or 𝛼, goes in as that character, while
  // \R or \max gets a formula. What follows decides how far the formula reaches: in "\sin x is"
  // only \sin belongs to it, but the power in "\sin x^2" takes x along. Names may contain spaces,
  // so "\to y" gives an arrow and "\to do" a checkbox; "\page br" is such a name half typed and is
  // dropped. Enter breaks the line after words, but after "\log(x^2)" it just ends the formula.
  test.each([
    ["x \\le y, z{Enter}so", "x ≤ y, z\nso"],
    ["the set \\R is open, so{Enter}", "the set \\math-container{R} is open, so\n"],
    ["Let \\alpha, \\beta be{Escape}", "Let 𝛼, 𝛽 be"],
    ["x \\to y{Enter}a \\to do{Enter}", "x \\math-container{\\rightarrow} y\na \\checkbox"],
    ["Let \\section Intro{Escape}", "Let \\section Intro"],
    ["in \\LaTeX and{Escape}", "in LaTeX and"],
    ["the \\max is attained{Enter}so", "the \\math-container{\\max} is attained\nso"],
    ["\\sin x is{Enter}so", "\\math-container{\\sin} x is\nso"],
    ["the \\lim of x{Enter}so", "the \\math-container{\\lim} of x\nso"],
    ["an \\alpha-helix (\\beta){Enter}so", "an 𝛼-helix (𝛽)\nso"],
    ["\\log(x^2){Enter}b", "\\math-container{\\log(x\\power{2})}b"],
    ["\\sin x^2{Enter}b", "\\math-container{\\sinx\\power{2}}b"],
    ["\\hat x{Enter}b", "\\math-container{\\hat{x}}b"],
    ["\\large be{Escape}", "\\large be"],
    ["\\page br{Escape}b", "b"],
    ["\\table two{Escape}b", "b"],
  ])("a sign stands among the words that follow it: %s", async (typed, expected) => {
    const editor = await edit();
    await userEvent.keyboard(typed);
    await expect.poll(() => textOf(editor)).toBe(expected);
    expect(isOpen()).toBe(false);
  });

  // b is selected when the command comes. It becomes the content of the root or the power, and c
  // lands behind that. With both parts of \frac typed there is no place left for b, so the
  // fraction replaces it.
  test.each([
    ["\\sqrt{Enter}", "\\sqrt{b}c"],
    ["^", "\\power{b}c"],
    ["\\frac{{1}{{2}", "\\frac{1}{2}c"],
  ])("what is selected goes into %s, unless the parts are typed", async (typed, expected) => {
    const editor = await formula();
    await userEvent.keyboard(`ab{Shift>}{ArrowLeft}{/Shift}${typed}c`);
    expect(textOf(editor)).toBe(`\\inline-math{a${expected}}`);
  });

  // Spaces in the second column separate lines. \aligned cuts a line before its relation, so
  // "x=y+1" fills the cells x and =y+1. A line that begins with a relation takes the free right
  // cell of the row above: ab, =c and =d give the rows ab | =c and an empty cell | =d.
  test.each([
    ["\\aligned{Enter}", "x=y+1 a≤b", "\\aligned{x}{=y+1}{a}{≤b}"],
    ["\\aligned{Enter}", "ab =c =d", "\\aligned{ab}{=c}{}{=d}"],
    ["\\aligned{Enter}", "a b =c", "\\aligned{a}{}{b}{=c}"],
    ["\\gathered{Enter}", "x=y+1 a≤b", "\\gathered{x=y+1}{}{a≤b}{}"],
    ["(", "x=y+1 a≤b", "(x=y+1\na≤b)"],
  ])("selected equations stay lines of their own: %s, %s", async (typed, given, expected) => {
    const equations = given.split(" ");
    const lines = modelFactory.createEditorWith(equations.map((equation) => line(equation)));
    // The elements are set by hand because the formula needs several lines, not one piece of text.
    const block = { ...composite("\\math-container"), elements: { mathValue: lines } };
    const editor = await edit(block, enter(["mathValue"]));
    // One step down less than there are lines reaches the last line, and End then takes the
    // selection to its end.
    const down = "{ArrowDown}".repeat(equations.length - 1);
    await userEvent.keyboard(`{Shift>}${down}{End}{/Shift}${typed}`);
    await expect.poll(() => textOf(editor)).toBe(`\\math-container{${expected}}`);
  });

  // A checkbox has no place for content, so it goes behind the selection and must not replace it.
  // The others take the selected text in.
  test.each([
    ["a mark behind selected text", "ab", "\\checkbox", "ab\\checkbox"],
    ["selected text into a block", "ab", "\\inline-boxed", "\\inline-boxed{ab}"],
    ["selected text into quotes", "ab", "\\enquote", "“ab”"],
    [
      "brackets around a selected term",
      "$ab",
      "\\Vert-pair",
      "\\inline-math{\\left\\Vertab\\right\\Vert}",
    ],
  ])("puts %s", async (_name, typed, command, expected) => {
    const editor = await edit();
    await userEvent.keyboard(typed);
    await userEvent.keyboard(`{Shift>}{ArrowLeft}{ArrowLeft}{/Shift}${command}{Enter}`);
    await expect.poll(() => textOf(editor)).toBe(expected);
  });

  test('"$" begins a formula in place of a selected one', async () => {
    const editor = await edit();
    await userEvent.keyboard("a$x_1$");
    // One step left selects the formula as a whole. After "$" the y begins a new formula in its
    // place, and the second "$" closes that, so b is text again.
    await userEvent.keyboard("{Shift>}{ArrowLeft}{/Shift}$y$b");
    await expect.poll(() => textOf(editor)).toBe("a\\inline-math{y}b");
  });

  // Here "$" is the last key and nothing is typed after it, so what was selected has to survive.
  // Line breaks at the ends are trimmed and don't count.
  test.each([
    ["a formula", "a$b$", 1, "a\\inline-math{b}"],
    ["a displayed one", "$$a$$b{Home}", 2, "\\math-container{a}\nb"],
    ["a part of that", "$$ab", 1, "\\math-container{ab}"],
  ])('"$" over %s loses nothing', async (_name, typed, count, expected) => {
    const editor = await edit();
    await userEvent.keyboard(`${typed}{Shift>}${"{ArrowLeft}".repeat(count)}{/Shift}$`);
    await expect.poll(() => textOf(editor).trim()).toBe(expected);
  });

  test.each(["\\frac{Enter}", "$"])("%s leaves a selection with a drawing alone", async (typed) => {
    const onRequestMsgBox = vi.fn();
    const lines = [line("ab"), line(composite("\\diagram")), line("c")];
    const editor = await edit(undefined, undefined, {
      model: modelFactory.createEditorWith(lines),
      onRequestMsgBox,
    });
    const before = editor.getModel();
    await userEvent.keyboard(`{Control>}a{/Control}${typed}`);
    await expect.poll(() => onRequestMsgBox.mock.calls.length).toBe(1);
    // Compared by identity: the model has to be the very same object, so even an edit that leads
    // back to equal content would fail.
    expect(editor.getModel()).toBe(before);
    expect(editor.getContainerModel().isInSelection()).toBe(true);
  });

  // Each cell is handled for itself. In the first case the cell with "a" gets its fraction and
  // only the picture is left alone; in the second neither cell changes. Both cases show one
  // message, even with two pictures.
  test.each<[string, string | Block]>([
    ["\\math-container{\\frac{a}{}}", "a"],
    ["\\inline-image", composite("\\inline-image")],
  ])("selected cells with a picture stay as they are: %s", async (expected, content) => {
    const onRequestMsgBox = vi.fn();
    const [first, second] = [content, composite("\\inline-image")].map(
      modelFactory.createEditorWith,
    );
    const table = composite("\\table", {}, { row: 1, column: 2 });
    const filled = { ...table, elements: { "0_0": first, "0_1": second } } as Block;
    const editor = await edit(filled, enter(["0_0"]), { onRequestMsgBox });
    // Two steps to the right carry the selection over the border of the first cell, so that both
    // cells are selected.
    await userEvent.keyboard("{Shift>}{ArrowRight}{ArrowRight}{/Shift}\\frac{Enter}");
    await expect.poll(() => onRequestMsgBox.mock.calls.length).toBe(1);
    expect(textOf(editor)).toBe(`\\table{${expected}}{\\inline-image}`);
  });

  test("brings the hidden elements of a symbol with Shift", async () => {
    const editor = await formula();
    // With Shift the root comes with two places, for its degree and its content, and two steps
    // right leave it. The second root, taken with plain Enter, has one.
    await userEvent.keyboard("\\sqrt{Shift>}{Enter}{/Shift}{ArrowRight}{ArrowRight}\\sqrt{Enter}");
    expect(textOf(editor)).toBe("\\inline-math{\\sqrt{}{}\\sqrt{}}");
  });

  test("inserts nothing once the caret went from mathematics into text", async () => {
    const onRequestMsgBox = vi.fn();
    const editor = await formula({ onRequestMsgBox });
    await userEvent.keyboard("\\frac");
    // As when somebody else's change moves it: the focus stays in the box.
    editor.applyState({ mainSelected: enter([]) }, { focusAcquired: true });
    // The caret has to be in the text before Enter is pressed, or the symbol would still be
    // inserted into the formula.
    await editor.rootBatchUpdater.waitFree();
    await userEvent.keyboard("{Enter}");
    expect(textOf(editor)).toBe("\\inline-math{}");
    expect(onRequestMsgBox.mock.lastCall?.slice(1, 3)).toEqual([
      "Cursor has been changed to different Context, could not insert current symbol",
      "warning",
    ]);
  });

  // The caret's position is in units of the unzoomed document, so it is scaled before the fixed
  // distances of 5 and 20 pixels are added: 40 units from the origin are 80 pixels at a zoom of
  // 200 and 20 at 50. In CSS a transformed ancestor becomes the reference for fixed descendants,
  // so a box placed by window coordinates could be 9 pixels off in the last case.
  test.each([
    [50, {}],
    [200, {}],
    [200, { style: { transform: "translate(9px, 9px)" } }],
  ])("keeps its size and its place at a zoom of %i with %o", async (zoom, props) => {
    const editor = await formula({ docZoomPercentage: zoom, ...props });
    await userEvent.keyboard("\\");
    const box = document.querySelector(".auto-complete-container")?.getBoundingClientRect();
    const caret = editor.handlers.editorCursorHandler?.getCursorGeoPosition();
    const origin = editor.getDocZoomContainer().getMtLefTop();
    expect(box?.width).toBeCloseTo(282, 0);
    expect(box?.left).toBeCloseTo(origin.left + ((caret?.left ?? 0) * zoom) / 100 + 5, 0);
    expect(box?.top).toBeCloseTo(origin.top + ((caret?.top ?? 0) * zoom) / 100 + 20, 0);
  });

  test("stands in a layer of its own on small screens, with the keyboard", async () => {
    const editor = await formula({ autoCompleteAsModal: true });
    await userEvent.keyboard("\\");
    expect(document.querySelector(".modal-dialog-layer .symbol-list")).not.toBeNull();
    await userEvent.keyboard("alpha{Enter}");
    expect(textOf(editor)).toBe("\\inline-math{𝛼}");
    expect(document.querySelector(".modal-dialog-layer")).toBeNull();
  });
});
