import type { KeyboardEvent as ReactKeyboardEvent } from "react";
import { flushSync } from "react-dom";
import { afterEach, describe, expect, test, vi } from "vitest";
import { userEvent } from "vitest/browser";
import type { MathEditor } from "../editor-view/editor/MathEditor.tsx";
import type { FindMode } from "../editor-view/types.ts";
import { modelFactory } from "../model/records/modelFactory.ts";
import type { Block, LineModel, PageOrientation } from "../model/records/types.ts";
import {
  composite,
  enter,
  line,
  mountLines,
  readText,
  unmountEditor,
  whenDrawn,
} from "./mountedEditor.tsx";

afterEach(() => unmountEditor());

const finderOf = (editor: MathEditor) =>
  editor.handlers.findReplaceHandler as NonNullable<typeof editor.handlers.findReplaceHandler>;
const textOf = (editor: MathEditor) => readText(editor.getModel());

/** The text that each highlight covers, from its left to its right edge. */
const readBoxes = (name: string) =>
  Array.from(document.querySelectorAll(name), (mark) => {
    const { bottom, left, right, top } = mark.getBoundingClientRect();
    const [from, to] = [left + 1, right - 1].map((x) =>
      document.caretRangeFromPoint(x, (top + bottom) / 2),
    );
    const text = from?.startContainer.textContent ?? "";
    return from?.startContainer === to?.startContainer
      ? text.slice(from?.startOffset, to?.startOffset)
      : "?";
  });
const readMarks = () => readBoxes("rh-rect");
const readCurrent = () => readBoxes("rh-selected-rect");

const table = (left: string | Block, right: string | Block) =>
  composite("\\table", { "0_0": left, "0_1": right });
const formula = (...blocks: readonly Block[]) =>
  blocks.map((value) => composite("\\inline-math", { mathValue: value }));

describe("the highlight", () => {
  test("covers the matches in text and cells, and goes from one to the next", async () => {
    const fraction = composite("\\frac", { value: "one" });
    const editor = await mountLines([
      line("👩‍🚀 One two"),
      line("a ", table("no one", "x"), " one", ...formula(fraction)),
    ]);
    const finder = finderOf(editor);
    expect(finder.find("one", "plain-text")).toMatchObject({ index: 0, result: { total: 3 } });
    await expect.poll(readMarks).toEqual(["One", "one", "one"]);
    expect([finder.findNext(), finder.findNext(), finder.findNext()]).toEqual([1, 2, 0]);
    expect(finder.findPrevious()).toBe(2);

    expect(finder.find("one", "math-mode")).toMatchObject({ index: 0, result: { total: 1 } });
    finder.closeFindSession();
    await expect.poll(readMarks).toEqual([]);
    await userEvent.keyboard("one");
    await whenDrawn();
    // Longer than the pause in the typing that a search would wait for.
    await new Promise((done) => setTimeout(done, 150));
    expect(readMarks()).toEqual([]);
  });

  test("follows what is typed, once the typing pauses", async () => {
    const onIncrementalFindInfoChanged = vi.fn();
    const editor = await mountLines([line()], { onIncrementalFindInfoChanged });
    expect(finderOf(editor).find("ab", "plain-text").result.total).toBe(0);
    await userEvent.keyboard("xab ab");
    await expect.poll(readMarks).toEqual(["ab", "ab"]);
    expect(readCurrent()).toEqual(["ab"]);
    const lastFound = () => onIncrementalFindInfoChanged.mock.lastCall?.[0];
    expect(lastFound()).toMatchObject({ index: 0 });
    finderOf(editor).requestReplaceAll("c", "plain-text");
    await expect.poll(lastFound).toMatchObject({ replaced: 2, result: { total: 0 } });
    await userEvent.keyboard("ab");
    await expect.poll(lastFound).toMatchObject({ replaced: undefined, result: { total: 1 } });
  });

  test("leaves the caret at the match that is shown, if there is one", async () => {
    const editor = await mountLines([line("the first")]);
    const finder = finderOf(editor);
    finder.find("first", "plain-text");
    finder.selectCurrent();
    await whenDrawn();
    expect(editor.getSafeSelected()?.charIndex).toBe(9);
    finder.find("firstx", "plain-text");
    finder.selectCurrent();
    await whenDrawn();
    expect(editor.getSafeSelected()?.charIndex).toBe(9);
  });

  test.each([50, 3])("brings a match in line %d below what stands over the page", async (place) => {
    const bar = document.body.appendChild(document.createElement("div"));
    const lines = Array.from({ length: 80 }, (_, index) => line(index === place ? "here" : "x"));
    const editor = await mountLines(lines, { getFindAndReplaceElement: () => bar });
    const scroll = editor.getMathTypeHtmlElement()?.parentElement as HTMLElement;
    Object.assign(scroll.style, { height: "300px", overflow: "auto" });
    Object.assign(bar.style, { position: "fixed", top: 0, height: "60px" });
    editor.setScrollElement(scroll);
    scroll.scrollTop = 20;
    finderOf(editor).find("here", "plain-text");
    const { top } = scroll.getBoundingClientRect();
    const getPlace = () =>
      document.querySelector("rh-selected-rect")?.getBoundingClientRect().top ?? 0;
    await expect.poll(getPlace).toBeCloseTo(Math.max(60, top + 30), 0);
    // The letters that it lacks lead back, also when they come before the page has moved.
    finderOf(editor).find("h", "plain-text");
    finderOf(editor).find("hex", "plain-text");
    await expect.poll(() => scroll.scrollTop).toBe(20);
    bar.remove();
  });
});

describe("replacing one match", () => {
  test("goes on behind the replacement, and from the last to the first", async () => {
    const editor = await mountLines([line("a-a")]);
    const finder = finderOf(editor);
    finder.find("a", "plain-text");
    finder.requestReplace("aa", "plain-text");
    await expect.poll(readMarks).toEqual(["a", "a", "a"]);
    finder.requestReplace("b", "plain-text");
    expect(textOf(editor)).toBe("aa-b");
    finder.requestReplace("c", "plain-text");
    expect(textOf(editor)).toBe("ca-b");
    expect(() => finder.requestReplace("b", "math-mode")).toThrow("unexpected mode");
  });

  test("right after an edit hits the match where it is now", async () => {
    const editor = await mountLines([line("ab cd")]);
    finderOf(editor).find("cd", "plain-text");
    await userEvent.keyboard("xyz");
    finderOf(editor).requestReplace("!", "plain-text");
    expect(textOf(editor)).toBe("xyzab !");
  });

  test("keeps the style of the text", async () => {
    const [bold] = line("bold").blocks;
    const editor = await mountLines([line("a ", { ...bold, style: { isBold: true } } as Block)]);
    finderOf(editor).find("old", "plain-text");
    finderOf(editor).requestReplace("elow", "plain-text");
    const { blocks } = editor.getModel().lines[0] as LineModel;
    expect(blocks.map(({ style, text }) => [text, style?.isBold])).toEqual([
      ["a ", undefined],
      ["below", true],
    ]);
  });
});

test("the keys of undo and redo in the search are for what was replaced from there", async () => {
  const editor = await mountLines([line("a a")]);
  await userEvent.keyboard("typed ");
  const finder = finderOf(editor);
  const press = async (key: string) => {
    const event = new KeyboardEvent("keydown", { key, keyCode: key.charCodeAt(0), ctrlKey: true });
    const isTaken = finder.takeUndoKey(event as object as ReactKeyboardEvent);
    await whenDrawn();
    return isTaken && textOf(editor);
  };
  finder.find("a", "plain-text");
  expect(await press("Z")).toBe(false);
  for (const text of ["b", "c"]) {
    finder.requestReplace(text, "plain-text");
    await whenDrawn();
  }
  const states: unknown[] = [];
  for (const key of "ZZZYYY") states.push(await press(key));
  expect(states).toEqual(["b a", "a a", "a a", "b a", "b c", "b c"].map((text) => `typed ${text}`));
  finder.forgetSteps();
  expect(await press("Z")).toBe(false);
});

describe("replacing all matches", () => {
  const scripts = () => formula(composite("\\power", { powerValue: "x" }));

  const index = (indexValue: string) => composite("\\index", { indexValue });
  const raised = {
    ...composite("\\inline-math"),
    elements: {
      mathValue: modelFactory.createEditorWith([
        line("x", composite("\\power", { powerValue: "2" })),
      ]),
    },
  };
  const both = composite("\\power-index", { powerValue: "2", indexValue: "1" });

  test.each<[string, LineModel[], string | Block[], string | Block[], string]>([
    ["leaves its own output alone", [line("abb ab")], "ab", "a", "ab a|"],
    ["takes no more than was counted", [line("aaa"), line("a")], "a", "aa", "aaaaaa\naa|"],
    [
      "works inside of composites",
      [line("q"), line(table("q q", "q")), line("q "), line(table("x", "q")), line("x")],
      "q",
      "yes",
      "yes\n\\table{yes yes}{yes}\nyes \n\\table{x}{yes|}\nx",
    ],
    ["keeps capitals", [line("Die A, die A, DIE A")], "die a", "the B", "The B, the B, THE B|"],
    ["removes", [line("x👩‍🚀a"), line("👩‍🚀b👩‍🚀c")], "👩‍🚀", "", "xa\nb|c"],
    [
      "puts formulas into formulas",
      [line(...scripts(), ...scripts())],
      "x",
      [composite("\\frac", { value: "a", sub1: "b" })],
      "\\inline-math{\\power{\\frac{a}{b}}}\\inline-math{\\power{\\frac{a}{b}|}}",
    ],
    [
      "puts a subscript below the power that follows",
      [line(raised)],
      "x",
      [...line("R").blocks, index("1")],
      "\\inline-math{R\\power-index{2}{1}|}",
    ],
    [
      "raises a power as a whole",
      [line(raised)],
      "x",
      [...line("y").blocks, composite("\\power", { powerValue: "3" })],
      "\\inline-math{(y\\power{3})\\power{2}|}",
    ],
    [
      "leaves a subscript its power",
      [line(...formula(both, index("1")))],
      [index("1")],
      [index("a")],
      "\\inline-math{\\power-index{2}{a}}\\inline-math{\\index{a}|}",
    ],
  ])("%s", async (_name, lines, search, replacement, expected) => {
    const editor = await mountLines(lines, { selected: enter([], 1) });
    const field = document.body.appendChild(document.createElement("input"));
    field.focus();
    const before = editor.getModel();
    const mode = typeof replacement === "string" ? "plain-text" : "math-mode";
    finderOf(editor).find(search, mode);
    finderOf(editor).requestReplaceAll(replacement, mode);
    await editor.rootBatchUpdater.waitFree();
    expect(textOf(editor)).toBe(expected.replace("|", ""));
    expect(document.activeElement).toBe(field);
    field.remove();

    editor.requestFocusWithoutScroll();
    await userEvent.keyboard("|");
    expect(textOf(editor)).toBe(expected);
    await userEvent.keyboard("{Control>}zz{/Control}");
    expect(editor.getModel()).toEqual(before);
  });

  test("reaches footnotes and folded text, where nothing is shown, with the same step", async () => {
    const note = { ...composite("\\footnote"), fnLines: [line("a q")] };
    const folded = composite("\\text-mode-group", { value: " ? " });
    const hiddenData = modelFactory.createEditorWith("q and q");
    const editor = await mountLines([
      line("x q", note),
      line({ ...folded, collapsed: true, hiddenData } as Block),
    ]);
    const before = editor.getModel();
    const unseen = { total: 3, kind: "hidden text" };
    expect(finderOf(editor).find("q", "plain-text")).toMatchObject({
      result: { total: 1 },
      unseen,
    });
    finderOf(editor).requestReplaceAll("z", "plain-text");
    await editor.rootBatchUpdater.waitFree();
    const [first, second] = editor.getModel().lines.map(({ blocks }) => blocks.at(-1));
    expect(readText({ lines: (first as typeof note).fnLines })).toBe("a z");
    expect(readText((second as { hiddenData?: typeof hiddenData }).hiddenData)).toBe("z and z");
    await userEvent.keyboard("{Control>}z{/Control}");
    expect(editor.getModel()).toEqual(before);
  });

  test("reaches the labels of figures: plain ones, those with an index, and words", async () => {
    const length = modelFactory.createEditorWith([line("L", index("1"), "=5")]);
    const span = modelFactory.createEditorWith("Span F");
    const labels = { force: "F=5", length: "L1=5", span: "Span F", title: "Beam F=5" };
    const figure = { type: "scientific-figure", data: { labels, labelModels: { length, span } } };
    const diagram = { ...composite("\\diagram"), shapes: [{ id: "dp1", ...figure }] };
    const editor = await mountLines([line(diagram)]);
    const read = () => {
      const [block] = editor.getModel().lines[0]?.blocks ?? [];
      return (block as unknown as typeof diagram).shapes[0]?.data;
    };
    const replaceAll = async (search: string, replacement: string, mode: FindMode) => {
      const { unseen } = finderOf(editor).find(search, mode);
      finderOf(editor).requestReplaceAll(replacement, mode);
      await editor.rootBatchUpdater.waitFree();
      return unseen;
    };
    expect(await replaceAll("=5", "=7", "math-mode")).toEqual({ total: 2, kind: "figures" });
    expect(await replaceAll("Beam", "Girder", "plain-text")).toEqual({ total: 1, kind: "figures" });
    // Words in a field for formulas
    expect(await replaceAll("F", "Q", "math-mode")).toEqual({ total: 1, kind: "figures" });
    expect(await replaceAll("Span", "Width", "plain-text")).toEqual({ total: 1, kind: "figures" });
    const changed = { force: "Q=7", length: "L1=7", span: "Width F", title: "Girder F=5" };
    expect(read()?.labels).toEqual(changed);
    expect(Object.keys(read()?.labelModels ?? {})).toEqual(["length", "span"]);
  });

  test("reaches headers, and undo keeps what the print settings have changed since", async () => {
    const editor = await mountLines([line("x q")]);
    const { getPageSettings, setPrintedPageSize } = editor.getFixedContextHandler().getMtFuncs();
    const print = (header: string, orientation?: PageOrientation) =>
      flushSync(() =>
        setPrintedPageSize({
          headerFooterModel: { header: [line(header)], footer: [] },
          orientation,
        }),
      );
    const read = () => {
      const header = getPageSettings().printedPageSize?.headerFooterModel.header ?? [];
      return [textOf(editor), readText({ lines: header })];
    };
    print("q Ltd");
    const unseen = { total: 1, kind: "header/footer" };
    expect(finderOf(editor).find("q", "plain-text")).toMatchObject({ unseen });
    finderOf(editor).requestReplaceAll("z", "plain-text");
    await editor.rootBatchUpdater.waitFree();
    expect(read()).toEqual(["x z", "z Ltd"]);
    print("z Ltd 2", "landscape");
    await userEvent.keyboard("{Control>}z{/Control}");
    expect(read()).toEqual(["x q", "q Ltd"]);
    expect(getPageSettings().printedPageSize?.orientation).toBe("landscape");
    print("q Ltd 3");
    await userEvent.keyboard("{Control>}y{/Control}");
    expect(read()).toEqual(["x z", "z Ltd 2"]);
    await userEvent.keyboard("{Control>}z{/Control}");
    expect(read()).toEqual(["x q", "q Ltd 3"]);
  });
});
