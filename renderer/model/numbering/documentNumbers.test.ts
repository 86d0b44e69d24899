/*
 * Checks numberDocument in two ways. A long run of random edits compares the numbers got with the
 * help of the previous document to those of a count without it, and a small table pins how
 * captions of drawings and pictures share a sequence. The makers supply lines that carry numbers,
 * or hold such lines in nested editors, next to plain ones.
 */
import { expect, test } from "vitest";
import { composite, editorOf, lineOf, text } from "../edit/editorFixture.ts";
import { createRandom } from "../edit/randomEdits.ts";
import { collapsibleGroupHelper } from "../records/collapsibleGroup.ts";
import type { Block, CompositeBlock, EditorModel, LineModel } from "../records/types.ts";
import { numberDocument } from "./documentNumbers.ts";

/**
 * Shared by all equations made here, so that no two have the same tagId.
 */
let lastTag = 0;
const equation = (): LineModel => {
  lastTag += 1;
  const tagInfo = { type: "auto", tagId: `t${lastTag}` };
  const mathValue = editorOf({ ...lineOf("x"), tagInfo });
  return lineOf({ ...composite("\\math-container"), displayMode: true, elements: { mathValue } });
};
const heading = (level: number): LineModel => ({
  ...lineOf("Title"),
  style: { listType: "section", indentIndex: level },
});

const makers: readonly ((level: number) => LineModel)[] = [
  () => lineOf("words"),
  heading,
  equation,
  () => lineOf(composite("\\theorem", { theorem: editorOf(equation()) })),
  () => lineOf("a", composite("\\footnote", {}, { fnLines: [lineOf("note")] })),
  () => lineOf(composite("\\image-container", { caption: "b" }), composite("\\anchor-tag")),
  () => lineOf(composite("\\text-mode-group", { value: editorOf(equation(), heading(0)) })),
  () => lineOf(composite("\\exercise", { question: "c" })),
];

/**
 * Other blocks come back as equal copies: a new object alone must not change a number.
 */
const changeBlock = (block: Block): Block => {
  if (block.text !== "\\text-mode-group") return { ...block };
  return collapsibleGroupHelper.toggleShowHide(block as CompositeBlock, "text").data;
};

test("whatever an edit takes over from the record before, the numbers are those of a new count", () => {
  const random = createRandom(20270102);
  // Equations are numbered within second-level sections, so an edit to a heading can change the
  // numbers of equations far below it.
  const pageSettings = { mathTags: { autoNumberingType: "section2" } } as const;
  let document: EditorModel = { ...editorOf(equation()), pageSettings };
  let keptCount = 0;
  for (let step = 0; step < 3000; step += 1) {
    const at = random.below(document.lines.length);
    const line = document.lines[at] as LineModel;
    const made = random.pick(makers)(random.below(3));
    // Wrapped in functions so that only the picked edit runs. The last line is never removed, as
    // the next step needs one to pick.
    const lines = random.pick([
      () => document.lines.toSpliced(at, 0, made),
      () => (document.lines.length > 1 ? document.lines.toSpliced(at, 1) : document.lines),
      () => document.lines.with(at, { ...line, blocks: [...line.blocks, text("!")] }),
      () => document.lines.with(at, { ...line, blocks: line.blocks.map(changeBlock) }),
      () => document.lines.with(at, { ...line, style: made.style }),
    ])();
    const next = { ...document, lines: lines.slice(0, 30) };
    const numbers = numberDocument(next, document);
    if (numbers === numberDocument(document)) keptCount += 1;
    // The copy is a new object without a predecessor, so it can't be answered with the result
    // already held for next.
    expect(numbers, `step ${step}`).toEqual(numberDocument({ ...next }));
    document = next;
  }
  // Without this, a numberDocument that counts anew at each step would pass too.
  expect(keptCount).toBeGreaterThan(1000);
});

// Equal names under the default rule share one sequence: 1, 2, 3. Another name gives the drawing
// its own, so the second picture is 2. With the section rule the drawing leaves the sequence
// despite its name and shows 0.1, as no heading stands above it.
test.each([
  ["Figure", "default", ["1", "2", "3"]],
  ["Drawing", "default", ["1", "1", "2"]],
  ["Figure", "section", ["1", "0.1", "2"]],
])("drawings named %s, numbered by %s, are counted with pictures: %j", (name, rule, expected) => {
  const blocks = ["\\image-container", "\\diagram", "\\image-container"].map((command, index) => ({
    ...composite(command, { caption: "a" }),
    id: `b${index}`,
  }));
  const pageSettings = {
    imageCaptions: [{ id: "1", name: "Figure", numeringType: "default" }],
    diagramCaptions: [{ id: "1", name, numeringType: rule }],
  };
  const { captions } = numberDocument({
    ...editorOf(...blocks.map((b) => lineOf(b))),
    pageSettings,
  });
  const counts = blocks.map(({ id }) => captions.get(id)?.resolution);
  expect(counts).toEqual(expected.map((count) => expect.objectContaining({ count })));
});
