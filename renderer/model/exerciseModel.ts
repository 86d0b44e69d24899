import { blockKinds } from "./blockKinds.ts";
import { modelFactory } from "./modelFactory.ts";
import type { Block, CompositeBlock, EditorModel, ElementMap } from "./types.ts";

export interface ExerciseBlock extends CompositeBlock {
  /** How many lines a student gets to write on. */
  readonly answerLines?: number | undefined;
  /** Without them nothing is said of marks. */
  readonly marks?: number | undefined;
}

/** Elements that were switched off but may come back. */
interface WithSetAsideElements extends CompositeBlock {
  readonly ___tempElements?: ElementMap | undefined;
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
  countNestedExercises: (editor: Pick<EditorModel, "lines">): number =>
    countInBlocks(editor, (block) => countInside(block)),

  clampAnswerLines: (value: unknown): number =>
    Number.isFinite(value)
      ? Math.min(Math.max(Math.round(value as number), 0), maximumAnswerLines)
      : defaultAnswerLines,
};

function countInside(block: Block): number {
  if (block.type !== "composite") return 0;
  const { elements, ___tempElements, hiddenData } = block as WithSetAsideElements;
  return [...Object.values(elements ?? {}), ...Object.values(___tempElements ?? {}), hiddenData]
    .map((editor) =>
      countInBlocks(editor, (inner) => (blockKinds.isExercise(inner) ? 1 : 0) + countInside(inner)),
    )
    .reduce((sum, count) => sum + count, 0);
}

function countInBlocks(
  editor: Partial<EditorModel> | null | undefined,
  count: (block: Block) => number,
): number {
  let sum = 0;
  for (const line of editor?.lines ?? []) {
    for (const block of line.blocks) sum += count(block);
  }
  return sum;
}
