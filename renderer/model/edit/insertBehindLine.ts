import { blockContents, type HeldEditor } from "../records/blockContents.ts";
import { immutableUpdate } from "../records/immutableUpdate.ts";
import { modelQueries } from "../records/modelQueries.ts";
import type { CursorRoute, EditorModel, LineModel, TabularBlock } from "../records/types.ts";
import { tabularKeys } from "../tables/tabularKeys.ts";
import { equationRows } from "./equationRows.ts";

/** Puts a line behind the one with the id, wherever in the document that is now; the same editor
 * when it is gone. Below one of several equations it becomes the next one. */
export function insertBehindLine<E extends HeldEditor>(editor: E, id: string, line: LineModel): E {
  const index = editor.lines.findIndex((other) => other.id === id);
  if (index >= 0) return { ...editor, lines: editor.lines.toSpliced(index + 1, 0, line) };
  const lines = immutableUpdate.mapItems(editor.lines, (other) =>
    immutableUpdate.merge(other, {
      blocks: immutableUpdate.mapItems(other.blocks, (block) => {
        const cells = equationRows.findCellsOfLine(block, id);
        return cells
          ? equationRows.insertBelow(block as TabularBlock, cells, line)
          : blockContents.map(block, (inner) => insertBehindLine(inner, id, line));
      }),
    }),
  );
  return lines === editor.lines ? editor : { ...editor, lines };
}

/** The route to the same place after that insertion. */
export function moveBehindInsertion(
  editor: EditorModel,
  route: CursorRoute,
  id: string,
): CursorRoute {
  const index = editor.lines.findIndex((other) => other.id === id);
  if (index >= 0 && route.lineIndex > index) return { ...route, lineIndex: route.lineIndex + 1 };
  const block = modelQueries.getBlockFromLineCharIndex(editor, route.lineIndex, route.charIndex);
  if (block?.type !== "composite" || !route.key) return route;
  const [equation] = equationRows.findCellsOfLine(block, id) ?? [];
  if (equation) {
    const isBelow = rowOf(route.key) > rowOf(equation);
    return isBelow ? { ...route, key: tabularKeys.nextRowFormKey(route.key) } : route;
  }
  const element = block.elements[route.key];
  if (!route.selected || !element) return route;
  return { ...route, selected: moveBehindInsertion(element, route.selected, id) };
}

const rowOf = (key: string): number => tabularKeys.getTabularCellIndexFromKey(key).row;

/** From the line with the id, where the route ends, to the beginning of the one put behind it. */
export function enterLineBehind(editor: EditorModel, route: CursorRoute, id: string): CursorRoute {
  const { charIndex, key = "", lineIndex, selected } = route;
  const block = modelQueries.getBlockFromLineCharIndex(editor, lineIndex, charIndex);
  const element = block?.type === "composite" && block.elements[key];
  if (!selected || !element) return { lineIndex: lineIndex + 1, charIndex: 0 };
  const [equation] = equationRows.findCellsOfLine(block, id) ?? [];
  if (!equation) return { ...route, selected: enterLineBehind(element, selected, id) };
  const start = { lineIndex: 0, charIndex: 0 };
  return { ...route, key: tabularKeys.nextRowFormKey(equation), selected: start };
}
