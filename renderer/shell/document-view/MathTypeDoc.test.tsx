/*
 * Tries the document view as a whole: page width, zoom, exercises and the find bar. mountDocument
 * puts a view on the page and returns its instance, and the tests then call its methods or send
 * events and read the model or the page. One mock finder serves all of them, so its records of
 * calls add up and are cleared where a count matters.
 */
import { createRoot } from "react-dom/client";
import { afterEach, expect, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import {
  type AllEditorHandlers,
  registerEditorHandlers,
} from "../../editor-view/editor/handlers.ts";
import { modelFactory } from "../../model/records/modelFactory.ts";
import type { LoadedDocument } from "../../model/records/storeTypes.ts";
import { batchedUpdates } from "../../ui/dom/batchedUpdates.ts";
import { MathTypeDoc } from "./MathTypeDoc.tsx";

/**
 * The answers are fixed, so the texts can be foretold: a search lands on the last of three
 * matches, and a step forward on the first.
 */
const finder = {
  delayIncrementalFind() {},
  refreshRectsOnFind() {},
  find: vi.fn<AllEditorHandlers["findReplaceHandler"]["find"]>(() => ({
    result: { total: 3 },
    index: 2,
  })),
  findNext: vi.fn(() => 0),
  findPrevious: vi.fn(() => 1),
  requestReplace: vi.fn(),
  requestReplaceAll: vi.fn(),
  // False leaves each key to the bar, which the tests of Enter depend on.
  takeUndoKey: () => false,
  forgetSteps: () => {},
  selectCurrent() {},
  closeFindSession: vi.fn(),
};
// Registered before a view is mounted. The cast is needed because the mock has just a part of the
// handler's methods.
registerEditorHandlers({
  findReplaceHandler: () => finder as object as AllEditorHandlers["findReplaceHandler"],
});

let unmount = () => {};
// The arrow reads the variable when it runs, so it ends the document mounted last. Passing unmount
// itself would pass the empty function above.
afterEach(() => unmount());

/**
 * The given fields are spread last and override those of an empty document.
 */
function mountDocument(fields: Partial<LoadedDocument> = {}): MathTypeDoc {
  const host = document.body.appendChild(document.createElement("div"));
  const root = createRoot(host);
  unmount = () => {
    root.unmount();
    host.remove();
  };
  let view: MathTypeDoc | null = null;
  batchedUpdates.in(() =>
    root.render(
      <MathTypeDoc
        ref={(instance) => {
          view = instance;
        }}
        activeLoadedDocumentData={{
          id: "a",
          name: "A",
          data: modelFactory.createEmptyEditor(),
          originalFetchedDataJson: "",
          settings: {},
          requestRandomKey: "a",
          ...fields,
        }}
        hidden={false}
        fullScreen={false}
        itemsBarHide={false}
        onFullScreenToggle={() => {}}
        onTemplatesChanged={() => {}}
        requestSave={() => {}}
        onRequestDicManager={() => {}}
        onModelChanged={() => {}}
      />,
    ),
  );
  // The ref has filled the variable during the render, but TypeScript still takes it for null,
  // hence the double cast.
  return view as unknown as MathTypeDoc;
}

const find = <T extends HTMLElement>(selector: string) => document.querySelector<T>(selector);

/**
 * Only the press goes to the element. Move and release go to the document, as the pointer leaves a
 * narrow bar while it drags.
 */
function drag(element: HTMLElement, from: number, to: number) {
  const at = (type: string, clientX: number, buttons: number) =>
    new MouseEvent(type, { clientX, clientY: 10, buttons, bubbles: true, cancelable: true });
  element.dispatchEvent(at("mousedown", from, 1));
  document.dispatchEvent(at("mousemove", to, 1));
  document.dispatchEvent(at("mouseup", to, 0));
}

// The first row implies a page 700 wide. From there -600 would give 100, which is raised to 200,
// and 5000 would give 5700, which is cut to 2400.
test.each([
  [120, 820],
  [-600, 200],
  [5000, 2400],
])("the page's edge dragged by %d pixels makes it %d wide", (distance, width) => {
  const view = mountDocument();
  drag(find("resize-bar") as HTMLElement, 900, 900 + distance);
  expect(view.getModel().pageSettings?.pageSize).toMatchObject({ width, sizeUnit: "px" });
  expect(find("math-type")?.getBoundingClientRect().width).toBe(width);
});

test("a document begins with the zoom chosen last", async () => {
  const choose = async (zoom: string) => {
    await userEvent.click(find("[aria-label=Zoom]") as HTMLElement);
    await userEvent.click(page.getByRole("option", { name: zoom, exact: true }));
  };
  vi.stubGlobal("mathGlobal", { appMode: "main" });
  mountDocument();
  await choose("200%");
  // The first view has to go, so that the second can't take the zoom from it.
  unmount();
  const view = mountDocument();
  expect(view.getEditor()?.getDocZoomContainer().zoomRatio).toBe(2);
  // The choice outlasts the view, so it is set back for the tests that follow.
  await choose("100%");
});

test("a document that may not be changed keeps its width, and gets no exercise", () => {
  // The historyInfo is what makes this document unchangeable, and its single line must survive the
  // call.
  const view = mountDocument({ historyInfo: { createDate: 0 } });
  expect(find("resize-bar")?.hidden).toBe(true);
  batchedUpdates.in(() => view.addExercise());
  expect(view.getModel().lines).toHaveLength(1);
});

test("an exercise takes the place of an empty last line, and an empty one follows", () => {
  // An empty line appears as undefined.
  const readLines = () => view.getModel().lines.map(({ blocks }) => blocks[0]?.text);
  const view = mountDocument({ data: modelFactory.createOneTextEditor("Fall") });
  batchedUpdates.in(() => view.addExercise());
  expect(readLines()).toEqual(["Fall", "\\exercise", undefined]);
  batchedUpdates.in(() => view.addExercise());
  expect(readLines()).toEqual(["Fall", "\\exercise", "\\exercise", undefined]);
  // The second exercise took the empty line at index 2, and the selection is in its question.
  expect(view.getEditor()?.getSafeSelected()).toMatchObject({ lineIndex: 2, key: "question" });
});

test("the find bar searches while typing, steps by Enter and ends its search when it closes", () => {
  const view = mountDocument();
  batchedUpdates.in(() => view.showFindAndReplace(true));
  const field = find<HTMLInputElement>("search input") as HTMLInputElement;
  expect(document.activeElement).toBe(field);
  // React tracks the value through a property on the element itself and would ignore an input
  // event after a plain assignment. The setter of the prototype goes past that.
  const setValue = Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, "value")?.set;
  const enter = (value: string) =>
    batchedUpdates.in(() => {
      setValue?.call(field, value);
      field.dispatchEvent(new Event("input", { bubbles: true }));
    });
  enter("x");
  expect(finder.find.mock.lastCall?.slice(0, 2)).toEqual(["x", "plain-text"]);
  expect(find("search output")?.textContent).toBe("3 of 3");
  batchedUpdates.in(() =>
    field.dispatchEvent(new KeyboardEvent("keydown", { key: "Enter", bubbles: true })),
  );
  // The mock's findNext answers 0, which is shown counted from one.
  expect(find("search output")?.textContent).toBe("1 of 3");

  find(".replace-row > input")?.dispatchEvent(
    new KeyboardEvent("keydown", { key: "Enter", bubbles: true }),
  );
  // Nothing was typed as a replacement, so an empty text is handed over.
  expect(finder.requestReplace).toHaveBeenCalledWith("", "plain-text");

  // In the suggestions of a formula Enter takes a symbol.
  batchedUpdates.in(() => find("[aria-label='Find Math']")?.click());
  // This input lies inside the math field but not in its hidden-input-wrapper, so the bar must
  // leave its Enter alone.
  const suggestion = document.createElement("input");
  find(".math-search-field math-type")?.append(suggestion);
  // The Enter in the find field has already called this once.
  finder.findNext.mockClear();
  suggestion.dispatchEvent(new KeyboardEvent("keydown", { key: "Enter", bubbles: true }));
  expect(finder.findNext).not.toHaveBeenCalled();

  // Changing to math mode with nothing typed there has ended a session too, and only the closing
  // of the bar is to be counted.
  finder.closeFindSession.mockClear();
  batchedUpdates.in(() => view.closeFindAndReplace());
  expect(find("search")).toBeNull();
  expect(finder.closeFindSession).toHaveBeenCalledOnce();
});

test("Show Replace leads to the replacement once there is something to find", async () => {
  const view = mountDocument();
  batchedUpdates.in(() => view.showFindAndReplace(false));
  const button = () => page.getByRole("button", { name: "Show Replace" });
  await userEvent.click(button());
  // There is nothing to find yet, so the button has led to the find field, and the key lands
  // there.
  await userEvent.keyboard("x");
  expect(find<HTMLInputElement>("[aria-label=Find]")?.value).toBe("x");
  // The first click closes the row and the second opens it again, now with "x" to find, so the
  // focus goes to the replacement.
  await userEvent.click(button());
  await userEvent.click(button());
  expect(document.activeElement).toBe(find("[aria-label='Replace with']"));
});
