/*
 * Tests the sidebar in a real browser page against a fake transport that records requests and lets
 * a test answer, refuse or drop them. A test describes its tree in a short shape, start renders
 * the sidebar and answers the first two requests, and the test then acts by mouse or keyboard.
 * Results are read from three places: the labels of the rows joined to one string, the bodies of
 * the requests, and the store. The store is shared by the whole file, so the answers at the start
 * give each test its tree.
 */
import { beforeEach, expect, onTestFinished, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { modelFactory } from "../../model/records/modelFactory.ts";
import type { DirectoryNode, DocumentTreeNodes } from "../../model/records/storeTypes.ts";
import { envSettings } from "../../services/envSettings.ts";
import { installFakeTransport } from "../../services/fakeTransport.ts";
import { renderForTest } from "../../ui/dom/renderForTest.tsx";
import { appStore } from "../../workspace/appStore.ts";
import { requestSelectTab, setTree } from "../../workspace/stateChanges.ts";
import { DockingManager } from "../docking/DockingManager.tsx";
import { DocumentSidebar } from "./DocumentSidebar.tsx";

type Level = Pick<DirectoryNode, "documents" | "directories">;

/** Small letters are documents, capitals directories: `{ P: { Q: "q", "": "p" }, "": "ab" }`. */
interface Shape {
  readonly [directory: string]: string | Shape;
}

/**
 * A string becomes one document per letter, with the letter as both id and name. For an object,
 * the documents' entry is split off and each remaining key becomes an open directory, built by the
 * same function. The shape in the comment above gives P with the directory Q and the document p,
 * followed by a and b.
 */
function build(shape: string | Shape): Level {
  if (typeof shape === "string") {
    return { directories: [], documents: [...shape].map((id) => ({ id, name: id })) };
  }
  const { "": documents = "", ...directories } = shape;
  return {
    documents: build(documents).documents,
    directories: Object.entries(directories).map(([id, inner]) => ({
      ...build(inner),
      id,
      name: id,
      collapsed: false,
    })),
  };
}

const noNodes: DocumentTreeNodes = { id: null, documents: [], directories: [] };
const user = { isAnonymous: false, isFirstLogin: false, settings: { sidebarWidth: 260 } };
let transport: ReturnType<typeof installFakeTransport>;

// Vitest runs the returned function after each test.
beforeEach(() => {
  transport = installFakeTransport();
  return () => vi.unstubAllGlobals();
});

function renderSidebar() {
  const draw = renderForTest(
    <div style={{ position: "relative", zIndex: 0, height: 500 }}>
      <DocumentSidebar onRequestSaveAsTolvane={() => {}} />
      <DockingManager hidden={false}>{null}</DockingManager>
    </div>,
  );
  onTestFinished(() => draw(null));
}

/**
 * Answers in the order in which the sidebar is served: first the user with both trees, then the
 * active document, for which there is none.
 */
async function start(shape: Shape, sharedTree = noNodes) {
  renderSidebar();
  const tree = { id: null, ...build(shape) };
  await transport.find("/api/init2?sharedLink=").answer({ user, tree, sharedTree });
  await transport.find("/api/documents/active2?sharedLink=&").answer({ status: "not-found" });
}

/**
 * The match has to be exact, since otherwise capitals are ignored and p would also find the
 * directory P.
 */
const row = (name: string) => page.getByRole("treeitem", { name, exact: true });
const button = (name: string) => page.getByRole("button", { name, exact: true });
/**
 * Rows come in the order of the page, directories before documents at each level. One-letter names
 * make the string readable: Ppab is P with p inside, then a and b.
 */
const shownRows = () =>
  page
    .getByRole("treeitem")
    .elements()
    .map((element) => element.ariaLabel)
    .join("");
/**
 * The order is again that of the rows and not that in which they were selected.
 */
const selectedRows = () =>
  page
    .getByRole("treeitem", { selected: true })
    .elements()
    .map((element) => element.ariaLabel)
    .join("");
/**
 * Parses what was sent, so a test compares the content of a request and not its formatting.
 */
const readBody = (path: string) => JSON.parse(transport.find(path).body ?? "");
const countMoves = () =>
  transport.requests.filter(({ url }) => url.endsWith("/api/tree/move")).length;

/**
 * The form in which the store answers a move or a deletion: documents by id only, directories
 * nested, and null as the id of the top level.
 */
const structure = ({ documents, directories }: Level, id: string | null = null): object => ({
  id,
  documentIds: documents.map((node) => node.id),
  directories: directories.map((node) => structure(node, node.id)),
});

// The row selected at first is a, a document of the top level, although p stands above it.
test("the start shows the tree in its width", async () => {
  await start({ P: "p", "": "ab" });
  await expect.poll(shownRows).toBe("Ppab");
  expect(selectedRows()).toBe("a");
  expect(appStore.getState()).toMatchObject({
    sidebar: { width: 260 },
    common: { isInitialized: true },
  });
  // A missing active document is a normal start and not an error.
  expect(appStore.getState().documents.activeDocumentError).toBeUndefined();
});

// Only the first request is dropped. The alert speaks of the documents in the tree, while the
// store's error is about the single document to be shown.
test("a start without the store says so, and offers nothing that it can't do", async () => {
  renderSidebar();
  await transport.find("/api/init2?sharedLink=").drop();
  await expect
    .element(page.getByRole("alert"))
    .toHaveTextContent("Connection error, could not load documents");
  await expect.element(button("Create New Document")).toBeDisabled();
  expect(appStore.getState().documents.activeDocumentError?.message).toBe(
    "Connection error, could not load document",
  );
});

// Refused drops are recognized by the count of requests, which stays 0 after four attempts. Then
// two selected documents move together, and last the store itself refuses a move.
test("the selection is dragged where it may go, and a refusal never reaches the parent", async () => {
  await start({ P: { Q: "q", "": "p" }, R: "r", "": "ab" });
  await row("p").click();
  // The directory that holds it, by its own row and by a document in it.
  await row("p").dropTo(row("P"));
  // Into itself and below itself, though the top level around would be free for Q.
  await row("Q").dropTo(row("q"));
  await row("P").dropTo(row("Q"));
  expect(countMoves()).toBe(0);

  // The second click adds b to the selection, so dragging a takes both along. The target r is a
  // document, and the directory that holds it, R, receives them.
  await row("a").click();
  await row("b").click({ modifiers: ["ControlOrMeta"] });
  await row("a").dropTo(row("r"));
  expect(readBody("/api/tree/move")).toEqual({
    nodes: [
      { id: "a", type: "document" },
      { id: "b", type: "document" },
    ],
    directoryId: "R",
  });
  await transport
    .find("/api/tree/move")
    .answer(structure(build({ P: { Q: "q", "": "p" }, R: "rab" })));
  await expect.poll(shownRows).toBe("PQqpRrab");
  expect(selectedRows()).toBe("ab");

  // A drop on the tree itself and not on a row means the top level, which is sent as null.
  await row("q").dropTo(page.getByRole("tree"), { targetPosition: { x: 60, y: 400 } });
  expect(readBody("/api/tree/move")).toMatchObject({ directoryId: null });
  await transport.find("/api/tree/move").answer({ message: "The store is locked" }, 422);
  await expect.element(page.getByRole("alert")).toHaveTextContent("The store is locked");
  // The tree keeps its rows after the refusal; q is still in Q.
  expect(shownRows()).toBe("PQqpRrab");
});

// Follows one selection through the tree, into the menu and on to the dialog for moving.
test("everything works by the keyboard alone", async () => {
  await start({ P: { Q: "q", "": "p" }, "": "ab" });
  await row("P").click();
  await userEvent.keyboard("{ArrowLeft}");
  await expect.poll(shownRows).toBe("Pab");
  // The first press opens P, the second goes to Q, and the third enters Q, which is open already,
  // and reaches q.
  await userEvent.keyboard("{ArrowRight}{ArrowRight}{ArrowRight}");
  await expect.poll(selectedRows).toBe("q");
  // On a document the left arrow goes to the directory around it, while on the open P above it
  // closed the directory.
  await userEvent.keyboard("{ArrowLeft}");
  await expect.poll(selectedRows).toBe("Q");
  await userEvent.keyboard("b");
  await expect.poll(selectedRows).toBe("b");
  // Extends the selection from b over a to p, the row above a, since the documents of P come after
  // its directory Q.
  await userEvent.keyboard("{Shift>}{ArrowUp}{ArrowUp}{/Shift}");
  await expect.poll(selectedRows).toBe("pab");

  await userEvent.keyboard("{Shift>}{F10}{/Shift}");
  await expect.element(page.getByRole("menuitem", { name: "Open Document" })).toBeDisabled();
  // Only what works on several nodes is left: the first is "Move Document".
  await userEvent.keyboard("{Enter}");
  const dialog = page.getByRole("dialog");
  await expect.element(dialog.getByText("Document: p, and 2 documents")).toBeVisible();
  // Both present places are refused: Root, then P.
  await dialog.getByRole("treeitem", { name: "Root" }).click({ force: true });
  await expect.element(dialog.getByRole("button", { name: "OK" })).toBeDisabled();
  // One press leads from Root to Q, because P between them is refused as a target.
  await userEvent.keyboard("{ArrowDown}");
  await dialog.getByRole("button", { name: "OK" }).click();
  expect(readBody("/api/tree/move")).toMatchObject({ directoryId: "Q" });
});

// P is closed before the creation, so the new row can only be seen if the sidebar opens P again.
test("a new document is asked for by name, shown where it went, and opened", async () => {
  await start({ P: "p", "": "ab" });
  await row("P").click();
  await userEvent.keyboard("{ArrowLeft}");
  await button("Create New Document").click();
  await expect.element(page.getByRole("dialog").getByRole("textbox")).toHaveFocus();
  // Spaces alone send no request, and they stay in the field. The name typed next therefore goes
  // out with them in front.
  await userEvent.keyboard("  {Enter}");
  await userEvent.keyboard("Notes{Enter}");
  const body = { name: "  Notes", directoryId: "P" };
  await vi.waitFor(() => expect(readBody("/api/document")).toEqual(body));
  await transport.find("/api/document").answer({ message: "The disk is full" }, 422);
  await expect.element(page.getByRole("alert")).toHaveTextContent("The disk is full");
  // After the refusal the dialog is still there with its text, and a second Enter sends the
  // request again.
  await userEvent.keyboard("{Enter}");
  await transport.find("/api/document").answer({ id: "n", name: "Notes" });
  await expect.element(row("Notes")).toHaveAttribute("aria-selected", "true");
  // Creating is followed by loading: the document's content is requested under the id from the
  // answer.
  await expect.poll(() => transport.requests.at(-1)?.url).toBe("/api/documents/n?");
  const data = JSON.stringify(
    modelFactory.createEditorWith([modelFactory.createPureTextLine("n")]),
  );
  await transport.find("/api/documents/n?").answer({ id: "n", name: "Notes", data });
  await expect.element(row("Notes")).toHaveClass("opened");
});

// A directory just made is selected, yet the next one isn't put into it: X and Y both go to P, the
// directory of the chosen p.
test("directories that are made one after another stand beside each other", async () => {
  await start({ P: "p", "": "a" });
  // Returns the parent that was sent. The body is polled for the name, because each creation uses
  // the same path and an earlier request must not be taken for the new one.
  const create = async (name: string) => {
    await button("Create New Directory").click();
    await userEvent.keyboard(`${name}{Enter}`);
    await vi.waitFor(() => expect(readBody("/api/directories").name).toBe(name));
    const { directoryId } = readBody("/api/directories");
    const node = { id: name, name, collapsed: false, documents: [], directories: [] };
    await transport.find("/api/directories").answer(node);
    await expect.poll(selectedRows).toBe(name);
    return directoryId;
  };
  await row("p").click();
  expect([await create("X"), await create("Y")]).toEqual(["P", "P"]);
  // Chosen by the user, it is where the next one goes.
  await row("P").click();
  // Y is still selected from its creation. The click on P in between makes this a choice of its
  // own, and so Z goes into Y.
  await row("Y").click();
  expect(await create("Z")).toBe("Y");
});

test("a name is kept to its length and stays on one line", async () => {
  await start({ "": "a" });
  await row("a").click();
  await userEvent.keyboard("{F2}");
  const name = page.getByLabelText("Document name");
  // Without the line break the text has 7 characters and 293 more, which makes exactly 300, plus a
  // space at the end. Saving is possible, so neither the break nor the last space counts.
  await name.fill(`one\r\ntwo ${"x".repeat(293)} `);
  await expect.element(button("Save")).toBeEnabled();
  // One character over the limit, with nothing in it that could be left out.
  await name.fill("x".repeat(301));
  await expect.element(page.getByText("Maximum character is 300")).toBeVisible();
  await expect.element(button("Save")).toBeDisabled();
  await name.fill("one\r\ntwo");
  await userEvent.keyboard("{Enter}");
  expect(readBody("/api/documents/a/rename")).toEqual({ name: "onetwo" });
  await transport.find("/api/documents/a/rename").answer({});
  await expect.element(row("onetwo")).toBeVisible();
});

// The search ignores case and finds a and A. P is shown as the directory around a, while x, Q and
// b are hidden.
test("what is deleted is gone, also from a search that found it", async () => {
  await start({ P: "ax", Q: "", "": "Ab" });
  await page.getByLabelText("Search documents").fill("a");
  await expect.poll(shownRows).toBe("PaA");
  await row("P").click();
  await userEvent.keyboard("{Delete}");
  await expect.element(page.getByText("Directory: P")).toBeVisible();
  // The warning counts x as well, although the search hides it, because the deletion takes the
  // whole directory.
  await expect.element(page.getByText(/inside \(2 documents\)/)).toBeVisible();
  await button("Delete").click();
  expect(readBody("/api/tree/delete")).toEqual({ idInfo: [{ id: "P", type: "directory" }] });
  await transport.find("/api/tree/delete").answer(structure(build({ Q: "", "": "Ab" })));
  // The search still applies to the new tree, so Q and b appear only once it is cleared.
  await expect.poll(shownRows).toBe("A");
  await button("Clear search").click();
  await expect.poll(shownRows).toBe("QAb");
});

// Collapsing first shows that the search opens directories for its finds, and that P and Q are
// open afterwards because the selected rows lie in them.
test("all finds of a search are chosen without what is around them, and stay in sight after it", async () => {
  await start({ P: "ax", Q: "Ay", "": "b" });
  await row("b").click();
  await page.getByTitle("Sidebar actions").click();
  await page.getByRole("option", { name: "Collapse All" }).click();
  await page.getByLabelText("Search documents").fill("a");
  await expect.poll(shownRows).toBe("PaQA");
  await userEvent.keyboard("{ArrowDown}");
  await expect.poll(selectedRows).toBe("P");
  // P and Q are shown only as the way to the finds, so choosing everything leaves them out. The
  // range from a to A below passes over Q in the same way.
  await userEvent.keyboard("{ControlOrMeta>}a{/ControlOrMeta}");
  await expect.poll(selectedRows).toBe("aA");
  await row("a").click();
  await row("A").click({ modifiers: ["Shift"] });
  await expect.poll(selectedRows).toBe("aA");
  await button("Clear search").click();
  await expect.poll(shownRows).toBe("PaxQAyb");
  expect(selectedRows()).toBe("aA");
});

test("who opens the menu of a row goes on writing where they were", async () => {
  await start({ P: "p", "": "a" });
  // The field lies outside the sidebar and has the focus before the menu opens; after Escape it
  // must have it again.
  const field = document.body.appendChild(document.createElement("textarea"));
  field.focus();
  await row("p").click({ button: "right" });
  await expect.element(page.getByRole("menuitem", { name: "Show History" })).toBeVisible();
  await userEvent.keyboard("{Escape}");
  await expect.poll(() => document.activeElement).toBe(field);
  field.remove();
});

test("earlier versions are listed, the newest first, and open in tabs of their own", async () => {
  await start({ P: "p", "": "a" });
  await row("p").click({ button: "right" });
  await page.getByRole("menuitem", { name: "Show History" }).click();
  // Given from old to new, so the order in the list can't come from the answer. The entry of 2019
  // is filtered out, which leaves two lines.
  const docs = ["2019-05-01", "2025-05-01", "2026-05-01"].map((date) => ({
    lastUpdated: Date.parse(date),
    docKey: date,
  }));
  // The failed request comes first, to show that Refresh leads from the error to the list.
  await transport.find("/api/doc-history/p").drop();
  await expect.element(page.getByText("Error on loading history documents")).toBeVisible();
  await button("Refresh").click();
  await transport.find("/api/doc-history/p").answer({ docs });
  const lines = page.getByLabelText("Document History").getByRole("listitem");
  await expect.poll(() => lines.elements().length).toBe(2);
  // The first line is the version of 2026. Its key is part of the path and becomes the id of the
  // tab, while the name sent is that of the document p.
  await lines.first().getByRole("button").click();
  expect(readBody("/api/doc-history/p/2026-05-01/content")).toEqual({
    docName: "p",
    createDate: Date.parse("2026-05-01"),
  });
  expect(appStore.getState().documents.docTabs.selectedId).toBe("2026-05-01");

  // The window follows a new name while it is open, and it closes when its document is no longer
  // in the tree.
  appStore.dispatch({
    type: "documents_setDocumentName",
    id: "p",
    nodeType: "document",
    name: "r",
  });
  await expect
    .element(page.getByLabelText("Document History").getByRole("heading", { name: "r" }))
    .toBeVisible();
  appStore.dispatch(setTree({ id: null, ...build("a") }));
  await expect.element(page.getByLabelText("Document History")).not.toBeInTheDocument();
});

// The second action has to undo the first: q lies two levels deep, so both P and Q must open
// before its row can be selected.
test("the open document is found wherever it lies", async () => {
  await start({ P: { Q: "q" }, "": "a" });
  appStore.dispatch({ type: "documents_newtab", id: "q" });
  for (const action of ["Collapse All", "Locate Open Document"]) {
    await page.getByTitle("Sidebar actions").click();
    await page.getByRole("option", { name: action }).click();
    await expect.poll(shownRows).toBe(action === "Collapse All" ? "Pa" : "PQqa");
  }
  expect(selectedRows()).toBe("q");
});

test("a new document goes beside the one whose tab shows, also after another was deleted", async () => {
  await start({ P: "p", Q: "q" });
  // The tab of q is opened last, so selecting the tab of p is a real change and moves the
  // selection from Q to p.
  for (const id of ["p", "q"]) appStore.dispatch({ type: "documents_newtab", id });
  await row("Q").click();
  appStore.dispatch(requestSelectTab("p"));
  await expect.poll(selectedRows).toBe("p");
  // Q is selected again before the deletion. Afterwards the selection returns to the document of
  // the current tab, and the new document goes to P beside it.
  await row("Q").click();
  await userEvent.keyboard("{Delete}");
  await button("Delete").click();
  await transport.find("/api/tree/delete").answer(structure(build({ P: "p" })));
  await expect.poll(selectedRows).toBe("p");
  await button("Create New Document").click();
  await userEvent.keyboard("x{Enter}");
  expect(readBody("/api/document")).toMatchObject({ directoryId: "P" });
});

test("a shared link is added once, and what it leads to can be removed again", async () => {
  // The setting is fixed for this test, so that sharing is offered whatever the environment says,
  // and it is restored at the end.
  const sharing = vi.spyOn(envSettings, "shareFeatureDisabled").mockReturnValue(false);
  onTestFinished(() => sharing.mockRestore());
  const share = (id: string, ownSharedLink: string) => ({ id, name: id, ownSharedLink });
  const documents = [share("t", "tutorial-link")];
  await start({ "": "a" }, { ...noNodes, documents });
  const remove = () => page.getByRole("button", { name: /^Remove/ });
  await row("t").click();
  // The tutorial's document is shared too, but it offers no removal.
  await expect.element(remove()).not.toBeInTheDocument();

  // The same key comes once in a full address with a query and once alone. Both must ask for k9,
  // and the second answer with the same node must not add another row.
  for (const address of ["https://notebook.example/s/k9?from=mail", "k9"]) {
    await button("Add shared link").click();
    // An address without a key is refused in the dialog, which stays open for the next attempt.
    await userEvent.keyboard("https://notebook.example/{Enter}");
    await expect.element(page.getByRole("alert")).toHaveTextContent("Link is empty");
    await page.getByLabelText("Adding Shared Link:").fill(address);
    await userEvent.keyboard("{Enter}");
    const request = transport.find("/api/tree/shared?sharedLink=k9", "POST");
    await request.answer({ type: "document", node: share("s", "k9") });
    await expect.element(page.getByRole("dialog")).not.toBeInTheDocument();
    expect(shownRows()).toBe("ats");
  }

  await row("s").click();
  await remove().click();
  // Looked up within the dialog, because the sidebar has a button whose name begins the same way.
  await page.getByRole("dialog").getByRole("button", { name: "Remove" }).click();
  await transport.find("/api/tree/shared?sharedLink=k9", "DELETE").answer("");
  await expect.poll(shownRows).toBe("at");
});
