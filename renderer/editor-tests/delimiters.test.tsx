/*
 * Checks that brackets and bars in a formula take the height of what they enclose. The tests build
 * a formula from blocks or type into it, then measure the drawn elements and compare them with
 * each other, with the content, or with their height before an edit. The size also shows in the
 * model as a flag on the delimiter, which is read alongside the measurements after edits.
 * Measuring makes sense once the pending updates are done, so typing goes through a helper that
 * waits for them.
 */
import { afterEach, expect, test } from "vitest";
import { userEvent } from "vitest/browser";
import type { MathEditor } from "../editor-view/editor/MathEditor.tsx";
import { modelFactory } from "../model/records/modelFactory.ts";
import type { Block, CompositeBlock } from "../model/records/types.ts";
import { symbolRegistry } from "../symbols/symbolRegistry.ts";
import { composite, enter, mountEditor, readText, unmountEditor } from "./mountedEditor.tsx";

afterEach(() => unmountEditor());

const text = modelFactory.createTextBlock;
const fraction = () => composite("\\frac", { value: "a", sub1: "b" });
const single = (command: string) => symbolRegistry.getModelByName(command) as Block;

/**
 * Mounts one inline formula made of the given blocks, with the caret at its start, so that a typed
 * "(" stands in front of them.
 */
async function formula(blocks: readonly Block[], docZoomPercentage = 100): Promise<MathEditor> {
  const area = composite("\\inline-math");
  const mathValue = modelFactory.createEditorWithSingleLineBlocks(blocks);
  const model = modelFactory.createEditorWith({ ...area, elements: { mathValue } });
  return mountEditor({ model, selected: enter(["mathValue"]), docZoomPercentage });
}

async function type(editor: MathEditor, keys: string): Promise<void> {
  await userEvent.keyboard(keys);
  // Heights read before the batched updates have finished could still be those from before the
  // keystroke.
  await editor.rootBatchUpdater.waitFree();
}

const find = (selector: string) => [...document.querySelectorAll<HTMLElement>(selector)];
/**
 * Matches come in document order, whatever the order in the selector, so the tests can pick a
 * delimiter by its position from left to right.
 */
const delimiters = () => find("opensymbolblock, closesymbolblock, .middle-vert-symbol");
const heights = () => delimiters().map((element) => element.getBoundingClientRect().height);

/** As the document's converters write them: "(" or "\left(". */
const flags = (editor: MathEditor) => {
  const area = editor.getModel().lines[0]?.blocks[0];
  const line = (area as CompositeBlock).elements.mathValue?.lines[0];
  // True stands for the small form "(" and false for the fitted "\left("; blocks without the flag,
  // such as a fraction, give undefined.
  return (line?.blocks ?? []).map((block) => (block as { ___normal?: boolean }).___normal);
};

test.each([100, 200])(
  "typed parentheses fit a fraction, and shrink when it goes, at %d percent",
  async (zoom) => {
    const editor = await formula([fraction()], zoom);
    await type(editor, "(");
    // Without a partner the bracket stays small even with a fraction right behind it.
    expect(delimiters().map(({ className }) => className)).toEqual(["bracket-symbol normal"]);
    const [small = 0] = heights();

    await type(editor, "{End})");
    const inside = find(".fraction-symbol")[0]?.getBoundingClientRect() as DOMRect;
    for (const element of delimiters()) {
      const { bottom, top } = element.getBoundingClientRect();
      expect(top).toBeLessThan(inside.top);
      expect(bottom).toBeGreaterThan(inside.bottom);
      // What sticks out above and below may differ by less than 2 px at 100 percent and 4 px at
      // 200.
      expect(Math.abs(inside.top - top - (bottom - inside.bottom))).toBeLessThan(zoom / 50);
    }
    expect(flags(editor)).toEqual([false, undefined, false]);

    await type(editor, "{ArrowLeft}{Backspace}");
    expect(readText(editor.getModel())).toBe("\\inline-math{()}");
    expect(heights()).toEqual([small, small]);
    expect(flags(editor)).toEqual([true, true]);
  },
);

test("an outer pair covers the inner one; what has no partner stays small", async () => {
  const [left, right] = [single("("), single(")")];
  const inner = [single("["), fraction(), single("]")];
  // The closing ")" pairs with the nearer "(", so the very first one is left alone. From left to
  // right the heights are: alone, outer, inner start, inner end, outer end.
  await formula([single("("), left, ...inner, text("+"), right]);
  const [alone = 0, outer = 0, innerStart = 0, innerEnd, outerEnd] = heights();
  expect(outer).toBeGreaterThan(innerStart);
  expect([innerEnd, outerEnd]).toEqual([innerStart, outer]);
  expect(alone).toBeLessThan(innerStart / 1.5);
});

test("a middle bar is as high as its pair, also after the pair has shrunk", async () => {
  const high = composite("\\frac", { value: fraction(), sub1: "c" });
  const editor = await formula([single("{"), text("x"), single("\\middle|"), high, single("}")]);
  const before = heights();
  expect(new Set(before).size).toBe(1);
  // From the end, one step left passes "}", and Backspace then removes the nested fraction,
  // leaving "x" and the bar between the braces.
  await type(editor, "{End}{ArrowLeft}{Backspace}");
  expect(new Set(heights().map(Math.round)).size).toBe(1);
  expect(heights()[0]).toBeLessThan((before[0] ?? 0) / 1.5);
  expect(flags(editor)).toEqual([true, undefined, true, true]);
});

test("scripts stand at the ends of a high delimiter", async () => {
  const scripts = composite("\\power-index", { powerValue: "2", indexValue: "k" });
  await formula([single("("), fraction(), single(")"), scripts]);
  const closing = delimiters()[1]?.getBoundingClientRect() as DOMRect;
  const [power, index] = [".power-value", ".index-value"].map(
    (selector) => find(selector)[0]?.getBoundingClientRect() as DOMRect,
  ) as [DOMRect, DOMRect];
  // A script centred on the middle of the delimiter would be half its height away from either end,
  // twice what is allowed here.
  const size = closing.height / 4;
  expect(Math.abs((power.top + power.bottom) / 2 - closing.top)).toBeLessThan(size);
  expect(Math.abs((index.top + index.bottom) / 2 - closing.bottom)).toBeLessThan(size);
});
