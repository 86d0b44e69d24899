import { logService } from "../environment/logService.ts";
import type { HeldEditor } from "./blockContents.ts";
import { blockKinds } from "./blockKinds.ts";
import { foreignSizes } from "./foreignSizes.ts";
import { foreignValues } from "./foreignValues.ts";
import { idGenerator } from "./idGenerator.ts";
import { isRecord } from "./isRecord.ts";
import { modelFactory } from "./modelFactory.ts";
import { mostLevels } from "./nesting.ts";
import type { Block, CompositeBlock, EditorModel, LineModel, Mutable, Point } from "./types.ts";

// Documents come back exactly as they were stored, also damaged ones, and some come from strangers.
// Each check makes sure of one part and writes the repair into the record that holds it, which nobody
// else has seen yet: the whole document is checked once, when it is read.

type Elements = Record<string, EditorModel | undefined>;
type Fields = Record<string, unknown>;

export const corruptionRecovery = {
  repairDocument,

  makeSureLines,
  makeSureLine,
  makeSureBlocks,
  makeSureBlock,
  makeSureEditorModel,
};

/**
 * Each block in a block is six records further down. Some levels more than can be typed: a footnote
 * or a label is edited by itself, and doesn't know how deep it stands.
 */
const deepestRecord = 6 * (mostLevels + 20);

/**
 * The one look at what comes in: a stored document or an old version of one, what is pasted or
 * shared. Every part gets the shape that views rely on, and nothing that is left can stop the page
 * or load a file. Fails for a document that can't be drawn.
 */
function repairDocument<Holder extends HeldEditor>(editor: Holder): Holder {
  hasLost = false;
  makeSureLines(editor);
  makeSureSettings(editor as Fields);
  checkRecord(editor as Fields, 0, false);
  if (hasLost) (editor as Mutable<HeldEditor>).___hasLost = true;
  return editor;
}

/** Something stood in the document that runs through the check now, and couldn't be kept. */
let hasLost = false;

function warn(message: string, lost: unknown): void {
  logService.warn(message);
  if (lost) hasLost = true;
}

/** What belongs to the document as a whole is read before any part of it is drawn. */
function makeSureSettings(root: Fields): void {
  for (const key of ["annotations", "pageSettings", "theoremInfo"]) {
    if (root[key] && !isRecord(root[key])) root[key] = undefined;
  }
  const notes = (root.annotations ?? {}) as Fields;
  for (const id of Object.keys(notes)) {
    const note = notes[id];
    if (!isRecord(note)) delete notes[id];
    else if (typeof note.text !== "string") note.text = "";
  }
}

function checkLines(lines: unknown, { id }: Fields): void {
  if (!Array.isArray(lines)) return;
  for (let index = 0; index < lines.length; index++) {
    const line = makeSureLine(lines, index, id as string);
    makeSureStyle(line);
    makeSureBlocks(line);
  }
}

function checkRecord(record: Fields, depth: number, isStyle: boolean): void {
  checkLines(record.lines, record);
  checkLines(record.fnLines, record);
  if (Array.isArray(record.blocks)) {
    for (const index of record.blocks.keys()) {
      const block = makeSureBlock(record.blocks, index, record.id as string);
      makeSureStyle(block);
      if (block.type === "composite") makeSureElements(block);
    }
  }
  if (idGenerator.isDiagramGroupId(String(record.id))) makeSureRecords(record, "entities");
  // Scientific figures keep the labels that were edited as documents of their own.
  if (isRecord(record.labelModels)) {
    for (const key of Object.keys(record.labelModels)) makeSureEditor(record.labelModels, key);
  }
  if (idGenerator.isDiagramCompositeShapeId(String(record.id))) makeSureBox(record);
  foreignSizes.limit(record);
  for (const key in record) {
    const value = record[key];
    const checked = checkValue(value, key, depth + 1, isStyle);
    if (checked !== value) record[key] = checked;
  }
}

/** Gives nothing for what can't be used. */
function checkValue(value: unknown, field: string, depth: number, isStyle: boolean): unknown {
  const inStyle = isStyle || foreignValues.isStyleField(field);
  if (!foreignValues.isUsable(field, value, inStyle)) {
    warn(`Corruption recovery: ${field} can't be used`, value);
    return undefined;
  }
  if (typeof value !== "object" || !value) return value;
  if (depth > deepestRecord) {
    throw new Error(
      `More than ${mostLevels} levels stand in one another here, which can't be shown. What is stored stays as it is.`,
    );
  }
  if (!Array.isArray(value)) {
    checkRecord(value as Fields, depth, inStyle);
    return value;
  }
  // Most records of a document stand in lists, and places are read much faster than names.
  for (let index = 0; index < value.length; index++) {
    const checked = checkValue(value[index], "", depth + 1, inStyle);
    if (checked !== value[index]) value[index] = checked;
  }
  return value;
}

function makeSureStyle(owner: Mutable<LineModel> | Mutable<Block>): void {
  if (owner.style && !isRecord(owner.style)) owner.style = undefined;
}

function makeSureElements(block: Mutable<CompositeBlock>): void {
  const fields = block as Fields;
  if (!isRecord(block.elements)) block.elements = {};
  const aside = fields.___tempElements;
  if (isRecord(aside)) for (const key of Object.keys(aside)) makeSureEditor(aside, key);
  for (const key of Object.keys(block.elements)) {
    if (blockKinds.isDiagramBlock(block)) deleteWrongFormatDiagramEditor(block, key);
    // A key without value is a part that is switched off.
    makeSureEditor(block.elements as Elements, key);
  }
  makeSureEditor(fields, "hiddenData");
  // The lines may be none at all.
  for (const key of ["fnLines", "columnWidths", "rowHeights"]) {
    if (!Array.isArray(fields[key] ?? [])) fields[key] = undefined;
  }
  const entries = fields.tableOfContent;
  if (entries && !(isRecord(entries) && Array.isArray(entries.lines))) {
    fields.tableOfContent = undefined;
  }
  if (blockKinds.isDiagramBlock(block)) {
    for (const key of entityLists) makeSureRecords(fields, key);
  }
  foreignSizes.limitGrid(block);
}

const entityLists = ["shapes", "connections", "verticalGuides", "horizontalGuides"];

const isEntity = (value: unknown): boolean => isRecord(value) && typeof value.id === "string";

/** An entity that isn't there can't be drawn; the others stay. */
function makeSureRecords(owner: Fields, key: string): void {
  const list = owner[key];
  if (list === undefined || (Array.isArray(list) && list.every(isEntity))) return;
  warn(`Corruption recovery: ${key} is damaged`, list);
  owner[key] = Array.isArray(list) ? list.filter(isEntity) : [];
}

function makeSureEditor(owner: Fields, key: string): void {
  const editor = owner[key];
  if (isRecord(editor)) {
    makeSureLines(editor as unknown as EditorModel);
    makeSureId(editor, undefined, 0);
  } else if (editor !== undefined && editor !== null) {
    warn(`Corruption recovery: ${key} is no editor`, editor);
    delete owner[key];
  }
}

/** A shape that lost a corner is drawn where its other one says, or at the top left. */
function makeSureBox(shape: Fields): void {
  // Drawn paths are lists.
  if (Array.isArray(shape.data)) return;
  if (!isRecord(shape.data)) shape.data = {};
  const data = shape.data as Fields;
  const p1 = makeSurePoint(data, "p1", { x: 0, y: 0 });
  makeSurePoint(data, "p2", { x: p1.x + 100, y: p1.y + 100 });
}

function makeSurePoint(data: Fields, key: string, fallback: Point): Point {
  const { x, y } = isRecord(data[key]) ? data[key] : {};
  if (Number.isFinite(x) && Number.isFinite(y)) return data[key] as Point;
  logService.warn(`Corruption recovery: ${key} is no point`);
  const point = {
    x: Number.isFinite(x) ? (x as number) : fallback.x,
    y: Number.isFinite(y) ? (y as number) : fallback.y,
  };
  data[key] = point;
  return point;
}

/** Lines that are there stay. */
function makeSureLines(editor: HeldEditor | undefined): void {
  if (!editor || (Array.isArray(editor.lines) && isRecord(editor.lines[0]))) return;
  const first = Array.isArray(editor.lines) ? editor.lines[0] : editor.lines;
  warn("Corruption recovery: lines is null or first line is null", first);
  if (Array.isArray(editor.lines) && editor.lines.length > 0) {
    (editor.lines as LineModel[])[0] = { id: nextId(editor.id, 0), blocks: [] };
  } else {
    (editor as Mutable<HeldEditor>).lines = [{ id: nextId(editor.id, 0), blocks: [] }];
  }
}

function makeSureLine(lines: readonly LineModel[], index: number, editorId?: string): LineModel {
  const line = lines[index];
  if (isRecord(line)) {
    makeSureId(line, editorId, index);
    return line;
  }
  warn("Corruption recovery: line is null", line);
  const repaired = { id: nextId(editorId, index), blocks: [] };
  (lines as LineModel[])[index] = repaired;
  return repaired;
}

function makeSureBlocks(line: LineModel | undefined): void {
  if (!line || Array.isArray(line.blocks)) return;
  warn("Corruption recovery: blocks is null", line.blocks);
  (line as Mutable<LineModel>).blocks = [];
}

function makeSureBlock(blocks: readonly Block[], index: number, lineId?: string): Block {
  const block = blocks[index];
  if (!isRecord(block)) {
    warn("Corruption recovery: block is null", block);
    const repaired = { id: nextId(lineId, index), text: " " };
    (blocks as Block[])[index] = repaired;
    return repaired;
  }
  if (!block.text || typeof block.text !== "string") {
    warn("Corruption recovery: block text is null or empty", block.text);
    (block as Mutable<Block>).text = " ";
    delete (block as Mutable<Block>).type;
  } else if (block.type && (isRecord(block.elements) || !plainTypes.has(block.type))) {
    (block as Mutable<Block>).type = "composite";
  }
  makeSureId(block, lineId, index);
  return block;
}

/** Of blocks that have no elements. */
const plainTypes: ReadonlySet<Block["type"]> = new Set(["single", "unknown-command"]);

/** By their ids others know what was changed in a shared document. */
function makeSureId(record: Fields, ownerId: string | undefined, index: number): void {
  if (record.id && typeof record.id === "string") return;
  record.id = nextId(ownerId || JSON.stringify(record), index);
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
  if (key === "caption" && diagram.elements[key]) return;
  const editor = diagram.elements[key];
  const fault = editor && findLabelFault(key, editor);
  if (editor && !fault) return;
  if (fault) logService.warn(`Corruption remove: editor model is ${fault}`);
  delete (diagram.elements as Elements)[key];
}

function findLabelFault(key: string, editor: EditorModel): string | undefined {
  if (!editor.id || !editor.lines) return "missing id or lines";
  const { isDiagramEditorId } = idGenerator;
  const isLabel = isDiagramEditorId(key) && isDiagramEditorId(editor.id) && !!editor.shape;
  return isLabel ? undefined : "not in correct format in diagram";
}

/**
 * Everyone who reads the same damaged document gives the missing part the same id; random ones
 * would make shared copies differ.
 */
function nextId(ownerId: string | undefined, index: number): string {
  if (!ownerId) return idGenerator.nextId();
  let hash = 0n;
  for (const char of `${ownerId}/${index}`) {
    hash = (hash * 1_000_003n + BigInt(char.codePointAt(0) ?? 0)) % 10_000_000_000_000_000n;
  }
  return `n0.${String(hash).padStart(16, "0")}`;
}
