import { afterEach, expect, test, vi } from "vitest";
import { userEvent } from "vitest/browser";
import type { MathEditor } from "../editor-view/editor/MathEditor.tsx";
import type { Party, RemoteCursor, ViewElement } from "../editor-view/types.ts";
import { modelFactory } from "../model/records/modelFactory.ts";
import type { CursorRoute, LineModel } from "../model/records/types.ts";
import { composite, enter, line, mountLines, unmountEditor } from "./mountedEditor.tsx";

afterEach(() => unmountEditor());

const ada = { siteId: 1, displayName: "Ada" };
const nameless = { siteId: 2, displayName: "" };
const at = (lineIndex: number, charIndex: number): CursorRoute => ({ lineIndex, charIndex });

const show = (editor: MathEditor, otherParties: Party[], cursors: RemoteCursor[]) =>
  editor.colIncrementUpdate({ remoteCursors: { otherParties, cursors } });

/** Each caret's names, and the text of its line behind it. */
const readCarets = () =>
  Array.from(document.querySelectorAll(".rmcsgr"), (group) => {
    const { bottom, left, top } = (group.querySelector(".rmcs") as Element).getBoundingClientRect();
    const range = document.caretRangeFromPoint(left + 2, (top + bottom) / 2);
    const names = Array.from(group.querySelectorAll(".rcnt > span"), (name) => name.textContent);
    const text = range?.startContainer.textContent?.slice(range.startOffset);
    return `${names.join(" and ")}: ${text}`;
  });

const mountTogether = (lines: readonly LineModel[], onColEvent = vi.fn()) =>
  mountLines(lines, { inColMode: true, onColEvent });

test("the carets of others stand where they write, with their names", async () => {
  const editor = await mountTogether([line("one two"), line("three")]);
  show(
    editor,
    [ada, nameless, { siteId: 3, displayName: "Grace" }],
    [
      { siteId: 1, selected: at(0, 4), extendedSelected: at(0, 1) },
      { siteId: 2, selected: at(0, 4) },
    ],
  );
  await expect.poll(readCarets).toEqual(["Ada and Anonymous: two", "Grace: one two"]);
  expect(document.querySelectorAll(".remote-selection > selection")).toHaveLength(1);

  show(editor, [nameless], [{ siteId: 2, selected: at(7, 0) }]);
  await expect.poll(readCarets).toEqual(["Anonymous: two"]);
  show(editor, [], []);
  await expect.poll(readCarets).toEqual([]);
});

test("they follow what is typed before them", async () => {
  const onColEvent = vi.fn();
  const editor = await mountTogether([line("one two")], onColEvent);
  show(editor, [ada], [{ siteId: 1, selected: at(0, 4) }]);
  await userEvent.keyboard("12");
  await expect.poll(readCarets).toEqual(["Ada: e two"]);
  expect(onColEvent).toHaveBeenLastCalledWith({ type: "remote-cursor-reposition", siteIds: [1] });
  show(editor, [ada], [{ siteId: 1, selected: at(0, 6) }]);
  await expect.poll(readCarets).toEqual(["Ada: two"]);
});

test("a name makes room for the user's own caret", async () => {
  const editor = await mountTogether([line("one two"), line(), line(), line(), line("three")]);
  show(editor, [ada], [{ siteId: 1, selected: at(0, 2) }]);
  const getOpacity = () => (document.querySelector(".rcnt") as HTMLElement | null)?.style.opacity;
  await userEvent.keyboard("{ArrowRight}{ArrowRight}{ArrowRight}");
  await expect.poll(getOpacity).toBe("0.1");
  await userEvent.keyboard("{ArrowDown}{ArrowDown}{ArrowDown}{ArrowDown}");
  await expect.poll(getOpacity).toBe("0.8");
});

test("the line that one writes in stays where it is when somebody adds lines above it", async () => {
  const lines = Array.from({ length: 100 }, (_, index) => line(`line ${index}`));
  const editor = await mountTogether(lines);
  const scroller = document.querySelector("math-type")?.parentElement as HTMLElement;
  // The browser does the same by itself where it can.
  Object.assign(scroller.style, { height: "400px", overflow: "auto", overflowAnchor: "none" });
  editor.setScrollElement(scroller);
  scroller.scrollTop = 1000;
  const written = [...document.querySelectorAll("line")].find(
    (each) => each.getBoundingClientRect().top > 150,
  );
  const getTop = () => Math.round(written?.getBoundingClientRect().top ?? 0);
  const top = getTop();
  const model = editor.getModel();
  editor.colIncrementUpdate({
    model: { ...model, lines: [line("new"), line("new"), ...model.lines] },
  });
  await expect.poll(() => scroller.scrollTop).toBeGreaterThan(1000);
  await editor.rootBatchUpdater.waitFree();
  expect(getTop()).toBe(top);
});

test("a diagram shows itself what others have selected in it", async () => {
  const label = { ...modelFactory.createEditorWith("label"), id: "de1", isTextMode: true };
  const shape = { data: { p: { x: 50, y: 50 } } };
  const diagram = { ...composite("\\diagram"), elements: { de1: { ...label, shape } } };
  const editor = await mountTogether([line("a", diagram)]);
  const element = document.querySelector("compositeblock") as ViewElement<object>;
  const view = { remoteSelect: vi.fn(), unsetRemote: vi.fn() };
  Object.assign(element.componentInstance as object, view);
  editor.diagrams.add(element.componentInstance);

  const selected = { ...at(0, 1), key: "de1", selected: enter([], 2) };
  show(editor, [nameless], [{ siteId: 2, selected }]);
  expect(view.remoteSelect).toHaveBeenCalledWith([
    expect.objectContaining({ siteId: 2, siteName: "", ids: [], rootSelected: selected }),
  ]);
  await expect.poll(() => document.querySelector(".rmcs-names.left")).toBeTruthy();
  expect(view.unsetRemote).not.toHaveBeenCalled();
  show(editor, [nameless], [{ siteId: 2, selected: at(0, 0) }]);
  expect(view.unsetRemote).toHaveBeenCalledOnce();
});
