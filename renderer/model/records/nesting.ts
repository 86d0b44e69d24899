import { blockContents, type HeldEditor } from "./blockContents.ts";
import { blockKinds } from "./blockKinds.ts";
import { findChangedElements, findChangedLines } from "./changedParts.ts";

/** The page can draw some 250 blocks in one another. */
export const mostLevels = 100;

/**
 * Whether a change has put more levels into one another than a document is opened with: a "_" that
 * is held down does so within seconds. Reads only what the change has touched.
 */
export function nestsTooDeep(after: HeldEditor, before?: HeldEditor, level = 0): boolean {
  const known = before?.lines ?? [];
  const { start, end } = findChangedLines(after.lines, known);
  return after.lines.slice(start, end).some(({ blocks }, index) =>
    blocks.some((block, blockIndex) => {
      const former = known[start + index]?.blocks[blockIndex];
      if (!blockKinds.isComposite(block) || block === former) return false;
      if (level >= mostLevels && !blockKinds.isComposite(former)) return true;
      const formerElements = blockKinds.isComposite(former) ? former.elements : {};
      return blockContents
        .list({ ...block, elements: findChangedElements(block.elements, formerElements) })
        .some(({ editor, place: { key, kind } }) =>
          nestsTooDeep(editor, kind === "element" ? formerElements[key] : undefined, level + 1),
        );
    }),
  );
}
