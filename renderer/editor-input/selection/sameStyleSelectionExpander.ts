/*
 * Widens a caret or a selection to the whole run of neighbouring blocks that share one value of a
 * style. The routes are followed down to the level where they part, each end is moved within its
 * own line there, and the outer levels are put back around the result on the way up. A caret that
 * nothing could be spread from gives an empty result, while an existing selection is returned even
 * when it hasn't grown.
 */
import type { ContainerModel } from "../../editor-view/editor/ContainerModel.ts";
import type { KeyHandledResult } from "../../editor-view/types.ts";
import { SelectionRange } from "../../model/edit/SelectionRange.ts";
import { modelQueries } from "../../model/records/modelQueries.ts";
import type { BlockStyle, CursorRoute, EditorModel } from "../../model/records/types.ts";
import { blockStyles } from "../../model/styles/blockStyles.ts";
import { keyHandledResults } from "../keys/keyHandledResults.ts";

type Ends = readonly [extended: CursorRoute, main: CursorRoute];
type StyleKey = keyof BlockStyle;

/** Spreads the selection over all neighbouring blocks of one style value: a whole link. */
export const sameStyleSelectionExpander = {
  expandSelectionWithSameStyle(
    { cursorSelected: main, extendedCursorSelected: extended, model }: ContainerModel,
    key: StyleKey,
  ): KeyHandledResult {
    if (!main) return keyHandledResults.emptyResult();
    // Without a selection the caret serves as both ends, as one and the same object, which spread
    // relies on when it puts the ends in order.
    const [from, to] = spread(model, [extended ?? main, main], key);
    if (!extended && new SelectionRange(from, to).isLeafLevelSameRoute()) {
      return keyHandledResults.emptyResult();
    }
    return keyHandledResults.selection(from, to);
  },
};

function spread(editor: EditorModel | undefined, [extended, main]: Ends, key: StyleKey): Ends {
  if (!editor) return [extended, main];
  const range = new SelectionRange(main, extended);
  if (main.selected && extended.selected && range.isCurrentLevelSameRoute()) {
    // The rest of the route is replaced by a plain leaf, so the lookup stops one level down and
    // the recursion takes the levels one at a time.
    const inner = modelQueries.getSelectedEditor(editor, { ...main, selected: leafRoute });
    const [extendedInside, mainInside] = spread(inner, [extended.selected, main.selected], key);
    return [
      { ...extended, selected: extendedInside },
      { ...main, selected: mainInside },
    ];
  }
  const start = spreadEnd(editor, range.fromSelected, key, "start");
  // A selection ends with its last character, and isn't touched by what follows it.
  const last = range.isCurrentLevelSameRoute() ? range.toCharIndex : range.toCharIndex - 1;
  // A selection from 3 to 6 holds the characters 3, 4 and 5, so its end is looked up at 5. If
  // there is no value there, the end stays at 6.
  const end = spreadEnd(editor, range.toSelected, key, "end", last);
  // Keeps the direction: when the main end came first, it gets the start again. For a caret the
  // main end goes to the end of the run.
  return range.fromSelected === main && main !== extended ? [end, start] : [start, end];
}

const leafRoute: CursorRoute = { lineIndex: 0, charIndex: 0 };

/** To the first or behind the last character of the run that the place lies in. */
function spreadEnd(
  editor: EditorModel,
  place: CursorRoute,
  key: StyleKey,
  end: "start" | "end",
  charIndex = place.charIndex,
): CursorRoute {
  const { lineIndex } = place;
  const line = editor.lines[lineIndex];
  const infos = line ? modelQueries.getBlocksInfo(line) : [];
  let index = infos.findIndex((info) => info.start <= charIndex && charIndex <= info.end);
  const valueAt = (at: number) => blockStyles.safeGetBlockStyle(infos[at]?.block, key);
  const value = valueAt(index);
  if (!value) return place;
  const step = end === "start" ? -1 : 1;
  // With blocks at 0–3, 4–6 and 7–9, the last two sharing a value, a caret at 5 gives the start 4
  // and the end 10. The line is never left.
  while (valueAt(index + step) === value) index += step;
  const last = infos[index];
  if (!last) return place;
  return { lineIndex, charIndex: end === "start" ? last.start : last.end + 1 };
}
