/*
 * Opens the editor's context menu by right click, by the menu key or directly through its handler,
 * and checks which entries it offers, where it appears and what they do to the model. Entries
 * depend on the selection when the menu opens, so a test first selects, then opens, then reads
 * labels() or clicks an entry(). The helpers look elements up in the page on each call, because
 * the menu comes and goes. mount() gives a line of text above a line with a 2 by 2 table, and the
 * routes from at() and cell() fit that layout.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { ContainerModel } from "../editor-view/editor/ContainerModel.ts";
import type { MathEditorProps } from "../editor-view/editor/editorProps.ts";
import type { MathEditor } from "../editor-view/editor/MathEditor.tsx";
import { modelFactory } from "../model/records/modelFactory.ts";
import type { CursorRoute } from "../model/records/types.ts";
import { batchedUpdates } from "../ui/dom/batchedUpdates.ts";
import "../ui/theme.css";
import { composite, line, mountLines, readText, unmountEditor } from "./mountedEditor.tsx";

/**
 * Shared by the mounts that go through mount(), and cleared before each test so that calls don't
 * carry over.
 */
const onRequestMsgBox = vi.fn();
beforeEach(() => onRequestMsgBox.mockClear());
afterEach(unmountEditor);

const table = () =>
  composite(
    "\\table",
    { "0_0": "aa", "0_1": "bb", "1_0": "cc", "1_1": "dd" },
    { row: 2, column: 2 },
  );
/**
 * The two characters of "x " put the table at index 2, which cell() relies on. Given props come
 * last and can replace the message box spy.
 */
const mount = (props?: MathEditorProps) =>
  mountLines([line("one two"), line("x ", table())], { onRequestMsgBox, ...props });

const menu = () => document.querySelector<HTMLElement>(".editor-context-menu");
/**
 * Gives the menu's entries in order. One without a name is a separator and reads as "-", and a
 * closed menu gives an empty list.
 */
const labels = () =>
  [...(menu()?.querySelectorAll("ct-menus > *") ?? [])].map(
    (entry) => entry.querySelector("ct-name")?.textContent?.trim() ?? "-",
  );
/**
 * The first entry that starts with the label wins, so "Copy" means "Copy (Ctrl+C)" and not "Copy
 * Plain Text" after it. In spite of the cast the result is undefined when nothing matches, and
 * some tests poll for that.
 */
const entry = (label: string) =>
  [...document.querySelectorAll("ct-item")].find((item) =>
    item.textContent?.startsWith(label),
  ) as HTMLElement;
const textOf = (editor: MathEditor) => readText(editor.getModel());

/**
 * The whole text must be equal, so after an edit a block is found by its new text.
 */
const block = (text: string) =>
  [...document.querySelectorAll("math-edit-container block")].find(
    ({ textContent }) => textContent === text,
  ) as HTMLElement;
/** At the text's start; a menu that is open lies over the text. */
async function rightClick(text: string): Promise<void> {
  if (menu()) await userEvent.keyboard("{Escape}");
  await userEvent.click(block(text), { button: "right", position: { x: 3, y: 5 } });
}

/**
 * The caret's end comes first here, while setSelection takes the start first. Without `from` there
 * is just a caret. Waiting for the updater lets the selection be rendered before the next step.
 */
async function select(editor: MathEditor, main: CursorRoute, from?: CursorRoute): Promise<void> {
  batchedUpdates.in(() => editor.setSelection(from, main));
  await editor.rootBatchUpdater.waitFree();
}
const at = (charIndex: number) => ({ lineIndex: 0, charIndex });
/**
 * The caret stands between the two letters of a cell: cell("0_1") is "b|b".
 */
const cell = (key: string) => ({ lineIndex: 1, charIndex: 2, key, selected: at(1) });

const common = ["Copy (Ctrl+C)", "Copy Plain Text", "Cut (Ctrl+X)", "Paste (Ctrl+V)", "Delete"];
const removals = ["Delete Row", "Delete Column", "Delete Table"];

test("a right click offers what fits the place, and goes there unless it is selected", async () => {
  const editor = await mount();
  await rightClick("one two");
  expect(labels()).toEqual(common);

  await rightClick("dd");
  // Nothing was selected, so the click itself brought the caret into the cell.
  expect(editor.getEditState().mainSelected?.key).toBe("1_1");
  const insertions = ["Row Above", "Row Below", "Column on Left", "Column on Right"];
  const inserting = insertions.map((where) => `Insert ${where}`);
  expect(labels()).toEqual([...common, "-", ...inserting, "-", ...removals]);

  // Now two cells are selected and the click falls on one of them. The range has to survive it, or
  // there would be nothing to merge.
  await select(editor, cell("0_1"), cell("0_0"));
  await rightClick("aa");
  expect(editor.getEditState().extendedMainSelected).toBeDefined();
  expect(labels()).toEqual([...common, "-", ...inserting, "-", ...removals, "-", "Merge Cells"]);
  await userEvent.click(entry("Merge Cells"));
  // Using an entry closes the menu and gives the focus back to the hidden input, so that typing
  // can go on.
  expect(document.activeElement).toBe(editor.getHiddenInput());
  expect(menu()).toBeNull();
  // The merged cell keeps both texts, each on its own line.
  expect(textOf(editor)).toContain("aa\nbb");
});

test("a formula in a cell offers the rows and columns, too", async () => {
  const formula = composite("\\inline-math", { mathValue: "x" });
  const grid = composite("\\table", { "0_0": "aa", "0_1": "" }, { row: 1, column: 2 });
  // The same formula is in the cell 0_1 and alone in the next line. block("x") takes the first in
  // document order, so the first click hits the one in the table. Once its column is deleted, the
  // second click hits the other, where no column is offered.
  const cells = { ...grid.elements, "0_1": modelFactory.createEditorWith([line(formula)]) };
  const editor = await mountLines([line({ ...grid, elements: cells }), line(formula)]);
  await rightClick("x");
  expect(labels().slice(-removals.length)).toEqual(removals);
  await userEvent.click(entry("Delete Column"));
  expect(textOf(editor)).toBe("\\table{aa}\n\\inline-math{x}");
  await rightClick("x");
  expect(labels()).not.toContain("Delete Column");
});

test("a right press on the empty paper goes to the nearest line, as a left one does", async () => {
  const editor = await mountLines([line("first"), line("second")], { style: { height: 300 } });
  const paper = document.querySelector("math-type") as HTMLElement;
  // At 250 of 300 pixels the press is below both lines. Index 6 is the end of "second".
  await userEvent.click(paper, { button: "right", position: { x: 200, y: 250 } });
  expect(editor.getSafeSelected()).toMatchObject({ lineIndex: 1, charIndex: 6 });
});

test.each([
  ["exercise", ".exercise-heading", composite("\\exercise", { question: "Solve." })],
  ["theorem", "theorem-name", composite("\\theorem", { theorem: "Solve." })],
])("on the heading of a block (%s) they mean all of it", async (_name, heading, task) => {
  const editor = await mountLines([line("a"), line(task)]);
  await userEvent.click(document.querySelector(heading) as Element, { button: "right" });
  await userEvent.click(entry("Cut"));
  // The line that held the block remains, empty. Pasting then shows that the block with its
  // content had reached the clipboard.
  expect(textOf(editor)).toBe("a\n");
  await userEvent.keyboard("{Control>}v{/Control}");
  expect(textOf(editor)).toContain("Solve.");
});

test.each([
  ["picture", ".image-missing", composite("\\image-container", { caption: "c" })],
  ["drawing", "math-diagram", composite("\\diagram")],
])("on a selected %s they mean all that is selected", async (_name, place, drawn) => {
  const editor = await mountLines([line("ab"), line(drawn), line("cd")]);
  // The selection runs from after "a" to after "c", across the line with the drawing, so cutting
  // it leaves "ad".
  await select(editor, { lineIndex: 2, charIndex: 1 }, at(1));
  // Waits until the selection is drawn on all three lines, because the click after it must meet a
  // selected drawing.
  await expect.poll(() => document.querySelectorAll("selection").length).toBe(3);
  await userEvent.click(document.querySelector(place) as Element, { button: "right" });
  await userEvent.click(entry("Cut"));
  expect(textOf(editor)).toBe("ad");
});

test("its entries copy and cut to the system's clipboard, by pointer and by keys", async () => {
  const editor = await mount();
  // Selects "one " with its space, and pasting that at the end, index 7, gives "one twoone ".
  await select(editor, at(4), at(0));
  await rightClick("one two");
  await userEvent.click(entry("Copy"));
  await expect.poll(menu).toBeNull();
  await select(editor, at(7));
  await userEvent.keyboard("{Control>}v{/Control}");
  expect(textOf(editor)).toMatch(/^one twoone \n/);

  await select(editor, at(4), at(0));
  await rightClick("one twoone ");
  // The arrow keys work in the menu only once it has the focus.
  await expect.poll(() => document.activeElement).toBe(menu());
  // Going up wraps round to the last entry: Delete, then Paste, then Cut.
  await userEvent.keyboard("{ArrowUp}{ArrowUp}{ArrowUp}{Enter}");
  expect(textOf(editor)).toMatch(/^twoone \n/);
  // The paste is sent by keys, so the hidden input must have the focus again first.
  await expect.poll(() => document.activeElement).toBe(editor.getHiddenInput());
  await userEvent.keyboard("{Control>}v{/Control}");
  expect(textOf(editor)).toMatch(/^one twoone \n/);
});

test("the menu key opens it at the caret; Escape and a press beside it close it", async () => {
  const editor = await mount();
  await select(editor, at(3));
  const open = () => {
    // Without a pointer position, and sent to the hidden input, the event is like that of the menu
    // key, and the menu has to find its place from the caret.
    const event = new MouseEvent("contextmenu", { bubbles: true, cancelable: true });
    batchedUpdates.in(() => editor.getHiddenInput()?.dispatchEvent(event));
  };
  open();
  expect(document.activeElement).toBe(menu());
  // With nothing selected there is nothing to copy, nor to delete.
  expect(entry("Delete").getAttribute("aria-disabled")).toBe("true");
  const caret = document.querySelector(".text-cursor")?.getBoundingClientRect() as DOMRect;
  expect(menu()?.getBoundingClientRect().left).toBeCloseTo(caret.left, 0);
  await userEvent.keyboard("{Escape}");
  expect(menu()).toBeNull();
  expect(document.activeElement).toBe(editor.getHiddenInput());

  open();
  await userEvent.click(block("one two"));
  expect(menu()).toBeNull();
});

test("a clipboard entry is refused when the caret has gone elsewhere", async () => {
  const editor = await mount();
  const getContainerModel = vi.spyOn(editor, "getContainerModel");
  await select(editor, at(3), at(0));
  await rightClick("one two");
  const { target } = editor.getContainerModel();
  const elsewhere = { mainSelected: cell("0_0"), extendedMainSelected: undefined };
  // Until now the spy called the real method, so the menu was opened with "one" selected. From
  // here on the editor reports a caret in a table cell, and the cut must notice the difference.
  getContainerModel.mockReturnValue(new ContainerModel({ ...target, ...elsewhere }));
  await userEvent.click(entry("Cut"));
  expect(onRequestMsgBox).toHaveBeenCalledWith(
    true,
    "Cursor has been changed to different Context, could not perform this action",
    "warning",
    undefined,
  );
  expect(menu()).toBeNull();
  // The refused cut has left the text as it was.
  expect(textOf(editor)).toMatch(/^one two\n/);
});

test.each([50, 100, 200])("at %d percent it stays in the window", async (docZoomPercentage) => {
  await page.viewport(1000, 600);
  const editor = await mount({ docZoomPercentage });
  const zc = editor.getDocZoomContainer();
  // Places the menu through the handler, without a pointer, and returns its rectangle in window
  // pixels. The same numbers are expected at each zoom, so the zoom must not shift the menu.
  const placeAt = (absLeft: number, absTop: number) => {
    const { contextMenuHandler } = editor.handlers;
    const position = { absLeft, absTop, zc };
    batchedUpdates.in(() => contextMenuHandler?.showContextMenu(position, block("one two")));
    return (menu() as HTMLElement).getBoundingClientRect();
  };
  expect(placeAt(120, 130)).toMatchObject({ left: 120, top: 130 });
  const corner = placeAt(950, 590);
  // At 950 the menu would cross the right edge, so it moves left until it starts 200 pixels before
  // the end of the 1000.
  expect(corner.left).toBe(800);
  expect(corner.bottom).toBeLessThan(600);
  await page.viewport(1000, 300);
  // In a cell the menu also has the row and column entries, and the window is now just 300 high.
  // Opened at 290, it must move up to 40 to fit.
  await select(editor, cell("0_0"));
  expect(placeAt(10, 290)).toMatchObject({ left: 10, top: 40 });
});

test("a misspelt word is replaced by a suggestion, or ignored", async () => {
  const editor = await mount({ spellCheck: true });
  const addIgnoreWord = vi.fn();
  // The range covers "one", while the reported word is a longer one. That way the shortened label
  // can be tested, and the replacement is seen to go by the range.
  const place = { selected: at(3), extendedSelected: at(0) };
  const suggesting: object = {
    handleRequestSpellCheckSuggestions: async () => ({
      word: "one-two-three-four",
      suggestions: ["One"],
      ...place,
    }),
    addIgnoreWord,
    refreshSpellCheckPosition() {},
    retryLoadingSpellCheck() {},
    deactivateHandler() {},
    render: () => null,
  };
  editor.handlers.spellCheckHandler = suggesting as typeof editor.handlers.spellCheckHandler;
  await rightClick("one two");
  await userEvent.hover(entry("Spell Check"));
  await expect.poll(() => entry("Ignore")?.textContent).toMatch('"one-two-three..." (current doc)');
  await userEvent.click(entry("Ignore"));
  // The label is cut after 13 letters, but the word is passed on in full.
  expect(addIgnoreWord).toHaveBeenCalledWith("one-two-three-four", false);

  await rightClick("one two");
  await userEvent.hover(entry("Spell Check"));
  // The suggestions come from an async method, so the entry appears some time after the submenu is
  // opened.
  await expect.poll(() => entry("One")).toBeDefined();
  await userEvent.click(entry("One"));
  expect(textOf(editor)).toMatch(/^One two\n/);
});

test("a selected diagram gets its own entries and their values", async () => {
  const editor = await mount();
  const selectedIds = ["ds1", "ds2", "ds3"];
  // Built from the real container before getContainerModel is replaced below. It has a lone
  // diagram as its model, with three shapes selected in it.
  const snapshot = new ContainerModel({
    ...editor.getContainerModel().target,
    mainModel: modelFactory.createEditorWith(modelFactory.createComposite("\\diagram")),
    mainSelected: { ...at(0), controlled: true, controlSelectedInfo: { selectedIds } },
  });
  const handleMenuRequest = vi.fn();
  editor.registerSelectDiagramInstance(true, {
    allowRequestAction: () => true,
    // This answer is what disables "Flip To Point" in the Rotate menu.
    rotateAroundPointReady: () => false,
    handleMenuRequest,
  });
  vi.spyOn(editor, "getContainerModel").mockReturnValue(snapshot);
  const position = { absLeft: 0, absTop: 0, zc: editor.getDocZoomContainer() };
  editor.handlers.contextMenuHandler?.showContextMenu(position, block("one two"));
  // The menu was requested outside batchedUpdates, so its appearance is awaited.
  await expect.poll(menu).not.toBeNull();
  const subMenus = ["Arrange", "Rotate", "Align", "Distribute", "Combine"];
  expect(labels()).toEqual([...common, "-", "Group", ...subMenus]);
  await userEvent.hover(entry("Rotate"));
  expect(entry("Flip To Point").className).toContain("disabled");
  await userEvent.click(entry("Rotate Counter"));
  expect(handleMenuRequest).toHaveBeenCalledWith("rotate", "couter-clockwise");
  await expect.poll(menu).toBeNull();
});
