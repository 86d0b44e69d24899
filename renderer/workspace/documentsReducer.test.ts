/*
 * Runs lists of changes through the documents reducer and checks the tabs, the selection, the
 * errors and the identity of what stayed the same. Most cases start from one shared state with
 * three open tabs, which works because the reducer returns new states instead of altering the old
 * one. A short text form of the tabs keeps the table of cases readable.
 */
import { expect, test } from "vitest";
import { modelFactory } from "../model/records/modelFactory.ts";
import type { DocumentTreeNodes, LoadedDocument } from "../model/records/storeTypes.ts";
import { documentsReducer, emptyDocumentsState } from "./documentsReducer.ts";
import type { DocumentsChange, DocumentsState } from "./types.ts";

const load = (id: string, fields?: Partial<LoadedDocument>): LoadedDocument => ({
  id,
  name: id,
  data: modelFactory.createEmptyEditor(),
  originalFetchedDataJson: "",
  settings: {},
  requestRandomKey: `reqr-${id}`,
  ...fields,
});
const treeOf = (...ids: string[]): DocumentTreeNodes => ({
  id: null,
  documents: ids.map((id) => ({ id, name: id })),
  directories: [],
});
const run = (changes: readonly DocumentsChange[], state = emptyDocumentsState): DocumentsState =>
  changes.reduce(documentsReducer, state);
/**
 * Writes the tabs in order with the selected one in brackets, as "a [b] c". Without tabs the
 * joined text is empty, so the selected id itself is shown, which is "none" after all are closed.
 */
const show = ({ docTabs: { tabs, selectedId } }: DocumentsState) =>
  tabs.map(({ id }) => (id === selectedId ? `[${id}]` : id)).join(" ") || selectedId;

/**
 * Each document opens in a new tab and is selected, so this state reads "a b [c]".
 */
const threeTabs = run([
  { type: "documents_settree", tree: treeOf("a", "b", "c") },
  ...["a", "b", "c"].map(
    (id): DocumentsChange => ({ type: "setActiveDocument", document: load(id), newTab: true }),
  ),
]);
const select = (id: string): DocumentsChange => ({ type: "documents_selecttab", id });
const close = (id: string): DocumentsChange => ({ type: "documents_closetab", id });
const unsave = (id: string): DocumentsChange => ({
  type: "requestSaveStatus",
  id,
  status: "unsave",
});
/**
 * Without `newTab`: the document takes the place of the tab named by `loadingTabId`, if that is
 * still open.
 */
const bring = (id: string, loadingTabId?: string): DocumentsChange => ({
  type: "setActiveDocument",
  document: load(id),
  loadingTabId,
});

// Closing "c" selects its neighbour "b", but when "c" vanishes from the tree the selection goes to
// "a". Without a loading tab, "x" replaces the selected "c" only while that has nothing unsaved;
// otherwise it gets a tab of its own.
test.each<[string, DocumentsChange[], string]>([
  ["closing the last selects its left neighbour", [close("c")], "a [b]"],
  ["closing the first selects the new first", [select("a"), close("a")], "[b] c"],
  ["closing another keeps the selection", [select("b"), close("a")], "[b] c"],
  ["closing all", [close("a"), close("b"), close("c")], "none"],
  ["selecting a tab that is gone", [select("x")], "a b [c]"],
  ["a deleted document", [{ type: "documents_settree", tree: treeOf("a", "b") }], "[a] b"],
  ["a document for the tab that asked", [bring("x", "a")], "[x] b c"],
  ["a document whose tab is gone", [close("a"), bring("x", "a")], "b c [x]"],
  ["a document that is open already", [bring("b", "a")], "a [b] c"],
  ["the first document of a start", [bring("x")], "a b [x]"],
  ["the same after something was written", [unsave("c"), bring("x")], "a b c [x]"],
])("%s", (_name, changes, tabs) => {
  expect(show(run(changes, threeTabs))).toBe(tabs);
});

test("a document that comes twice doesn't take what was written in it", () => {
  // "b" is open with unsaved text when it arrives again for tab "a"; it must keep its "unsave"
  // status.
  const state = run([unsave("b"), bring("b", "a")], threeTabs);
  expect(state.docTabs.tabs[1]).toMatchObject({ id: "b", saveStatus: "unsave" });
});

test("changes that change nothing keep the state, others all but their own branch", () => {
  // "a" is already unsaved here, so that the same change below has nothing left to do.
  const written = run([unsave("a")], threeTabs);
  for (const change of [
    unsave("a"),
    unsave("gone"),
    close("gone"),
    { type: "documents_settree", tree: written.tree },
    { type: "documents_setDocumentName", id: "a", name: "a" },
    { type: "someday" } as unknown as DocumentsChange,
  ] satisfies DocumentsChange[]) {
    // `toBe` compares by reference: an equal copy would fail, as would an unknown change that
    // isn't ignored.
    expect(documentsReducer(written, change)).toBe(written);
  }
  expect(written.tree).toBe(threeTabs.tree);
  expect(written.docTabs.tabs[1]).toBe(threeTabs.docTabs.tabs[1]);
});

test("errors stand where they belong, and a conflict stays until it is solved", () => {
  const fail = (id: string, marks = {}): DocumentsChange => ({
    type: "documents_setActiveDocumentError",
    id,
    message: "No",
    ...marks,
  });
  // First whether there is an error for the whole view, then whether the first tab, "a", has one.
  const describe = ({ activeDocumentError, docTabs }: DocumentsState) => [
    !!activeDocumentError,
    !!docTabs.tabs[0]?.docError,
  ];
  const clear: DocumentsChange = { type: "documents_clearDocError", id: "a" };
  expect(describe(run([fail("a")], threeTabs))).toEqual([false, true]);
  // No tab has the id "none", so the error goes to the state as a whole.
  expect(describe(run([fail("none")], threeTabs))).toEqual([true, false]);
  expect(describe(run([fail("a"), clear], threeTabs))).toEqual([false, false]);
  // A conflict sets both errors, and clearing leaves both; only the reloaded document below
  // removes them.
  const conflict = run([fail("a", { saveConflict: true }), clear], threeTabs);
  expect(describe(conflict)).toEqual([true, true]);
  const reloaded = run([{ type: "reloadDocument", document: load("a") }], conflict);
  expect(describe(reloaded)).toEqual([false, false]);
});
