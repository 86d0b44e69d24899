import { blockContents, type HeldEditor } from "./blockContents.ts";
import { blockKinds } from "./blockKinds.ts";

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
      const formerContents = former ? blockContents.list(former) : [];
      return blockContents
        .list(block)
        .some(({ editor }, place) =>
          nestsTooDeep(editor, formerContents[place]?.editor, level + 1),
        );
    }),
  );
}
