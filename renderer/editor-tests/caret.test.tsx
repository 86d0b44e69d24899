/*
 * Checks on the rendered page where the caret and the highlight are drawn, and how clicks, drags,
 * keys and scrolling change them. A typical test mounts lines, sets a selection by call or by
 * pointer, waits until the editor's batch updater is free and then compares rectangles on the
 * screen. The helpers find characters through the DOM's text nodes, so expectations are tied to
 * what is shown, while routes such as line and character index are checked against the editor's
 * own state. Where the editor reacts later than its updater, the test polls instead.
 */
import { Component } from "react";
import { flushSync } from "react-dom";
import { createRoot } from "react-dom/client";
import { afterEach, describe, expect, test, vi } from "vitest";
import { userEvent } from "vitest/browser";
import type { MathEditor } from "../editor-view/editor/MathEditor.tsx";
import { modelFactory } from "../model/records/modelFactory.ts";
import type { Block, CursorRoute } from "../model/records/types.ts";
import { batchedUpdates } from "../ui/dom/batchedUpdates.ts";
import { domQuery } from "../ui/dom/domQuery.ts";
import { composite, line, mountLines, unmountEditor } from "./mountedEditor.tsx";

// The selectors below search the whole document and take the first hit, so an editor left over
// from one test would answer for the next.
afterEach(unmountEditor);

/**
 * The cast hides that nothing may match: the result is null then, and the test fails where it
 * first uses it.
 */
const find = (selector: string) => document.querySelector(selector) as HTMLElement;
const findAll = (selector: string) => [...document.querySelectorAll<HTMLElement>(selector)];
const caretRect = () => find(".text-cursor").getBoundingClientRect();

/** The rectangle of one character of the page's text. */
function rectOf(text: string, offset = 0): DOMRect {
  const walker = document.createTreeWalker(find("math-edit-container"), NodeFilter.SHOW_TEXT);
  while (walker.nextNode()) {
    // The text has to lie whole within one text node, and the first node in document order that
    // holds it wins. Pick a text that appears nowhere earlier on the page.
    const at = (walker.currentNode as Text).data.indexOf(text);
    if (at < 0) continue;
    const range = document.createRange();
    range.setStart(walker.currentNode, at + offset);
    range.setEnd(walker.currentNode, at + offset + 1);
    // At a wrap a range can have an empty rectangle at the end of one visual line besides the real
    // one on the next, so the first with a width is taken.
    return [...range.getClientRects()].find(({ width }) => width > 0) as DOMRect;
  }
  throw new Error(`The page doesn't show "${text}"`);
}

async function clickAt(editor: MathEditor, x: number, y: number): Promise<void> {
  const root = find("math-edit-container");
  const { left, top } = root.getBoundingClientRect();
  // The position counts from the element's corner, while x and y count from the window's. With
  // `force` the click isn't held back by checks on what lies over the element.
  await userEvent.click(root, { position: { x: x - left, y: y - top }, force: true });
  await editor.rootBatchUpdater.waitFree();
}

async function select(editor: MathEditor, main: CursorRoute, anchor?: CursorRoute): Promise<void> {
  // The anchor comes first and the end that has the caret second. Without an anchor there is only
  // a caret.
  batchedUpdates.in(() => editor.setSelection(anchor, main));
  await editor.rootBatchUpdater.waitFree();
}

/** The characters that the highlight covers. */
function highlightedText(): string {
  const boxes = findAll("selection").map((box) => box.getBoundingClientRect());
  const walker = document.createTreeWalker(find("math-edit-container"), NodeFilter.SHOW_TEXT);
  let found = "";
  while (walker.nextNode()) {
    const { data } = walker.currentNode as Text;
    for (let index = 0; index < data.length; index++) {
      // A character counts as covered when its middle lies inside a box, so boxes that merely
      // touch a neighbour don't add it. Characters are gathered in document order, which is why a
      // right-to-left word reads here as it does in the source.
      const range = document.createRange();
      range.setStart(walker.currentNode, index);
      range.setEnd(walker.currentNode, index + 1);
      const rect = range.getBoundingClientRect();
      const [x, y] = [rect.x + rect.width / 2, rect.y + rect.height / 2];
      if (boxes.some((b) => b.left < x && x < b.right && b.top < y && y < b.bottom)) {
        found += data[index];
      }
    }
  }
  return found;
}

/**
 * Cells are keyed by row and column: "0_1" is bb, at the right of the first row, and "1_0" is cc
 * below aa.
 */
const table = composite(
  "\\table",
  { "0_0": "aa", "0_1": "bb", "1_0": "cc", "1_1": "dd" },
  { row: 2, column: 2 },
);
/**
 * The tests below count on these places: in the first line the text before the formula has 50
 * characters, the formula takes place 50, and the "i" of "inside" is at 52. The table is at place
 * 2 of the last line. A changed word shifts the numbers in the tables of cases.
 */
const page = () => [
  line(
    "A wrapped text that is longer than the line, with ",
    composite("\\inline-math", { mathValue: composite("\\frac", { value: "a+b", sub1: "2" }) }),
    " inside",
  ),
  line(),
  line("abc שלום def"),
  line("x ", table),
];

test("a command that nobody knows takes one place of the caret", async () => {
  const unknown = { type: "unknown-command", id: "u", text: "\\index" } as const;
  const editor = await mountLines([line("a ", unknown, " bcd")]);
  // Two places for "a ", one for the command and two for " b" make 5, so the caret stands before
  // the c, although the command's text has six characters.
  await select(editor, { lineIndex: 0, charIndex: 5 });
  // A precision of -1 lets the two differ by less than 5 pixels, half of ten.
  expect(caretRect().left).toBeCloseTo(rectOf("bcd", 1).left, -1);
});

test("behind a formula the caret stands where a letter would, also in a line without letters", async () => {
  const formula = composite("\\inline-math", { mathValue: composite("\\frac", { value: "a" }) });
  const editor = await mountLines([line(formula), line(formula, "b")]);
  const middles: number[] = [];
  for (const [lineIndex, element] of findAll("line.root").entries()) {
    await select(editor, { lineIndex, charIndex: 1 });
    const { height, top } = caretRect();
    // Taken from the line's own top, so that two lines at different heights on the page can be
    // compared.
    middles.push(top + height / 2 - element.getBoundingClientRect().top);
  }
  expect(middles[0]).toBeCloseTo(middles[1] as number, 0);
});

test("behind a formula that stands alone in the last visual line the caret is in that", async () => {
  const formula = composite("\\inline-math", { mathValue: "abcdefghijklmnopqrstuvwxyzabcdefgh" });
  const editor = await mountLines([line("A text that fills much of it ", formula)]);
  // The text has 29 characters and the formula is the next place, so 30 is right behind it.
  await select(editor, { lineIndex: 0, charIndex: 30 });
  const { bottom, top } = find(".math-container-symbol").getBoundingClientRect();
  // Makes sure that the formula did wrap below the text; in one visual line the checks on the
  // caret would prove nothing about the wrap.
  expect(top).toBeGreaterThan(rectOf("A text").bottom);
  const caret = caretRect();
  expect(caret.top).toBeGreaterThan(top - 3);
  expect(caret.bottom).toBeLessThan(bottom + 3);
});

describe.each([100, 200])("at %d percent", (docZoomPercentage) => {
  test.each<[string, string, number]>([
    ["in text", "wrapped", 2],
    ["at the end of a wrapped visual line", "that is", 3],
    ["at the start of the next visual line", "is longer", 0],
    ["inside a fraction", "2", 0],
    ["in a right-to-left word", "שלום", 1],
    ["in a table cell", "dd", 1],
  ])("a click %s draws the caret there", async (_, text, offset) => {
    const editor = await mountLines(page(), { docZoomPercentage });
    const { height, left, top } = rectOf(text, offset);
    // One pixel inside the character's left edge, so the caret is due at that edge. In the
    // right-to-left word the left edge is the character's end, not its beginning.
    await clickAt(editor, left + 1, top + height / 2);
    // Measured again after the click, so that the comparison holds even if the click moved the
    // text.
    const letter = rectOf(text, offset);
    const caret = caretRect();
    expect(caret.left + caret.width / 2).toBeCloseTo(letter.left, -1);
    // The room for error grows with the zoom: 4 pixels at 100 percent, 8 at 200.
    expect(Math.abs(caret.top + caret.height / 2 - (letter.top + letter.height / 2))).toBeLessThan(
      4 * (docZoomPercentage / 100),
    );
  });
});

test("a position at a wrap is drawn at the end that was clicked", async () => {
  const editor = await mountLines(page());
  // The place behind "that " and the place before "is" are one position, charIndex 20. The route
  // can't tell them apart, so the visual line to draw in has to come from the click.
  const upper = rectOf("that is", 3);
  const lower = rectOf("is longer");
  await clickAt(editor, upper.right + 8, upper.top + 5);
  const { mainSelected } = editor.getEditState();
  expect(caretRect().top).toBeLessThan(upper.bottom);
  await clickAt(editor, lower.left, lower.top + 5);
  // The same route as after the first click, yet the caret is now expected in the lower visual
  // line.
  expect(editor.getEditState().mainSelected).toEqual(mainSelected);
  expect(caretRect().top).toBeGreaterThan(upper.bottom);
});

test("a change of direction shows a second, paler caret", async () => {
  // Place 4 lies between "abc " and the right-to-left word. The end of the one and the beginning
  // of the other are apart on the screen, so one position has two places to show.
  const selected = { lineIndex: 0, charIndex: 4 };
  const editor = await mountLines([line("abc שלום def")], { selected });
  const second = find(".sub-text-cursor");
  expect(second.style.visibility).toBe("visible");
  expect(second.getBoundingClientRect().left).not.toBeCloseTo(caretRect().left, 0);
  // Between a and b both neighbours run the same way, so there is nothing for a second caret to
  // show.
  await select(editor, { lineIndex: 0, charIndex: 1 });
  expect(second.style.visibility).toBe("hidden");
});

test("the caret shows with the focus, is dimmed without, and keeps its place when lost", async () => {
  const onFocusStateChanged = vi.fn();
  const editor = await mountLines([line("text")], { onFocusStateChanged });
  const caret = find(".text-cursor");
  await vi.waitFor(() =>
    expect(caret.style).toMatchObject({ visibility: "visible", opacity: "1" }),
  );
  const other = document.body.appendChild(document.createElement("input"));
  other.focus();
  await vi.waitFor(() => expect(caret.style).toMatchObject({ opacity: "0.5" }));
  await vi.waitFor(() => expect(find("selection-wrapper").className).toBe("inactive"));
  // The whole list is compared, so a repeated report of either state fails too.
  expect(onFocusStateChanged.mock.calls).toEqual([["focus"], ["completelyLostFocus"]]);
  // What had it is gone: the text is written in again.
  other.remove();
  await vi.waitFor(() => expect(caret.style).toMatchObject({ opacity: "1" }));

  const warn = vi.spyOn(console, "warn").mockImplementation(() => {});
  const before = caret.style.transform;
  await select(editor, { lineIndex: 7, charIndex: 0 });
  expect(caret.style.transform).toBe(before);
  expect(warn).toHaveBeenCalledWith("selected is not matched with its content");
  warn.mockRestore();
});

class ClosingDialog extends Component {
  /**
   * React calls this before it takes the input out of the document, so the focus moves to the
   * editor's textarea in the middle of React's own update.
   */
  override componentWillUnmount = () => find("textarea").focus();
  override render = () => <input />;
}

test("the caret isn't dimmed when a dialog that React removes gives the focus back", async () => {
  await mountLines([line("a")]);
  const root = createRoot(document.body.appendChild(document.createElement("dialog-root")));
  // Renders at once; otherwise the input might not exist yet when the next line gives it the
  // focus.
  flushSync(() => root.render(<ClosingDialog />));
  find("dialog-root input").focus();
  await vi.waitFor(() => expect(find(".text-cursor").style.opacity).toBe("0.5"));
  flushSync(() => root.unmount());
  await vi.waitFor(() => expect(find(".text-cursor").style.opacity).toBe("1"));
});

test("a selection that was set aside comes back, and with it what was in view", async () => {
  const editor = await mountLines(Array.from({ length: 100 }, (_, index) => line(`line ${index}`)));
  const scroller = find("math-type").parentElement as HTMLElement;
  Object.assign(scroller.style, { height: "400px", overflow: "auto" });
  editor.setScrollElement(scroller);
  const [from, to] = [2, 5].map((charIndex) => ({ lineIndex: 90, charIndex }));
  editor.setSelection(from, to as CursorRoute);
  await editor.rootBatchUpdater.waitFree();
  // Set by hand and apart from the selection, so that the end of the test can tell whether this
  // very view returns.
  scroller.scrollTop = 1000;
  // Moves the selection to the first line for now and hands back the function that restores it.
  const bringBack = editor.handlers.selectionHandler?.setAside();
  await editor.rootBatchUpdater.waitFree();
  expect(editor.getSafeSelected()?.lineIndex).toBe(0);
  // Leaves the remembered view, so the final 1000 can come from `bringBack` alone.
  scroller.scrollTop = 0;
  bringBack?.();
  await editor.rootBatchUpdater.waitFree();
  expect([editor.getSafeExtendedSelected(), editor.getSafeSelected()]).toEqual([from, to]);
  expect(scroller.scrollTop).toBe(1000);
});

test("the page scrolls to a caret out of view", async () => {
  const lines = Array.from({ length: 100 }, (_, index) => line(`line ${index}`));
  const editor = await mountLines([line("a")]);
  const scroller = find("math-type").parentElement as HTMLElement;
  Object.assign(scroller.style, { height: "400px", overflow: "auto" });
  editor.setScrollElement(scroller);
  // A long text that is pasted first of all
  const selected = { lineIndex: 90, charIndex: 0 };
  batchedUpdates.in(() => editor.change({ model: { id: "m", lines }, selected }));
  await editor.rootBatchUpdater.waitFree();
  // The updater is free before the scrolling has happened: the caret is still below the window
  // here, and the next check has to wait for it.
  expect(caretRect().top).toBeGreaterThan(window.innerHeight);
  await vi.waitFor(() => expect(caretRect().bottom).toBeLessThan(window.innerHeight - 20));
});

test("a page wider than the window shows the beginnings of its lines where it can", async () => {
  const equation = { ...composite("\\math-container", { mathValue: "x" }), displayMode: true };
  const editor = await mountLines([line("m".repeat(70)), line("m".repeat(15)), line(equation)]);
  const scroller = find("math-type").parentElement as HTMLElement;
  Object.assign(scroller.style, { width: "400px", overflow: "auto" });
  find("math-type").style.width = "700px";
  editor.setScrollElement(scroller);
  const findLeft = async (selected: CursorRoute) => {
    await select(editor, selected);
    // Ends a running scroll animation at once; read in the midst of it, `scrollLeft` would be some
    // value on the way.
    domQuery.finishAnimation(scroller);
    return scroller.scrollLeft;
  };
  expect(await findLeft({ lineIndex: 0, charIndex: 70 })).toBeGreaterThan(150);
  // The end of 15 letters fits into the 400 pixels, so the page has to go back to its left edge
  // after the long line had moved it.
  expect(await findLeft({ lineIndex: 1, charIndex: 15 })).toBe(0);
  // Behind a block that fills its line nothing is written.
  expect(await findLeft({ lineIndex: 2, charIndex: 1 })).toBe(0);
  // The caret is in fact out of view at the right here, which shows that the page stayed on
  // purpose and not for want of a reason to scroll.
  expect(caretRect().left).toBeGreaterThan(400);
});

test("a full stop and brackets stay with their formula", async () => {
  await mountLines([
    line("some words (", composite("\\inline-math", { mathValue: "x+y+z" }), "). End"),
  ]);
  const formula = find(".math-container-symbol");
  const broken: number[] = [];
  // Goes through every width from 90 to 219 pixels, so that the wrap falls at one place after
  // another around the formula.
  for (let width = 90; width < 220; width++) {
    find("math-type").style.width = `${width}px`;
    const { bottom, top } = formula.getBoundingClientRect();
    // A closing bracket that begins below the formula's bottom, or an opening one that ends above
    // its top, has been torn off into another visual line.
    if (rectOf(")").top > bottom || rectOf("(").bottom < top) broken.push(width);
  }
  // Comparing the list rather than a flag makes a failure name the widths at which it broke.
  expect(broken).toEqual([]);
});

test("page keys pass a block taller than the window", async () => {
  const editor = await mountLines([line("a"), line(composite("\\bibliography")), line("b")]);
  const scroller = find("math-type").parentElement as HTMLElement;
  Object.assign(scroller.style, { height: "400px", overflow: "auto" });
  Object.assign(find("compositeblock").style, { display: "block", height: "3000px" });
  editor.setScrollElement(scroller);
  await select(editor, { lineIndex: 0, charIndex: 0 });
  const reached = [0];
  for (let press = 0; press < 5; press++) {
    await userEvent.keyboard("{PageDown}");
    // This is the actual check: each press has to scroll further than the one before, and
    // `waitUntil` throws when the page is stuck at the tall block.
    await vi.waitUntil(() => scroller.scrollTop > (reached[press] ?? 0));
    await editor.rootBatchUpdater.waitFree();
    reached.push(scroller.scrollTop);
  }
});

test("page keys show no empty paper below a short text", async () => {
  const editor = await mountLines([line("a"), line("b")]);
  const scroller = find("math-type").parentElement as HTMLElement;
  Object.assign(scroller.style, { height: "400px", overflow: "auto" });
  // The paper is taller than the scroller and could be scrolled, but both lines are in view
  // already. So the key moves the caret to the last line and leaves the page alone.
  Object.assign(find("math-type").style, { display: "block", height: "1000px" });
  editor.setScrollElement(scroller);
  await select(editor, { lineIndex: 0, charIndex: 0 });
  await userEvent.keyboard("{PageDown}");
  expect(editor.getSafeSelected()).toMatchObject({ lineIndex: 1 });
  expect(scroller.scrollTop).toBe(0);
});

describe("the highlight", () => {
  // Builds a route, nested where a key is given: at(3, 2, "0_1", at(0, 1)) is behind the first b
  // of the table's upper right cell.
  const at = (lineIndex: number, charIndex: number, key?: string, selected?: CursorRoute) => ({
    lineIndex,
    charIndex,
    ...(key && { key, selected }),
  });

  // Goes through the formula at place 50 into its fraction's upper part "a+b"; inNumerator(1) is
  // behind the a.
  const inNumerator = (charIndex: number) =>
    at(0, 50, "mathValue", at(0, 0, "value", at(0, charIndex)));

  // Within one area the exact characters count: 2 to 9 is "wrapped". An end that leaves a formula
  // or a cell widens to the whole of it, so from behind the a to behind the fraction gives "a+b2",
  // and from the middle of bb to the start of dd gives both cells.
  test.each<[string, CursorRoute, CursorRoute, string]>([
    ["part of a line", at(0, 2), at(0, 9), "wrapped"],
    ["over a wrap", at(0, 23), at(0, 34), "longer than"],
    ["a block among text", at(0, 45), at(0, 53), "with a+b2 i"],
    ["a right-to-left word", at(2, 2), at(2, 9), "c שלום "],
    ["from inside a fraction to behind it", inNumerator(1), at(0, 53), "a+b2 i"],
    ["inside a numerator", inNumerator(1), inNumerator(3), "+b"],
    ["cells", at(3, 2, "0_1", at(0, 1)), at(3, 2, "1_1", at(0, 0)), "bbdd"],
    ["nothing", at(0, 4), at(0, 4), ""],
  ])("covers %s", async (_, from, to, expected) => {
    const editor = await mountLines(page());
    // Either end may be the one with the caret, and the highlight has to be the same both ways.
    for (const [anchor, main] of [
      [from, to],
      [to, from],
    ] as const) {
      await select(editor, main, anchor);
      expect(highlightedText()).toBe(expected);
    }
  });

  test("of a formula leaves out the signs in the room behind it", async () => {
    const formula = composite("\\inline-math", { mathValue: "x" });
    const editor = await mountLines([line("(", formula, "). So")]);
    // From place 1 to 2 is the formula alone. The bracket and full stop drawn close to it belong
    // to the text around and must not be covered.
    await select(editor, at(0, 2), at(0, 1));
    expect(highlightedText()).toBe("x");
  });

  test("of many lines is made of two lines and one box between", async () => {
    const editor = await mountLines(Array.from({ length: 50 }, (_, i) => line(`line ${i}`)));
    await select(editor, at(40, 4), at(1, 6));
    expect(findAll("selection")).toHaveLength(3);
    expect(highlightedText()).toMatch(/^line 2line 3.*line 39line$/);
  });

  test.each([
    ["the first letter", "wrapped", 0, "wrapped"],
    ["the last letter's end", "wrapped", 6.9, "wrapped"],
    ["a sign behind a word", "line, with", 4.1, "line"],
    ["a number in a formula", "2", 0.2, "2"],
  ])("covers the word after a double click on %s", async (_, text, offset, expected) => {
    const editor = await mountLines(page());
    const root = find("math-edit-container");
    // The whole part of the offset picks the character and the rest how far into it: 6.9 is nine
    // tenths into the d of "wrapped".
    const { height, left, top, width } = rectOf(text, Math.floor(offset));
    const position = { x: left + (offset % 1) * width + 0.5, y: top + height / 2 };
    await userEvent.dblClick(root, { position, force: true });
    await editor.rootBatchUpdater.waitFree();
    expect(highlightedText()).toBe(expected);
  });

  // From and to: a character and how far into it, from 0 to 1.
  test.each<[string, [string, number], [string, number], string]>([
    ["not one that it touches", ["b", 0.1], ["N", 0.2], "b "],
    ["one that it covers", ["b", 0.1], ["M", 0.8], "b N+M"],
    ["not one that it leaves at once", ["M", 0.9], ["d", 0.9], " cd"],
    ["all of one that it leaves from its middle", ["+", 0.4], ["d", 0.1], "N+M c"],
    ["all of one that it enters", ["d", 0.1], ["+", 0.6], "N+M c"],
    ["letters within one", ["N", 0.1], ["+", 0.1], "N"],
  ])("of formulas a drag takes %s", async (_name, from, to, expected) => {
    const formula = composite("\\inline-math", { mathValue: "N+M" });
    const editor = await mountLines([line("ab ", formula, " cd")]);
    const root = find("math-edit-container");
    const corner = root.getBoundingClientRect();
    const positionOf = ([text, part]: [string, number]) => {
      const { height, left, top, width } = rectOf(text);
      return { x: left - corner.left + part * width, y: top - corner.top + height / 2 };
    };
    await userEvent.dragAndDrop(root, root, {
      sourcePosition: positionOf(from),
      targetPosition: positionOf(to),
    });
    await editor.rootBatchUpdater.waitFree();
    expect(highlightedText()).toBe(expected);
  });

  test("follows a drag over lines", async () => {
    const editor = await mountLines(page());
    const root = find("math-edit-container");
    const { left, top } = root.getBoundingClientRect();
    const positionOf = ({ x, y, height }: DOMRect) => ({
      x: x - left + 1,
      y: y - top + height / 2,
    });
    await userEvent.dragAndDrop(root, root, {
      sourcePosition: positionOf(rectOf("inside")),
      targetPosition: positionOf(rectOf("dd", 1)),
    });
    await editor.rootBatchUpdater.waitFree();
    const { extendedMainSelected, mainSelected } = editor.getEditState();
    // The press is one pixel into the i of "inside", so the anchor is before it.
    expect(extendedMainSelected).toEqual(at(0, 52));
    expect(mainSelected).toEqual(at(3, 2, "1_1", at(0, 1)));
    // This line lies wholly between the two ends; the pointer need not have touched its letters.
    expect(highlightedText()).toContain("abc");
  });

  test("begins with a theorem's text when a drag begins at its name", async () => {
    const editor = await mountLines([line(composite("\\theorem", { theorem: "A fact" }))]);
    // The drag starts on the name, which is not part of the text. It ends one pixel into the f,
    // reckoned from the text's first letter, so "A " is what remains before it.
    await userEvent.dragAndDrop(find("theorem-name"), find("theorem-name ~ editarea"), {
      targetPosition: { x: rectOf("fact").x - rectOf("A fact").x + 1, y: 5 },
    });
    await editor.rootBatchUpdater.waitFree();
    expect(highlightedText()).toBe("A ");
  });
});

describe("a drag that leaves the text", () => {
  /** Presses before a character and goes to a place in the window. Returns what releases the button. */
  function dragFrom(text: string, clientX: number, clientY: number, detail = 1): () => void {
    const { height, left, top } = rectOf(text);
    const send = (type: string, x: number, y: number) => {
      // The value 1 in `buttons` says that the main button is held during the move, and `detail`
      // carries the number of clicks, 2 for a double click.
      const event = { clientX: x, clientY: y, buttons: 1, detail, bubbles: true };
      // Outside the window no element is found. The body then takes the event, which still bubbles
      // up to listeners on the document.
      const element = document.elementFromPoint(x, y) ?? document.body;
      element.dispatchEvent(new MouseEvent(type, event));
    };
    send("mousedown", left + 1, top + height / 2);
    send("mousemove", clientX, clientY);
    return () => send("mouseup", clientX, clientY);
  }

  // The press is in "two" of the first line. At the left of "four" the selection ends before that
  // word, at the right behind it. After a double click both ends widen to whole words, so "four"
  // is included even from the left.
  test.each([
    ["up to the pointer's height at the left", 1, -50, "wotwothree"],
    ["up to the pointer's height at the right", 1, 600, "wotwothreefour"],
    ["whole words after a double click", 2, -50, "twotwothreefour"],
  ])("selects %s", async (_name, detail, x, expected) => {
    const lines = ["one two", "two", "three", "four", "five"].map((text) => line(text));
    await mountLines(lines);
    // The margin leaves room at the left, so 50 pixels before the text is off the page but still a
    // place beside it.
    Object.assign(find("math-type").style, { display: "block", width: "300px", margin: "0 100px" });
    const { height, left, top } = rectOf("four");
    dragFrom("wo", left + x, top + height / 2, detail)();
    await expect.poll(highlightedText).toBe(expected);
  });

  test.each([
    ["a window narrower than the page", 200],
    ["a wide window", 900],
  ])("at the right stays in the code where it began: %s", async (_name, width) => {
    const code = composite("\\code-section", { rawCode: "one two" });
    const editor = await mountLines([line("a"), line(code), line("b")]);
    const scroller = find("math-type").parentElement as HTMLElement;
    // The border is where a scroll bar lies.
    Object.assign(scroller.style, {
      width: `${width}px`,
      overflow: "auto",
      borderRight: "15px solid",
    });
    Object.assign(find("math-type").style, { display: "block", width: "400px" });
    editor.setScrollElement(scroller);
    const { height, top } = rectOf("ne");
    // The pointer ends beyond the scroller and its border. The selection has to stop at the end of
    // the code, without going on to the line below.
    dragFrom("ne", scroller.getBoundingClientRect().right + 20, top + height / 2)();
    await expect.poll(highlightedText).toBe("ne two");
  });

  test("stays in the caption of a table that it began in", async () => {
    const captioned = composite("\\table", { "0_0": "a", caption: "xy" }, { row: 1, column: 1 });
    await mountLines([line(captioned)], { style: { width: 400 } });
    const { height, right, top } = rectOf("xy", 1);
    dragFrom("xy", right + 40, top + height / 2)();
    await expect.poll(highlightedText).toBe("xy");
  });

  test("scrolls past a tall block as long as the pointer stays below", async () => {
    const editor = await mountLines([line("a"), line(composite("\\bibliography")), line("b")]);
    const scroller = find("math-type").parentElement as HTMLElement;
    Object.assign(scroller.style, { height: "300px", overflow: "auto" });
    Object.assign(find("compositeblock").style, { display: "block", height: "1000px" });
    editor.setScrollElement(scroller);
    const { bottom, left } = scroller.getBoundingClientRect();
    // The button stays down and the pointer sends no further moves, so the scrolling has to keep
    // going by itself until the last line is reached.
    const release = dragFrom("a", left + 100, bottom + 50);
    await expect.poll(() => editor.getSafeSelected()).toMatchObject({ lineIndex: 2 });
    release();
    // The anchor has to stay where the press was, however far the page has scrolled.
    expect(editor.getSafeExtendedSelected()).toMatchObject({ lineIndex: 0, charIndex: 0 });
  });
});

test("a press on the empty paper below the text goes on with the last line", async () => {
  const editor = await mountLines([line("One"), line("Two")]);
  const paper = find("math-type");
  Object.assign(paper.style, { display: "block", height: "200px" });
  // Without the focus to begin with, the key press further down shows that the click gave it back
  // to the editor.
  (document.activeElement as HTMLElement).blur();
  await userEvent.click(paper, { position: { x: 150, y: 150 }, force: true });
  expect(editor.getSafeSelected()).toMatchObject({ lineIndex: 1, charIndex: 3 });
  await userEvent.keyboard("!");
  expect(paper.textContent).toContain("Two!");
});

test("a press right below the formula that ends a solution goes on with the solution", async () => {
  const formula = composite("\\math-container", { mathValue: "F=ma" });
  const editor = await mountLines([
    line(composite("\\exercise", { solution: formula })),
    line("x"),
  ]);
  const { bottom, left } = find(
    ".exercise-section:last-child compositeblock",
  ).getBoundingClientRect();
  // Six pixels below the formula is still the solution's, so the caret goes behind the formula
  // there and not into the line with the x.
  await clickAt(editor, left + 20, bottom + 6);
  expect(editor.getSafeSelected()).toMatchObject({ key: "solution", selected: { charIndex: 1 } });
});

test.each([
  ["\\diagram", {}, undefined],
  ["\\image-container", {}, undefined],
  ["\\table", { "0_0": "cell" }, { row: 1, column: 1 }],
  ["\\latex-table", { "0_0": "cell" }, { row: 1, column: 1 }],
])("the caption of a %s takes a press right beside it only", async (command, cells, size) => {
  const caption = { ...cells, caption: "A filter" };
  const editor = await mountLines([line("One"), line(composite(command, caption, size))], {
    style: { width: 400 },
  });
  const { right, top } = rectOf("A filter", 7);
  const expectCaret = (route: object) =>
    expect.poll(() => editor.getSafeSelected()).toMatchObject(route);
  // Place 8 is the end of "A filter", which has eight characters.
  const end = { lineIndex: 1, key: "caption", selected: { charIndex: 8 } };
  await clickAt(editor, right + 6, top + 5);
  await expectCaret(end);
  // Also from within the caption
  await userEvent.keyboard("{Home}");
  await expectCaret({ ...end, selected: { charIndex: 0 } });
  await clickAt(editor, right + 6, top + 5);
  await expectCaret(end);
  // Takes the caret out of the caption first, so that the next result can't be left over from the
  // click before.
  await select(editor, { lineIndex: 0, charIndex: 0 });
  await clickAt(editor, right + 40, top + 5);
  // Forty pixels away the press no longer belongs to the caption, and the caret goes behind the
  // whole block.
  await expectCaret({ lineIndex: 1, charIndex: 1 });
});

test("a double click beside a caption presses none of the buttons that come up there", async () => {
  const drawing = composite("\\diagram", { caption: "A filter" });
  const editor = await mountLines([line(drawing)], { style: { width: 400 } });
  const root = find("math-edit-container");
  const { left, top } = root.getBoundingClientRect();
  const caption = find(".role-caption-container > span").getBoundingClientRect();
  const position = { x: caption.left - 14 - left, y: caption.top + 8 - top };
  // The first click can bring up buttons right under the pointer, where the second click then
  // lands.
  await userEvent.dblClick(root, { position, force: true });
  expect(find(".block-actions")).not.toBeNull();
  expect(editor.getModel().lines[0]?.blocks[0]).toEqual(drawing);
  // The same button does its work when it is meant, so the unchanged model above isn't due to a
  // button without effect.
  await userEvent.click(find('[title="Move caption above"]'));
  expect(editor.getModel().lines[0]?.blocks[0]).toMatchObject({ capPos: "above" });
});

test("caret and selection go along when the layout changes without an edit", async () => {
  const editor = await mountLines([line("one"), line("two")]);
  await select(editor, { lineIndex: 1, charIndex: 3 }, { lineIndex: 1, charIndex: 0 });
  find("line").style.paddingTop = "50px";
  // A function, so that each poll measures the text where it is by then.
  const text = () => rectOf("two", 2);
  await expect.poll(() => Math.abs(caretRect().left - text().right)).toBeLessThan(2);
  await expect.poll(() => caretRect().top).toBeGreaterThan(text().top - 5);
  await expect.poll(highlightedText).toBe("two");
  // A word of another width leaves the page as large as it was.
  find("line:last-of-type").style.letterSpacing = "5px";
  // The browser sends this event when fonts have loaded, which can change the width of words
  // without changing the size of the page.
  document.fonts.dispatchEvent(new Event("loadingdone"));
  await expect.poll(() => caretRect().left).toBeGreaterThan(text().right - 2);
});

/** Each asks for a change that the page shall not follow, and none comes of it. */
const refusals: Readonly<Record<string, (editor: MathEditor) => void>> = {
  "a tick where nothing can be written": () => find(".regular-checkbox").click(),
  "more levels than a document may have": (editor) => {
    // Wraps one root 101 times, which makes 102 nested levels.
    const deep = Array.from({ length: 101 }).reduce<Block>(
      (inner) => composite("\\sqrt", { value: inner }),
      composite("\\sqrt"),
    );
    const model = modelFactory.createEditorWith(deep);
    editor.onDataChanged(model, { force: true, preventScroll: true });
  },
  "a change that changes nothing": (editor) =>
    editor.onDataChanged(editor.getModel(), { force: true, preventScroll: true }),
};

test.each(Object.entries(refusals))(
  "the page follows the caret after %s",
  async (_name, refuse) => {
    const lines = Array.from({ length: 100 }, (_, index) => line(`line ${index}`));
    const editor = await mountLines([line(composite("\\checkbox")), ...lines], {
      selectOnly: true,
    });
    const scroller = find("math-type").parentElement as HTMLElement;
    Object.assign(scroller.style, { height: "400px", overflow: "auto" });
    editor.setScrollElement(scroller);
    const before = editor.getModel();
    batchedUpdates.in(() => refuse(editor));
    // Identity is compared, not content: a refused change must leave the very same model object.
    expect(editor.getModel()).toBe(before);
    // The refused changes asked not to scroll. If that wish outlived them, this selection would
    // stay out of view.
    await select(editor, { lineIndex: 90, charIndex: 0 });
    await vi.waitFor(() => expect(caretRect().bottom).toBeLessThan(window.innerHeight - 20));
  },
);
