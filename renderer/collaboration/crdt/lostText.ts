import type { CharSlot } from "./charSlots.ts";
import { isSamePosition } from "./crdtIdentifiers.ts";
import { fieldOf, linesOf, nodeOf, type PlacedEditor } from "./placedEditor.ts";
import { findIndexBy } from "./positionSearch.ts";
import type {
  BlocksOperation,
  CharDeletion,
  CrdtItem,
  EntityListOperation,
  ItemPosition,
} from "./types.ts";

/**
 * A character or block that a change of this site took from its place. Who doesn't know that yet may
 * move it, too, and so bring it back.
 */
export interface LostUnit {
  readonly editorId: string;
  readonly line: ItemPosition;
  readonly position: ItemPosition;
  readonly slot: CharSlot;
  /** Where it stands since; absent if it was deleted. */
  readonly copy: UnitPlace | undefined;
  /** Where somebody else's copy stands, so this one need not be kept at any price. */
  twin?: UnitPlace | undefined;
}

export interface UnitPlace {
  readonly line: ItemPosition;
  readonly position: ItemPosition;
}

/** What a change takes from its place once more: its deletions find nothing and wait. */
export function findLostAgain(
  lost: readonly LostUnit[],
  before: PlacedEditor,
  after: PlacedEditor,
): LostUnit[] {
  const own = lost.filter(({ editorId }) => editorId === before.editor.id);
  if (own.length === 0) return [];
  const [was, is] = [linesOf(before), linesOf(after)];
  const waiting = findNew(operationsOf(before), operationsOf(after));
  return own.filter(({ line, position }) => {
    const [old, now] = [findEntry(was, line), findEntry(is, line)];
    if (old && !now) return true;
    if (now) return holds(findNew(deletionsOf(old), deletionsOf(now)), position);
    return waiting.some((operation) => {
      if (!isSamePosition(operation.pos, line)) return false;
      if (operation.type !== "itu") return operation.type === "itd";
      const text = operation.vl.ops.find((each) => each.type === "awf" && each.key === "blocks");
      return holds((text?.vl as BlocksOperation | undefined)?.tu?.del ?? [], position);
    });
  });
}

const operationsOf = ({ node }: PlacedEditor): EntityListOperation["ops"] =>
  nodeOf("enl", fieldOf(node, "lines"))?.[2]?.ops ?? [];

const deletionsOf = (entry: CrdtItem | undefined): readonly CharDeletion[] =>
  nodeOf("blocks", fieldOf(entry?.vl, "blocks"))?.[2]?.tu?.del ?? [];

const findNew = <T>(old: readonly T[], now: readonly T[]): readonly T[] =>
  now.filter((each) => !old.includes(each));

const findEntry = (entries: readonly CrdtItem[], position: ItemPosition): CrdtItem | undefined =>
  entries[findIndexBy(entries, position, ({ pos }) => pos)];

const holds = (deletions: readonly CharDeletion[], position: ItemPosition): boolean =>
  deletions.some(([lamport, identifiers]) => isSamePosition([lamport, identifiers], position));
