import type { LineModel } from "../records/types.ts";
import { blockStyles } from "../styles/blockStyles.ts";
import { listBullets } from "../styles/listBullets.ts";

type Counters = (number | undefined)[];

/** The place of a list item or a heading. */
export interface LineNumber {
  /** The level at which it shows, which may be less deep than the stored one. */
  readonly indentIndex: number;
  /** Zero-based counters per level; levels that don't count have none. */
  readonly indentCounters: readonly (number | undefined)[] | undefined;
}

const noNumber: Partial<LineNumber> = {};

/**
 * Numbers the list items and section headings of one area, line by line. A list ends at the first
 * line that is no item of it; sections go on through the whole area.
 */
export class LineNumberingTracker {
  private readonly headings = new HeadingCounter();
  private indentCounters: Counters | undefined;
  private openLevels: number[] = [];

  /** Takes the next line of the area; other lines than items and headings have no number. */
  next(line: LineModel): Partial<LineNumber> {
    if (listBullets.isBulletListType(line.style?.listType)) return this.countItem(line);
    this.indentCounters = undefined;
    this.openLevels = [];
    return this.headings.next(line) ?? noNumber;
  }

  private countItem(line: LineModel): LineNumber {
    const { listItemResetIndex, listType, listTypeSkip } = line.style ?? {};
    const level = openLevel(this.openLevels, line);
    if (listBullets.isOrderListType(listType, level)) {
      this.indentCounters ??= newCounters(blockStyles.getMaxNestedListLevel());
      this.indentCounters.fill(undefined, level + 1);
      if (!listTypeSkip) countUp(this.indentCounters, level);
      if (listItemResetIndex !== undefined) this.indentCounters[level] = listItemResetIndex;
    }
    const { indentCounters } = this;
    return { indentIndex: level, indentCounters: indentCounters && [...indentCounters] };
  }
}

/** Numbers the headings alone. */
export class HeadingCounter {
  private readonly counters = newCounters(blockStyles.getMaxNestedSectionLevel());
  private readonly openLevels: number[] = [];

  next(line: LineModel): LineNumber | undefined {
    if (line.style?.listType !== "section") return undefined;
    const level = openLevel(this.openLevels, line);
    this.counters.fill(undefined, level + 1);
    countUp(this.counters, level);
    return { indentIndex: level, indentCounters: [...this.counters] };
  }
}

/**
 * A line stands one level below the one that it belongs to, the nearest above that is stored less deep.
 * So the parts of an item that was deleted stay equal.
 *
 * @param open the stored levels of the line before and of those that it belongs to
 */
function openLevel(open: number[], { style }: LineModel): number {
  const stored = style?.indentIndex ?? 0;
  while ((open.at(-1) ?? -1) >= stored) open.pop();
  return open.push(stored) - 1;
}

function newCounters(deepestLevel: number): Counters {
  return new Array<number | undefined>(deepestLevel + 1).fill(undefined);
}

function countUp(counters: Counters, level: number): void {
  const current = counters[level];
  counters[level] = current === undefined ? 0 : current + 1;
}
