/*
 * Inserts a line into nested editors and adjusts a cursor route to match. Both functions look
 * among an editor's own lines first and then descend through the elements of composite blocks: the
 * insertion tries each one, the route follows only its own.
 */
import { modelQueries } from "./modelQueries.ts";
import type { Block, CursorRoute, EditorModel, LineModel } from "./types.ts";

/** Puts a line behind the one with the id, wherever in the document that is now; the same editor
 * when it is gone. */
export function insertBehindLine(editor: EditorModel, id: string, line: LineModel): EditorModel {
  const index = editor.lines.findIndex((other) => other.id === id);
  if (index >= 0) return { ...editor, lines: editor.lines.toSpliced(index + 1, 0, line) };
  for (const [lineIndex, { blocks }] of editor.lines.entries()) {
    for (const [blockIndex, block] of blocks.entries()) {
      const changed = insertInBlock(block, id, line);
      // Identity tells whether the line was found: an untouched block comes back as the same
      // object, so only the path to the insertion is copied.
      if (changed === block) continue;
      const next = { ...editor.lines[lineIndex], blocks: blocks.with(blockIndex, changed) };
      return { ...editor, lines: editor.lines.with(lineIndex, next as LineModel) };
    }
  }
  return editor;
}

function insertInBlock(block: Block, id: string, line: LineModel): Block {
  if (block.type !== "composite") return block;
  for (const [key, element] of Object.entries<EditorModel | undefined>(block.elements ?? {})) {
    const changed = element && insertBehindLine(element, id, line);
    if (changed !== element) return { ...block, elements: { ...block.elements, [key]: changed } };
  }
  return block;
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
  // An insertion in an element that the route does not enter leaves it unchanged.
  if (!route.selected || !element) return route;
  return { ...route, selected: moveBehindInsertion(element, route.selected, id) };
}
