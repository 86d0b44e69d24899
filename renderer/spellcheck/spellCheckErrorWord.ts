/*
 * Finds the misspelt word at the caret from the results of a line. A route can lead through a
 * block into an inner editor, so the search goes down one level for each nested route and wraps
 * the result in the outer route on its way back. Wherever the line, the block or its result is
 * absent, the answer is undefined.
 */
import { modelQueries } from "../model/records/modelQueries.ts";
import type { CursorRoute, EditorModel, LineModel } from "../model/records/types.ts";
import { findBlockAt, getCheckedText } from "./followSpelling.ts";
import type { SpellCheckLineResult } from "./types.ts";

/** A misspelt word and the routes to its start and its end. */
export interface SpellCheckErrorWord {
  readonly word: string;
  readonly selected: CursorRoute;
  readonly extendedSelected: CursorRoute;
}

/** The misspelt word that holds the caret or begins at it. */
export function getSpellCheckErrorWord(
  route: CursorRoute,
  line: LineModel,
  result: SpellCheckLineResult,
): SpellCheckErrorWord | undefined {
  const { charIndex, key, lineIndex, selected } = route;
  // Routes and results count positions differently, so the caret is converted before the
  // comparison and the found ends are converted back.
  const position = modelQueries.toRawIndex(line, charIndex);
  if (selected && key !== undefined) {
    const block = findBlockAt(line, position);
    const element = block && "elements" in block ? block.elements[key] : undefined;
    const inner = result.compositeBlocks
      .find((composite) => composite.charIndex === position)
      ?.editors.find((editor) => editor.key === key);
    const found = element && inner && findInEditor(selected, element, inner.lines);
    if (!found) return undefined;
    // Puts the outer place around an inner route, so the caller gets routes that start at the line
    // it passed in.
    const wrap = (innerRoute: CursorRoute) => ({ lineIndex, charIndex, key, selected: innerRoute });
    return {
      word: found.word,
      selected: wrap(found.selected),
      extendedSelected: wrap(found.extendedSelected),
    };
  }
  // The end is inclusive: a range from 4 to 6 is found from positions 4, 5 and 6, but not from 7.
  // The slice below therefore ends at 7.
  const range = result.charRanges.find(({ from, to }) => from <= position && position <= to);
  return (
    range && {
      word: getCheckedText(line).slice(range.from, range.to + 1),
      selected: { lineIndex, charIndex: modelQueries.toCharIndex(line, range.from) },
      extendedSelected: { lineIndex, charIndex: modelQueries.toCharIndex(line, range.to) + 1 },
    }
  );
}

/**
 * Calls getSpellCheckErrorWord again for the inner line, so tables or other blocks may be nested
 * to any depth.
 */
function findInEditor(
  route: CursorRoute,
  model: EditorModel,
  results: readonly SpellCheckLineResult[],
): SpellCheckErrorWord | undefined {
  const line = model.lines[route.lineIndex];
  const result = results.find(({ lineIndex }) => lineIndex === route.lineIndex);
  return line && result && getSpellCheckErrorWord(route, line, result);
}
