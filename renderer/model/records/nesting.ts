import { blockContents, type HeldEditor } from "./blockContents.ts";
import { blockKinds } from "./blockKinds.ts";
import type { EditorModel, ElementMap } from "./types.ts";

/** The page can draw some 250 blocks in one another. */
export const mostLevels = 100;

/**
 * Whether a change has put more levels into one another than a document is opened with: a "_" that
 * is held down does so within seconds. Reads only what the change has touched.
 */
export function nestsTooDeep(after: HeldEditor, before?: HeldEditor, level = 0): boolean {
  const known = before?.lines ?? [];
  const { lines } = after;
  if (lines === known) return false;
  let start = 0;
  while (start < lines.length && lines[start] === known[start]) start++;
  let end = lines.length;
  while (end > start && lines[end - 1] === known[end - 1 + known.length - lines.length]) end--;
  return lines.slice(start, end).some(({ blocks }, index) =>
    blocks.some((block, blockIndex) => {
      const former = known[start + index]?.blocks[blockIndex];
      if (!blockKinds.isComposite(block) || block === former) return false;
      if (level >= mostLevels && !blockKinds.isComposite(former)) return true;
      const formerElements = blockKinds.isComposite(former) ? former.elements : {};
      return blockContents
        .list({ ...block, elements: findChanged(block.elements, formerElements) })
        .some(({ editor, place: { key, kind } }) =>
          nestsTooDeep(editor, kind === "element" ? formerElements[key] : undefined, level + 1),
        );
    }),
  );
}

/** A letter typed in a table must not look into its thousands of other cells. */
function findChanged(elements: ElementMap, former: ElementMap): ElementMap {
  const changed: Record<string, EditorModel | undefined> = {};
  for (const key of Object.keys(elements)) {
    if (elements[key] !== former[key]) changed[key] = elements[key];
  }
  return changed;
}
