// What stands before the items of numbered lists, as the text says it: for all lists of a level, or for
// one. The readers ask here, and know nothing of the package for lists.
import type { LineModel } from "../../model/records/types.ts";
import {
  findListLabels,
  type ListLabels,
  type NumberedList,
  startList,
  writeMark,
} from "./listLabels.ts";
import { numberItems } from "./numberItems.ts";

/**
 * @param text said in front of the document
 * @returns for each reader of a part of it
 */
export function findItemMarks(text: string): () => ItemMarks {
  const labels = findListLabels(text);
  return () => new ItemMarks(labels);
}

export class ItemMarks {
  private labels: ListLabels;
  private list: NumberedList | undefined;
  private lastList: NumberedList | undefined;

  constructor(labels: ListLabels) {
    this.labels = labels;
  }

  /** What a group or an environment says of its lists holds up to its end. */
  within(read: () => void): void {
    const { labels, list } = this;
    try {
      read();
    } finally {
      this.labels = labels;
      this.list = list;
    }
  }

  /** @param definitions that stand in the text */
  define(definitions: string): void {
    this.labels = findListLabels(definitions, this.labels);
  }

  /**
   * @param options in the brackets behind its beginning
   * @param counted what its counter is set to there
   */
  startList(options: string, counted?: number): void {
    this.list = startList(this.list, options, this.lastList, counted);
  }

  /** Of the next item, as LaTeX, where the text says how it looks. */
  next(): string | undefined {
    if (!this.list) return undefined;
    this.list.count += 1;
    return writeMark(this.list, this.labels);
  }

  /** The lines of the list, with numbers for the marks that count up. */
  endList(
    lines: readonly LineModel[],
    level: number,
    before: readonly LineModel[],
  ): readonly LineModel[] {
    this.lastList = this.list;
    return numberItems(lines, level, this.list?.start ?? 0, before);
  }
}
