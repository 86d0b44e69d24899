import { blockContents } from "./blockContents.ts";
import { blockKinds } from "./blockKinds.ts";
import { modelFactory } from "./modelFactory.ts";
import type { CompositeBlock, EditorModel } from "./types.ts";

export interface ExerciseBlock extends CompositeBlock {
  /** How many lines a student gets to write on. */
  readonly answerLines?: number | undefined;
  /** Without them nothing is said of marks. */
  readonly marks?: number | undefined;
}

type Numbers = Readonly<Record<string, number | undefined>>;

const defaultAnswerLines = 4;
const maximumAnswerLines = 20;
const numbersByModel = new WeakMap<EditorModel, Numbers>();

/** Questions to students, with their hint and solution. */
export const exerciseModel = {
  createExerciseModel: (): ExerciseBlock => ({
    ...modelFactory.createComposite("\\exercise"),
    elements: {
      question: modelFactory.createEmptyEditor(),
      hint: modelFactory.createEmptyEditor(),
      solution: modelFactory.createEmptyEditor(),
    },
    answerLines: defaultAnswerLines,
  }),

  /** By the ids of the exercises on the document's own lines. */
  getExerciseNumbers(model: EditorModel): Numbers {
    const known = numbersByModel.get(model);
    if (known) return known;
    const exercises = model.lines.flatMap(({ blocks }) => blocks.filter(blockKinds.isExercise));
    const numbers = Object.fromEntries(exercises.map(({ id }, index) => [id, index + 1]));
    numbersByModel.set(model, numbers);
    return numbers;
  },

  /** Exercises inside other composites, where they get no number. */
  countNestedExercises(editor: Pick<EditorModel, "lines">): number {
    let count = 0;
    blockContents.visitBlocks(editor, (block) => {
      if (blockKinds.isExercise(block)) count += 1;
    });
    const numbered = editor.lines.flatMap(({ blocks }) => blocks.filter(blockKinds.isExercise));
    return count - numbered.length;
  },

  clampAnswerLines: (value: unknown): number =>
    Number.isFinite(value)
      ? Math.min(Math.max(Math.round(value as number), 0), maximumAnswerLines)
      : defaultAnswerLines,
};
