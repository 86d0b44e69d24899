/*
 * Mounts a real editor in the browser page and checks formulas by the rectangles and font sizes
 * the browser reports. The helpers build a model from strings and blocks, show it, and look
 * elements up by selector across the whole document. Symbols and input handlers are registered
 * once, before any editor is mounted. After mounting or replacing content, a test waits for the
 * editor's batch updater to be free, since earlier measurements could catch a half-finished
 * layout.
 */
import { createRoot } from "react-dom/client";
import { afterEach, beforeAll, expect, test } from "vitest";
import { userEvent } from "vitest/browser";
import { docCompositeDefinitions } from "../doc-composites/docCompositeDefinitions.ts";
import { editorInputHandlers } from "../editor-input/editorInputHandlers.ts";
import { registerEditorHandlers } from "../editor-view/editor/handlers.ts";
import { MathEditor } from "../editor-view/editor/MathEditor.tsx";
import type { EditArea } from "../editor-view/lines/EditArea.tsx";
import type { ViewElement } from "../editor-view/types.ts";
import { modelFactory } from "../model/records/modelFactory.ts";
import type { Block, CompositeBlock, CursorRoute } from "../model/records/types.ts";
import { symbolRegistry } from "../symbols/symbolRegistry.ts";
import { batchedUpdates } from "../ui/dom/batchedUpdates.ts";
import { mathCompositeDefinitions } from "./mathCompositeDefinitions.ts";

beforeAll(() => {
  symbolRegistry.initAll([...mathCompositeDefinitions, ...docCompositeDefinitions]);
  registerEditorHandlers(editorInputHandlers);
});

/**
 * Starts as a no-op so that the cleanup can run even if a test fails before mounting. Removing the
 * host matters because lookups search the whole document, and a leftover formula would shift their
 * indexes.
 */
let unmount = () => {};
afterEach(() => unmount());

type Part = string | Block;

const editorOf = (parts: readonly Part[]) =>
  modelFactory.createEditorWithSingleLineBlocks(
    parts.map((part) => (typeof part === "string" ? modelFactory.createTextBlock(part) : part)),
  );

/**
 * Turns each list of parts into an editor under its key, so { powerValue: ["2"] } gives one
 * element holding the text "2". The extra fields are spread last and therefore win over what the
 * factory and the elements set.
 */
function composite(text: string, elements: Record<string, Part[]>, fields: object = {}) {
  const editors = Object.entries(elements).map(([key, parts]) => [key, editorOf(parts)]);
  const block = modelFactory.createComposite(text);
  return { ...block, elements: Object.fromEntries(editors), ...fields } as CompositeBlock;
}

const frac = (value: Part, sub1: Part) => composite("\\frac", { value: [value], sub1: [sub1] });
const inline = (...parts: Part[]) => composite("\\inline-math", { mathValue: parts });
const display = (...parts: Part[]) =>
  composite("\\math-container", { mathValue: parts }, { displayMode: true });

async function show(parts: readonly Part[], selected?: CursorRoute): Promise<MathEditor> {
  const host = document.body.appendChild(document.createElement("div"));
  const root = createRoot(host);
  let editor: MathEditor | null = null;
  // React calls the ref with null on unmount; the fallback keeps the last instance instead of
  // losing it.
  const setEditor = (instance: MathEditor | null) => {
    editor = instance ?? editor;
  };
  const model = editorOf(parts);
  batchedUpdates.in(() =>
    root.render(
      <MathEditor ref={setEditor} model={model} selected={selected} shouldFocusOnCreated />,
    ),
  );
  unmount = () => {
    root.unmount();
    host.remove();
  };
  // The ref is assigned inside a callback, which the type checker does not follow, hence the cast.
  // The render has to be committed when the batch returns, or the next line would read from null.
  const mounted = editor as unknown as MathEditor;
  await mounted.rootBatchUpdater.waitFree();
  return mounted;
}

/** As an edit inside the area would. */
async function replaceContent(editor: MathEditor, selector: string, parts: readonly Part[]) {
  // The element must carry an EditArea as its component instance. The callback receives a complete
  // new editor, so the old content is replaced as a whole, not merged.
  const area = find(selector).componentInstance as EditArea;
  batchedUpdates.in(() => area.props.onDataChanged?.(editorOf(parts)));
  await editor.rootBatchUpdater.waitFree();
}

/**
 * An index past the last match yields undefined despite the cast: rect then throws, while a
 * truthiness check on the result simply fails.
 */
const find = (selector: string, index = 0) =>
  document.querySelectorAll(selector)[index] as ViewElement;
const rect = (selector: string, index = 0) => find(selector, index).getBoundingClientRect();
const fontSize = (element: Element) => Number.parseFloat(getComputedStyle(element).fontSize);

test("a fraction is smaller in a line of text and inside another one", async () => {
  await show([inline(frac("a", "b")), display(frac("a", frac("b", "c")))]);
  // Only the length of this array counts. In document order the three fractions are the one in
  // text, the outer displayed one and the one nested in its denominator; with a base of 20px they
  // should measure 15, 20 and 15.
  const sizes = ["a", "a", "b"].map((_, index) => fontSize(find(".fraction-symbol", index)));
  const base = fontSize(find(".math-container-symbol"));
  expect(sizes.map((size) => size / base)).toEqual([0.75, 1, 0.75]);
});

test("the bar stands between the parts, at the height of a minus", async () => {
  await show([display("x", frac("a", "b"))]);
  const bar = rect(".frac-line > inline");
  const letter = rect(".enumerator block");
  expect(bar.width).toBeGreaterThanOrEqual(letter.width);
  expect(rect(".enumerator baselineblock").bottom).toBeLessThan(bar.top);
  expect(rect(".denominator baselineblock").bottom).toBeGreaterThan(bar.bottom);
  // The bar should lie a quarter of the font size above the bottom of the baseline block. One
  // digit of precision allows a deviation below 0.05, so at 20px the distance must be between 4
  // and 6 pixels.
  const axis = rect("line baselineblock", 1).bottom - bar.bottom;
  expect(axis / fontSize(find(".fraction-symbol"))).toBeCloseTo(0.25, 1);
});

test("a power stands higher beside a fraction, and moves when that changes", async () => {
  const power = () => composite("\\power", { powerValue: ["2"] });
  const editor = await show([display("x", power(), "+", frac("a", "b"), power())]);
  // A smaller top means higher on the page: the power behind the fraction must start more than 5
  // pixels above the one behind the letter.
  expect(rect(".power-value", 1).top).toBeLessThan(rect(".power-value").top - 5);

  const before = rect(".power-value", 1).top - rect(".enumerator").top;
  // Nesting a fraction makes the numerator taller. The gap between power and numerator top must
  // stay within 6 pixels of what it was, which fails if the power keeps its old height.
  await replaceContent(editor, ".enumerator", [frac("a", "b")]);
  const after = rect(".power-value", 1).top - rect(".enumerator").top;
  expect(Math.abs(after - before)).toBeLessThan(6);
});

test("an index stands as high beside an accented letter as beside a plain one", async () => {
  const accent = (command: string, value: Part) => composite(command, { value: [value] });
  const letters = ["x", accent("\\hat", "x"), accent("\\dot", accent("\\overrightarrow", "x"))];
  const index = () => composite("\\index", { indexValue: ["i"] });
  // Letters and indexes alternate, so the index value at position n belongs to letter n. A new
  // index block is built for each letter.
  await show([inline(...letters.flatMap((letter) => [letter, index()]))]);
  const tops = letters.map((_, position) => rect(".index-value", position).top);
  expect(Math.max(...tops) - Math.min(...tops)).toBeLessThan(1);
});

test("an edit in a part changes that part alone, and the root sign grows with it", async () => {
  const editor = await show([display(composite("\\sqrt", { value: ["x"] }), "y")]);
  const signWidth = () => rect("sqrt-symbol-line polygon").width;
  const width = signWidth();
  // Kept from before the edit so that the blocks can be compared by identity afterwards.
  const container = editor.getModel().lines[0]?.blocks[0] as CompositeBlock;

  await replaceContent(editor, "sqrt-edit > .edit-area", ["x + a long sum"]);
  expect(signWidth()).toBeGreaterThan(width + 40);
  expect(Math.abs(signWidth() - rect("sqrt-edit").width)).toBeLessThan(1);

  const changed = editor.getModel().lines[0]?.blocks[0] as CompositeBlock;
  const blocks = (block: CompositeBlock) => block.elements.mathValue?.lines[0]?.blocks ?? [];
  // Identity, not equality: the untouched "y" must be the very same object, so an edit may only
  // replace the blocks on the path down to the changed part.
  expect(blocks(changed)[1]).toBe(blocks(container)[1]);
  expect((blocks(changed)[0] as CompositeBlock).elements.value?.lines[0]?.blocks[0]?.text).toBe(
    "x + a long sum",
  );
});

test("limits stand over and under a displayed sum, and beside one in text", async () => {
  const sum = () => composite("\\sum", { from: ["n"], to: ["i"] });
  await show([display(sum()), inline(sum())]);
  // Each pair belongs to one formula: the first holds the sign and the .from limit of the
  // displayed sum, the second the same two of the sum in text. So index 1 in either pair is the
  // limit, and the checks below compare a limit with its own sign.
  const [signs, uppers] = [0, 1].map((index) => [rect("symbol", index), rect(".from", index)]) as [
    [DOMRect, DOMRect],
    [DOMRect, DOMRect],
  ];
  expect(signs[1].left).toBeCloseTo(signs[0].left, 0);
  expect(uppers[1].left).toBeGreaterThan(uppers[0].left + 5);
});

test("the index of a displayed maximum stands under the middle of its name", async () => {
  const maximum = (index: string) => [
    composite("\\max", {}),
    composite("\\index", { indexValue: [index] }),
  ];
  // Names and indexes 0 and 1 are displayed, number 2 stands in text. The long second index is
  // wider than its name, which tests that it does not slide under the first one.
  await show([display("a", ...maximum("i"), ...maximum("i+j+k+l+m")), inline(...maximum("i"))]);
  const name = (index: number) => rect("constant-text", index);
  const limit = (index: number) => rect(".index-value", index);
  for (const index of [0, 1]) {
    const [above, below] = [name(index), limit(index)];
    // Left plus right is twice the middle, so comparing the sums compares the centres without
    // halving.
    expect(below.left + below.right).toBeCloseTo(above.left + above.right, 0);
    expect(below.top).toBeGreaterThan(above.top + above.height / 2);
  }
  expect(limit(1).left).toBeGreaterThanOrEqual(name(0).right);
  expect(limit(2).left).toBeGreaterThanOrEqual(name(2).right);
});

test("the selected root offers a degree, which then has the caret", async () => {
  const route = (level: object): CursorRoute => ({ lineIndex: 0, charIndex: 0, ...level });
  const inRadicand = route({
    key: "mathValue",
    selected: route({ key: "value", selected: route({}) }),
  });
  const editor = await show([display(composite("\\sqrt", { value: ["x"] }))], inRadicand);
  // The button is driven by the mouse press alone; no click follows.
  find("add").dispatchEvent(new MouseEvent("mousedown", { bubbles: true, cancelable: true }));
  await editor.rootBatchUpdater.waitFree();
  expect(find("sqrt-top")).toBeTruthy();
  // In the route passed in, this level had the key "value"; the press must have moved it to the
  // new degree.
  expect(editor.getEditState().mainSelected?.selected?.key).toBe("sub1");
});

test("a typed formula is laid out as it grows", async () => {
  await show([]);
  // Nothing is clicked first, so the keys reach the editor only because it takes the focus when
  // created.
  await userEvent.keyboard("a$x^2+y_i");
  const tops = [".power-value", ".index-value"].map((selector) => rect(selector).top);
  await expect.poll(() => document.querySelector("blocks")?.textContent).toContain("x2+yi");
  expect(tops[0]).toBeLessThan((tops[1] ?? 0) - 5);
});
