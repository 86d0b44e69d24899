import type { Block, VisitContext } from "../records/types.ts";
import { annotationStyles } from "../styles/annotationStyles.ts";

/** What comes in place of selected words takes their notes, so that a corrected word keeps its own. */
export function keepNotes<B extends Block>(block: B, { removedLines = [] }: VisitContext): B {
  const [removed, ...others] = removedLines;
  if (!removed || others.length > 0) return block;
  const notes = removed.blocks.map(({ style }) => annotationStyles.pickAnnotationStyles(style));
  return notes.some(Boolean)
    ? { ...block, style: Object.assign({}, block.style, ...notes) }
    : block;
}
