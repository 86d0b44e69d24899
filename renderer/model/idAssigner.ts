import { idGenerator } from "./idGenerator.ts";
import type { Block, CompositeBlock, EditorModel, ElementMap, LineModel } from "./types.ts";

const { nextId, isDiagramEditorId } = idGenerator;

/** A copy of stored lines that may enter a document: every line, block and editor has a new id. */
export function assignIds(lines: readonly LineModel[]): LineModel[] {
  return lines.map((line) => ({
    ...line,
    id: nextId(),
    blocks: line.blocks.map(assignIdsForBlock),
  }));
}

function assignIdsForBlock(block: Block): Block {
  if (block.type !== "composite") return { ...block, id: nextId() };
  const copy: { -readonly [K in keyof CompositeBlock]: CompositeBlock[K] } = {
    ...block,
    id: nextId(),
    elements: assignIdsForElements(block.elements),
  };
  if (block.hiddenData) copy.hiddenData = assignIdsForEditor(block.hiddenData);
  if (block.fnLines) copy.fnLines = assignIds(block.fnLines);
  return copy;
}

function assignIdsForElements(elements: ElementMap): ElementMap {
  return Object.fromEntries(
    Object.entries(elements).map(([key, editor]) => [key, editor && assignIdsForEditor(editor)]),
  );
}

/** The labels of a diagram keep their ids, by which its connections know them. */
function assignIdsForEditor(editor: EditorModel): EditorModel {
  return {
    ...editor,
    id: isDiagramEditorId(editor.id) ? editor.id : nextId(),
    lines: assignIds(editor.lines),
  };
}
