import { idGenerator } from "../../model/records/idGenerator.ts";
import type { Block, TextBlock } from "../../model/records/types.ts";
import { cleanBlocksOperation } from "./blocksDs.ts";
import {
  type CharSlot,
  type CharStyles,
  isSameValue,
  noStyles,
  readSlots,
  writeContent,
} from "./charSlots.ts";
import {
  charAt,
  isBlockChar,
  isTextBlock,
  type NonTextBlock,
  positionOfChar,
} from "./charUnits.ts";
import {
  compareSiteOperation,
  identifiersComparator,
  positionComparator,
  siteOperationOfItem,
} from "./crdtIdentifiers.ts";
import { isChangeOf } from "./documentDs.ts";
import { findIndexBy } from "./positionSearch.ts";
import { type MsContext, type OperationHandler, structureMs } from "./StructureMs.ts";
import type {
  BlocksOperation,
  BlockUpdate,
  CharDeletion,
  CharInsertion,
  ItemPosition,
  StyleOperation,
} from "./types.ts";

const blocksOperations: OperationHandler<BlocksOperation> = {
  join: (earlier, later) => ({
    type: "blocks",
    su: [...(earlier.su ?? []), ...(later.su ?? [])],
    tu: {
      ins: [...(earlier.tu?.ins ?? []), ...(later.tu?.ins ?? [])],
      del: [...(earlier.tu?.del ?? []), ...(later.tu?.del ?? [])],
      up: [...(earlier.tu?.up ?? []), ...(later.tu?.up ?? [])],
    },
  }),
  prune: ({ su, tu }, isExpired) =>
    cleanBlocksOperation({
      type: "blocks",
      su: su?.filter(({ ca }) => !isExpired(ca[0])),
      tu: {
        ins: tu?.ins?.filter(([[lamport]]) => !isExpired(lamport)),
        del: tu?.del?.filter(([, , deletedAt]) => !isExpired(deletedAt)),
        up: tu?.up?.filter(({ ca }) => !isExpired(ca[0])),
      },
    }),
};

/** Merges changes of a line's content. */
export const blocksMs = structureMs<"blocks", readonly Block[]>(
  "blocks",
  blocksOperations,
  ({ data, content, parent, op }, context) => {
    const { ins, del, up } = op.tu ?? {};
    let slots = insertUnits(readSlots(data, content, parent).flat(), ins ?? []);
    const unmatched = {
      su: [] as StyleOperation[],
      del: [] as CharDeletion[],
      up: [] as BlockUpdate[],
    };
    for (const update of up ?? []) {
      const index = findSlot(slots, update.pos);
      const slot = slots[index];
      if (slot) slots[index] = updateBlock(slot, update, context);
      else unmatched.up.push(update);
    }
    const deleted = new Set<number>();
    for (const deletion of del ?? []) {
      const index = findSlot(slots, [deletion[0], deletion[1]]);
      if (index < 0) unmatched.del.push(deletion);
      else deleted.add(index);
    }
    slots = slots.filter((_, index) => !deleted.has(index));
    for (const operation of op.su ?? []) {
      const rest = applyStyles(slots, operation);
      if (rest) unmatched.su.push(rest);
    }
    return {
      content: writeContent(slots),
      data: buildBlocks(slots, data),
      buffer: {
        type: "blocks",
        su: unmatched.su,
        tu: { del: unmatched.del, up: unmatched.up },
      },
    };
  },
);

const positionOfSlot = ({ char }: CharSlot): ItemPosition => positionOfChar(char);

const findSlot = (slots: readonly CharSlot[], position: ItemPosition): number =>
  findIndexBy(slots, position, positionOfSlot);

/** Puts new units in their places; one that is there already stays as it is. */
function insertUnits(slots: CharSlot[], insertions: readonly CharInsertion[]): CharSlot[] {
  if (insertions.length === 0) return slots;
  const added = insertions
    .filter(([position]) => findSlot(slots, position) < 0)
    .map((insertion): CharSlot => {
      const unit = insertion.length === 2 ? insertion[1] : (insertion[3] as NonTextBlock);
      return { char: charAt(insertion[0], unit), unit, styles: noStyles };
    });
  const all = [...slots, ...added].sort((a, b) =>
    positionComparator(positionOfSlot(a), positionOfSlot(b)),
  );
  // A site gives a place again only after it was left. What stood there before is deleted by an
  // operation that is still on its way.
  return all.filter(({ char }, index) => {
    const following = all[index + 1];
    return !following || identifiersComparator(char[1], following.char[1]) !== 0;
  });
}

function updateBlock(slot: CharSlot, { pos, vl: op }: BlockUpdate, { merge }: MsContext): CharSlot {
  const { char, unit, styles } = slot;
  if (!isBlockChar(char) || typeof unit === "string" || !isChangeOf(unit, op)) return slot;
  const merged = merge({ data: unit, crdt: char[3].crdt, parent: siteOperationOfItem(pos), op });
  const block = { ...(merged.data as NonTextBlock), style: unit.style };
  return { char: [...pos, 1, { crdt: merged.crdt }], unit: block, styles };
}

/** The latest value of a style wins. What is left names characters that aren't there. */
function applyStyles(slots: CharSlot[], { ca, map }: StyleOperation): StyleOperation | undefined {
  const rest = Object.entries(map).flatMap(([key, groups]) => {
    const missing = groups.flatMap(({ vl, pos }) => {
      const unmatched = pos.filter((position) => {
        const index = findSlot(slots, position);
        const slot = slots[index];
        if (!slot) return true;
        const known = slot.styles[key];
        if (!known || compareSiteOperation(known.si, ca) <= 0) {
          slots[index] = { ...slot, styles: { ...slot.styles, [key]: { vl, si: ca } } };
        }
        return false;
      });
      return unmatched.length > 0 ? { vl, pos: unmatched } : [];
    });
    return missing.length > 0 ? [[key, missing] as const] : [];
  });
  return rest.length > 0 ? { ca, map: Object.fromEntries(rest) } : undefined;
}

/** Text of one style becomes one block. Blocks that come out as they were stay the same objects. */
export function buildBlocks(
  slots: readonly Omit<CharSlot, "char">[],
  before: readonly Block[],
): Block[] {
  const oldTexts = before.filter(isTextBlock);
  const runs: { text: string; styles: CharStyles; block?: NonTextBlock }[] = [];
  for (const { unit, styles } of slots) {
    const run = runs.at(-1);
    if (typeof unit !== "string") runs.push({ text: "", styles, block: unit });
    else if (run && !run.block && hasSameStyles(run.styles, styles)) run.text += unit;
    else runs.push({ text: unit, styles });
  }
  let textIndex = 0;
  return runs.map(({ text, styles, block }): Block => {
    const style = buildStyle(styles);
    if (block) return hasStyle(block, style) ? block : withStyle(block, style);
    const old: TextBlock | undefined = oldTexts[textIndex];
    textIndex += 1;
    if (old?.text === text && hasStyle(old, style)) return old;
    return withStyle({ id: old?.id ?? idGenerator.nextId(), text }, style);
  });
}

function hasSameStyles(a: CharStyles, b: CharStyles): boolean {
  return (
    a === b ||
    [...Object.keys(a), ...Object.keys(b)].every((key) => isSameValue(a[key]?.vl, b[key]?.vl))
  );
}

function buildStyle(styles: CharStyles): Block["style"] {
  const entries = Object.entries(styles).flatMap(([key, { vl }]) =>
    vl === undefined ? [] : [[key, vl]],
  );
  return entries.length > 0 ? Object.fromEntries(entries) : undefined;
}

function hasStyle(block: Block, style: Block["style"]): boolean {
  const [a, b] = [block.style ?? {}, style ?? {}] as { [key: string]: unknown }[];
  return [...Object.keys({ ...a, ...b })].every((key) => isSameValue(a?.[key], b?.[key]));
}

function withStyle<B extends Block>({ style: _old, ...block }: B, style: Block["style"]): B {
  return (style ? { ...block, style } : block) as B;
}
