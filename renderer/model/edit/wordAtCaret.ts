import { blockKinds } from "../records/blockKinds.ts";
import { modelQueries } from "../records/modelQueries.ts";
import type { CursorRoute, EditorModel } from "../records/types.ts";

type Range = readonly [start: CursorRoute, end: CursorRoute];

const words = new Intl.Segmenter(undefined, { granularity: "word" });

/** The routes to the ends of the line that the caret stands in. */
export function findLineAtCaret(model: EditorModel, route: CursorRoute): Range | undefined {
  const line = modelQueries.getSelectedLineFromRoot(model, route);
  if (!line) return undefined;
  const charIndex = modelQueries.toCharIndex(line, Number.POSITIVE_INFINITY);
  const { changeLeafSelected } = modelQueries;
  return [changeLeafSelected(route, { charIndex: 0 }), changeLeafSelected(route, { charIndex })];
}

/** The routes before and behind the word that the caret stands in or at; without a word, those
 * around the blanks or signs there. */
export function findWordAtCaret(model: EditorModel, route: CursorRoute): Range | undefined {
  const line = modelQueries.getSelectedLineFromRoot(model, route);
  if (!line) return undefined;
  // A formula among the text is one character and belongs to no word.
  const text = line.blocks
    .map((block) => (blockKinds.isTextBlockModel(block) ? block.text : "\ufffc"))
    .join("");
  const segments = words.segment(text);
  const caret = modelQueries.toRawIndex(line, modelQueries.findLeafSelected(route).charIndex);
  const [behind, before] = [segments.containing(caret), segments.containing(caret - 1)];
  const found = before?.isWordLike && !behind?.isWordLike ? before : (behind ?? before);
  if (!found) return undefined;
  const routeTo = (rawIndex: number) =>
    modelQueries.changeLeafSelected(route, { charIndex: modelQueries.toCharIndex(line, rawIndex) });
  return [routeTo(found.index), routeTo(found.index + found.segment.length)];
}
