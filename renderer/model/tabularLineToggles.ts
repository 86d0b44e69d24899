import type { Mutable, TableRuleLine } from "./types.ts";

/** Edits single rules of a `\latex-table`. */
export const tabularLineToggles = {
  /**
   * Turns the sections at which a rule is drawn back into a rule: none, a full one or a partial
   * one. An outer rule, at the table's top or bottom, is a booktabs rule only in full length.
   */
  normalizeLineInfo(
    sections: readonly boolean[],
    line: TableRuleLine | null | undefined,
    nOfSections: number,
    isOuter: boolean,
  ): TableRuleLine {
    const { nOfLines: _count, borders: _sections, ...others } = line ?? {};
    const next: Mutable<TableRuleLine> = others;
    const borders = sections.slice(0, sections.lastIndexOf(true) + 1);
    const isPartial = borders.length > 0 && !isFull(sections, nOfSections);
    if (isPartial) next.borders = borders;
    else next.nOfLines = borders.length > 0 ? 1 : 0;

    if (isOuter && isPartial) delete next.booktabRule;
    if (isOuter ? !next.booktabRule : next.booktabRule === undefined) delete next.booktabRule;
    return next;
  },
};

function isFull(sections: readonly boolean[], nOfSections: number): boolean {
  return sections.slice(0, nOfSections).filter(Boolean).length === nOfSections;
}
