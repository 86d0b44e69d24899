/*
 * Checks the wording of worksheet labels: defaults, filled placeholders and the messages for
 * labels that cannot be accepted. A last case covers how exerciseModel counts nested exercises.
 */
import { expect, test } from "vitest";
import { exerciseModel } from "./exerciseModel.ts";
import { modelFactory } from "./modelFactory.ts";
import type { CompositeBlock } from "./types.ts";
import { worksheetLabelsModule } from "./worksheetLabelsModule.ts";

test("labels fall back to their defaults one by one", () => {
  // Only the heading and the singular are stored. Marks of 0 therefore use the default plural,
  // which gives "0 marks".
  const settings = {
    worksheetLabels: { exerciseHeading: "Task {number}:", marks: { one: "1 p" } },
  };
  expect(worksheetLabelsModule.formatExerciseHeading(settings, 3)).toBe("Task 3:");
  // With neither settings nor a number, the space before the placeholder must go as well.
  expect(worksheetLabelsModule.formatExerciseHeading(undefined)).toBe("Exercise");
  expect(worksheetLabelsModule.formatMarks(settings, 1)).toBe("1 p");
  expect(worksheetLabelsModule.formatMarks(settings, 0)).toBe("0 marks");
});

// An expected undefined means that the label is accepted. The 161 characters are one more than
// allowed.
test.each([
  ["Task {number}", undefined],
  ["  ", "Enter a label."],
  ["x".repeat(161), "Use at most 160 characters."],
  ["{number} {count}", "Unsupported placeholder {count}."],
])("the heading %j is answered with %j", (label, expected) => {
  expect(worksheetLabelsModule.validateWorksheetLabel(label, "number")).toBe(expected);
});

test("exercises count as nested at any depth, folded away ones too", () => {
  // Nested exercises are passed as arguments and go into the question.
  const exercise = (...inner: CompositeBlock[]): CompositeBlock => ({
    ...modelFactory.createComposite("\\exercise"),
    elements: { question: modelFactory.createEditorWithSingleLineBlocks(inner) },
  });
  // The content sits in hiddenData instead of elements, so the count must look there as well.
  const group: CompositeBlock = {
    ...modelFactory.createComposite("\\text-mode-group"),
    hiddenData: modelFactory.createEditorWithSingleLineBlocks([exercise(exercise())]),
  };
  // The outermost exercise does not count, but the one in it does, which makes 1. Both exercises
  // in the group count, since the group encloses them, which makes 3.
  const document = modelFactory.createEditorWithSingleLineBlocks([exercise(exercise()), group]);
  expect(exerciseModel.countNestedExercises(document)).toBe(3);
});
