// The numbers of the record against those that the page shows, in a document with all that counts.
import { afterEach, expect, test } from "vitest";
import { drawWholePage } from "../editor-view/lazy/drawWholePage.ts";
import { countTemplate } from "../model/numbering/countTemplate.ts";
import { type DocumentNumbers, numberDocument } from "../model/numbering/documentNumbers.ts";
import { references } from "../model/numbering/references.ts";
import type { CollapsibleBlock } from "../model/records/collapsibleGroup.ts";
import { collapsibleGroupHelper } from "../model/records/collapsibleGroup.ts";
import { modelFactory } from "../model/records/modelFactory.ts";
import type { Block, EditorModel, LineModel } from "../model/records/types.ts";
import { batchedUpdates } from "../ui/dom/batchedUpdates.ts";
import { composite, line, mountEditor, unmountEditor } from "./mountedEditor.tsx";

afterEach(unmountEditor);

const count = countTemplate.placeholder;
/**
 * Shared by withId and tag, so block ids and tag ids never use the same number twice within this
 * module.
 */
let last = 0;
/**
 * The extra fields come last in the spread, so they can replace anything of the block, even the id
 * made here.
 */
const withId = <B extends Block>(block: B, more: object = {}): B => {
  last += 1;
  return { ...block, id: `n0.${last}`, ...more };
};

const section = (title: string, indentIndex = 0): LineModel => ({
  ...line(title),
  style: { listType: "section", indentIndex },
});
/**
 * Gives the fields to spread into a line or a block. The second argument adds to the tag itself,
 * such as the number of a reset.
 */
const tag = (type = "auto", more: object = {}) => {
  last += 1;
  return { tagInfo: { type, tagId: `tid0.${last}`, ...more } };
};
/**
 * The tag belongs to the line inside the formula, not to the block around it. The arguments are
 * handed on to tag, so equation() is counted automatically.
 */
const equation = (...more: Parameters<typeof tag>): Block => {
  const mathValue = modelFactory.createEditorWith([{ ...line("a"), ...tag(...more) }]);
  return withId(composite("\\math-container"), { displayMode: true, elements: { mathValue } });
};
/**
 * Without lines the theorem gets plain text, so it is never empty. With lines it can hold an
 * equation, which has to be counted from inside it.
 */
const theorem = (theoremKey: string, ...lines: readonly LineModel[]): Block =>
  withId(composite("\\theorem"), {
    theoremKey,
    elements: { theorem: modelFactory.createEditorWith(lines.length > 0 ? lines : "text") },
  });
/**
 * The template starts with the name, so the shown text tells which series a number belongs to: the
 * second anchor "a" reads "a2".
 */
const anchor = (name: string) =>
  withId(composite("\\anchor-tag"), { refSettings: { name, display: `${name}${count}` } });
const note = () => withId(composite("\\footnote"), { fnLines: [line("note")] });
const image = (more?: object) =>
  withId(composite("\\image-container", { caption: "c" }), { capPos: "above", ...more });

/**
 * Makes eight cells, each an editor with a tag of its own. The keys run row by row, "0_0", "0_1"
 * and so on, with the column changing fastest.
 */
function grid(command: string, tagDirection: string): Block {
  const keys = [0, 1].flatMap((row) => [0, 1, 2, 3].map((column) => `${row}_${column}`));
  // The tags of the first and the third column don't show.
  const cells = keys.map((key) => [key, { ...modelFactory.createEditorWith("a"), ...tag() }]);
  const elements = Object.fromEntries(cells);
  return withId(composite(command), { row: 2, column: 4, tagDirection, elements });
}

/**
 * A footnote and an image in cells and an anchor in the caption, so that one table mixes three
 * kinds of numbers with its own.
 */
const inTable = () => {
  const table = composite("\\table", { "0_0": note(), "0_1": image(), caption: anchor("x") });
  return withId(table, { capPos: "above" });
};

const group = (...lines: readonly LineModel[]): Block =>
  withId(composite("\\text-mode-group"), {
    elements: { value: modelFactory.createEditorWith(lines) },
  });

/**
 * Works in two steps, since references need the ids of what is numbered. The document is numbered
 * without them first, and then a set is put before and another behind the lines. That is sound
 * because the references take no number themselves.
 */
function makeDocument(): EditorModel {
  const lines = [
    line(equation(), " "),
    section("One"),
    line("x", note(), anchor("a")),
    line(theorem("theorem", line(equation("reset", { resetNumber: 7 })))),
    section("Deeper than it may be", 2),
    line(grid("\\align", "vertical")),
    line(grid("\\gather", "horizontal")),
    line(image()),
    line(group(line(equation()), line(theorem("lemma")), line(image()), line(anchor("a"), note()))),
    section("Two"),
    line(withId(composite("\\multiline"), tag("custom", { tagName: `B${count}` }))),
    line(equation()),
    line(theorem("lemma"), " ", theorem("theorem")),
    line(inTable()),
    line(withId(composite("\\exercise", { question: note() }))),
    line(composite("\\inline-math", { mathValue: anchor("a") })),
    line(image({ cpi: { display: { type: "custom-ignore", template: `P ${count}` } } }), note()),
    line(withId(composite("\\exercise"))),
  ];
  // The settings are declared further down as a constant. This works because the function is first
  // called from the test, when the module has been loaded to its end.
  const document = { ...modelFactory.createEditorWith(lines), ...settings };
  return {
    ...document,
    lines: [...makeReferences(document), ...lines, ...makeReferences(document)],
  };
}

/**
 * Chosen so that the series depend on each other: tables count together with images, lemmas
 * together with theorems, and theorems restart with the subsection.
 */
const settings: Partial<EditorModel> = {
  pageSettings: {
    mathTags: { autoNumberingType: "section1" },
    imageCaptions: [{ id: "1", name: "Figure", numeringType: "section-rs" }],
    tableCaptions: [{ id: "1", name: "Table", numeringType: "sw-image" }],
  },
  theoremInfo: {
    theorems: [
      { key: "theorem", name: "T", env: "t", numeringType: "section", section: "subsection" },
      { key: "lemma", name: "L", env: "l", numeringType: "share", shareWith: "theorem" },
    ],
  },
};

/** One to each part that has a number, and one to none. */
function makeReferences(document: EditorModel): readonly LineModel[] {
  const { anchors, captions, equations, sections, theorems } = numberDocument(document);
  const to = (command: string, fields: object) => line(withId(composite(command), fields));
  // Keys that aren't strings are passed over, as a reference can only hold an id that is a string.
  const ids = (keys: Iterable<unknown>) => [...keys].filter((key) => typeof key === "string");
  return [
    ...ids(equations.keys()).map((refTagId) => to("\\tag-ref", { refTagId })),
    ...ids(theorems.keys()).map((refTagId) => to("\\theorem-ref", { refTagId })),
    ...ids(captions.keys()).map((refTagId) => to("\\image-caption-ref", { refTagId })),
    ...ids(sections.keys()).map((sectionLineId) =>
      to("\\section-ref", { refSettings: { sectionLineId } }),
    ),
    ...ids(anchors.keys()).map((refBlockId) =>
      to("\\anchor-tag-ref", { refSettings: { refBlockId, display: `(${count})` } }),
    ),
    to("\\theorem-ref", { refTagId: "gone" }),
  ];
}

const shown = (selector: string) =>
  Array.from(
    document.querySelectorAll(`.root-editor ${selector}`),
    (element) => element.textContent,
  );

/**
 * What stands on the page, by kind and in the order of the DOM. readRecord has to give the same
 * keys with the same form of text, since the two are compared as wholes.
 */
const readPage = () => ({
  equations: shown("ref-tag.line-tag"),
  theorems: shown("theorem-counting"),
  captions: shown(".role-caption-container > span > span:first-child"),
  sections: shown("line.section > prefix"),
  footnotes: shown(".footnote-number"),
  anchors: shown(".anchor-tag .anchor-tag-border"),
  exercises: shown(".exercise-number"),
  references: shown(
    ":is(tag-ref-name, .theorem-ref-resolved-span, .image-caption-ref, .section-ref-border, .anchor-tag-ref .anchor-tag-border)",
  ),
});

/**
 * Turns the record into the texts the page would show, adding what the record leaves out, such as
 * the colon behind a caption or the word "Exercise". The return type ties it to readPage.
 */
function readRecord(model: EditorModel, numbers: DocumentNumbers): ReturnType<typeof readPage> {
  const find: Parameters<typeof references.getText>[1] = (kind, key) =>
    (numbers[kind] as ReadonlyMap<unknown, never>).get(key);
  // Looking at the blocks directly in the lines is enough, because makeReferences puts each
  // reference on a line of its own and none is nested.
  const blocks = model.lines.flatMap((item) => item.blocks);
  const values = <V,>(map: ReadonlyMap<unknown, V>) => [...map.values()];
  // Equations with a key that isn't a string are left out here, and the others keep the order of
  // the map.
  return {
    equations: [...numbers.equations].flatMap(([key, text]) =>
      typeof key === "string" ? text : [],
    ),
    theorems: values(numbers.theorems).map((theorem) => theorem.count),
    captions: values(numbers.captions).map(
      ({ resolution }) => `${references.getCaptionName(resolution)}:`,
    ),
    sections: values(numbers.sections).map(({ text }) => text),
    footnotes: values(numbers.footnotes).map(({ number }) => String(number)),
    anchors: values(numbers.anchors).map(({ text }) => text),
    exercises: values(numbers.exercises).map((number) => `Exercise ${number}`),
    references: blocks
      .filter(({ text }) => text.endsWith("-ref"))
      .map((block) => references.getText(block, find) ?? "?"),
  };
}

test("the page shows the numbers of the record, and a group that is folded changes none", async () => {
  const editor = await mountEditor({ model: makeDocument(), footnoteEnabled: true });
  // readPage sees just what is in the DOM, so the whole page has to be drawn before it is read.
  drawWholePage(editor.getMathTypeHtmlElement());
  const page = readPage();
  // Taken from the editor and not from a second makeDocument, which would give new ids.
  const model = editor.getModel();
  const record = readRecord(model, numberDocument(model));
  // The page has the columns of aligned equations side by side.
  const inOrder = (texts: typeof page) => ({ ...texts, equations: texts.equations.toSorted() });
  expect(inOrder(record)).toEqual(inOrder(page));
  // Fixed values as well, since page and record could agree on something wrong. The lemma in the
  // group is 1.1.1 because the too deep heading counts as 1.1. The table takes 2.1 before the
  // image in its cell takes 2.2.
  expect(record).toMatchObject({
    theorems: ["1.0.1", "1.1.1", "2.0.1", "2.0.2"],
    captions: ["Figure 1.1:", "Figure 1.2:", "Table 2.1:", "Figure 2.2:", "P 2.3:"],
    sections: ["1.", "1.1.", "2."],
    anchors: ["a1", "a2", "x1", "a3"],
  });
  // 1.20 is the equation in the group, the last of section One. The custom tag shows the number
  // that is next, 2.1, without using it up, so the equation behind it has 2.1 again.
  expect(record.equations.slice(-3)).toEqual(["(1.20)", "(B2.1)", "(2.1)"]);

  const isGroup = ({ text }: Block) => text === "\\text-mode-group";
  // Goes through the blocks of the line itself and leaves other blocks as the same objects. The
  // group stands directly in its line, so nothing deeper needs a visit.
  const fold = (item: LineModel): LineModel => ({
    ...item,
    blocks: item.blocks.map((block) =>
      isGroup(block)
        ? collapsibleGroupHelper.toggleShowHide(block as CollapsibleBlock, "text").data
        : block,
    ),
  });
  batchedUpdates.in(() => editor.change({ model: { ...model, lines: model.lines.map(fold) } }));
  await editor.rootBatchUpdater.waitFree();
  const folded = readPage();
  expect(folded.references).toEqual(page.references);
  // What the group holds of each kind. Exercises and sections are missing here because there are
  // none inside it.
  const hidden = { equations: 1, theorems: 1, captions: 1, footnotes: 1, anchors: 1 };
  // Folding takes one text of each kind off the page, but the last one must read as before. If
  // hidden parts were no longer counted, the last number would drop by one wherever the series
  // runs on behind the group.
  for (const [kind, missing] of Object.entries(hidden)) {
    const texts = folded[kind as keyof typeof hidden];
    expect(texts).toHaveLength(page[kind as keyof typeof hidden].length - missing);
    expect(texts.at(-1)).toBe(page[kind as keyof typeof hidden].at(-1));
  }
});
