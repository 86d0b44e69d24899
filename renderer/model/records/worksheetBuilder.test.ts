/*
 * Checks what a worksheet shows to the three audiences, with one shared document that has an
 * exercise between text, one alone in its line and one in a table cell. Models are reduced to
 * plain strings by textsOf, so a whole worksheet can be compared as a list. Further cases cover
 * line ids, the choice of a single exercise and inherited text styles.
 */
import { expect, test } from "vitest";
import { composite, editorOf, lineOf, text } from "../edit/editorFixture.ts";
import type { ExerciseBlock } from "./exerciseModel.ts";
import type { Block, CompositeBlock, EditorModel } from "./types.ts";
import { buildWorksheet } from "./worksheetBuilder.ts";

/**
 * All three parts start out empty, so a test names only the ones it needs, and the empty ones must
 * leave no trace in the worksheet.
 */
const exercise = (elements: Record<string, string>, fields: Partial<ExerciseBlock> = {}): Block =>
  composite("\\exercise", { question: "", hint: "", solution: "", ...elements }, fields);

const first = exercise(
  { question: "Q1", hint: "H1", solution: "S1" },
  { id: "first", marks: 2, answerLines: 2 },
);
/**
 * With no marks, hint, solution or answer lines, just heading, question and the closing empty line
 * remain.
 */
const second = exercise({ question: "Q2" }, { id: "second", answerLines: 0 });
/**
 * Reached only if the builder goes into the cells of a table. Its expected heading carries no
 * number.
 */
const inTable = composite("\\table", {
  "0_0": editorOf(exercise({ question: "Q3" }, { answerLines: 0 })),
});
/**
 * The first line has text on both sides of the exercise, so it must be split.
 */
const document = editorOf(lineOf("before", first, "behind"), second, inTable);

/**
 * Gives one string per line. Composites appear by their command; a table shows its cell 0_0 as
 * JSON instead.
 */
const textsOf = ({ lines }: EditorModel): unknown[] =>
  lines.map(({ blocks }) =>
    blocks
      .map((block) =>
        block.text === "\\table"
          ? JSON.stringify(textsOf((block as CompositeBlock).elements["0_0"] as EditorModel))
          : block.text,
      )
      .join(""),
  );

const answer = "\\underline-section";
const table = '["Exercise","Q3",""]';
const tail = ["Exercise 2", "Q2", "", table];

// The two answer entries stem from answerLines: 2; the teacher gets the solution in their place.
test.each([
  ["student", ["Q1", answer, answer, ""]],
  ["hints", ["Q1", "Hint", "H1", answer, answer, ""]],
  ["teacher", ["Q1", "Hint", "H1", "Solution", "S1", ""]],
] as const)("a worksheet for %s", (audience, expected) => {
  const worksheet = buildWorksheet(document, audience);
  expect(textsOf(worksheet)).toEqual([
    "before",
    "Exercise 1 (2 marks)",
    ...expected,
    "behind",
    ...tail,
  ]);
  // The first piece of a split line keeps the line's id, and the later pieces must get ids of
  // their own.
  expect(worksheet.lines[0]?.id).toBe(document.lines[0]?.id);
  expect(new Set(worksheet.lines.map(({ id }) => id)).size).toBe(worksheet.lines.length);
});

test("a single exercise keeps its number", () => {
  expect(textsOf(buildWorksheet(document, "teacher", "second"))).toEqual(["Exercise 2", "Q2", ""]);
});

test("what an exercise says of its text holds without it", () => {
  // One text without a style and one that sets size and weight itself, to tell inheriting from
  // overriding.
  const question = editorOf(text("large"), text("small", { fontSize: "\\small", isBold: false }));
  const style = { fontName: "cour", fontSize: "\\large", isBold: true } as const;
  const styled = composite("\\exercise", { question }, { style });
  const { lines } = buildWorksheet(editorOf(styled), "teacher");
  // The three lines are the heading and the two texts. The last keeps its own isBold: false, while
  // its size is worked out relative to the exercise's size.
  expect(lines.slice(0, 3).map(({ blocks }) => blocks[0]?.style)).toEqual([
    style,
    style,
    { ...style, fontSize: { value: 1.08 }, isBold: false },
  ]);
});
