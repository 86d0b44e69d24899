import type { EditorChangeInfo, FindInput } from "../../editor-view/types.ts";
import { modelQueries } from "../../model/records/modelQueries.ts";
import type { CursorRoute, EditorModel } from "../../model/records/types.ts";
import { clipboardEdits } from "../clipboard/clipboardEdits.ts";
import { selectionRectsBuilder } from "../selection/selectionRectsBuilder.ts";
import type { FindEntry, FindPosition } from "../types.ts";
import { fitReplacement } from "./fitReplacement.ts";

/**
 * Replaces exactly the matches that were found, as one change, with the caret behind the last of
 * them. They are taken from the end of the document on: none moves the place of those to come, and
 * nothing that was put in is ever looked at again.
 */
export function replaceAllMatches(
  model: EditorModel,
  entries: readonly FindEntry[],
  search: FindInput,
  replacement: FindInput,
  isPlainText: boolean,
): EditorChangeInfo {
  let replaced = model;
  let caret: CursorRoute | undefined;
  for (const position of collectFromEnd(entries)) {
    const range = selectionRectsBuilder.buildCursorSelectedFindResultPosition(entries, position);
    const { from, text, to } = fitReplacement(replacement, search, replaced, range);
    const result = clipboardEdits.replaceSearch(replaced, isPlainText, from, to, text);
    const change = result.editorChangeInfo;
    if (!change) continue;
    replaced = change.model;
    // What follows changes the lines only in front of the caret.
    caret ??= change.selected && turnRoute(replaced, change.selected, false);
  }
  return { model: replaced, selected: caret && turnRoute(replaced, caret, true) };
}

function collectFromEnd(entries: readonly FindEntry[]): FindPosition[] {
  const elements = [...new Set(entries.map(({ key }) => key))];
  return entries
    .map((entry, resultIndex) => {
      const { charIndex, lineIndex } = "children" in entry ? entry : entry.from;
      return { entry, resultIndex, place: [elements.indexOf(entry.key), lineIndex, charIndex] };
    })
    .sort((a, b) => compare(b.place, a.place))
    .flatMap(({ entry, resultIndex }) =>
      "children" in entry
        ? collectFromEnd(entry.children).map((nestedPosition) => ({ resultIndex, nestedPosition }))
        : [{ resultIndex }],
    );
}

function compare(a: readonly number[], b: readonly number[]): number {
  const differing = a.findIndex((value, index) => value !== b[index]);
  return differing < 0 ? 0 : (a[differing] as number) - (b[differing] as number);
}

/** Turns a route that counts characters from the start of its lines into one that counts them from
 * their end, or back. */
function turnRoute(editor: EditorModel, route: CursorRoute, isFromEnd: boolean): CursorRoute {
  const { key, lineIndex, selected } = route;
  const length = modelQueries.getTotalChar(editor.lines[lineIndex]?.blocks ?? []);
  const charIndex = length - route.charIndex;
  if (!selected || key === undefined) return { ...route, charIndex };
  const at = isFromEnd ? charIndex : route.charIndex;
  const block = modelQueries.getBlockFromLineCharIndex(editor, lineIndex, at);
  const inner = block?.type === "composite" ? block.elements[key] : undefined;
  return { ...route, charIndex, selected: inner && turnRoute(inner, selected, isFromEnd) };
}
