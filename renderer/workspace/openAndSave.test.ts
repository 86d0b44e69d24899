/*
 * Runs opening, saving, closing and recovering of documents through a real AppStore, with the
 * network and the page's own copies replaced by fakes. A test dispatches an operation, finds the
 * request it sent by its URL and answers it by hand, so the test decides in which order answers
 * arrive. The text in an editor is simulated by the record of written texts, which the document
 * provider reads whenever a save asks for the model. Promises of operations are therefore often
 * held in a variable and awaited only after their requests were answered.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { modelFactory } from "../model/records/modelFactory.ts";
import type { DocumentInfo, DocumentNode, OpenParams } from "../model/records/storeTypes.ts";
import { backupDocStore } from "../services/backupDocStore.ts";
import { DocumentSaver, saveTimeoutMs } from "../services/DocumentSaver.ts";
import { installFakeTransport, settle } from "../services/fakeTransport.ts";
import { documentFontsLoader } from "../services/fonts/documentFontsLoader.ts";
import { AppStore, createAppState } from "./appStore.ts";
import {
  keepStoredText,
  reloadDocument,
  requestCloseTab,
  requestEditingDocument,
  showUnsavedText,
} from "./documentOpener.ts";
import {
  documentInfoProvider,
  documentSaveAction,
  requestSaveDocument,
} from "./documentSaveAction.ts";
import { lostDocuments } from "./lostDocuments.ts";
import { findUnsavedDocuments } from "./startUp.ts";
import { keepCopy } from "./treeActions.ts";

let store: AppStore;
let transport: ReturnType<typeof installFakeTransport>;
/** What stands in the editor of each tab. */
let written: Record<string, string>;

beforeEach(() => {
  vi.spyOn(documentFontsLoader, "fetch").mockResolvedValue(["Asana"]);
  // There is no database here.
  const nothing = async () => {};
  // All four resolve to undefined, so by default no document has an unsaved copy. A test that
  // needs one overrides a single call, and must do so before the operation that asks for it.
  for (const name of ["save", "settle", "findUnsaved", "remove"] as const) {
    vi.spyOn(backupDocStore, name).mockImplementation(nothing);
  }
  for (const name of ["listUnsaved", "listDocuments"] as const) {
    vi.spyOn(backupDocStore, name).mockResolvedValue([]);
  }
  transport = installFakeTransport();
  store = new AppStore({
    ...createAppState(),
    user: { isAnonymous: false, settings: {}, loading: false },
  });
  // Only a, b and c are in the tree. Other ids, such as "old" or "shared by a link", stand for
  // documents the tree doesn't know.
  const documents: DocumentNode[] = ["a", "b", "c"].map((id) => ({ id, name: id }));
  store.dispatch({ type: "documents_settree", tree: { id: null, documents, directories: [] } });
  written = {};
  const savers: Record<string, DocumentSaver> = {};
  documentInfoProvider.setDocumentProvider({
    getDocumentInfo(id = store.getState().documents.docTabs.selectedId): DocumentInfo {
      // A document keeps one saver for the whole test, so a second save meets the same object as
      // the first.
      savers[id] ??= new DocumentSaver();
      // The model is built at each call and so has the latest text. A document nobody has written
      // in contains its own id, as answerDocument also sends it.
      const model = createDocument(written[id] ?? id);
      return { id, model, saveHandler: savers[id] };
    },
  });
});
afterEach(() => {
  // Some tests switch to fake timers, which would otherwise stay in force for the next test.
  vi.useRealTimers();
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
});

const tab = (id: string) => store.getState().documents.docTabs.tabs.find((one) => one.id === id);
const tabIds = () => store.getState().documents.docTabs.tabs.map(({ id }) => id);
const createDocument = (text: string) =>
  modelFactory.createEditorWith([modelFactory.createPureTextLine(text)]);

/**
 * The tests don't await the result, because they themselves have yet to give the answer that
 * opening waits for.
 */
function open(docId: string, params?: Partial<OpenParams>) {
  return store.dispatch(requestEditingDocument({ docId, ...params }));
}

/**
 * The question mark belongs to the URL of a load; the text of a save goes to a URL that ends in
 * content. The model is a JSON string within the answer.
 */
async function answerDocument(id: string) {
  const data = JSON.stringify(createDocument(id));
  await transport.find(`/api/documents/${id}?`).answer({ id, name: id, data });
}

/**
 * Each document is answered before the next is asked for, so the tabs stand in the given order and
 * the last one is in front.
 */
async function openAll(...ids: string[]) {
  for (const id of ids) {
    open(id, { newTab: true });
    await answerDocument(id);
  }
}

/**
 * Acts as typing does: the text changes first, then the tab becomes unsaved. No stopSaving is
 * sent, so a save that runs goes on counting as running.
 */
function write(id: string, text: string) {
  written[id] = text;
  store.dispatch({ type: "requestSaveStatus", id, status: "unsave" });
}

/**
 * A failed save resolves to its message, so a test can await it and compare the text without
 * catching.
 */
const save = () => store.dispatch(requestSaveDocument()).catch((error: Error) => error.message);
/** Sent when the page has its own copy. */
async function saveRequest(id: string) {
  // Saving goes through several promises before it sends anything; they have to run before the
  // request can be found.
  await settle();
  return transport.find(`/api/documents/${id}/content`);
}

test("a document takes the place of the tab that asked for it, wherever the user went", async () => {
  await openAll("a", "b");
  // Tab b is in front now, so c is to replace b, even though a is selected before the answer
  // comes.
  open("c");
  store.dispatch({ type: "documents_selecttab", id: "a" });
  write("a", "not to be lost");
  await answerDocument("c");
  expect(tabIds()).toEqual(["a", "c"]);
  expect(tab("a")).toMatchObject({ saveStatus: "unsave", isDocumentLoading: false });
});

test("of two requests for one tab only the second is shown; other tabs load on", async () => {
  await openAll("a");
  open("b");
  const first = transport.find("/api/documents/b?");
  open("c");
  // Both requests were meant for the tab of a, so the second ends the first.
  expect(first.isAborted()).toBe(true);
  await answerDocument("c");
  expect(tabIds()).toEqual(["c"]);

  // This load has its own tab. Opening b from c must not end it, and its answer comes last without
  // changing the order of the tabs.
  open("a", { newTab: true });
  store.dispatch({ type: "documents_selecttab", id: "c" });
  open("b");
  await answerDocument("b");
  await answerDocument("a");
  expect(tabIds()).toEqual(["b", "a"]);
});

test("an unsaved document leaves its tab only when the store has all of it", async () => {
  await openAll("a");
  write("a", "first words");
  open("b");
  expect((await saveRequest("a")).body).toContain("first words");
  // The answer for b is there, but the save of a is still open, so a keeps its tab.
  await answerDocument("b");
  expect(tabIds()).toEqual(["a"]);

  // Written while the first save runs. Its answer therefore doesn't cover the whole text, and a
  // second save has to follow before b may take the tab.
  write("a", "first words and more");
  await (await saveRequest("a")).answer({});
  expect((await saveRequest("a")).body).toContain("and more");
  expect(tabIds()).toEqual(["a"]);
  await (await saveRequest("a")).answer({});
  expect(tabIds()).toEqual(["b"]);
});

test("a refused save keeps the document in its tab, and the tab open", async () => {
  await openAll("a");
  write("a", "my work");
  open("b");
  await answerDocument("b");
  await (await saveRequest("a")).answer({ message: "The store is read-only" }, 422);
  // Holds after the refused change of document and again after the refused close. The message has
  // the reason of the store in its first line and the reassurance in the second.
  const kept = {
    saveStatus: "unsave",
    isDocumentLoading: false,
    isSaving: false,
    docError: {
      message: expect.stringMatching(/read-only.*\nWhat was saved before is safe/),
      errorType: "saveError",
    },
  };
  expect(tab("a")).toMatchObject(kept);

  // The promise answers whether the tab was closed: false after the refusal, true once the store
  // has accepted the text.
  const closing = store.dispatch(requestCloseTab("a"));
  await (await saveRequest("a")).answer({ message: "The store is read-only" }, 422);
  expect(await closing).toBe(false);
  expect(tab("a")).toMatchObject(kept);

  const closingAgain = store.dispatch(requestCloseTab("a"));
  await (await saveRequest("a")).answer({});
  expect(await closingAgain).toBe(true);
  expect(tabIds()).toEqual([]);
});

test("a hidden tab that can't be saved comes to the front, and the others are saved", async () => {
  await openAll("a", "b", "c");
  for (const id of ["a", "b"]) write(id, `new ${id}`);
  // Tab c is in front and has nothing to save. The refusal of a must not keep b from being sent,
  // but it makes the whole result false.
  const saving = documentSaveAction.saveAll(store.dispatch, store.getState);
  await (await saveRequest("a")).answer({ message: "The store is read-only" }, 422);
  await settle();
  await (await saveRequest("b")).answer({});
  expect(await saving).toBe(false);
  expect(store.getState().documents.docTabs.selectedId).toBe("a");
  expect([tab("a"), tab("b")]).toMatchObject([{ saveStatus: "unsave" }, { saveStatus: "saved" }]);

  // Puts a in the background again, to show that a refused close also brings it to the front.
  store.dispatch({ type: "documents_selecttab", id: "c" });
  const closing = store.dispatch(requestCloseTab("a"));
  await (await saveRequest("a")).answer({ message: "The store is read-only" }, 422);
  expect(await closing).toBe(false);
  expect(store.getState().documents.docTabs.selectedId).toBe("a");
});

test("what is written during a save stays unsaved, and saving again replaces the first", async () => {
  await openAll("a");
  write("a", "one");
  const firstSave = save();
  const first = await saveRequest("a");
  expect(tab("a")).toMatchObject({ saveStatus: "saving", isSaving: true });
  // The reducer keeps isSaving here because the tab was saving and no stopSaving came, while the
  // status already tells of the newer text.
  write("a", "one two");
  expect(tab("a")).toMatchObject({ saveStatus: "unsave", isSaving: true });

  const secondSave = save();
  expect(first.isAborted()).toBe(true);
  await firstSave;
  // The first save has ended by now. Its end must neither reset the marks of the second nor leave
  // an error, since it was replaced and didn't fail.
  expect(tab("a")).toMatchObject({ saveStatus: "saving", isSaving: true });
  expect(tab("a")?.docError).toBeUndefined();
  // This text came after the second request was made, so a successful answer still leaves the tab
  // unsaved, though no longer saving.
  write("a", "one two three");
  await (await saveRequest("a")).answer({});
  await secondSave;
  expect(tab("a")).toMatchObject({ saveStatus: "unsave", isSaving: false });
});

test("the page has its copy before the store gets the text, unless that takes too long", async () => {
  await openAll("a");
  vi.useFakeTimers();
  const count = transport.requests.length;
  // The first save gets a copy that is done at once, the second one that never ends. The mocked
  // calls use them up in this order.
  for (const copy of [Promise.resolve(), new Promise<void>(() => {})]) {
    vi.mocked(backupDocStore.save).mockReturnValueOnce(copy);
  }
  write("a", "one");
  void save();
  expect(transport.requests).toHaveLength(count);
  await (await saveRequest("a")).answer({});
  write("a", "two");
  void save();
  // The copy of "two" is still pending, so the newest request to be found is the one with "one".
  // After a second the save no longer waits for the copy.
  expect((await saveRequest("a")).body).toContain("one");
  await vi.advanceTimersByTimeAsync(1000);
  expect((await saveRequest("a")).body).toContain("two");
});

test("a save without an answer ends after its time, and a late answer changes nothing", async () => {
  await openAll("a");
  vi.useFakeTimers();
  write("a", "one");
  const result = save();
  const request = await saveRequest("a");
  // Fake time passes the limit without a real wait. The answer that follows belongs to an aborted
  // request and must not mark the text as saved.
  await vi.advanceTimersByTimeAsync(saveTimeoutMs);
  expect(await result).toMatch("Could not save document within 30s, please try again");
  await request.answer({});
  expect(request.isAborted()).toBe(true);
  expect(tab("a")?.saveStatus).toBe("unsave");
});

test("a document is loaded again only after what was written in it is stored", async () => {
  await openAll("a");
  write("a", "mine");
  const count = transport.requests.length;
  store.dispatch(reloadDocument("a"));
  await settle();
  // Just one request more, the save. The load may follow only after its answer, or it would
  // replace text the store doesn't have.
  expect(transport.requests).toHaveLength(count + 1);
  await (await saveRequest("a")).answer({});
  expect(transport.requests.at(-1)?.url).toBe("/api/documents/a?");
});

test("a conflict stops saving until the document is loaded again", async () => {
  await openAll("a");
  write("a", "mine");
  const result = save();
  // Status 409 is the answer for a conflict. From then on a save sends nothing, which the
  // unchanged count of requests shows.
  await (await saveRequest("a")).answer("", 409);
  expect(await result).toContain("Another Session");
  const count = transport.requests.length;
  await save();
  expect(transport.requests).toHaveLength(count);

  // After a conflict, loading again doesn't save first: the next request answered is already the
  // load. It clears the error of the workspace as well.
  store.dispatch(reloadDocument("a"));
  await settle();
  await answerDocument("a");
  expect(tab("a")).toMatchObject({ saveStatus: "saved", loadedDoc: { id: "a" } });
  expect(store.getState().documents.activeDocumentError).toBeUndefined();
});

test("a failed open shows in its tab, which can ask again", async () => {
  open("a", { newTab: true });
  await transport.find("/api/documents/a?").drop();
  expect(tab("a")).toMatchObject({
    isDocumentLoading: false,
    docError: { message: "Connection error, could not load next document" },
  });
  // Without newTab the request goes to the tab in front, which is the one that failed, and its
  // error has to be gone afterwards.
  open("a");
  await answerDocument("a");
  expect(tab("a")).toMatchObject({ loadedDoc: { id: "a" }, isDocumentLoading: false });
  expect(tab("a")?.docError).toBeUndefined();
});

test("a version of the past is never written to", async () => {
  // A version is asked for by its original document and its date, with createdDate sent as
  // createDate.
  const byHistory = { originalDocId: "a", docName: "a", createdDate: 5 };
  open("old", { newTab: true, byHistory });
  const request = transport.find("/api/doc-history/a/old/content");
  expect(request.body).toBe(JSON.stringify({ docName: "a", createDate: 5 }));
  const data = JSON.stringify(createDocument("old"));
  await request.answer({ id: "old", name: "a", data, historyInfo: { createDate: 5 } });
  await settle();
  // Loading was the only request, so opening a version caused no save.
  expect(transport.requests).toHaveLength(1);
  // Folding a directory sets the tree, which knows no versions.
  store.dispatch({ type: "documents_settree", tree: { ...store.getState().documents.tree } });
  expect(tabIds()).toEqual(["old"]);
});

test("what an earlier run left unsaved is offered, and waits for a save once it is wanted", async () => {
  const data = JSON.stringify(createDocument("lost words"));
  // Set before opening, since that is when the copy is looked up. The stored text stays in the tab
  // and the copy is only offered as unsavedText.
  vi.mocked(backupDocStore.findUnsaved).mockResolvedValueOnce({ data, updatedAt: "noon" } as never);
  await openAll("a");
  const document = tab("a")?.loadedDoc;
  expect([tab("a")?.saveStatus, JSON.stringify(document?.data)]).toEqual([
    "saved",
    expect.not.stringContaining("lost words"),
  ]);
  // Fails the test if there is no offer, and lets TypeScript treat unsavedText as present below.
  if (!document?.unsavedText) throw new Error("Nothing was offered");
  await store.dispatch(showUnsavedText(document, document.unsavedText));
  expect(tab("a")?.saveStatus).toBe("unsave");
  expect(JSON.stringify(tab("a")?.loadedDoc?.data)).toContain("lost words");
  expect(tab("a")?.loadedDoc?.unsavedText).toBeUndefined();
});

test("what isn't wanted goes into the history, behind the stored text", async () => {
  const data = JSON.stringify(createDocument("lost words"));
  vi.mocked(backupDocStore.findUnsaved).mockResolvedValueOnce({ data, updatedAt: "noon" } as never);
  await openAll("a");
  const document = tab("a")?.loadedDoc;
  if (!document?.unsavedText) throw new Error("Nothing was offered");
  // Two saves follow each other: first the unwanted text, then the text as it was fetched. The
  // stored text thus ends up newest, with the other behind it in the history. A load then brings
  // the tab up to date.
  const keeping = store.dispatch(keepStoredText(document, document.unsavedText));
  const unwanted = await saveRequest("a");
  expect(unwanted.body).toContain("lost words");
  await unwanted.answer({});
  const stored = await saveRequest("a");
  expect(stored.body).toBe(document.originalFetchedDataJson);
  await stored.answer({});
  await answerDocument("a");
  await keeping;
  expect(tab("a")?.loadedDoc?.unsavedText).toBeUndefined();
});

test("after a start the other documents with unsaved text are named, none is opened", async () => {
  await openAll("a");
  // Document a is open and "deleted" isn't in the tree, so both are passed over without a request.
  // Only b and c use up the two copies below.
  vi.mocked(backupDocStore.listUnsaved).mockResolvedValueOnce(["a", "b", "deleted", "c"]);
  // The program ended after the store had the text of "b", before the page heard of it.
  const data = JSON.stringify(createDocument("new words"));
  vi.mocked(backupDocStore.findUnsaved)
    .mockResolvedValueOnce({ data } as never)
    .mockResolvedValueOnce({ data } as never);
  const finding = store.dispatch(findUnsavedDocuments());
  await settle();
  // The store already has the same text as the copy of b, so b isn't named. The stored text of c
  // differs from its copy, so c is.
  await transport.find("/api/documents/b?").answer({ id: "b", name: "b", data });
  await answerDocument("c");
  expect(await finding).toEqual([{ id: "c", name: "c" }]);
  expect(tabIds()).toEqual(["a"]);
});

test("only what an older backup lacks is lost, and nothing that was deleted elsewhere", async () => {
  store.dispatch(lostDocuments.setStore({ id: "this", changedAt: 100 }));
  const copy = { documentId: "gone", name: "Gone", storeId: "this", writtenAt: 101 };
  // With changedAt at 100, the first copy is passed over because a is in the tree, the second
  // because 99 is before the change. Only the third, written at 101 and unknown to the tree, is
  // restored.
  vi.mocked(backupDocStore.listDocuments).mockResolvedValueOnce([
    { ...copy, documentId: "a" },
    { ...copy, writtenAt: 99 },
    copy,
  ]);
  const data = JSON.stringify(createDocument("lost words"));
  vi.mocked(backupDocStore.findUnsaved).mockResolvedValueOnce({ data } as never);
  const restoring = store.dispatch(lostDocuments.restore());
  await settle();
  // Restoring creates a document, loads it and saves the text into it. The old copy is removed
  // after that, so a failure on the way leaves it in place.
  await transport.find("/api/document").answer({ id: "new", name: "Gone" });
  await transport.find("/api/documents/new").answer({ id: "new", name: "Gone", data });
  await (await saveRequest("new")).answer({});
  expect(await restoring).toEqual(["Gone"]);
  expect(backupDocStore.remove).toHaveBeenCalledWith(["gone"]);
});

test("a copy of a text joins the tree and closes no document that is in none", async () => {
  await openAll("a", "shared by a link");
  const isKept = store.dispatch(keepCopy("a (my changes)", createDocument("my work")));
  await transport.requests.at(-1)?.answer({ id: "copy", name: "a (my changes)" });
  const data = JSON.stringify(createDocument(""));
  await transport.find("/api/documents/copy").answer({ id: "copy", name: "copy", data });
  // The new document is loaded empty, so the text of the copy reaches the store only with this
  // save.
  expect((await saveRequest("copy")).body).toContain("my work");
  await (await saveRequest("copy")).answer({});
  await isKept;
  expect(store.getState().documents.tree.documents.map(({ id }) => id)).toContain("copy");
  // The copy gets no tab of its own, and the document outside the tree keeps its tab although the
  // tree has changed.
  expect(tabIds()).toEqual(["a", "shared by a link"]);
});
