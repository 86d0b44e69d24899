/*
 * Opens several document tabs in one page, connects them to a CollaborationService in the same
 * page, and checks that their texts come together. openTogether replaces WebSocket, puts the tabs
 * into appStore and renders them, and each view registers itself in a map through which the
 * helpers find its editor by id. Edits travel between tabs asynchronously, so the tests call
 * waitForSync before writing and then poll for the result. The service's changeCount tells how
 * many changes have reached it.
 */
import { createRoot } from "react-dom/client";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { CollaborationService } from "../collaboration/test-server/CollaborationService.ts";
import { createLinkedWebSocket } from "../collaboration/test-server/linkedWebSocket.ts";
import type { MathEditor } from "../editor-view/editor/MathEditor.tsx";
import { createRandom, pickRoutes } from "../model/edit/randomEdits.ts";
import { modelFactory } from "../model/records/modelFactory.ts";
import type { LoadedDocument } from "../model/records/storeTypes.ts";
import type { EditorModel, LineModel } from "../model/records/types.ts";
import { createWelcomeDocument } from "../model/records/welcomeDocument.ts";
import { envSettings } from "../services/envSettings.ts";
import { DocTabView } from "../shell/DocTabView.tsx";
import { appStore } from "../workspace/appStore.ts";
import { documentInfoProvider } from "../workspace/documentSaveAction.ts";
import { StateView } from "../workspace/StateView.tsx";
import { composite, line, pressKey, readText } from "./mountedEditor.tsx";

// Two tabs of one page are two participants: each has a session and an editor of its own.

const address = "ws://collaboration.test";
/**
 * The socket stub reads this variable when a connection is opened. A test can therefore assign
 * another service, and only later connections go to it.
 */
let service: CollaborationService;
/**
 * Does nothing until openTogether sets it, so the cleanup also works for a test that failed
 * earlier.
 */
let unmount = () => {};

beforeEach(() => {
  documentInfoProvider.setDocumentProvider({
    getDocumentInfo: (id = "") => views.get(id)?.getDocumentInfo(),
  });
  vi.spyOn(envSettings, "getCollaborationUrl").mockReturnValue(address);
  vi.spyOn(envSettings, "getColTickInterval").mockReturnValue(50);
});

afterEach(() => {
  // Goes first, so that closing the sessions still happens with the replaced WebSocket and the
  // mocked settings.
  unmount();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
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

/**
 * Filled by the ref in openTogether. A view mounted later under the same id takes over the entry.
 */
const views = new Map<string, DocTabView>();

/**
 * The model goes to the service only. The tabs start with the text "text" from openDocument, so
 * any other text in them has come through the session.
 */
function openTogether(model: EditorModel, ...ids: readonly string[]): void {
  service = new CollaborationService(model);
  // Has to be kept before the stub is set, or connect would call itself for every other address.
  const Real = WebSocket;
  vi.stubGlobal(
    "WebSocket",
    // The test's own tools have a connection, too.
    function connect(url: string, protocols?: string) {
      // A function called with new gives back the object it returns, so callers get the linked or
      // the real socket. An arrow function could not be called with new.
      return url === address ? new (createLinkedWebSocket(service))() : new Real(url, protocols);
    },
  );
  const host = document.body.appendChild(document.createElement("div"));
  const root = createRoot(host);
  // The store outlives a test, so the tabs have to be closed in it as well, or the next test would
  // render them again.
  unmount = () => {
    root.unmount();
    host.remove();
    for (const id of ids) appStore.dispatch({ type: "documents_closetab", id });
  };
  for (const id of ids) appStore.dispatch(openDocument(id));
  root.render(
    <StateView select={(state) => ({ tabs: state.documents.docTabs.tabs })}>
      {({ tabs }) =>
        tabs.map((tab) => (
          <div key={tab.id} style={{ position: "relative", height: 400 }}>
            <DocTabView
              ref={(view) => {
                if (view) views.set(tab.id, view);
              }}
              tab={tab}
              hidden={false}
              fullScreen={false}
              itemsBarHide={false}
              appInfoMessages={messages}
              onFullScreenToggle={() => {}}
              onTemplatesChanged={() => {}}
              requestSave={() => {}}
              onRequestDicManager={() => {}}
            />
          </div>
        ))
      }
    </StateView>,
  );
}

/**
 * The id decides the role: "plain" and "other" have no session, "reader" may not write, and the
 * rest may. All share one docUniqId, while each has its own token.
 */
function openDocument(id: string) {
  const isPlain = id === "plain" || id === "other";
  const colInfo = { writeable: id !== "reader", token: `token-${id}`, docUniqId: "shared" };
  const document: LoadedDocument = {
    id,
    name: id,
    data: modelFactory.createOneTextEditor("text"),
    originalFetchedDataJson: "",
    settings: {},
    colInfo: isPlain
      ? undefined
      : { ...colInfo, colModelLoaded: false, emptyModelAttachedToColInfo: true },
    requestRandomKey: id,
  };
  return { type: "setActiveDocument", document, newTab: true } as const;
}

/**
 * Looked up anew at each call, as a tab can get another editor. Gives nothing until the view is
 * mounted, which the polls take as not ready.
 */
const getEditor = (id: string): MathEditor | null | undefined =>
  views.get(id)?.getDocumentView()?.getEditor();
const read = (id: string) => readText(getEditor(id)?.getModel());
const readDialogs = () =>
  Array.from(document.querySelectorAll(".col-status-messages"), ({ textContent }) => textContent);

/**
 * The dialogs are searched in the whole page, so an open message in a tab that isn't named here
 * holds up the wait, too.
 */
async function waitForSync(...ids: readonly string[]): Promise<void> {
  await expect.poll(() => ids.every((id) => getEditor(id)?.isDocEnabled())).toBe(true);
  await expect.poll(readDialogs).toEqual([]);
}

/**
 * The selection has to be applied before the text is inserted, hence the wait between them. When
 * this resolves, the tab's own editor is done, but the other tabs may not have the text yet.
 */
async function write(id: string, text: string, lineIndex = 0, charIndex = 0): Promise<void> {
  const editor = getEditor(id) as MathEditor;
  await editor.rootBatchUpdater.waitFree();
  editor.setSelected({ lineIndex, charIndex });
  await editor.rootBatchUpdater.waitFree();
  editor.insertText(text);
  await editor.rootBatchUpdater.waitFree();
}

const pressUndo = (id: string) => pressKey(getEditor(id) as MathEditor, 90, { ctrlKey: true });

test("what one writes, the other sees; undo takes back only one's own", async () => {
  openTogether(modelFactory.createEditorWith([line("one"), line("two")]), "a", "b", "reader");
  await waitForSync("a", "b", "reader");
  expect(read("b")).toBe("one\ntwo");

  // Both write into "one" at once. The B at 0 pushes the A from 3 to 4, so both tabs must end with
  // "BoneA", whichever change arrives first.
  await Promise.all([write("a", "A", 0, 3), write("b", "B", 0, 0)]);
  await expect.poll(() => [read("a"), read("b")]).toEqual(["BoneA\ntwo", "BoneA\ntwo"]);
  await write("b", "!", 1, 3);
  await expect.poll(() => read("a")).toBe("BoneA\ntwo!");

  // The latest change is the "!" of b, but the undo in a has to take back the A and leave both the
  // B and the "!".
  await pressUndo("a");
  const undone = "Bone\ntwo!";
  await expect.poll(() => ["a", "b", "reader"].map(read)).toEqual([undone, undone, undone]);

  await write("reader", "refused");
  expect(read("reader")).toBe("Bone\ntwo!");
  const readOthers = () =>
    Array.from(document.querySelectorAll(".col-parties"), ({ textContent }) => textContent);
  // Each tab lists the other participants and leaves out its own.
  await expect
    .poll(readOthers)
    .toEqual(["Person 2Person 3", "Person 1Person 3", "Person 1Person 2"]);
});

test("a document that is open and was just written in joins as it is, and only if it is the same", async () => {
  const model = modelFactory.createEditorWith([line("text")]);
  openTogether(model, "a", "plain", "other");
  await waitForSync("a");
  await write("plain", "!", 0, 4);
  await write("other", "?", 0, 4);
  const editor = getEditor("plain");
  // The new service starts from "text!", which is what "plain" holds, while "other" holds "text?".
  // So only one mismatch message may appear.
  service = new CollaborationService(editor?.getModel() as EditorModel);
  const colInfo = { writeable: true, token: "t", docUniqId: "shared" };
  appStore.dispatch({ type: "document_enable_col", id: "plain", colInfo });
  appStore.dispatch({ type: "document_enable_col", id: "other", colInfo });
  await expect.poll(readDialogs).toEqual([expect.stringContaining("Server mismatched")]);
  expect(readDialogs()[0]).toContain("Reload keeps them in a document of your own.");
  // The same editor object: joining must not replace it.
  expect(getEditor("plain")).toBe(editor);
  await write("plain", "new ");
  // Only "new " is counted, because the "!" was already in the model that the service started
  // from.
  await expect.poll(() => service.changeCount).toBe(1);
});

test("a whole document is quiet by itself, and all of it can be written together", async () => {
  openTogether(createWelcomeDocument(), "a", "b");
  await waitForSync("a", "b");
  await new Promise((resolve) => setTimeout(resolve, 1000));
  // Opening alone must send nothing, though some blocks may update themselves when drawn.
  expect(service.changeCount).toBe(0);

  // A fixed seed gives the same series of random numbers in each run.
  const random = createRandom(5);
  const keys = { enter: 13, backspace: 8, delete: 46, tab: 9, left: 37, undo: 90 };
  for (let round = 0; round < 80; round++) {
    const editor = getEditor(random.pick(["a", "b"])) as MathEditor;
    await editor.rootBatchUpdater.waitFree();
    // Holds in 20 of the 80 rounds; the others go on from wherever the last edit left the caret.
    if (round % 4 === 0) {
      const [caret, other] = pickRoutes(editor.getModel(), random);
      editor.setSelection(other, caret);
      await editor.rootBatchUpdater.waitFree();
    }
    const keyCode = random.pick(Object.values(keys));
    if (random.next() < 0.5) editor.insertText("x");
    else await pressKey(editor, keyCode, { ctrlKey: keyCode === keys.undo });
  }
  // Equal texts alone are not enough, since they could match while edits are still waiting to be
  // sent.
  const isSettled = () => ["a", "b"].every((id) => !views.get(id)?.hasEdits());
  await expect.poll(() => isSettled() && read("a") === read("b")).toBe(true);
  // Guards against a run in which the texts agree because hardly anything was written.
  expect(service.changeCount).toBeGreaterThan(10);
  expect(readDialogs()).toEqual([]);
});

test("what is typed while the session begins or is broken goes into the text", async () => {
  openTogether(modelFactory.createEditorWith([line("text")]), "a");
  await typeMeanwhile("first ");
  await waitForSync("a");
  await expect.poll(() => read("a")).toBe("first text");
  await expect.poll(() => service.changeCount).toBe(1);
  // The caret stays behind "first ", so the next words go in there. The count of 2 afterwards
  // shows that reconnecting doesn't send the first change again.
  service.breakConnections();
  await typeMeanwhile("and second ");
  await waitForSync("a");
  expect(read("a")).toBe("first and second text");
  await expect.poll(() => service.changeCount).toBe(2);
});

/** Without looking where: the keyboard has to be there already. */
async function typeMeanwhile(text: string): Promise<void> {
  // The one message shows that the session isn't ready, so the text really falls into the gap.
  await expect.poll(readDialogs).toHaveLength(1);
  document.execCommand("insertText", false, text);
}

test("a block that changes itself at the same moment leaves what others wrote", async () => {
  const box = composite("\\checkbox");
  openTogether(modelFactory.createEditorWith([line("text"), line(box)]), "a");
  await waitForSync("a");
  const editor = getEditor("a") as MathEditor;
  const model = editor.getModel();
  const [text, marked] = model.lines as [LineModel, LineModel];
  const written = { ...text, blocks: line("new text").blocks };
  // Nothing is awaited between this update and the press on the checkbox, so both fall into the
  // same moment. The checkbox's own change must not bring back the old first line.
  editor.colIncrementUpdate({ model: { ...model, lines: [written, marked] } });
  const press = new MouseEvent("mousedown", { bubbles: true, cancelable: true });
  document.querySelector(".regular-checkbox")?.dispatchEvent(press);
  await editor.rootBatchUpdater.waitFree();
  expect(read("a")).toMatch(/^new text/);
  // Its line was passed on as the same object, so another object here proves that the press had an
  // effect.
  expect(editor.getModel().lines[1]).not.toBe(marked);
});

test("a session that can't go on says so, and keeps what the others didn't get", async () => {
  const store = serveDocuments();
  openTogether(modelFactory.createEditorWith([line("text")]), "a");
  await waitForSync("a");
  await write("a", "kept ");
  // The tick that would have sent it comes too late.
  service.forgetParticipants();
  await typeMeanwhile("and whole ");
  await expect
    .poll(readDialogs)
    .toEqual([expect.stringContaining("The collaboration session is no longer active")]);
  expect(readDialogs()[0]).toContain("Reload keeps them in a document of your own.");
  // Once the session has ended the editor takes no more text, unlike during the gap before.
  await write("a", "refused ");
  expect(read("a")).toBe("kept and whole text");

  // The reload comes by itself for this reason.
  await expect.poll(() => store.get("new")).toContain("kept and whole text");
  await waitForSync("a");
  // The service never got the lost words, so the reloaded tab shows "text", and they remain only
  // in the saved copy.
  await expect.poll(() => read("a")).toBe("text");
});

/** The document store, as far as a reload needs it. Gives the texts that were saved, by id. */
function serveDocuments(): ReadonlyMap<string, string> {
  const texts = new Map([["new", "{}"]]);
  vi.stubGlobal("fetch", async (url: string, { method = "GET", body }: RequestInit = {}) => {
    // "documents/a?x" gives "a". A request without an id gives "new", the id under which the test
    // looks for the copy.
    const id = /documents\/([^/?]+)/.exec(url)?.[1] ?? "new";
    if (method === "PUT") texts.set(id, String(body));
    const { colInfo } = openDocument(id).document;
    // The stored data has no lines, so the text seen after a reload can only come from the
    // session.
    const record = { id, name: id, data: '{"lines":[]}', colInfo: JSON.stringify(colInfo) };
    return Response.json(record);
  });
  return texts;
}
