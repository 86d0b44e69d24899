/*
 * Drives a mounted editor in the browser with synthetic touch and drag events, then checks the
 * caret, the selection, the on-screen keys, the context menu and the outline. The touch tests
 * first make the environment report a mobile device and mount only then. Results are read from the
 * editor's state, from its model as text, or from the page. Where a change comes late the tests
 * poll or wait; elsewhere they expect it at once.
 */
import { afterEach, describe, expect, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import type { MathEditor } from "../editor-view/editor/MathEditor.tsx";
import { appEnvironment } from "../model/environment/appEnvironment.ts";
import { batchedUpdates } from "../ui/dom/batchedUpdates.ts";
import "../ui/theme.css";
import { composite, enter, line, mountLines, readText, unmountEditor } from "./mountedEditor.tsx";

// The device spy would otherwise outlive its test and reach the drag tests below.
afterEach(() => {
  unmountEditor();
  vi.restoreAllMocks();
});

const find = (selector: string) => document.querySelector(selector) as HTMLElement;
/**
 * Labels such as \frac hold a backslash, which would start an escape inside the quoted attribute
 * value if it weren't escaped itself.
 */
const key = (label: string) => find(`.btn-ripple[aria-label="${CSS.escape(label)}"]`);
const caretIndex = (editor: MathEditor) => editor.getEditState().mainSelected?.charIndex;
const pause = (time: number) => new Promise((resolve) => setTimeout(resolve, time));

/** As the browser sends it for one finger; true when nobody cancelled it. */
function touch(type: string, target: Element, clientX = 0, clientY = 0): boolean {
  const finger = new Touch({ identifier: 1, target, clientX, clientY });
  const isUp = type === "touchend";
  // A lifted finger is no longer among the touches on the screen, but changedTouches still has to
  // name it.
  const touches = isUp ? [] : [finger];
  const options = { touches, changedTouches: [finger], bubbles: true, cancelable: true };
  return target.dispatchEvent(new TouchEvent(type, options));
}

describe("in the touch view", () => {
  const formula = () => composite("\\inline-math", { mathValue: "ab" });
  const mount = (route = { lineIndex: 0, charIndex: 0 }) => {
    vi.spyOn(appEnvironment, "isMobileOrTablet").mockReturnValue(true);
    const lines = [line("0123456789 text", formula())];
    return mountLines(lines, { selected: route, mobileSelectionMark: true, style: { width: 500 } });
  };

  // One touch moves the caret from 0 to 1 at once. It still stands at 1 after 300 ms, so a short
  // tap moves it one place only and the repeats begin later. The last wait shows that no repeat
  // follows once the finger is lifted.
  test("a held arrow key repeats until the finger is lifted", async () => {
    const editor = await mount();
    await expect.poll(() => key("Right")).not.toBeNull();
    expect(touch("touchstart", key("Right"))).toBe(false);
    expect(caretIndex(editor)).toBe(1);
    await pause(300);
    expect(caretIndex(editor)).toBe(1);
    await expect.poll(() => caretIndex(editor)).toBeGreaterThan(3);
    touch("touchend", key("Right"));
    const reached = caretIndex(editor);
    await pause(200);
    expect(caretIndex(editor)).toBe(reached);
  });

  test("the keys fit the place of the caret and insert there", async () => {
    // The text takes the indices 0 to 14, so the formula stands at 15. Inside it the caret is
    // between a and b, which is why = and the fraction land there.
    const editor = await mount({ ...enter(["mathValue"], 1), charIndex: 15 });
    await expect.poll(() => key("\\frac")).not.toBeNull();
    expect(key("\\inline-math")).toBeNull();
    touch("touchstart", key("="));
    await editor.rootBatchUpdater.waitFree();
    touch("touchstart", key("\\frac"));
    expect(readText(editor.getModel())).toBe("0123456789 text\\inline-math{a=\\frac{}{}b}");
    batchedUpdates.in(() => editor.setSelected({ lineIndex: 0, charIndex: 2 }));
    await expect.poll(() => key("\\inline-math")).not.toBeNull();
  });

  test("the caret stays above the keys, also in a window that gets lower", async () => {
    vi.spyOn(appEnvironment, "isMobileOrTablet").mockReturnValue(true);
    const lines = Array.from({ length: 100 }, (_, index) => line(`line ${index}`));
    const editor = await mountLines(lines);
    const scroller = find("math-type").parentElement as HTMLElement;
    Object.assign(scroller.style, { height: "100vh", overflow: "auto" });
    editor.setScrollElement(scroller);
    const isFree = () => {
      const { bottom } = find(".text-cursor").getBoundingClientRect();
      return bottom < find(".mobile-keys-support-region").getBoundingClientRect().top;
    };
    batchedUpdates.in(() => editor.setSelected({ lineIndex: 60, charIndex: 0 }));
    await expect.poll(isFree).toBe(true);
    // Taken before the window shrinks, so that the last line can give later tests the old size
    // back.
    const { innerHeight, innerWidth } = window;
    await page.viewport(innerWidth, innerHeight - 200);
    await expect.poll(isFree).toBe(true);
    await page.viewport(innerWidth, innerHeight);
  });

  test("the mark drags the end of the selection to its dot", async () => {
    const editor = await mount();
    const mark = find("selection-mark");
    const { left, top } = mark.getBoundingClientRect();
    const text = find("math-edit-container block").getBoundingClientRect();
    const letter = text.width / 15;
    // The finger holds the mark 20 pixels below its top. The move adds the same 20 to the 27
    // between mark and dot, so the dot ends 5 pixels below the top of the text, just past the
    // fourth of 15 letters of average width.
    touch("touchstart", mark, left + 20, top + 20);
    // The dot lies 27 pixels above the mark.
    touch("touchmove", mark, text.left + 4 * letter + 1, text.top + 5 + 27 + 20);
    touch("touchend", mark);
    await editor.rootBatchUpdater.waitFree();
    expect(editor.getEditState().extendedMainSelected).toEqual({ lineIndex: 0, charIndex: 0 });
    expect(caretIndex(editor)).toBe(4);
    expect(key("Select All")).not.toBeNull();
    expect(key("Right")).toBeNull();
  });

  test("a resting finger opens the menu, whose entries work once it is lifted", async () => {
    const editor = await mount();
    const text = find("math-edit-container block");
    batchedUpdates.in(() =>
      editor.setSelection({ lineIndex: 0, charIndex: 0 }, { lineIndex: 0, charIndex: 3 }),
    );
    touch("touchstart", text, 40, 5);
    await expect.poll(() => find(".editor-context-menu")).not.toBeNull();
    const cut = () => find("ct-item.cut");
    // The finger is still down, so this click must change nothing. Once it is lifted and 150 ms
    // have passed, the same entry cuts the selected 012 and the text begins with 3456.
    await userEvent.click(cut());
    expect(readText(editor.getModel())).toMatch(/^0123/);
    expect(touch("touchend", text, 40, 5)).toBe(false);
    await pause(150);
    await userEvent.click(cut());
    expect(readText(editor.getModel())).toMatch(/^3456/);
  });
});

describe("files dragged over the document", () => {
  function drag(type: string, target: Element, files: readonly File[] = []): void {
    const dataTransfer = new DataTransfer();
    for (const file of files) dataTransfer.items.add(file);
    const { left, top } = target.getBoundingClientRect();
    const point = { clientX: left + 30, clientY: top + 5 };
    const options = { dataTransfer, bubbles: true, cancelable: true, ...point };
    // Callers check outline and caret right after this without polling, so the editor's updates
    // have to be done when it returns.
    batchedUpdates.in(() => target.dispatchEvent(new DragEvent(type, options)));
  }
  const image = new File(["x"], "a.png", { type: "image/png" });

  test("outline it, take the caret along, and say when they can't be inserted", async () => {
    const onRequestMsgBox = vi.fn();
    const editor = await mountLines([line("some text")], {
      onRequestMsgBox,
      rootSymbolSupports: ["\\inline-math"],
    });
    const page = find("math-edit-container");
    const text = find("math-edit-container block");
    const outline = () => find("math-type").style.outline;
    // A browser enters the inner element before it leaves the outer one. Two enters and one leave
    // mean that the files are still over the document, so the outline has to stay.
    drag("dragenter", page);
    drag("dragenter", text);
    drag("dragleave", page);
    drag("dragover", text);
    expect(outline()).toContain("green");
    expect(caretIndex(editor)).toBe(3);
    drag("drop", text, [image]);
    expect(outline()).toBe("");
    const [, message, type] = onRequestMsgBox.mock.calls[0] ?? [];
    expect([type, message]).toEqual(["info", "This can't be inserted here."]);
  });

  test("leave a document alone that may only be selected in", async () => {
    const onRequestMsgBox = vi.fn();
    await mountLines([line("some text")], { onRequestMsgBox, selectOnly: true });
    drag("dragenter", find("math-edit-container"));
    drag("drop", find("math-edit-container"), [image]);
    expect(find("math-type").style.outline).toBe("");
    expect(onRequestMsgBox).not.toHaveBeenCalled();
  });
});
