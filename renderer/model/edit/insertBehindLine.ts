import { blockContents, type HeldEditor } from "../records/blockContents.ts";
import { immutableUpdate } from "../records/immutableUpdate.ts";
import { modelQueries } from "../records/modelQueries.ts";
import type { CursorRoute, EditorModel, LineModel } from "../records/types.ts";

/** Puts a line behind the one with the id, wherever in the document that is now; the same editor
 * when it is gone. */
export function insertBehindLine<E extends HeldEditor>(editor: E, id: string, line: LineModel): E {
  const index = editor.lines.findIndex((other) => other.id === id);
  if (index >= 0) return { ...editor, lines: editor.lines.toSpliced(index + 1, 0, line) };
  const lines = immutableUpdate.mapItems(editor.lines, (other) =>
    immutableUpdate.merge(other, {
      blocks: immutableUpdate.mapItems(other.blocks, (block) =>
        blockContents.map(block, (inner) => insertBehindLine(inner, id, line)),
      ),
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
  const element = block?.type === "composite" && block.elements[route.key ?? ""];
  if (!route.selected || !element) return route;
  return { ...route, selected: moveBehindInsertion(element, route.selected, id) };
}
