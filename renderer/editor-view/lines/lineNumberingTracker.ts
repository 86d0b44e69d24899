import type { LineModel } from "../../model/records/types.ts";
import { blockStyles } from "../../model/styles/blockStyles.ts";
import { listBullets } from "../../model/styles/listBullets.ts";
import type { LineInfo } from "../types.ts";

type Counters = (number | undefined)[];

/**
 * Numbers the list items and section headings of one area while its lines are drawn in order. A
 * list ends at the first line that is no item of it; sections go on through the whole area.
 */
export class LineNumberingTracker {
  private indentCounters: Counters | undefined;
  private sectionIndentCounters: Counters | undefined;
  private lastIndentIndex = -1;
  private lastSectionIndentIndex = -1;
  private previousLine: LineModel | undefined;

  /** Takes the next line of the area and tells its place. */
  next(line: LineModel): LineInfo {
    const { previousLine } = this;
    this.previousLine = line;
    const listType = line.style?.listType;
    if (listBullets.isBulletListType(listType)) {
      return { previousLine, ...this.handleListItem(line) };
    }
    this.indentCounters = undefined;
    this.lastIndentIndex = -1;
    if (listType === "section") return { previousLine, ...this.handleSection(line) };
    if (line.___tempIndentIndex) line.___tempIndentIndex = undefined;
    return { previousLine };
  }

  private handleListItem(line: LineModel): Partial<LineInfo> {
    const style = line.style ?? {};
    const indentIndex = correctLevel(line, this.lastIndentIndex);
    this.lastIndentIndex = indentIndex;
    if (listBullets.isOrderListType(style.listType, indentIndex)) {
      this.indentCounters ??= newCounters(blockStyles.getMaxNestedListLevel());
      this.indentCounters.fill(undefined, indentIndex + 1);
      if (!style.listTypeSkip) countUp(this.indentCounters, indentIndex);
      if (style.listItemResetIndex !== undefined) {
        this.indentCounters[indentIndex] = style.listItemResetIndex;
      }
    }
    return { indentIndex, indentCounters: this.indentCounters && [...this.indentCounters] };
  }

  private handleSection(line: LineModel): Partial<LineInfo> {
    const indentIndex = correctLevel(line, this.lastSectionIndentIndex);
    this.lastSectionIndentIndex = indentIndex;
    this.sectionIndentCounters ??= newCounters(blockStyles.getMaxNestedSectionLevel());
    this.sectionIndentCounters.fill(undefined, indentIndex + 1);
    countUp(this.sectionIndentCounters, indentIndex);
    return { indentIndex, indentCounters: [...this.sectionIndentCounters] };
  }
}

/** A level may be at most one deeper than the one before; the shown level stays on the line. */
function correctLevel(line: LineModel, previousLevel: number): number {
  const stored = line.style?.indentIndex ?? 0;
  const level = Math.min(stored, previousLevel + 1);
  const corrected = level === stored ? undefined : level;
  if (line.___tempIndentIndex !== corrected) line.___tempIndentIndex = corrected;
  return level;
}

function newCounters(deepestLevel: number): Counters {
  return new Array<number | undefined>(deepestLevel + 1).fill(undefined);
}

function countUp(counters: Counters, level: number): void {
  const current = counters[level];
  counters[level] = current === undefined ? 0 : current + 1;
}
