import type { LineModel } from "../records/types.ts";
import { blockStyles } from "../styles/blockStyles.ts";
import { listBullets } from "../styles/listBullets.ts";

type Counters = (number | undefined)[];

/** The place of a list item or a heading. */
export interface LineNumber {
  /** At most one level deeper than the line before it, whatever is stored. */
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
  private lastLevel = -1;

  /** Takes the next line of the area; other lines than items and headings have no number. */
  next(line: LineModel): Partial<LineNumber> {
    if (listBullets.isBulletListType(line.style?.listType)) return this.countItem(line);
    this.indentCounters = undefined;
    this.lastLevel = -1;
    return this.headings.next(line) ?? noNumber;
  }

  private countItem(line: LineModel): LineNumber {
    const { listItemResetIndex, listType, listTypeSkip } = line.style ?? {};
    const level = getShownLevel(line, this.lastLevel);
    this.lastLevel = level;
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
  private lastLevel = -1;

  next(line: LineModel): LineNumber | undefined {
    if (line.style?.listType !== "section") return undefined;
    const level = getShownLevel(line, this.lastLevel);
    this.lastLevel = level;
    this.counters.fill(undefined, level + 1);
    countUp(this.counters, level);
    return { indentIndex: level, indentCounters: [...this.counters] };
  }
}

const getShownLevel = ({ style }: LineModel, previousLevel: number): number =>
  Math.min(style?.indentIndex ?? 0, previousLevel + 1);

function newCounters(deepestLevel: number): Counters {
  return new Array<number | undefined>(deepestLevel + 1).fill(undefined);
}

function countUp(counters: Counters, level: number): void {
  const current = counters[level];
  counters[level] = current === undefined ? 0 : current + 1;
}
