/*
 * Checks in a browser how equations, sections, theorems and references get their numbers, and how
 * these hold through edits, the clipboard, undo, LaTeX output and worksheets. Short builders make
 * line models, most tests mount them in an editor, and the numbers are read back as text from the
 * rendered page. Edits go through helpers that wait for the editor's batched updates, since an
 * expectation made earlier could still see the old DOM. References point at ids, so a test that
 * expects one to follow its target has to pass the same line objects again. The page is searched
 * as a whole, which is why an editor has to be unmounted before the next one is mounted.
 */
import { afterEach, expect, test, vi } from "vitest";
import { userEvent } from "vitest/browser";
import type { CopyPasteHandler } from "../editor-input/clipboard/copyPasteHandler.ts";
import { insertRowLike } from "../editor-input/keys/insertRowLike.ts";
import type { MathEditor } from "../editor-view/editor/MathEditor.tsx";
import { countTemplate } from "../model/numbering/countTemplate.ts";
import { keepNumbers, numberDocument } from "../model/numbering/documentNumbers.ts";
import { idGenerator } from "../model/records/idGenerator.ts";
import { renewIds } from "../model/records/idRenewal.ts";
import { modelFactory } from "../model/records/modelFactory.ts";
import type {
  Block,
  CompositeBlock,
  EditorModel,
  LineModel,
  PageSettings,
  SectionLevelStyle,
  TagInfo,
  TheoremDefinition,
} from "../model/records/types.ts";
import { buildWorksheet } from "../model/records/worksheetBuilder.ts";
import { symbolRegistry } from "../symbols/symbolRegistry.ts";
import type { ConvertOptions, SymbolInfo } from "../symbols/types.ts";
import { batchedUpdates } from "../ui/dom/batchedUpdates.ts";
import { composite, enter, line, mountLines, pressKey, unmountEditor } from "./mountedEditor.tsx";

afterEach(unmountEditor);

// Documents in short

const auto: TagInfo = { type: "auto" };
/**
 * Runs on through all tests without a reset, so equations built anywhere in this module get
 * different tag ids.
 */
let lastTag = 0;

/**
 * Wraps the text in a display container with one inner line. The tag sits on that inner line, not
 * on the returned one, and tagIdOf reads it from there.
 */
function equation(text: string, tagInfo: TagInfo | undefined = auto): LineModel {
  lastTag += 1;
  // The given info is spread after the generated id, so an info with a tagId of its own would keep
  // it.
  const tagged = { ...line(text), tagInfo: { tagId: `tid0.${lastTag}`, ...tagInfo } };
  const mathValue = modelFactory.createEditorWith([tagged]);
  return line({ ...composite("\\math-container"), displayMode: true, elements: { mathValue } });
}

/**
 * Looks at the first block and its first inner line only. The result is undefined where there is
 * no tag, and a reference built from that has no target.
 */
const tagIdOf = ({ blocks: [block] }: LineModel) =>
  (block as CompositeBlock).elements.mathValue?.lines[0]?.tagInfo?.tagId;

/**
 * Levels count from 0: a section with indentIndex 1 below the first top-level one is numbered 1.1.
 */
const section = (title: string, indentIndex = 0): LineModel => ({
  ...line(title),
  style: { listType: "section", indentIndex },
});

const theorem = (theoremKey: string): LineModel =>
  line({ ...composite("\\theorem", { theorem: "text" }), theoremKey } as CompositeBlock);

/**
 * The target goes in as tagId whatever the command is: the id of a tag for \tag-ref, of the
 * heading's line for \section-ref, of a block for \theorem-ref and \image-caption-ref.
 */
const reference = (command: string, tagId: string | undefined): Block =>
  symbolRegistry.getModelByInfo({
    ...(symbolRegistry.getByName(command) as SymbolInfo),
    tagId,
  }) as Block;

/**
 * Searches the whole page and gives the texts in document order, which need not be the order of
 * counting.
 */
const texts = (selector: string) =>
  [...document.querySelectorAll(selector)].map((element) => element.textContent);
const tags = () => texts("ref-tag.line-tag");

/**
 * Sends both mouse events within one batch. Without an empty tag on the page nothing is sent, and
 * the missing number shows up in the caller's expectation.
 */
const pressTag = () =>
  batchedUpdates.in(() => {
    const tag = document.querySelector("ref-tag.empty-line-tag");
    for (const type of ["mousedown", "mouseup"]) {
      tag?.dispatchEvent(new MouseEvent(type, { bubbles: true, cancelable: true }));
    }
  });

/**
 * Runs the update in a batch and then waits until the editor's updater is free, so that the caller
 * can read the DOM right away.
 */
async function change(editor: MathEditor, update: () => void): Promise<void> {
  batchedUpdates.in(update);
  await editor.rootBatchUpdater.waitFree();
}

/**
 * Replaces the lines and keeps the rest of the model, such as page settings. Lines passed again
 * keep their ids, so references to them still resolve.
 */
const setLines = (editor: MathEditor, lines: readonly LineModel[]) =>
  change(editor, () => editor.change({ model: { ...editor.getModel(), lines } }));

/**
 * Hands over a whole model instead of lines, for tests that need page settings or theorem
 * definitions from the start.
 */
const mountWith = (lines: readonly LineModel[], more: Partial<EditorModel>) =>
  mountLines([], { model: { ...modelFactory.createEditorWith(lines), ...more } });

// Equations

// biome-ignore lint/suspicious/noTemplateCurlyInString: the placeholder as documents store it
const template = "A${count}";
const inGroup = (group: string): TagInfo => ({ ...auto, group });

// A custom tag shows the next number without using it up: after 1 and 2 it is A3, and the
// following equation is 3 again. With custom-in the number is used up. A group takes one number at
// its first member and keeps it, so "a" goes on with 1c even after 2 was given out. An equation of
// type none shows no tag and leaves the count alone.
test.each<[name: string, tags: readonly TagInfo[], shown: readonly string[]]>([
  [
    "a custom tag can leave its number to the next",
    [auto, auto, { type: "custom", tagName: template }, auto],
    ["(1)", "(2)", "(A3)", "(3)"],
  ],
  ["or take it", [auto, { type: "custom-in", tagName: template }, auto], ["(1)", "(A2)", "(3)"]],
  [
    "counting goes on from a reset",
    [auto, { type: "reset", resetNumber: 5 }, auto],
    ["(1)", "(5)", "(6)"],
  ],
  [
    "those of a group share one",
    [inGroup("a"), inGroup("a"), auto, inGroup("a"), inGroup("b"), auto],
    ["(1a)", "(1b)", "(2)", "(1c)", "(3a)", "(4)"],
  ],
  ["no tag, no number", [auto, { type: "none" }, auto], ["(1)", "(2)"]],
])("equations: %s", async (_name, infos, shown) => {
  await mountLines(infos.map((info) => equation("a", info)));
  expect(tags()).toEqual(shown);
});

// With "section2" a number has three parts: section, subsection and a count that starts again in
// each subsection. Before the first heading both section parts are 0, hence (0.0.1).
test("equations are numbered within sections, and follow them", async () => {
  const pageSettings: PageSettings = { mathTags: { autoNumberingType: "section2" } };
  const lines = [
    equation("a"),
    section("one"),
    section("one one", 1),
    equation("b"),
    equation("c"),
    section("one two", 1),
    equation("d"),
  ];
  const editor = await mountWith(lines, { pageSettings });
  expect(tags()).toEqual(["(0.0.1)", "(1.1.1)", "(1.1.2)", "(1.2.1)"]);
  // The new heading comes before everything, so the equation that stood outside all sections is
  // now in section 1, and the old section 1 becomes 2.
  await setLines(editor, [section("zero"), ...lines]);
  expect(tags()).toEqual(["(1.0.1)", "(2.1.1)", "(2.1.2)", "(2.2.1)"]);
  await change(editor, () => editor.setPageSettings({ mathTags: {} }));
  expect(tags()).toEqual(["(1)", "(2)", "(3)", "(4)"]);
});

// Only the odd ones of the four columns carry a tag, which makes two numbers in each of three
// rows.
test("the equations of an alignment count by rows or by columns", async () => {
  const cell = (tagInfo?: TagInfo) => ({ ...modelFactory.createEditorWith("a"), tagInfo });
  const elements = Object.fromEntries(
    [0, 1, 2].flatMap((row) =>
      [0, 1, 2, 3].map((column) => [
        `${row}_${column}`,
        cell(column % 2 ? { ...auto } : undefined),
      ]),
    ),
  );
  const align = { ...composite("\\align"), row: 3, column: 4, elements };
  const editor = await mountLines([line(align)]);
  expect(tags()).toEqual(["(1)", "(2)", "(3)", "(4)", "(5)", "(6)"]);
  await setLines(editor, [line({ ...align, tagDirection: "vertical" } as CompositeBlock)]);
  // The tags are still read row by row. Counting down the columns gives 1 to 3 to the first tagged
  // column and 4 to 6 to the second, so the first row reads 1, 4.
  expect(tags()).toEqual(["(1)", "(4)", "(2)", "(5)", "(3)", "(6)"]);
});

// Works on the model alone, without an editor. The inserted row takes over the group of cell 0_1,
// so the two rows are 1a and 1b.
test("a new row joins the group of the one beside it, and a copy is a group of its own", () => {
  const grouped = { ...inGroup("a"), tagId: idGenerator.nextTagId() };
  const elements = {
    "0_0": modelFactory.createEditorWith("a"),
    "0_1": { ...modelFactory.createEditorWith("=b"), tagInfo: grouped },
  };
  const align = { ...composite("\\align"), row: 1, column: 2, elements };
  const lines = [line(insertRowLike(align, "0_1"))];
  const copy = structuredClone(lines);
  // Changes the copy in place, which is why it was cloned first. It has to renew the group along
  // with the ids: with the old group the copied rows would go on as 1c and 1d instead of 2a and
  // 2b.
  renewIds(copy);
  const { equations } = numberDocument(modelFactory.createEditorWith([...lines, ...copy]));
  expect([...new Set(equations.values())]).toEqual(["(1a)", "(1b)", "(2a)", "(2b)"]);
});

// The cell 0_3 holds the remark, and the caret starts behind the two characters of "=b" in the
// numbered cell.
test("beside remarks the numbers stand at the edge, and a row below has one, too", async () => {
  const align = composite("\\align", { "0_0": "a", "0_3": "c" }, { row: 1, column: 4 });
  const numbered = { ...modelFactory.createEditorWith("=b"), tagInfo: auto };
  const elements = { ...align.elements, "0_1": numbered };
  await mountLines([line({ ...align, elements })], { selected: enter(["0_1"], 2) });
  await userEvent.keyboard("{Enter}{Enter}");
  await expect.poll(tags).toEqual(["(1)", "(2)"]);
  // Compares the right edges of the table, the first number and the number in the last row. An
  // element that isn't found counts as 0, which makes the spread large and fails the test.
  const places = [".role-tabular", "ref-tag", ".align-row:last-child ref-tag"].map(
    (selector) => document.querySelector(selector)?.getBoundingClientRect().right ?? 0,
  );
  expect(Math.max(...places) - Math.min(...places)).toBeLessThan(10);
});

// The reference holds the tag id of the second equation, so its text has to change whenever the
// count before that equation does.
test("a reference follows its equation: new ones before it, cut, undo and paste", async () => {
  const [first, second] = [equation("a"), equation("b")];
  const text = line("see ", reference("\\tag-ref", tagIdOf(second)));
  const editor = await mountLines([text, first, second]);
  const shown = () => texts("tag-ref-name");
  expect(shown()).toEqual(["(2)"]);
  await setLines(editor, [text, first, equation("c"), second]);
  expect(shown()).toEqual(["(3)"]);

  await change(editor, () =>
    editor.setSelection({ lineIndex: 3, charIndex: 0 }, { lineIndex: 3, charIndex: 1 }),
  );
  const { copyPasteHandler: clipboard } = editor.handlers as { copyPasteHandler: CopyPasteHandler };
  // Kept outside the update because the same cut content is pasted twice further down.
  let cut = "";
  await change(editor, () => {
    cut = clipboard.executeCut()?.json ?? "";
  });
  // With its target gone the reference stays in the text and shows a question mark in place of the
  // number.
  expect(shown()).toEqual(["(?)"]);
  // Key code 90 is Z, so this is undo. It brings the equation back under its old id, and the
  // reference finds it again.
  await pressKey(editor, 90, { ctrlKey: true });
  expect(shown()).toEqual(["(3)"]);

  // Puts an empty line where the equation was, so the target is missing again before the paste.
  await setLines(editor, [text, first, line()]);
  await change(editor, () => editor.setSelected({ lineIndex: 2, charIndex: 0 }));
  clipboard.pasteFrom(cut);
  await editor.rootBatchUpdater.waitFree();
  // The id isn't in use at this moment, so the pasted equation keeps it and the reference resolves
  // to the second number.
  expect(shown()).toEqual(["(2)"]);
  // A copy beside it is another equation.
  clipboard.pasteFrom(cut);
  await editor.rootBatchUpdater.waitFree();
  // Now the id is taken, and the second paste needs a new one. Three equations are counted, while
  // the reference stays with the one pasted first.
  expect(tags()).toEqual(["(1)", "(2)", "(3)"]);
  expect(shown()).toEqual(["(2)"]);
});

// Four rows are numbered 1 to 4, and the references lead to the first two. A cut row takes its
// identity along: pasted into the last row, the second one becomes 4. Pasted over another, it
// replaces that row's identity, so the reference to the overwritten row shows a question mark. A
// copied row leaves its identity with the original, so the overwritten row keeps its own.
test.each([
  ["cut and pasted in place", "executeCut", 1, 1, ["(1)", "(2)"]],
  ["cut and pasted into an empty one", "executeCut", 1, 3, ["(1)", "(4)"]],
  ["cut and pasted over another", "executeCut", 0, 1, ["(2)", "(?)"]],
  ["copied over another", "executeCopy", 0, 1, ["(1)", "(2)"]],
] as const)("references to rows that are %s", async (_way, take, from, to, shown) => {
  // The last row is empty but has a tag like the others, so it can serve as a target for pasting.
  const rows = ["a", "b", "c", ""].map((text, row) => {
    const tagInfo = { ...auto, tagId: idGenerator.nextTagId(), label: `eq:${row}` };
    return [
      [`${row}_0`, modelFactory.createEditorWith(text)],
      [`${row}_1`, { ...modelFactory.createEditorWith(text), tagInfo }],
    ] as const;
  });
  const elements = Object.fromEntries(rows.flat());
  const ids = rows.map(([, [, { tagInfo }]]) => tagInfo.tagId);
  const align = { ...composite("\\align"), row: 4, column: 2, elements };
  const text = line(reference("\\tag-ref", ids[0]), reference("\\tag-ref", ids[1]));
  const editor = await mountLines([line(align), text]);
  const { copyPasteHandler: clipboard } = editor.handlers as { copyPasteHandler: CopyPasteHandler };
  // Selects from the first to the second cell of one row, which is the whole row.
  const select = (row: number) =>
    change(editor, () => editor.setSelection(enter([`${row}_0`]), enter([`${row}_1`])));
  await select(from);
  let taken = "";
  await change(editor, () => {
    taken = clipboard[take]()?.json ?? "";
  });
  await select(to);
  clipboard.pasteFrom(taken);
  await editor.rootBatchUpdater.waitFree();
  expect(texts("tag-ref-name")).toEqual(shown);
});

// Both rows carry a tag id, also the one without text. The copy has to get new ids for both: if
// the empty row kept its old one, there would be three different ids instead of four.
test("a copied alignment with an empty row numbers it for itself", async () => {
  const elements = Object.fromEntries(
    ["a", ""].map((text, row) => {
      const tagInfo = { ...auto, tagId: idGenerator.nextTagId() };
      return [`${row}_0`, { ...modelFactory.createEditorWith(text), tagInfo }];
    }),
  );
  const align = { ...composite("\\align"), row: 2, column: 1, elements };
  const editor = await mountLines([line(align), line("")]);
  const { copyPasteHandler: clipboard } = editor.handlers as { copyPasteHandler: CopyPasteHandler };
  const end = { lineIndex: 1, charIndex: 0 };
  await change(editor, () => editor.setSelection({ lineIndex: 0, charIndex: 0 }, end));
  const copied = clipboard.executeCopy()?.json ?? "";
  await change(editor, () => editor.setSelection(end, end));
  clipboard.pasteFrom(copied);
  await editor.rootBatchUpdater.waitFree();
  // Searches the serialized model, so ids are found however deep the alignment is nested.
  const ids = [...JSON.stringify(editor.getModel()).matchAll(/"tagId":"([^"]*)"/g)];
  expect(new Set(ids.map(([, id]) => id)).size).toBe(4);
});

// Positions 4 to 7 cover "(1)" with its parentheses. They have to go as well, because the
// reference shows its number in parentheses itself.
test("a reference takes the place of the number that was typed and selected", async () => {
  const first = equation("a");
  const editor = await mountLines([first, line("see (1) there")]);
  const at = (charIndex: number) => ({ lineIndex: 1, charIndex });
  await change(editor, () => editor.setSelection(at(4), at(7)));
  const info = symbolRegistry.getByName("\\tag-ref") as SymbolInfo;
  await change(editor, () => editor.insertBySymbolInfo({ ...info, tagId: tagIdOf(first) }));
  // This local name hides the helper of the same name. It reads the blocks of the model, not the
  // page.
  const texts = editor.getModel().lines[1]?.blocks.map(({ text }) => text);
  expect(texts).toEqual(["see ", "\\tag-ref", " there"]);
});

// A reference to a numbered heading reads "Section 1", so a typed "section " right before it would
// stand there twice and is removed.
test("a reference to a heading takes the place of the word that it shows itself", async () => {
  const heading = section("In practice");
  const refer = async (before: string) => {
    // Puts the caret right behind the typed text, where the reference is then inserted.
    const selected = { lineIndex: 1, charIndex: before.length };
    const editor = await mountLines([heading, line(before)], { selected });
    const info = symbolRegistry.getByName("\\section-ref") as SymbolInfo;
    const insert = () => editor.insertBySymbolInfo({ ...info, tagId: heading.id });
    return { editor, insert, read: () => editor.getModel().lines[1]?.blocks[0]?.text };
  };
  const numbered = await refer("See section ");
  await change(numbered.editor, numbered.insert);
  expect(numbered.read()).toBe("See ");
  unmountEditor();
  // A title is no such word.
  const titled = await refer("as shown in ");
  // Without numbering the reference shows the title, "In practice". That begins with the same word
  // as the typed text ends with, "in", and yet nothing may be removed.
  const level1 = { numbering: "None", prefix: "", suffix: "" } as const;
  await change(titled.editor, () => titled.editor.setPageSettings({ pageSection: { level1 } }));
  await change(titled.editor, titled.insert);
  expect(titled.read()).toBe("as shown in ");
});

// At 600 pixels the number fits beside the equation, at 120 it doesn't.
test("the number goes below an equation that a narrower page leaves no room beside", async () => {
  const editor = await mountLines([equation("abcdefghijklm")], { style: { width: 600 } });
  const isBelow = () => document.querySelector("[data-tag-below]") !== null;
  expect(isBelow()).toBe(false);
  (editor.getMathTypeHtmlElement() as HTMLElement).style.width = "120px";
  // The width is changed on the element directly and not through an editor update, so the test
  // polls for the result.
  await vi.waitFor(() => expect(isBelow()).toBe(true));
});

// Both ways have to end in the same model, a tag of type auto on the inner line, and the equation
// after it moves on to 2.
test.each([
  ["one press", () => pressTag()],
  ["its command", () => userEvent.keyboard("\\tag{Enter}")],
])("a number is switched on with %s, and typing numbers nothing", async (_way, switchOn) => {
  const area = composite("\\math-container", { mathValue: "a" });
  const selected = enter(["mathValue"], 1);
  const editor = await mountLines([line(area), equation("b")], { selected });
  await switchOn();
  await editor.rootBatchUpdater.waitFree();
  expect(tags()).toEqual(["(1)", "(2)"]);
  const numbers = numberDocument(editor.getModel());
  await userEvent.keyboard("xyz");
  await editor.rootBatchUpdater.waitFree();
  // Matches in part, so further fields such as a tag id may be there as well.
  expect(editor.getModel().lines[0]?.blocks[0]).toMatchObject({
    elements: { mathValue: { lines: [{ blocks: [{ text: "axyz" }], tagInfo: auto }] } },
  });
  // Compares by identity: after typing mere text, numberDocument has to return the very same
  // object as before, not an equal new one.
  expect(numberDocument(editor.getModel())).toBe(numbers);
});

// Removing a focused element makes the browser drop the focus. The editor has to take it back to
// the element that had it after the command was finished.
test("after \\tag the keyboard still comes back from a control that is gone", async () => {
  const selected = enter(["mathValue"], 1);
  await mountLines([equation("a")], { selected });
  await userEvent.keyboard("\\tag{Enter}{Escape}");
  const typingPlace = document.activeElement;
  const control = document.body.appendChild(document.createElement("input"));
  control.focus();
  control.remove();
  await vi.waitFor(() => expect(document.activeElement).toBe(typingPlace));
});

// Where LaTeX's own counter gives the right number, nothing is added. A \tag doesn't advance that
// counter, so a tag that uses up a number is followed by \stepcounter, in a group just once. After
// a reset the counter no longer fits, and each number is written out. The label is eq:3 although
// the third equation's number is 2, 3, 2 and 6 in the four cases, so it doesn't depend on the
// number shown.
test.each<[name: string, infos: readonly TagInfo[], latex: readonly string[]]>([
  [
    "as LaTeX does",
    [auto, { type: "custom", tagName: "A" }, auto],
    ["", " \\tag{A}", " \\label{eq:3}"],
  ],
  [
    "with letters",
    // biome-ignore lint/suspicious/noTemplateCurlyInString: the placeholder as documents store it
    [auto, { type: "custom-in", tagName: "${count}b" }, auto],
    ["", " \\tag{2b}\\stepcounter{equation}", " \\label{eq:3}"],
  ],
  [
    "in groups",
    [inGroup("a"), inGroup("a"), auto],
    [" \\tag{1a}\\stepcounter{equation}", " \\tag{1b}", " \\label{eq:3}"],
  ],
  [
    "otherwise",
    [{ type: "reset", resetNumber: 4 }, auto, auto],
    [" \\tag{4}", " \\tag{5}", " \\tag{6} \\label{eq:3}"],
  ],
])("equations that count %s are written to LaTeX", async (_name, infos, latex) => {
  const equations = infos.map((info) => equation("a", info));
  // Refers to the third equation, and only that one gets a label in the expected output.
  const last = reference("\\tag-ref", tagIdOf(equations[2] as LineModel));
  const editor = await mountLines([...equations, line(last)]);
  const options: ConvertOptions = { textType: "latex-latex", documents: editor.getDocuments() };
  // Stands in for the writer of the content and always gives "a", so the results differ only in
  // what follows the equation.
  const writer = { toLatexFromEditor: () => "a" };
  const write = (block: Block | undefined) =>
    symbolRegistry
      .getCustomSymbolComponent(block?.text ?? "")
      ?.toLatex?.(block as CompositeBlock, options, writer, noPosition);
  expect(equations.map(({ blocks }) => write(blocks[0]))).toEqual(
    latex.map((end) => `\\begin{equation}\na${end}\n\\end{equation}`),
  );
  // The label goes in without parentheses, as \eqref sets them itself.
  expect(write(last)).toBe("\\eqref{eq:3}");
});

/**
 * Declared after the test that uses it, which works because test bodies run once the whole module
 * has been evaluated.
 */
const noPosition = { latexArray: [], blockIndex: 0, wrapBlocks: [] };

// The copy passes through the clipboard from one document to the next. Where the target is missing
// the reference keeps showing the text it had when copied, "(1)". Pasted on into a document with
// the target in second place, it shows "(2)", and the model no longer holds the copied text.
test("a copied reference keeps its text where its target isn't, and follows it again where it is", async () => {
  const target = equation("a");
  const text = line(reference("\\tag-ref", tagIdOf(target)));
  const atStart = { selected: { lineIndex: 0, charIndex: 0 } };
  const copyFirst = async (lines: readonly LineModel[]) => {
    await mountLines(lines, atStart);
    // Selects from the start to the end of the first line by keyboard, so the equation itself
    // isn't copied.
    await userEvent.keyboard("{Shift>}{End}{/Shift}{Control>}c{/Control}");
    unmountEditor();
  };
  const pasteInto = async (lines: readonly LineModel[]) => {
    const editor = await mountLines(lines, atStart);
    await userEvent.keyboard("{Control>}v{/Control}");
    await editor.rootBatchUpdater.waitFree();
    return editor.getModel().lines;
  };
  await copyFirst([text, target]);
  const copied = await pasteInto([line("")]);
  expect(texts("tag-ref-name")).toEqual(["(1)"]);
  unmountEditor();
  await copyFirst(copied);
  const back = await pasteInto([line(""), equation("b"), target]);
  expect(texts("tag-ref-name")).toEqual(["(2)"]);
  expect(JSON.stringify(back)).not.toContain("copiedText");
});

// Sections

test("references to a section show its number, and its title while that is typed", async () => {
  // The title has six characters, so the caret position 6 used below is its end, where the test
  // goes on typing.
  const target = section("Limits");
  const plain = reference("\\section-ref", target.id) as CompositeBlock;
  // biome-ignore lint/suspicious/noTemplateCurlyInString: the placeholder as documents store it
  const refSettings = { sectionLineId: target.id, display: "${text}" };
  const titled = { ...composite("\\section-ref"), refSettings } as CompositeBlock;
  // biome-ignore lint/suspicious/noTemplateCurlyInString: the placeholder as documents store it
  const numberOnly = { ...titled, refSettings: { ...refSettings, display: "${prefix}" } };
  const text = line(plain, " ", titled, " ", numberOnly as CompositeBlock);
  const editor = await mountLines([text, target], { selected: { lineIndex: 1, charIndex: 6 } });
  const shown = () => texts(".section-ref-border");
  expect(shown()).toEqual(["Section 1", "Limits", "1"]);
  await userEvent.keyboard("!");
  await editor.rootBatchUpdater.waitFree();
  expect(shown()).toEqual(["Section 1", "Limits!", "1"]);
  // The target passed here is the original line without the typed "!", so the title reads "Limits"
  // again.
  await setLines(editor, [text, section("New"), target]);
  expect(shown()).toEqual(["Section 2", "Limits", "2"]);
  const show = async (level1: SectionLevelStyle) => {
    await change(editor, () => editor.setPageSettings({ pageSection: { level1 } }));
    return shown()[0];
  };
  // The prefix in the heading's style takes the place of "Section ", and the number stays 2.
  for (const prefix of ["Chapter ", "Art. ", "§ "]) {
    expect(await show({ numbering: "1", prefix, suffix: "" })).toBe(`${prefix}2`);
  }
  // A heading without a number leaves nothing to show but its title, even for the reference that
  // asks for the number alone.
  expect(await show({ numbering: "None", prefix: "", suffix: "" })).toBe("Limits");
  expect(shown()).toEqual(["Limits", "Limits", "Limits"]);
  await setLines(editor, [text]);
  expect(shown()).toEqual(["?", "?", "?"]);
});

// Theorems

const kind = (key: string, more: Partial<TheoremDefinition> = {}): TheoremDefinition => ({
  key,
  name: key.toUpperCase(),
  env: key,
  ...more,
});

// The lines are a, b, a section, a, b. A shared counter runs through 1 to 4. A nested kind starts
// again with each theorem of the outer one, hence B 1.1 and B 2.1. If two kinds are nested in each
// other, the first counts for itself, which ends the circle. Without numbering the count is empty,
// so "A " keeps its space.
test.each<[name: string, kinds: readonly TheoremDefinition[], shown: string]>([
  ["each kind for itself", [kind("a"), kind("b")], "A 1,B 1,A 2,B 2"],
  [
    "one counter for two",
    [kind("a"), kind("b", { numeringType: "share", shareWith: "a" })],
    "A 1,B 2,A 3,B 4",
  ],
  [
    "within another kind",
    [kind("a"), kind("b", { numeringType: "with", nestedWith: "a" })],
    "A 1,B 1.1,A 2,B 2.1",
  ],
  [
    "within sections",
    [kind("a", { numeringType: "section", section: "section" }), kind("b")],
    "A 0.1,B 1,A 1.1,B 2",
  ],
  [
    "within each other, where the first counts for itself",
    [
      kind("a", { numeringType: "with", nestedWith: "b" }),
      kind("b", { numeringType: "with", nestedWith: "a" }),
    ],
    "A 1,B 1.1,A 2,B 2.1",
  ],
  ["without a number", [kind("a", { ignoreNumbering: true }), kind("b")], "A ,B 1,A ,B 2"],
])("theorems are counted: %s", async (_name, theorems, shown) => {
  const lines = [theorem("a"), theorem("b"), section("s"), theorem("a"), theorem("b")];
  await mountWith(lines, { theoremInfo: { theorems } });
  const names = texts("theorem-name");
  const counts = texts("theorem-counting");
  // Pairs names and counts by position, which works as long as each theorem renders both elements,
  // even an empty count.
  expect(names.map((name, index) => `${name} ${counts[index]}`).join()).toBe(shown);
});

// The theorem and the lemma count separately, so the target is Lemma 1 although it comes second.
test("a reference to a theorem follows its name and number", async () => {
  const [first, target] = [theorem("theorem"), theorem("lemma")];
  const text = line(reference("\\theorem-ref", target.blocks[0]?.id));
  const editor = await mountLines([text, first, target]);
  const shown = () => texts(".theorem-ref-resolved-span");
  expect(shown()).toEqual(["Lemma 1"]);
  await setLines(editor, [text, theorem("lemma"), first, target]);
  expect(shown()).toEqual(["Lemma 2"]);
  const theorems = [kind("lemma", { name: "Hilfssatz" })];
  await change(editor, () => {
    editor.setMainModel({ ...editor.getModel(), theoremInfo: { theorems } });
  });
  // The new definitions contain the lemma alone. The theorem between the two lemmas now counts
  // along with them, which makes the target 3 instead of 2.
  expect(shown()).toEqual(["Hilfssatz 3"]);
  await pressKey(editor, 90, { ctrlKey: true });
  expect(shown()).toEqual(["Lemma 2"]);
});

// Raised and lowered text

test("a footnote counts with its document, and references lead from one to the other", async () => {
  const anchor = {
    ...composite("\\anchor-tag"),
    refSettings: { display: countTemplate.placeholder },
  };
  // Each call makes new parts with ids of their own. A second set placed before the first moves
  // the numbers on without becoming the target of any reference.
  const makeParts = () =>
    [
      section("S"),
      equation("a"),
      theorem("theorem"),
      line(composite("\\image-container", { caption: "c" })),
      line({ ...anchor, id: idGenerator.nextId() }),
    ] as const;
  const parts = makeParts();
  const [heading, numbered, claim, picture, counted] = parts;
  // Stands inside the footnote but counts with the equations of the document: one comes before it,
  // so it is 2.
  const own = equation("b");
  const anchorRef = { refBlockId: counted.blocks[0]?.id, useAnchorDisplay: true };
  const references = line(
    reference("\\section-ref", heading.id),
    reference("\\tag-ref", tagIdOf(numbered)),
    reference("\\theorem-ref", claim.blocks[0]?.id),
    reference("\\image-caption-ref", picture.blocks[0]?.id),
    { ...composite("\\anchor-tag-ref"), refSettings: anchorRef } as Block,
    reference("\\tag-ref", tagIdOf(own)),
  );
  const text = line({ ...composite("\\footnote"), fnLines: [own, references] });
  const toNote = line("by ", reference("\\tag-ref", tagIdOf(own)));
  const editor = await mountLines([...parts, text, toNote], { footnoteEnabled: true });
  // Reads the references from the last line of the footnote, below its equation.
  const shown = () =>
    texts(".footnote-mt-container line:last-child > blocks > compositeblock").join("|");
  await expect.poll(shown).toBe("Section 1|(1)|Theorem 1|Figure 1|1|(2)");
  expect(texts("tag-ref-name").at(0)).toBe("(2)");
  await setLines(editor, [...makeParts(), ...parts, text]);
  await expect.poll(shown).toBe("Section 2|(2)|Theorem 2|Figure 2|2|(3)");
  await setLines(editor, [text]);
  // The targets in the main text are gone and show question marks, while the footnote's own
  // equation is still there and becomes the first.
  await expect.poll(shown).toBe("?|(?)|?|?|?|(1)");
});

// Selects "st" in "1st", which becomes the content of the superscript.
test("a superscript takes the selected text and keeps its size and place beside it", async () => {
  const editor = await mountLines([line("1st")], { selected: enter([], 3) });
  await change(editor, () =>
    editor.setSelection({ lineIndex: 0, charIndex: 1 }, { lineIndex: 0, charIndex: 3 }),
  );
  const info = symbolRegistry.getByName("\\super-script") as SymbolInfo;
  await change(editor, () => editor.insertBySymbolInfo(info));
  const script = document.querySelector<HTMLElement>(".text-super-script-symbol");
  const text = document.querySelector("line.root block")?.getBoundingClientRect();
  expect(script?.textContent).toBe("st");
  expect(getComputedStyle(script as HTMLElement).fontSize).toBe("10.4px");
  // The top of the script has to lie above the bottom of the text, so the script hasn't slipped to
  // a line below.
  expect(script?.getBoundingClientRect().top).toBeLessThan(text?.bottom ?? 0);
});

test("a worksheet has the numbers of its document, also of what it leaves out", async () => {
  // Builds an exercise with content in the named part, while its other parts stay empty.
  const inside = (part: string, ...lines: readonly LineModel[]) => {
    const block = composite("\\exercise", { question: "", hint: "", solution: "" });
    const elements = { ...block.elements, [part]: modelFactory.createEditorWith(lines) };
    return line({ ...block, elements });
  };
  const fact = theorem("lemma");
  const asked = equation("b");
  const editor = await mountLines([
    fact,
    inside("solution", equation("a"), theorem("lemma")),
    inside(
      "question",
      asked,
      line(
        reference("\\theorem-ref", fact.blocks[0]?.id),
        " ",
        reference("\\tag-ref", tagIdOf(asked)),
      ),
      theorem("lemma"),
    ),
  ]);
  const model = editor.getModel();
  // The numbers have to come from the whole document. Counted by itself the worksheet would begin
  // at 1, but the solution of the first exercise already uses equation 1 and lemma 2.
  const worksheet = keepNumbers(
    buildWorksheet(model, "student", model.lines[2]?.blocks[0]?.id),
    model,
  );
  unmountEditor();
  const preview = await mountLines([], { model: worksheet });
  const shown = () => [...tags(), ...texts("theorem-counting")];
  expect(shown()).toEqual(["(2)", "3"]);
  // Lemma 1 isn't on the worksheet, where 3 is the only theorem count, and the reference to it
  // still shows its name and number.
  expect(texts("line.root").join()).toContain("Lemma 1 (2)");
  const pageSettings = { fontSize: 20 };
  // A change to the model mustn't start a new count from what the worksheet contains.
  await change(preview, () => preview.change({ model: { ...preview.getModel(), pageSettings } }));
  expect(shown()).toEqual(["(2)", "3"]);
});
