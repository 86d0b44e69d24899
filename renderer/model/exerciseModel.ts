import { blockKinds } from "./blockKinds.ts";
import type { Block, CompositeBlock, EditorModel, ElementMap } from "./types.ts";

/** Elements that were switched off but may come back. */
interface WithSetAsideElements extends CompositeBlock {
  readonly ___tempElements?: ElementMap | undefined;
}

/** Questions to students, with their hint and solution. */
export const exerciseModel = {
  /** Exercises inside other composites, where they get no number. */
  countNestedExercises: (editor: Pick<EditorModel, "lines">): number =>
    countInBlocks(editor, (block) => countInside(block)),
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
