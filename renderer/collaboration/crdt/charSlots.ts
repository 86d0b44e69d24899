import type { Block, Mutable } from "../../model/records/types.ts";
import {
  blocksToCharArrsByCrdt,
  type CharUnit,
  initialChars,
  rawBlocksToCharArrs,
} from "./charUnits.ts";
import { compareSiteOperation } from "./crdtIdentifiers.ts";
import type { BlocksContent, CharInfo, SiteOperation, StyleRange } from "./types.ts";

/** A unit of a line with its position and what is known of its style. */
export interface CharSlot {
  readonly char: CharInfo;
  readonly unit: CharUnit;
  readonly styles: CharStyles;
}

/** The values that were ever set, by style key. An entry without a value took the style away. */
export type CharStyles = { readonly [key: string]: StyleEntry };

interface StyleEntry {
  readonly vl?: unknown;
  readonly si: SiteOperation;
}

/** The units of a line, one list for each block. */
export function readSlots(
  blocks: readonly Block[],
  content: BlocksContent | undefined,
  parent: SiteOperation,
): CharSlot[][] {
  const units = content
    ? blocksToCharArrsByCrdt(blocks, content.chars)
    : rawBlocksToCharArrs(blocks);
  const chars = content?.chars ?? initialChars(units.flat(), parent);
  const styles = content ? readStyles(content, blocks, units) : undefined;
  let index = 0;
  return blocks.map(({ style }, blockIndex) => {
    const initial = styles ? noStyles : initialStyles(style, parent);
    return (units[blockIndex] as CharUnit[]).map((unit) => {
      const slot = { char: chars[index] as CharInfo, unit, styles: styles?.[index] ?? initial };
      index += 1;
      return slot;
    });
  });
}

export const noStyles: CharStyles = {};

function initialStyles(style: Block["style"], si: SiteOperation): CharStyles {
  const entries = Object.entries(style ?? {}).map(([key, vl]) => [key, { vl, si }]);
  return Object.fromEntries(entries);
}

/** Only who set a style when is stored: its value is that of the block around the character. */
function readStyles(
  { styleMap = {} }: BlocksContent,
  blocks: readonly Block[],
  units: readonly (readonly CharUnit[])[],
): (CharStyles | undefined)[] {
  const blockOfUnit = blocks.flatMap((block, index) => units[index]?.map(() => block) ?? []);
  const styles: ({ [key: string]: StyleEntry } | undefined)[] = [];
  for (const [key, ranges] of Object.entries(styleMap)) {
    for (const { from, to, si } of ranges) {
      for (let index = from; index <= to; index += 1) {
        const style = blockOfUnit[index]?.style as { [key: string]: unknown } | undefined;
        styles[index] = { ...styles[index], [key]: { vl: style?.[key], si } };
      }
    }
  }
  return styles;
}

export function writeContent(slots: readonly CharSlot[]): BlocksContent {
  const ranges = new Map<string, Mutable<StyleRange>[]>();
  slots.forEach(({ styles }, index) => {
    for (const [key, { vl, si }] of Object.entries(styles)) {
      const known = ranges.get(key) ?? [];
      const last = known.at(-1);
      const before = slots[index - 1]?.styles[key];
      const isSame =
        before && compareSiteOperation(before.si, si) === 0 && isSameValue(before.vl, vl);
      if (last && isSame) last.to = index;
      else known.push({ from: index, to: index, si });
      ranges.set(key, known);
    }
  });
  const chars = slots.map(({ char }) => char);
  return ranges.size > 0 ? { chars, styleMap: Object.fromEntries(ranges) } : { chars };
}

/** Colours and sizes are small records, which every message brings anew. */
export function isSameValue(a: unknown, b: unknown): boolean {
  if (a === b) return true;
  if (typeof a !== "object" || typeof b !== "object" || !a || !b) return false;
  return JSON.stringify(a) === JSON.stringify(b);
}
