// Bibliographies and citations as the user meets them.
import { afterEach, expect, test, vi } from "vitest";
import { userEvent } from "vitest/browser";
import { citationHandlers } from "../citations/citationHandler.ts";
import { cslNodeRenderer } from "../citations/cslNodeRenderer.tsx";
import { cslLoader } from "../citations/manager/cslLoader.ts";
import { registerEditorHandlers } from "../editor-view/editor/handlers.ts";
import type { MathEditor } from "../editor-view/editor/MathEditor.tsx";
import { blockContents } from "../model/records/blockContents.ts";
import type {
  BibliographyBlock,
  CiteBlock,
  CslNode,
  CslTreeNode,
} from "../model/records/citationRecords.ts";
import type { Block, CompositeBlock } from "../model/records/types.ts";
import { symbolRegistry } from "../symbols/symbolRegistry.ts";
import type { SymbolInfo } from "../symbols/types.ts";
import { batchedUpdates } from "../ui/dom/batchedUpdates.ts";
import { renderForTest } from "../ui/dom/renderForTest.tsx";
import { composite, line, mountLines, readText, unmountEditor } from "./mountedEditor.tsx";

// Runs once while the module loads, before any test mounts an editor or inserts a citation
// command.
registerEditorHandlers(citationHandlers);
afterEach(unmountEditor);

/**
 * Waits until a match exists and takes the last one in document order. This matters when dialogs
 * are stacked and more than one has a ".ok" button. An empty text matches any element that the
 * selector finds.
 */
const find = (selector: string, text = "") =>
  vi.waitUntil(() =>
    [...document.querySelectorAll<HTMLElement>(selector)].findLast((element) =>
      element.textContent?.includes(text),
    ),
  );
const press = async (selector: string, text?: string) =>
  userEvent.click(await find(selector, text));
const textOf = (selector: string) => document.querySelector(selector)?.textContent;

/**
 * Inserts a command at the current selection, as choosing its symbol would, so tests set the caret
 * first where the place matters.
 */
function insert(editor: MathEditor, command: string): void {
  batchedUpdates.in(() =>
    editor.insertBySymbolInfo(symbolRegistry.getByName(command) as SymbolInfo),
  );
}

/**
 * Needs an open bibliography manager. It confirms only the inner dialog for new items; the manager
 * stays open, and the caller still has to press its OK.
 */
async function addItems(text: string): Promise<void> {
  await press("button", "Add");
  await userEvent.fill(await find("[aria-label=Items]"), text);
  await press(".ok", "Add");
}

test("a bibliography is made, cited, renumbered and written as LaTeX", async () => {
  const editor = await mountLines([line("")], { style: { width: 600 } });
  insert(editor, "\\bibliography");
  // The entry "young" comes first and "adams" second, and the numbers below depend on this order.
  // "adams" has no author, so its citation shows the title "First" until the style is changed.
  await addItems("@book{young, title={Second}, author={B. Young}} @book{adams, title={First}}");
  await press(".ok", "OK");
  await vi.waitFor(() => expect(textOf(".bib-bibliography")).toContain("Second"));

  insert(editor, "\\cite");
  await press(".bib-item check-box-wrapper[aria-label*='First']");
  await press(".ok", "OK");
  await vi.waitFor(() => expect(textOf(".bib-cite")).toContain("First"));

  await press(".bib-cite .csl-cite");
  // Nobody writes in a bibliography: the caret stays.
  const caret = editor.getSafeSelected();
  await press("[title='Go to bibliography']");
  // Waits for pending updates, so that a selection change that comes late is seen by the identity
  // check below.
  await editor.rootBatchUpdater.waitFree();
  expect(editor.getSafeSelected()).toBe(caret);
  await press("[title='Citation settings']");
  await press("button", "Manage Bibliography");
  await press("[aria-label='Citation style'] .input-container");
  await press("[role=option]", "Vancouver");
  await press(".ok", "OK");
  // Vancouver numbers the works by their place in the list: "young" is 1 and "adams" 2, so the
  // citation that showed a title becomes "(2)".
  await vi.waitFor(() => expect(textOf(".bib-cite .csl-cite")).toBe("(2)"));
  expect(textOf(".bib-bibliography .csl-context")).toMatch(/1\. Young.*2\. First/);

  const blocks = editor.getModel().lines.flatMap(({ blocks }) => blocks) as CompositeBlock[];
  const options = { documents: editor.getDocuments() };
  // A stand-alone writer that yields nothing is enough, because the citation and the bibliography
  // build their LaTeX from their own data and the documents.
  const writer = { toLatexFromEditor: () => "" };
  const place = { latexArray: [], blockIndex: 0, wrapBlocks: [] };
  const latex = blocks.map((block) =>
    symbolRegistry.getCustomSymbolComponent(block.text)?.toLatex?.(block, options, writer, place),
  );
  // Blocks without a LaTeX writer of their own give undefined and are filtered out. Sorting makes
  // the check independent of where the two blocks stand in the document.
  expect(latex.filter(Boolean).sort()).toEqual(["\\bibliography{main}", "\\cite{adams}"]);
});

test("a citation that was typed before its source joins it", async () => {
  // Both citations are plain text here. Only "young" gets a source later, so "lost" has to stay
  // text.
  const editor = await mountLines([line("See \\cite{young}, \\cite{lost}."), line("")]);
  batchedUpdates.in(() => editor.setSelection(undefined, { lineIndex: 1, charIndex: 0 }));
  insert(editor, "\\bibliography");
  await addItems("@book{young, title={Second}, author={B. Young}, year=2001}");
  await press(".ok", "OK");
  await vi.waitFor(() => expect(textOf(".bib-cite")).toBe("(Young, 2001)"));
  // In the text that is read back, a block appears as its bare name, so "\\cite" without braces
  // shows that the first one became a real citation.
  expect(readText({ lines: editor.getModel().lines.slice(0, 1) })).toBe(
    "See \\cite, \\cite{lost}.",
  );
});

test("sources that somebody else saves while the manager is open stay", async () => {
  const editor = await mountLines([line("")]);
  insert(editor, "\\bibliography");
  await addItems("@book{mine, title={Mine}}");
  const model = editor.getModel();
  const theirs = { id: "csl-1", cslObj: { id: "theirs", type: "book", title: "Theirs" } };
  // Replaces the stored list while the dialog still holds "Mine". This works only because the
  // block is already in the model before the manager is confirmed; otherwise mapBlocks would find
  // nothing to change.
  const save = (block: Block) =>
    block.text === "\\bibliography"
      ? { ...block, bibDb: { name: "main", items: [theirs] } }
      : block;
  batchedUpdates.in(() => editor.setMainModel(blockContents.mapBlocks(model, save)));
  await press(".ok", "OK");
  // OK must merge the dialog's items with those saved meanwhile; writing back just its own list
  // would drop "Theirs".
  await vi.waitFor(() => expect(textOf(".bib-bibliography")).toMatch(/Mine.*Theirs/));
});

/**
 * The outer id is what a citation refers to, while the inner one is made from the title. Two works
 * with different outer ids can thus still be recognised as the same source.
 */
const work = (id: string, title: string) => ({ id, cslObj: { id: title, type: "book", title } });
/**
 * Uses a numbering style, so the position in the list can be read from the rendered citation.
 */
const listOf = (name: string, ...items: readonly ReturnType<typeof work>[]) => {
  const bibDb = { name, items, cslStyle: { key: "vancouver", display: "" } };
  return Object.assign(composite("\\bibliography"), { bibDb });
};
/**
 * Carries the rendered text along in its nodes, as a stored citation does. A test can therefore
 * start with "(1)" and see whether the number is worked out anew.
 */
const citeOf = (bibDbName: string, id: string, text: string) => {
  const cslInfo = { bibDbName, bibIds: [id], nodes: [{ node: { type: "text", text } }] };
  return Object.assign(composite("\\cite"), { cslInfo });
};
const textsOf = (selector: string) =>
  [...document.querySelectorAll(selector)].map(({ textContent }) => textContent);

test("a citation typed in a footnote is rendered in the document, also when undo brings it back", async () => {
  const typed = composite("\\cite");
  // This citation has no nodes, so a "(1)" on the page or in the model can only come from
  // rendering it after the mount.
  const fnLines = [line({ ...typed, cslInfo: { bibDbName: "main", bibIds: ["x"] } } as Block)];
  const note = { ...composite("\\footnote"), fnLines } as Block;
  const lines = [line("So", note), line(listOf("main", work("x", "Own")))];
  const editor = await mountLines(lines, { footnoteEnabled: true });
  const expectRendered = () =>
    vi.waitFor(() => {
      expect(textOf(".footnote-mt-container .bib-cite")).toBe("(1)");
      // The page alone is not enough: the rendered text must also be written into the note's lines
      // within the model.
      expect(JSON.stringify(editor.getModel().lines[0])).toContain('"text":"(1)"');
    });
  await expectRendered();
  // Puts back the very lines the test began with, which lack the rendered text, as an undo step
  // would. The citation must be rendered a second time.
  batchedUpdates.in(() => editor.setMainModel({ ...editor.getModel(), lines }));
  await expectRendered();
});

/** A style whose list begins each entry with its name. */
const describeStyle = (name: string) => `
  <style xmlns="http://purl.org/net/xbiblio/csl" version="1.0">
    <info><title>${name}</title><id>${name}</id><updated>2020-01-01T00:00:00Z</updated></info>
    <citation><layout><text variable="title"/></layout></citation>
    <bibliography><layout><text value="${name}: "/><text variable="title"/></layout></bibliography>
  </style>`;

/** The styles of a document whose own one has that key and looks like "First". */
async function openStyles(key: string): Promise<void> {
  const list = listOf("main", work("x", "Own"));
  // The key and the stored style text are set apart on purpose: a document can name one style and
  // contain the look of another, which the two tests below make use of.
  const look = { cslStyle: { key, display: key }, cslXml: describeStyle("First") };
  const editor = await mountLines([line({ ...list, bibDb: { ...list.bibDb, ...look } } as Block)]);
  batchedUpdates.in(() => editor.setSelection(undefined, { lineIndex: 0, charIndex: 1 }));
  await press(".bib-bibliography");
  // Above the small test page
  (await find("[title='Manage bibliography']")).click();
  await press("[aria-label='Citation style'] .input-container");
}

test("a chosen style brings its own look, not that of the one before", async () => {
  // The cached style begins its entries with "Second: ", so the check at the end can tell whether
  // the look changed along with the name or the stored "First" was kept.
  cslLoader.addStyleToCache({ key: "second", display: "Second" }, describeStyle("Second"));
  await openStyles("first");
  await press("[role=option]", "Second");
  await press(".ok", "OK");
  await vi.waitFor(() => expect(textOf(".bib-bibliography")).toContain("Second: Own"));
});

test("the catalogue puts a style right that the document has under a wrong name", async () => {
  // Answers each request according to the ending of its address: the catalogue for ".json", a
  // style text for the rest. A new Response is made per call, since a body can be read only once.
  const fetched = vi.spyOn(globalThis, "fetch").mockImplementation(async (address) => {
    const isCatalogue = String(address).endsWith(".json");
    return new Response(isCatalogue ? '{"#third":{"t":"Third"}}' : describeStyle("Third"));
  });
  await openStyles("third");
  await press("[role=option]", "Others...");
  await press(".bib-style check-box-wrapper", "Third");
  // The preview has to show the fetched look before OK is pressed, although the document has
  // "First" stored under the key "third".
  await vi.waitFor(() => expect(textOf(".bib-styles ~ .bib-preview")).toContain("Third: "));
  await press(".ok", "OK");
  // Both dialogs have a ".ok" button. Without this wait, the next press could hit the one of the
  // style dialog while it is closing.
  await vi.waitUntil(() => !document.querySelector(".bib-styles"));
  await press(".ok", "OK");
  await vi.waitFor(() => expect(textOf(".bib-bibliography")).toContain("Third: Own"));
  fetched.mockRestore();
});

test("a citation gets the number that its work has by then, whoever moved it meanwhile", async () => {
  const works = ["One", "Two", "Three"].map((title) => work(title, title));
  const editor = await mountLines([line(""), line(listOf("main", ...works))]);
  batchedUpdates.in(() => editor.setSelection(undefined, { lineIndex: 0, charIndex: 0 }));
  insert(editor, "\\cite");
  await press(".bib-item check-box-wrapper[aria-label*='Three']");
  // Reverses the list while the citation dialog is open. "Three" was third when it was ticked and
  // is first when OK is pressed, so the expected number is 1 and not 3.
  const { bibDb } = listOf("main", ...works.toReversed());
  const move = (block: Block) => (block.text === "\\bibliography" ? { ...block, bibDb } : block);
  batchedUpdates.in(() => editor.setMainModel(blockContents.mapBlocks(editor.getModel(), move)));
  await press(".ok", "OK");
  await vi.waitFor(() => expect(textOf(".bib-cite .csl-cite")).toBe("(1)"));
});

test("citations from another document bring their works, and get this one's numbers", async () => {
  // Ids and names as imported papers had them
  const theirs = [
    line(citeOf("references", "n0.1", "(1)"), citeOf("references", "n0.2", "(2)")),
    line(listOf("references", work("n0.1", "Known"), work("n0.2", "New"))),
  ];
  let editor = await mountLines(theirs);
  // Selects the two citations but not the list in the next line, so the works have to travel with
  // the citations themselves.
  batchedUpdates.in(() =>
    editor.setSelection({ lineIndex: 0, charIndex: 0 }, { lineIndex: 0, charIndex: 2 }),
  );
  await userEvent.keyboard("{Control>}c{/Control}");
  // The first editor goes away in the middle of the test; only the clipboard connects the two
  // documents.
  unmountEditor();

  editor = await mountLines([line(""), line(listOf("main", work("x", "Own"), work("y", "Known")))]);
  batchedUpdates.in(() => editor.setSelection(undefined, { lineIndex: 0, charIndex: 0 }));
  await userEvent.keyboard("{Control>}v{/Control}");
  // "Known" is already second in this list under another id and must not be added again, so its
  // citation becomes "(2)". "New" is appended as third, which turns the other citation into "(3)".
  await vi.waitFor(() => expect(textsOf(".csl-cite")).toEqual(["(2)", "(3)"]));
  expect(textOf(".bib-bibliography")).toMatch(/1\. Own.*2\. Known.*3\. New/);
  await userEvent.keyboard("{Control>}z{/Control}");
  // One undo has to take back the paste, and the redo below must restore the citations together
  // with the work that they brought.
  await vi.waitFor(() => expect(textsOf(".csl-cite")).toEqual([]));
  await userEvent.keyboard("{Control>}y{/Control}");
  await vi.waitFor(() => expect(textOf(".bib-bibliography")).toContain("New"));
  expect(textsOf(".csl-cite")).toEqual(["(2)", "(3)"]);
});

test("a list that is pasted beside its original keeps to the citations that came along", async () => {
  const own = [line(citeOf("main", "n0.2", "(2)")), line(listOf("main", work("n0.2", "A")))];
  const editor = await mountLines([...own, line("")]);
  // Covers the citation and the whole list, since index 1 of the second line lies behind the
  // list's block.
  batchedUpdates.in(() =>
    editor.setSelection({ lineIndex: 0, charIndex: 0 }, { lineIndex: 1, charIndex: 1 }),
  );
  await userEvent.keyboard("{Control>}c{/Control}");
  batchedUpdates.in(() => editor.setSelection(undefined, { lineIndex: 2, charIndex: 0 }));
  await userEvent.keyboard("{Control>}v{/Control}");
  const blocks = editor.getModel().lines.flatMap((each) => each.blocks);
  // Takes the list's own name from a bibliography and the name referred to from a citation. Other
  // blocks yield an empty array, which flatMap drops.
  const names = blocks.flatMap((block) => {
    const { bibDb, cslInfo } = block as BibliographyBlock & CiteBlock;
    return bibDb?.name ?? cslInfo?.bibDbName ?? [];
  });
  // In document order: the original citation and list, then the pasted pair. The copy gets a free
  // name, and the pasted citation has to follow it, or it would point to the original list.
  expect(names).toEqual(["main", "main", "main-2", "main-2"]);
});

test("a citation that cites nothing yet is finished by the next command", async () => {
  const editor = await mountLines([line(), line(listOf("main", work("a", "Only")))]);
  // Three commands in a row, two of them cancelled, must end in a single citation; a cancelled
  // attempt may not remain as a second one.
  for (const end of ["Cancel", "Cancel", "OK"]) {
    insert(editor, "\\cite");
    await press(".bib-item check-box-wrapper[aria-label*='Only']");
    await press(".modal-dialog-layer button", end);
  }
  await vi.waitFor(() => expect(textsOf(".bib-cite")).toEqual(["(1)"]));
});

test.each(["Cancel", "OK"])(
  "a work that is added while citing can be cited at once: %s",
  async (end) => {
    const editor = await mountLines([line("See "), line(listOf("main", work("a", "Old")))]);
    batchedUpdates.in(() => editor.setSelection(undefined, { lineIndex: 0, charIndex: 4 }));
    insert(editor, "\\cite");
    await press(".bib-item check-box-wrapper[aria-label*='Old']");
    await press("button", "Manage Bibliography");
    await addItems("@book{new, title={New}}");
    await press(".ok", "OK");
    // Only "New" is ticked here. The expected "(1,2)" therefore also shows that the tick on "Old"
    // survived the detour through the manager.
    await press(".bib-cites .bib-item check-box-wrapper[aria-label*='New']");
    await press(".modal-dialog-layer button", end);
    // Without the citation the list still has the work.
    const texts = end === "OK" ? ["(1,2)"] : [];
    await vi.waitFor(() => expect(textsOf(".bib-cite")).toEqual(texts));
    // Holds for Cancel as well: the manager's own OK has saved the work by then, and leaving the
    // citation dialog does not take it back.
    expect(textOf(".bib-bibliography")).toContain("New");
  },
);

test("a second bibliography needs a name of its own", async () => {
  const main = { ...symbolRegistry.getModelByName("\\bibliography"), bibDb: { name: "main" } };
  const editor = await mountLines([line(main as CompositeBlock), line()]);
  batchedUpdates.in(() => editor.setSelection(undefined, { lineIndex: 1, charIndex: 0 }));
  insert(editor, "\\bibliography");
  const name = await find("input[aria-label=Name]");
  // All the names are tried in the same open dialog, and each refusal must keep it open for the
  // next. The long one has 51 characters, one more than allowed, and "main" is taken by the list
  // in the first line. The messages are matched exactly as they are displayed.
  for (const [typed, message] of [
    ["", "Name is empty"],
    ["my list", "Name is only alphabet or number"],
    ["a".repeat(51), "Name is max at 50 characters"],
    ["main", "Name existed in another bibiliography"],
  ] as const) {
    await userEvent.fill(name, typed);
    await press(".ok", "OK");
    await find("modal-footer", message);
  }
  await userEvent.fill(name, "Refs-2");
  await press(".ok", "OK");
  // The refused attempts left the footer in place, so its absence shows that the dialog accepted
  // the name and closed.
  await vi.waitFor(() => expect(document.querySelector("modal-footer")).toBeNull());
  expect(editor.getModel().lines[1]?.blocks[0]).toMatchObject({ bibDb: { name: "Refs-2" } });
});

test("entries are spaced like paragraphs, and a stored tree can smuggle nothing in", () => {
  // Builds stored nodes by hand; the cast is needed as the tag may be any string, such as the
  // "script" used below.
  const html = (tag: string, children: readonly CslTreeNode[], className?: string) =>
    ({ type: "html", tag, children, attributes: { className } }) as CslTreeNode;
  const text = (value: string): CslTreeNode => ({ type: "text", text: value });
  const entry = (number: string): CslNode => ({
    meta: { type: "bibliography", dbItemId: number },
    node: html("div", [
      html(
        "div",
        [
          html("div", [text(number)], "csl-left-margin"),
          html("div", [text("text")], "csl-right-inline"),
        ],
        "csl-entry",
      ),
    ]),
  });
  // A tree as a document might contain it, with a tag and a link target that must not reach the
  // page as elements. It has no item id either, which shows in the ids checked below.
  const smuggled: CslNode = {
    meta: { type: "bibliography" },
    node: html("script", [
      { type: "linkable", nodes: ["a ", { text: "b", href: "javascript:alert(1)" }] },
    ]),
  };
  renderForTest(
    cslNodeRenderer.toBibliography([entry("[1]"), entry("[2]"), smuggled], undefined, "main"),
  );
  const entries = [...document.querySelectorAll<HTMLElement>(".csl-context > div")];
  // Each entry has the space above it, and only the last one also has it below, so neighbours are
  // not set apart twice.
  expect(entries.map(({ style }) => [style.marginTop, style.marginBottom])).toEqual([
    ["0.4em", "0em"],
    ["0.4em", "0em"],
    ["0.4em", "0.4em"],
  ]);
  // The id is made of "bib", the list's name and the item id. An entry without an item id ends in
  // a bare hyphen.
  expect(entries.map(({ dataset }) => [dataset.id, dataset.psc])).toEqual([
    ["bib-main-[1]", "1"],
    ["bib-main-[2]", "1"],
    ["bib-main-", "1"],
  ]);
  expect(document.querySelector<HTMLElement>(".csl-left-margin")?.style.width).toBe("1.8em");
  expect(document.querySelector(".csl-context :is(script, a)")).toBeNull();
});
