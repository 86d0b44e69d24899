/*
 * Takes LaTeX out of the editor and into it through the dialogs of LatexIoHandler, and checks the
 * placing of a picture of an equation. Dialogs are opened through the handler or the \from-latex
 * action, filled through typeInto, and searched in the whole document by label or button text.
 * They appear, convert and close asynchronously, so each step waits for a visible sign before the
 * next one starts.
 */
import { afterEach, expect, test, vi } from "vitest";
import type { EquationImageDialogProps } from "../conversion/types.ts";
import { registerEditorHandlers } from "../editor-view/editor/handlers.ts";
import type { MathEditor } from "../editor-view/editor/MathEditor.tsx";
import { conversionHandlers } from "../equation-image/conversionHandlers.ts";
import { LatexIoHandler } from "../latex-dialogs/LatexIoHandler.tsx";
import type { CompositeBlock } from "../model/records/types.ts";
import { symbolRegistry } from "../symbols/symbolRegistry.ts";
import { line, mountLines, readText, unmountEditor } from "./mountedEditor.tsx";

// Done when the module loads, before a test mounts an editor, because the tests expect to find
// latexIoHandler among the editor's handlers.
registerEditorHandlers(conversionHandlers);

afterEach(unmountEditor);

const getField = (name: string) =>
  document.querySelector<HTMLTextAreaElement>(`textarea[aria-label="${name}"]`);
const getButton = (text: string) =>
  [...document.querySelectorAll("button")].find(({ textContent }) => textContent === text);
const getLatexIo = (editor: MathEditor) => editor.handlers.latexIoHandler as LatexIoHandler;

/**
 * React remembers the last value set through the element's own property and ignores an input event
 * that brings nothing new. Calling the prototype's setter goes past that record, so the event
 * counts as a change.
 */
function typeInto(field: HTMLTextAreaElement, value: string) {
  Object.getOwnPropertyDescriptor(HTMLTextAreaElement.prototype, "value")?.set?.call(field, value);
  field.dispatchEvent(new Event("input", { bubbles: true }));
}

let dialog: EquationImageDialogProps | undefined;

/**
 * Draws nothing and only keeps its latest props, so the test can call onImage as a real dialog
 * would.
 */
function EquationImageDialog(props: EquationImageDialogProps) {
  dialog = props;
  return null;
}

// With nothing selected, the dialog says so instead of exporting everything. Exported as text, the
// underscore is escaped to a\_b; with the latex choice the same content is taken as source and
// stays a_b.
test("the export dialog converts again when the choice changes", async () => {
  const editor = await mountLines([line("a_b")]);
  getLatexIo(editor).requestExportSelection();
  await vi.waitFor(() => expect(getField("LaTeX source")?.value).toBe("no selection"));
  getButton("Close")?.click();
  await vi.waitFor(() => expect(getField("LaTeX source")).toBeNull());

  getLatexIo(editor).requestExportAll();
  await vi.waitFor(() => expect(getField("LaTeX source")?.value).toBe("a\\_b"));
  document.querySelector<HTMLInputElement>("input[value=latex]")?.click();
  await vi.waitFor(() => expect(getField("LaTeX source")?.value).toBe("a_b"));
});

test("what the import dialog could read goes to the caret", async () => {
  const editor = await mountLines([line("end")]);
  editor.insertBySymbolInfo({ type: "action", names: ["\\from-latex"] });
  await vi.waitFor(() => expect(getField("LaTeX source")).not.toBeNull());
  const field = getField("LaTeX source") as HTMLTextAreaElement;
  // The open brace stands in the second line of the source, and the message has to name that line.
  // Import stays disabled as long as the source can't be read.
  typeInto(field, "a\n{b");
  await vi.waitFor(() => expect(getButton("Import")?.disabled).toBe(true));
  expect(document.body.textContent).toContain("Could not parse latex: see line 2");
  // An unknown command doesn't block the import: it is reported with its line and kept as LaTeX,
  // once even though it occurs in text and in mathematics.
  typeInto(field, "so\n\\index{i} \\theorem $\\index{i}\\theorem$");
  await vi.waitFor(() => expect(getButton("Import")?.disabled).toBe(false));
  expect(document.body.textContent).toContain("Kept as LaTeX: \\theorem (line 2)");
  typeInto(field, "so $\\frac{a}{b}$ ");
  await vi.waitFor(() => expect(document.body.textContent).not.toContain("Kept"));
  getButton("Import")?.click();
  await vi.waitFor(() => expect(getField("LaTeX source")).toBeNull());
  // The caret was at the start, so the import stands before "end". The blank that closes the
  // source isn't carried over.
  expect(readText(editor.getModel())).toBe("so \\math-container{\\frac{a}{b}}end");
});

test("imported headings and items begin a line of their own, between words too", async () => {
  const editor = await mountLines([line("one two")]);
  // Index 4 lies between "one " and "two". A heading and a list item are properties of whole
  // lines, so the text is split there, and neither half may take over their style.
  editor.applyState({ mainSelected: { lineIndex: 0, charIndex: 4 } });
  editor.insertBySymbolInfo({ type: "action", names: ["\\from-latex"] });
  await vi.waitFor(() => expect(getField("LaTeX source")).not.toBeNull());
  const source = "\\section{A}\n\\begin{itemize}\\item b\\end{itemize}";
  typeInto(getField("LaTeX source") as HTMLTextAreaElement, source);
  getButton("Import")?.click();
  await vi.waitFor(() => expect(getField("LaTeX source")).toBeNull());
  const { lines } = editor.getModel();
  expect(readText({ lines })).toBe("one \nA\nb\ntwo");
  const kinds = lines.map(({ style }) => style?.listType);
  expect(kinds).toEqual([undefined, "section", "unorder", undefined]);
});

// The reference is typed while no label "e" exists, so it stands as plain text. Once the equation
// with that label comes in on the second line, the earlier text has to turn into a real reference.
test("references that were typed before find what is imported", async () => {
  const editor = await mountLines([line("See \\eqref{e}."), line()]);
  editor.applyState({ mainSelected: { lineIndex: 1, charIndex: 0 } });
  editor.insertBySymbolInfo({ type: "action", names: ["\\from-latex"] });
  await vi.waitFor(() => expect(getField("LaTeX source")).not.toBeNull());
  const source = "\\begin{equation}\\label{e}x\\end{equation}";
  typeInto(getField("LaTeX source") as HTMLTextAreaElement, source);
  getButton("Import")?.click();
  await vi.waitFor(() => expect(readText(editor.getModel())).toMatch(/^See \\tag-ref\./));
});

test("LaTeX that stands in the document as text is read when it is selected", async () => {
  const editor = await mountLines([line("so $x_1$ and")]);
  // Indices 3 to 8 cover exactly $x_1$. The dialog starts with that text, and the import replaces
  // the selection, so the dollar signs are gone afterwards.
  editor.applyState({
    mainSelected: { lineIndex: 0, charIndex: 3 },
    extendedMainSelected: { lineIndex: 0, charIndex: 8 },
  });
  editor.insertBySymbolInfo({ type: "action", names: ["\\from-latex"] });
  await vi.waitFor(() => expect(getField("LaTeX source")?.value).toBe("$x_1$"));
  getButton("Import")?.click();
  await vi.waitFor(() => expect(getField("LaTeX source")).toBeNull());
  expect(readText(editor.getModel())).toBe("so \\math-container{x\\index{1}} and");
});

test("a citation of what the document has comes in as one, another keeps its key", async () => {
  // The citation key is the id inside cslObj, not the id of the item. There is neither an author
  // nor a date, so the citation shows the title and "n.d.".
  const item = { id: "1", cslObj: { id: "adams", type: "book", title: "First" } };
  const bibDb = { name: "main", items: [item] };
  const list = symbolRegistry.getModelByName("\\bibliography") as CompositeBlock;
  const editor = await mountLines([line(""), line({ ...list, bibDb } as CompositeBlock)]);
  editor.insertBySymbolInfo({ type: "action", names: ["\\from-latex"] });
  await vi.waitFor(() => expect(getField("LaTeX source")).not.toBeNull());
  typeInto(getField("LaTeX source") as HTMLTextAreaElement, "\\citep{adams}, \\citep{lost}");
  getButton("Import")?.click();
  await vi.waitFor(() => expect(getField("LaTeX source")).toBeNull());
  const shown = document.querySelector("math-type line")?.textContent;
  expect(shown).toMatch(/^\(First, n\.d\.\), \\citep\{lost\}/);
});

test("an image of an equation belongs to the place where it was dropped", async () => {
  const editor = await mountLines([line("text")]);
  const image = new File([], "image.png");
  const asImage = vi.fn();
  // The handler that the editor comes with doesn't offer this, so it returns false and opens no
  // dialog. The one created below is given a dialog and agrees to the offer.
  expect(getLatexIo(editor).offerEquationImage(image, asImage)).toBe(false);

  const handler = new LatexIoHandler(editor, {
    Dialog: EquationImageDialog,
    isOffered: () => true,
  });
  editor.handlers.latexIoHandler = handler;
  expect(handler.offerEquationImage(image, asImage)).toBe(true);
  await vi.waitFor(() => expect(dialog?.image).toBe(image));
  // With the caret moved, onImage returns a message and leaves asImage uncalled. Moving back to
  // index 0 makes the same dialog valid again, so what counts is where the caret stands at that
  // moment, not whether it has moved in between.
  editor.applyState({ mainSelected: { lineIndex: 0, charIndex: 2 } });
  expect(dialog?.onImage()).toMatch(/^The document or insertion point changed/);
  expect(asImage).not.toHaveBeenCalled();
  editor.applyState({ mainSelected: { lineIndex: 0, charIndex: 0 } });
  expect(dialog?.onImage()).toBeUndefined();
  expect(asImage).toHaveBeenCalledOnce();
});
