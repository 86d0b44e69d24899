import { blockContents, type HeldEditor } from "./blockContents.ts";
import { idGenerator } from "./idGenerator.ts";
import type { LineModel } from "./types.ts";

const { nextId, isDiagramEditorId } = idGenerator;

/** A copy of stored lines that may enter a document: every line, block and editor has a new id. */
export function assignIds(lines: readonly LineModel[]): LineModel[] {
  return lines.map((line) => ({
    ...line,
    id: nextId(),
    blocks: line.blocks.map((block) => ({
      ...blockContents.map(block, assignIdsForEditor),
      id: nextId(),
    })),
  }));
}

/** The labels of a diagram keep their ids, by which its connections know them. */
function assignIdsForEditor<E extends HeldEditor>(editor: E): E {
  const { id } = editor;
  return {
    ...editor,
    ...(id !== undefined && { id: isDiagramEditorId(id) ? id : nextId() }),
    lines: assignIds(editor.lines),
  };
}
