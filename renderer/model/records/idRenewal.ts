// Content that was copied gets new ids before it enters a document, or it would collide with what
// it was copied from. What refers to an id inside the content follows it.
import { blockKinds } from "./blockKinds.ts";
import { blockSpecs } from "./blockSpecs.ts";
import { idGenerator } from "./idGenerator.ts";
import { isRecord } from "./isRecord.ts";
import type { Block } from "./types.ts";

type JsonRecord = Record<string, unknown>;

/** Ids of lines, blocks and editors. Others, such as the citation key "newton1687", are data. */
export function isGeneratedId(id: unknown): boolean {
  return typeof id === "string" && /^n[\d.]+(e-\d+)?$/.test(id);
}

/** References name these blocks, and the headings of sections, by id. So a copy takes their ids along
 * to be renamed. */
export function isReferenceTarget(item: unknown): boolean {
  if (!isRecord(item)) return false;
  if (item.type === "composite") return !!blockSpecs[String(item.text)]?.isReferenceTarget;
  return isRecord(item.style) && item.style.listType === "section";
}

interface Targets {
  readonly ids: Set<unknown>;
  readonly labels: Set<unknown>;
}

/** Tells that the document has no such target. */
export type IsFree = (name: unknown, kind: keyof Targets) => boolean;

/** What references in a document may be to. */
export function collectTargets(
  value: unknown,
  targets: Targets = { ids: new Set(), labels: new Set() },
): Targets {
  const add = (id: unknown, { label }: JsonRecord): void => {
    targets.ids.add(id);
    if (label) targets.labels.add(label);
  };
  if (Array.isArray(value)) for (const item of value) collectTargets(item, targets);
  else if (isRecord(value)) {
    if (isReferenceTarget(value)) add(value.id, value);
    if (isRecord(value.tagInfo)) add(value.tagInfo.tagId, value.tagInfo);
    for (const item of Object.values(value)) collectTargets(item, targets);
  }
  return targets;
}

/**
 * Writes into the given value, which nobody else may hold yet.
 * @param isFree what was cut keeps its id, and the references that stayed behind still lead to it. A copy
 * has no label as long as its original has it. Without `isFree` labels stay as they are
 */
export function renewIds(value: unknown, isFree?: IsFree): void {
  const newTagIds = new Map<unknown, string>();
  const references: JsonRecord[] = [];

  const dropLabel = (part: JsonRecord): void => {
    if (part.label && isFree?.(part.label, "labels") === false) delete part.label;
  };
  const renameTarget = (block: JsonRecord): void => {
    const { id } = block;
    const isKept = isGeneratedId(id) && !newTagIds.has(id) && isFree?.(id, "ids");
    block.id = isKept ? id : idGenerator.nextId();
    dropLabel(block);
    newTagIds.set(id, block.id as string);
  };

  const visit = (item: unknown): void => {
    if (Array.isArray(item)) item.forEach(visit);
    if (!isRecord(item)) return;
    Object.values(item).forEach(visit);
    // Told by their shape: the parameters of a figure may use the same names for plain data.
    if (Array.isArray(item.blocks)) {
      if (isReferenceTarget(item)) renameTarget(item);
      else item.id = idGenerator.nextId();
      for (const block of item.blocks) {
        if (isReferenceTarget(block)) renameTarget(block);
        else if (isRecord(block)) block.id = idGenerator.nextId();
      }
    } else if (isEditor(item) && (!item.id || isGeneratedId(item.id))) {
      item.id = idGenerator.nextId();
    }
    if (blockKinds.isDiagramBlock(item as unknown as Block)) renewDiagramIds(item);
    if (isRecord(item.tagInfo) && item.tagInfo.tagId) {
      const { group, tagId: old } = item.tagInfo;
      const kept = typeof old === "string" && isFree?.(old, "ids") ? old : undefined;
      const tagId = newTagIds.get(old) ?? kept ?? idGenerator.nextTagId();
      newTagIds.set(old, tagId);
      item.tagInfo.tagId = tagId;
      dropLabel(item.tagInfo);
      if (group && tagId !== old) {
        const newGroup = newTagIds.get(group) ?? idGenerator.nextTagId();
        newTagIds.set(group, newGroup);
        item.tagInfo.group = newGroup;
      }
    }
    if (item.refTagId || item.refBlockId) references.push(item);
    if (isRecord(item.refSettings)) references.push(item.refSettings);
  };

  visit(value);
  for (const reference of references) {
    for (const key of ["refTagId", "refBlockId", "sectionLineId"]) {
      const renamed = newTagIds.get(reference[key]);
      if (renamed) reference[key] = renamed;
    }
  }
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
