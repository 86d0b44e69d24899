import { blockKinds } from "../../model/records/blockKinds.ts";
import type { Block, ColorValue } from "../../model/records/types.ts";
import { annotationStyles } from "../../model/styles/annotationStyles.ts";
import { colorUtils } from "../../model/styles/colorUtils.ts";
import type { BlockWrap, StylePair } from "../../symbols/types.ts";

/** One style over the blocks of a line from `start` to `end`, both included. */
interface StyleRange extends StylePair {
  readonly start: number;
  readonly end: number;
}

/** Finds the groups that the styles of a line make in LaTeX, where groups never overlap. */
export const styleRangePartitioner = {
  /** @param unseparable indexes of blocks that have to stand in one group, such as "\\left(" and
   * its "\\right)"; a style that only some of them have goes around them */
  partition: (
    blocks: readonly Block[],
    unseparable: readonly (readonly number[])[] = [],
  ): readonly StyleRange[] =>
    findOverlapping(collect(blocks).flatMap((range) => goAround(range, unseparable))).flatMap(nest),

  /** The blocks with what opens before and closes behind each. */
  wrap(
    blocks: readonly Block[],
    unseparable: readonly (readonly number[])[],
  ): readonly BlockWrap[] {
    const wraps = blocks.map((block) => ({
      block,
      styles: [] as StylePair[],
      closeBraceTotal: 0,
      closeStyles: [] as StylePair[],
    }));
    for (const { key, value, start, end } of styleRangePartitioner.partition(blocks, unseparable)) {
      const [first, last] = [wraps[start], wraps[end]];
      if (!first || !last) continue;
      const isLong = blocks.slice(start, end + 1).some(holdsParagraphs);
      first.styles.push({ key, value, isLong });
      last.closeBraceTotal += 1;
      last.closeStyles.unshift({ key, value, isLong });
    }
    return wraps;
  },
};

const holdsParagraphs = (block: Block): boolean =>
  blockKinds.isSingeLineBlock(block) ||
  blockKinds.isLatexTable(block) ||
  (blockKinds.isComposite(block) &&
    Object.values(block.elements).some((editor) => (editor?.lines.length ?? 0) > 1));

function collect(blocks: readonly Block[]): StyleRange[] {
  const closed: StyleRange[] = [];
  let open: (StylePair & { readonly start: number })[] = [];
  for (const [index, block] of blocks.entries()) {
    const style = Object.entries(block.style ?? {}).filter(([, value]) => value != null);
    const isSame = (range: StylePair) =>
      style.some(([key, value]) => key === range.key && isEqual(value, range.value));
    const added = style
      .filter(([key, value]) => isWritten(key, value, block))
      .filter(([key, value]) => !open.some((r) => r.key === key && isEqual(r.value, value)))
      .map(([key, value]) => ({ key, value, start: index }));
    for (const range of open) if (!isSame(range)) closed.push({ ...range, end: index - 1 });
    open = [...open.filter(isSame), ...added];
  }
  return [...closed, ...open.map((range) => ({ ...range, end: blocks.length - 1 }))];
}

function isWritten(key: string, value: unknown, block: Block): boolean {
  if (key === "bgColor" || annotationStyles.isAnnotationKey(key)) return false;
  if (key === "color") return !!value && !colorUtils.isBlackColor(value as ColorValue);
  // The area writes it inside its own signs.
  return !(
    key === "mathModeType" &&
    value === "\\displaystyle" &&
    blockKinds.isInlineMathArea(block)
  );
}

function isEqual(a: unknown, b: unknown): boolean {
  return a === b || (typeof a === "object" && JSON.stringify(a) === JSON.stringify(b));
}

function goAround(range: StyleRange, unseparable: readonly (readonly number[])[]): StyleRange[] {
  const isInside = (index: number) => range.start <= index && index <= range.end;
  const left = unseparable.filter((members) => !members.every(isInside)).flat();
  return left.filter(isInside).reduce(
    (parts, index) =>
      parts
        .flatMap((part) => cutBefore(part, index))
        .flatMap((part) => cutBefore(part, index + 1))
        .filter(({ start }) => start !== index),
    [range],
  );
}

/** In groups that have no block in common: a long line has thousands of styles, and few of them meet. */
function findOverlapping(ranges: readonly StyleRange[]): readonly StyleRange[][] {
  const groups: StyleRange[][] = [];
  let end = -1;
  for (const range of ranges.toSorted((a, b) => a.start - b.start)) {
    if (range.start > end) groups.push([]);
    groups.at(-1)?.push(range);
    end = Math.max(end, range.end);
  }
  return groups;
}

/** Longest first; what crosses an edge of a range that was taken is cut there. LaTeX doesn't take a
 * link inside underlined text, so there links come first. */
function nest(ranges: StyleRange[]): readonly StyleRange[] {
  const nested: StyleRange[] = [];
  let work = ranges;
  while (work.length > 0) {
    const isDecorated = work.some(({ key }) => key === "textDecoration");
    const links = work.filter(({ key }) => isDecorated && key === "hyperLink");
    const longest = (links.length > 0 ? links : work).reduce((a, b) =>
      b.end - b.start > a.end - a.start ? b : a,
    );
    nested.push(longest);
    work = work
      .filter((range) => range !== longest)
      .flatMap((range) => cutBefore(range, longest.start))
      .flatMap((range) => cutBefore(range, longest.end + 1));
  }
  return nested;
}

function cutBefore(range: StyleRange, index: number): StyleRange[] {
  if (range.start >= index || range.end < index) return [range];
  return [
    { ...range, end: index - 1 },
    { ...range, start: index },
  ];
}
