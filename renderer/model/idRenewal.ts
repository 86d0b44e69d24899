// Content that was copied gets new ids before it enters a document, or it would collide with what
// it was copied from. What refers to an id inside the content follows it.
import { blockKinds } from "./blockKinds.ts";
import { idGenerator } from "./idGenerator.ts";
import type { Block, EditorModel } from "./types.ts";

type JsonRecord = Record<string, unknown>;

/** Ids of lines, blocks and editors. Others, such as the citation key "newton1687", are data. */
export function isGeneratedId(id: unknown): boolean {
  return typeof id === "string" && /^n[\d.]+(e-\d+)?$/.test(id);
}

/** References are to these by their ids, so copies of them tell theirs. */
export function isReferenceTarget(item: unknown): boolean {
  if (!isRecord(item)) return false;
  const isSection = isRecord(item.style) && item.style.listType === "section";
  return isSection || referenceTargets.has(item.text);
}

const referenceTargets: ReadonlySet<unknown> = new Set([
  "\\theorem",
  "\\table",
  "\\diagram",
  "\\image-container",
  "\\anchor-tag",
]);

/**
 * Writes into the given value, which nobody else may hold yet. What was cut out of the document and
 * comes back to it keeps the ids that references know.
 */
export function renewIds(
  value: unknown,
  keepDiagramAndTagIds = false,
  document?: EditorModel,
): void {
  const newTagIds = new Map<unknown, string>();
  const references: JsonRecord[] = [];
  let taken: Set<unknown> | undefined;

  const renew = (old: unknown, next: () => string): string => {
    if (typeof old !== "string" || !document) return next();
    taken ??= collectReferableIds(document);
    const id = taken.has(old) ? next() : old;
    taken.add(id);
    if (!newTagIds.has(old)) newTagIds.set(old, id);
    return id;
  };

  const visit = (item: unknown): void => {
    if (Array.isArray(item)) item.forEach(visit);
    if (!isRecord(item)) return;
    Object.values(item).forEach(visit);
    // Told by their shape: the parameters of a figure may use the same names for plain data.
    if (Array.isArray(item.blocks)) {
      item.id = renew(item.id, idGenerator.nextId);
      for (const block of item.blocks) {
        if (isRecord(block)) block.id = renew(block.id, idGenerator.nextId);
      }
    } else if (isEditor(item) && (!item.id || isGeneratedId(item.id))) {
      item.id = idGenerator.nextId();
    }
    if (keepDiagramAndTagIds) return;
    if (blockKinds.isDiagramBlock(item as unknown as Block)) renewDiagramIds(item);
    if (isRecord(item.tagInfo) && item.tagInfo.tagId) {
      const { tagId: old } = item.tagInfo;
      const tagId = newTagIds.get(old) ?? renew(old, idGenerator.nextTagId);
      newTagIds.set(old, tagId);
      item.tagInfo.tagId = tagId;
    }
    if (item.refTagId || item.refSettings) references.push(item);
  };

  visit(value);
  for (const reference of references) {
    const { refSettings, refTagId } = reference;
    if (refTagId) reference.refTagId = newTagIds.get(refTagId) ?? refTagId;
    if (!isRecord(refSettings)) continue;
    refSettings.sectionLineId =
      newTagIds.get(refSettings.sectionLineId) ?? refSettings.sectionLineId;
  }
}

function collectReferableIds(document: EditorModel): Set<unknown> {
  const ids = new Set<unknown>();
  const visit = (item: unknown): void => {
    if (Array.isArray(item)) item.forEach(visit);
    if (!isRecord(item)) return;
    if (isReferenceTarget(item)) ids.add(item.id);
    if (isRecord(item.tagInfo)) ids.add(item.tagInfo.tagId);
    Object.values(item).forEach(visit);
  };
  visit(document.lines);
  return ids;
}

/** Connections, groups, crossings and commutative diagrams name entities by id, and labels stand
 * under theirs. So the ids are collected first, and then replaced wherever they stand. */
function renewDiagramIds(diagram: JsonRecord): void {
  const newIds = new Map<string, string>();
  const collect = (value: unknown): void => {
    if (Array.isArray(value)) value.forEach(collect);
    if (!isRecord(value)) return;
    if (typeof value.id === "string") addNewId(newIds, value.id);
    for (const [key, child] of Object.entries(value)) if (key !== "lines") collect(child);
  };
  const replace = (value: unknown): unknown => {
    if (typeof value === "string") return newIds.get(value) ?? value;
    if (Array.isArray(value)) return value.map(replace);
    if (!isRecord(value)) return value;
    const entries = Object.entries(value).map(([key, child]) => [
      newIds.get(key) ?? key,
      key === "lines" ? child : replace(child),
    ]);
    return Object.fromEntries(entries);
  };

  // The shapes come first, since the ids of a commutative diagram's labels hold its own.
  const fields = ["shapes", "connections", "intersections", "elements"];
  for (const field of fields) collect(diagram[field]);
  for (const field of fields) if (diagram[field]) diagram[field] = replace(diagram[field]);
}

function addNewId(newIds: Map<string, string>, id: string): void {
  if (idGenerator.isDiagramControlledEditorId(id)) {
    const owner = idGenerator.getDiagramControlledEditorOwnerId(id) as string;
    newIds.set(id, idGenerator.nextDiagramControlledEditorId(newIds.get(owner) ?? owner));
  } else if (/^d[ecalsipg]\d/.test(id)) {
    newIds.set(id, idGenerator.nextIdByPreviousId(id));
  } else if (/^xya\d/.test(id)) {
    newIds.set(id, idGenerator.nextXyMatrixArrowId());
  }
}

function isEditor({ lines }: JsonRecord): boolean {
  return Array.isArray(lines) && isRecord(lines[0]) && Array.isArray(lines[0].blocks);
}

export function isRecord(value: unknown): value is JsonRecord {
  return typeof value === "object" && value !== null && !Array.isArray(value);
}
