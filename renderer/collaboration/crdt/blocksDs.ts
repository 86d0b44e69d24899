import { graphemeText } from "../../model/records/graphemeText.ts";
import type { Block } from "../../model/records/types.ts";
import {
  type CharSlot,
  type CharStyles,
  isSameValue,
  noStyles,
  readSlots,
  writeContent,
} from "./charSlots.ts";
import {
  type CharUnit,
  charAt,
  isTextBlock,
  type NonTextBlock,
  positionOfChar,
  rawBlocksToCharArrs,
} from "./charUnits.ts";
import { siteOperationOfItem } from "./crdtIdentifiers.ts";
import { createItemEqual } from "./entityItems.ts";
import { findDeleted } from "./entityListDs.ts";
import { lcsDiff } from "./lcsDiff.ts";
import { placeItems } from "./positionSearch.ts";
import { withoutRetypedWords } from "./retypedWords.ts";
import { type AnyDs, type DsContext, type StructureDs, structureDs } from "./StructureDs.ts";
import type {
  BlocksOperation,
  BlockUpdate,
  CharInsertion,
  ItemPosition,
  SiteOperation,
  StyleGroup,
  StyleOperation,
} from "./types.ts";

/**
 * Detects changes of a line's content: of its text character by character, of the style that each
 * of them has, and inside its blocks, for which `detectorOf` knows the way.
 */
export function blocksDs(detectorOf: (block: NonTextBlock) => AnyDs): StructureDs<"blocks"> {
  return structureDs<"blocks", readonly Block[]>(
    "blocks",
    ({ data, next, content, parent }, context) => {
      const before = readSlots(data, content, parent);
      const old = before.flat();
      const units = alignUnits(data, before, next, detectorOf, context.isTyped);
      const positions = placeItems(
        units.map(({ from }) => from),
        (index) => old[index] && positionOfChar(old[index].char),
        context.common,
      );
      const ins: CharInsertion[] = [];
      const up: BlockUpdate[] = [];
      const styled = new StyleChanges(context.common.currentSiteOperationInfo);
      const slots = units.map(({ from, unit, block }, index): CharSlot => {
        const position = positions[index] as ItemPosition;
        const known = old[from];
        const styles = styled.detect(known?.styles ?? noStyles, block.style, position);
        if (!known) {
          ins.push(insertionOf(position, unit, context));
          return { char: charAt(position, unit), unit, styles };
        }
        if (typeof unit === "string" || unit === known.unit) return { ...known, styles };
        const detected = detectorOf(known.unit as NonTextBlock)(
          {
            data: known.unit,
            next: unit,
            crdt: known.char[3]?.crdt,
            parent: siteOperationOfItem(position),
          },
          context,
        );
        if (!detected.op) return { ...known, unit, styles };
        up.push({ pos: position, vl: detected.op, ca: context.common.currentSiteOperationInfo });
        return { char: [...position, 1, { crdt: detected.crdt }], unit, styles };
      });
      const del = findDeleted(
        old.length,
        units.map(({ from }) => from),
      ).map((index) => {
        const [lamport, identifiers] = (old[index] as CharSlot).char;
        return [lamport, identifiers, context.common.lamport] as const;
      });
      const su = styled.operation;
      return {
        content: writeContent(slots),
        op: cleanBlocksOperation({ type: "blocks", su: su && [su], tu: { ins, del, up } }),
      };
    },
  );
}

/** Without empty lists; nothing if nothing is left. */
export function cleanBlocksOperation({ su, tu }: BlocksOperation): BlocksOperation | undefined {
  const lists = Object.entries(tu ?? {}).filter(([, list]) => list && list.length > 0);
  const hasStyles = !!su && su.length > 0;
  if (!hasStyles && lists.length === 0) return undefined;
  return {
    type: "blocks",
    ...(hasStyles && { su }),
    ...(lists.length > 0 && { tu: Object.fromEntries(lists) }),
  };
}

interface AlignedUnit {
  /** The old index, or -1. */
  readonly from: number;
  readonly unit: CharUnit;
  /** The block that holds it now. */
  readonly block: Block;
}

/** The units of the new blocks, with the old ones where the text stayed. */
function alignUnits(
  data: readonly Block[],
  slots: readonly (readonly CharSlot[])[],
  next: readonly Block[],
  detectorOf: (block: NonTextBlock) => AnyDs,
  isTyped: boolean | undefined,
): AlignedUnit[] {
  const before = data.flatMap((block, index) => groupAsRead(block, slots[index] ?? []));
  const starts: number[] = [];
  let start = 0;
  for (const group of before) {
    starts.push(start);
    start += group.length;
  }
  const texts = before.map((group) => joinUnits(group));
  const after = rawBlocksToCharArrs(next).flatMap((units, index) =>
    units.map((unit) => ({ unit, block: next[index] as Block })),
  );
  const isSameBlock = createItemEqual(data, next);
  const isSameUnit = (a: CharUnit, b: CharUnit): boolean =>
    typeof a === "string" || typeof b === "string"
      ? a === b
      : isSameBlock(a, b) && detectorOf(a) === detectorOf(b);
  const found = lcsDiff(before.length, after.length, (a, b) =>
    isSameUnit(texts[a] as CharUnit, after[b]?.unit as CharUnit),
  );
  const units = after.map(({ unit }) => unit);
  const matches = isTyped ? withoutRetypedWords(found, texts, units) : found;
  return after.flatMap(({ unit, block }, index) => {
    const match = matches[index] as number;
    const group = before[match];
    if (!group || typeof unit !== "string") return { from: starts[match] ?? -1, unit, block };
    return group.map((slot, offset) => ({
      from: (starts[match] as number) + offset,
      unit: slot.unit,
      block,
    }));
  });
}

/**
 * Characters of several people may join to one when they meet, such as an accent and its letter.
 * They are compared as one, or everybody who types beside them would put the joined one in.
 */
function groupAsRead(block: Block, slots: readonly CharSlot[]): CharSlot[][] {
  if (!isTextBlock(block)) return [[...slots]];
  const clusters = graphemeText.getGraphemeString(block);
  if (clusters.length === slots.length) return slots.map((slot) => [slot]);
  const groups: CharSlot[][] = [];
  let group: CharSlot[] = [];
  let end = 0;
  for (const slot of slots) {
    group.push(slot);
    end += (slot.unit as string).length;
    if (clusters.rawIndexAt(clusters.getClusterIndexFromUTF16Index(end)) !== end) continue;
    groups.push(group);
    group = [];
  }
  return groups;
}

function joinUnits(group: readonly CharSlot[]): CharUnit {
  const [first] = group as [CharSlot];
  return group.length === 1 ? first.unit : group.map(({ unit }) => unit).join("");
}

function insertionOf(
  position: ItemPosition,
  unit: CharUnit,
  { undoRedo }: DsContext,
): CharInsertion {
  if (typeof unit === "string") return [position, unit];
  return [position, { id: unit.id }, undoRedo ? 1 : 0, unit];
}

/** Collects which characters get which style. */
class StyleChanges {
  readonly #ca: SiteOperation;
  readonly #groups = new Map<string, (StyleGroup & { readonly pos: ItemPosition[] })[]>();

  constructor(ca: SiteOperation) {
    this.#ca = ca;
  }

  detect(known: CharStyles, style: Block["style"], position: ItemPosition): CharStyles {
    let styles = known;
    const values = (style ?? {}) as { [key: string]: unknown };
    for (const key of new Set([...Object.keys(known), ...Object.keys(values)])) {
      const vl = values[key];
      if (isSameValue(known[key]?.vl, vl)) continue;
      styles = { ...styles, [key]: { vl, si: this.#ca } };
      const groups = this.#groups.get(key) ?? [];
      const group = groups.find((each) => isSameValue(each.vl, vl));
      if (group) group.pos.push(position);
      else this.#groups.set(key, [...groups, { vl, pos: [position] }]);
    }
    return styles;
  }

  get operation(): StyleOperation | undefined {
    return this.#groups.size > 0
      ? { ca: this.#ca, map: Object.fromEntries(this.#groups) }
      : undefined;
  }
}
