/*
 * Mounts tabs in a real page and checks what must hold when something goes wrong: a failing
 * document stays contained, the last drawn edit survives, the document in front is remembered, and
 * messages don't cover the text. Tests call mountTabs, which draws inside batchedUpdates so that
 * the page can be read right after. The same call sets unmount, which runs after each test, and
 * showOnly, which therefore acts on the tabs mounted last.
 */
import { createRoot } from "react-dom/client";
import { afterEach, expect, test, vi } from "vitest";
import type { MathEditor } from "../editor-view/editor/MathEditor.tsx";
import { scheduler } from "../model/environment/scheduler.ts";
import { modelFactory } from "../model/records/modelFactory.ts";
import type { Block, EditorModel } from "../model/records/types.ts";
import { installFakeTransport } from "../services/fakeTransport.ts";
import { batchedUpdates } from "../ui/dom/batchedUpdates.ts";
import { appStore } from "../workspace/appStore.ts";
import { customUser } from "../workspace/stateChanges.ts";
import type { AppInfoMessages } from "./appInfoMessages.ts";
import { DocTabView } from "./DocTabView.tsx";

let unmount = () => {};
afterEach(() => unmount());

/** Stands for whatever no repair knows. */
const damaged = modelFactory.createEditorWith({
  id: "a",
  text: "a",
  // A getter, so that the failure comes when the style is read for drawing and not when this
  // module is loaded.
  get style(): Block["style"] {
    throw new Error("It can't be drawn");
  },
});
const messages = {
  onClearDocumentError() {},
  onMaintainClose() {},
  onDataBackupInfoClose() {},
  onUnsavedDocumentsClose() {},
  onTolvaneImportErrorMessageClose() {},
  onNewVersionClose() {},
  onArchiveInfoClose() {},
  onColInfoClose() {},
};

let showOnly = (_shown: number) => {};

/** One tab for each document. */
function mountTabs(
  documents: readonly EditorModel[],
  shownMessages?: Partial<AppInfoMessages>,
): readonly DocTabView[] {
  // React and the reporter write the failure there.
  vi.spyOn(console, "error").mockImplementation(() => {});
  const host = document.body.appendChild(document.createElement("div"));
  const root = createRoot(host);
  unmount = () => {
    root.unmount();
    host.remove();
    vi.restoreAllMocks();
  };
  const views: DocTabView[] = [];
  // The index serves as document id, React key and requestRandomKey. As these stay the same, a
  // later drawing by showOnly updates the mounted tabs instead of replacing them.
  const drawTab = (data: EditorModel, index: number, hidden = false) => {
    const id = String(index);
    const loadedDoc = { id, name: id, data, settings: {}, requestRandomKey: id };
    return (
      <DocTabView
        key={id}
        ref={(view) => {
          if (view) views[index] = view;
        }}
        tab={{
          id,
          saveStatus: "saved",
          isDocumentLoading: false,
          isSaving: false,
          loadedDoc: { ...loadedDoc, originalFetchedDataJson: "stored" },
        }}
        hidden={hidden}
        fullScreen={false}
        itemsBarHide={false}
        appInfoMessages={{ ...messages, ...shownMessages }}
        onFullScreenToggle={() => {}}
        onTemplatesChanged={() => {}}
        requestSave={() => {}}
        onRequestDicManager={() => {}}
      />
    );
  };
  const tabs = documents.map((data, index) => drawTab(data, index));
  showOnly = (shown) =>
    batchedUpdates.in(() =>
      root.render(documents.map((data, index) => drawTab(data, index, index !== shown))),
    );
  batchedUpdates.in(() => root.render(tabs));
  return views;
}

function getEditor(tab: DocTabView | undefined): MathEditor | undefined {
  // The cast goes through unknown to reach the editor ref, so the type checker won't notice here
  // if that field is renamed.
  const view = tab?.getDocumentView() as unknown as { editor: { current: MathEditor } } | undefined;
  return view?.editor.current;
}
const readTabs = () =>
  [...document.querySelectorAll(".document-tab")].map(
    (tab) => tab.querySelector("math-type-error, math-type editarea")?.textContent,
  );

test("a document that can't be drawn says so, is never saved, and leaves the other tabs alone", async () => {
  const log = vi.spyOn(console, "log");
  const [broken, sound] = mountTabs([damaged, modelFactory.createOneTextEditor("Sound")]);
  expect(readTabs()).toEqual([
    expect.stringContaining("This document has been corrupted"),
    "Sound",
  ]);
  // No view came up and no edit was drawn, so there is no model that a save could put in place of
  // the stored text.
  expect(broken?.getDocumentInfo()?.model).toBeUndefined();
  expect(log).toHaveBeenCalledWith(`0-${navigator.userAgent}-stored`);

  const next = modelFactory.createOneTextEditor("Goes on");
  batchedUpdates.in(() => getEditor(sound)?.change({ model: next }));
  expect(readTabs()[1]).toBe("Goes on");
});

test("the next start opens the document that was in front last", async () => {
  const transport = installFakeTransport();
  appStore.dispatch(customUser((user) => ({ ...user, isAnonymous: false })));
  mountTabs(["One", "Two"].map((text) => modelFactory.createOneTextEditor(text)));
  vi.useFakeTimers();
  // Both tabs are mounted as shown, so tab 1, mounted last, is the one remembered at first.
  // Showing 1 hides tab 0; showing 0 again brings it back from hidden, which makes it remember
  // itself. The request for document 0 below proves that this switch counted.
  for (const shown of [1, 0]) showOnly(shown);
  // One that stops the window until then is not opened again.
  vi.advanceTimersByTime(2000);
  // find throws while there is no such request: none is out after 2 seconds, and one is by 4
  // seconds.
  expect(() => transport.find("/editing")).toThrow();
  vi.advanceTimersByTime(2000);
  vi.useRealTimers();
  expect(transport.find("/editing").url).toBe("/api/documents/0/editing");
  vi.unstubAllGlobals();
});

test("an edit that can't be drawn costs no other edit", async () => {
  const [tab] = mountTabs([modelFactory.createOneTextEditor("Old")]);
  // A new view takes its changes for settling until a scheduler callback has run. Without this
  // wait "Written" would not be recorded as an edit, and there would be nothing to fall back on
  // below.
  await new Promise<void>((resolve) => scheduler.next(resolve));
  const written = modelFactory.createOneTextEditor("Written");
  batchedUpdates.in(() => getEditor(tab)?.change({ model: written }));
  batchedUpdates.in(() => getEditor(tab)?.change({ model: damaged }));
  expect(readTabs()).toEqual([expect.stringContaining("Everything that was written before")]);
  // The failed drawing took the view down, so the model comes from the last recorded edit, the
  // same object and not a copy.
  expect(tab?.getDocumentInfo()?.model).toBe(written);
});

test("a message lies above the text, not over it", async () => {
  const text = modelFactory.createOneTextEditor("First line");
  mountTabs([text], { tolvaneImportErrorMessage: "It can't be read\nand here is more" });
  const edgeOf = (selector: string) => document.querySelector(selector)?.getBoundingClientRect();
  // A missing element gives undefined, then NaN, which is not greater than 0, so the poll goes on
  // until both elements are there.
  await expect
    .poll(() => Number(edgeOf("math-type line")?.top) - Number(edgeOf("error")?.bottom))
    .toBeGreaterThan(0);
});
