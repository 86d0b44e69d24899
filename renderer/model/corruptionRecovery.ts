/*
 * Walks a document from lines to blocks to the editors inside composites, filling gaps and
 * removing what can't be shown. repairDocument and repairElements call each other, so nested
 * editors get the same treatment as the outermost one. Containers are repaired before their
 * contents are visited, and new ids are derived from the owner's id and the position. Input is
 * changed in place and must therefore be writable.
 */
import type { DiagramBlock, GroupMember } from "../diagram/types.ts";
import type { FigureShape } from "../figures/types.ts";
import { blockContents, type HeldEditor } from "./blockContents.ts";
import { blockKinds } from "./blockKinds.ts";
import { idGenerator } from "./idGenerator.ts";
import { logService } from "./logService.ts";
import { modelFactory } from "./modelFactory.ts";
import type { Block, CompositeBlock, EditorModel, LineModel, Mutable } from "./types.ts";

// Documents come back exactly as they were stored, also damaged ones. Each check makes sure of one
// part and writes the repair into the record that holds it, which nobody else has seen yet: the
// whole document is repaired once, when it is read.

type Elements = Record<string, EditorModel | undefined>;

export const corruptionRecovery = {
  repairDocument,

  makeSureLines,
  makeSureLine,
  makeSureBlocks,
  makeSureBlock,
  makeSureEditorModel,
  deleteWrongFormatDiagramEditor,
};

/** Gives every part of a document that has just been read the shape that views rely on. */
function repairDocument<E extends HeldEditor>(editor: E): E {
  makeSureLines(editor);
  // The index is needed as well as the line, both to write a replacement back and to derive its
  // id.
  for (const index of editor.lines.keys()) {
    const line = makeSureLine(editor.lines, index, editor.id);
    makeSureBlocks(line);
    for (const blockIndex of line.blocks.keys()) {
      const block = makeSureBlock(line.blocks, blockIndex, line.id);
      // Asked only after the check, which may have turned a composite without command into plain
      // text.
      if (block.type === "composite") repairElements(block);
    }
  }
  return editor;
}

function repairElements(block: CompositeBlock): void {
  if (!block.elements) (block as Mutable<CompositeBlock>).elements = {};
  // Object.keys makes its list beforehand, so the loop can delete entries as it goes.
  for (const key of Object.keys(block.elements)) {
    if (blockKinds.isDiagramBlock(block)) deleteWrongFormatDiagramEditor(block, key);
  }
  // Has to happen before the map below, which brings these labels to repairDocument too. A label
  // that is a number would throw there as soon as lines were written to it.
  if (blockKinds.isDiagramBlock(block)) dropBrokenFigureLabels((block as DiagramBlock).shapes);
  const repaired = blockContents.map(block, repairDocument);
  // The line already holds this block, so a changed copy is poured back into it instead of taking
  // its place.
  if (repaired !== block) Object.assign(block, repaired);
}

/** Scientific figures keep the labels that were edited as documents of their own. */
function dropBrokenFigureLabels(shapes: readonly GroupMember[] | undefined): void {
  for (const shape of shapes ?? []) {
    if (!shape) continue;
    // Groups can hold groups, so the search follows them down.
    if ("entities" in shape) dropBrokenFigureLabels(shape.entities);
    const labelModels = (shape as Partial<FigureShape>).data?.labelModels ?? {};
    for (const [key, label] of Object.entries(labelModels)) {
      // Anything that is an object stays, even with nothing but an id; its lines are added later.
      if (!label || typeof label !== "object") delete (labelModels as Elements)[key];
    }
  }
}

/** Lines that are there stay. */
function makeSureLines(editor: HeldEditor | undefined): void {
  // Looks at the first line only. Gaps further down are left to makeSureLine.
  if (!editor || editor.lines?.[0]) return;
  logService.warn("Corruption recovery: lines is null or first line is null");
  // With [null, line] only place 0 is filled and the second line survives. A missing list and an
  // empty one both fail this comparison and get a new list with one empty line.
  if (editor.lines?.length > 0) {
    (editor.lines as LineModel[])[0] = { id: nextId(editor.id, 0), blocks: [] };
  } else {
    (editor as Mutable<EditorModel>).lines = [{ id: nextId(editor.id, 0), blocks: [] }];
  }
}

function makeSureLine(lines: readonly LineModel[], index: number, editorId?: string): LineModel {
  const line = lines[index];
  if (line) return line;
  logService.warn("Corruption recovery: line is null");
  const repaired = { id: nextId(editorId, index), blocks: [] };
  (lines as LineModel[])[index] = repaired;
  return repaired;
}

function makeSureBlocks(line: LineModel | undefined): void {
  if (!line || line.blocks) return;
  logService.warn("Corruption recovery: blocks is null");
  (line as Mutable<LineModel>).blocks = [];
}

function makeSureBlock(blocks: readonly Block[], index: number, lineId?: string): Block {
  const block = blocks[index];
  if (!block) {
    logService.warn("Corruption recovery: block is null");
    // One space and not an empty string, which the check below would take for damage at the next
    // reading.
    const repaired = { id: nextId(lineId, index), text: " " };
    (blocks as Block[])[index] = repaired;
    return repaired;
  }
  if (!block.text) {
    logService.warn("Corruption recovery: block text is null or empty");
    (block as Mutable<Block>).text = " ";
    // Without its command a composite can't be told apart from others, so it goes on as a text
    // block and its elements are no longer visited.
    delete (block as Mutable<Block>).type;
  }
  return block;
}

function makeSureEditorModel(key: string, elements: CompositeBlock["elements"]): EditorModel {
  const editor = elements[key];
  if (editor) return editor;
  logService.warn("Corruption recovery: editor model is null");
  const repaired = modelFactory.createEmptyEditor();
  (elements as Elements)[key] = repaired;
  return repaired;
}

function deleteWrongFormatDiagramEditor(diagram: CompositeBlock, key: string): void {
  // A caption has neither a label id nor a shape and would fail the test for labels.
  if (key === "caption" && diagram.elements[key]) return;
  const editor = diagram.elements[key];
  const fault = editor && findLabelFault(key, editor);
  if (editor && !fault) return;
  // An entry that is merely empty is removed without a warning.
  if (fault) logService.warn(`Corruption remove: editor model is ${fault}`);
  delete (diagram.elements as Elements)[key];
}

function findLabelFault(key: string, editor: EditorModel): string | undefined {
  if (!editor.id || !editor.lines) return "missing id or lines";
  const { isDiagramEditorId } = idGenerator;
  // The key, the editor's own id and the shape must all fit: in the tests "other" fails by its key
  // and "de2" for want of a shape.
  const isLabel = isDiagramEditorId(key) && isDiagramEditorId(editor.id) && !!editor.shape;
  return isLabel ? undefined : "not in correct format in diagram";
}

/**
 * Everyone who reads the same damaged document gives the missing part the same id; random ones
 * would make shared copies differ.
 */
function nextId(ownerId: string | undefined, index: number): string {
  // With no owner there is nothing to derive from, and copies may then get different ids.
  if (!ownerId) return idGenerator.nextId();
  // BigInt, because the products go far beyond 2^53, where ordinary numbers lose digits and the
  // padded result would no longer be exact.
  let hash = 0n;
  // The slash keeps owner "n1" at 2 apart from owner "n" at 12. For owner "a" at 0 the hash runs
  // 97, 97000338, 97000629001062, and the padded id is n0.0097000629001062.
  for (const char of `${ownerId}/${index}`) {
    hash = (hash * 1_000_003n + BigInt(char.codePointAt(0) ?? 0)) % 10_000_000_000_000_000n;
  }
  return `n0.${String(hash).padStart(16, "0")}`;
}
