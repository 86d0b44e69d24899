import type { Mutable, TableRuleLine } from "../records/types.ts";

type Rule = TableRuleLine | null | undefined;

const mostRules = 10;

/** Edits single rules of a `\latex-table`. A missing rule counts as one that is not drawn. */
export const tabularLineToggles = {
  toggleLineSection(
    line: Rule,
    { nOfSections, toggleIndex }: { readonly nOfSections: number; readonly toggleIndex: number },
    isOuter = false,
  ): TableRuleLine {
    const isFull = !line?.borders && Boolean(line?.nOfLines);
    const sections = Array.from(
      { length: nOfSections },
      (_, index) => (line?.borders?.[index] ?? isFull) !== (index === toggleIndex),
    );
    return tabularLineToggles.normalizeLineInfo(sections, line, nOfSections, isOuter);
  },

  toggleBooktab(line: Rule, isOuter: boolean): Rule {
    if (!line) return line;
    const booktabRule = !line.booktabRule;
    if (!booktabRule || !isOuter) return { ...line, booktabRule };
    const { borders: _sections, ...others } = line;
    return { ...others, nOfLines: Math.max(1, line.nOfLines ?? 0), booktabRule };
  },

  increaseLine: (line: Rule): TableRuleLine =>
    setCount(line, line?.borders ? 1 : Math.min(mostRules, (line?.nOfLines ?? 0) + 1)),
  reduceLine: (line: Rule): TableRuleLine =>
    setCount(line, line?.borders ? 0 : Math.max(0, (line?.nOfLines ?? 0) - 1)),

  /**
   * Turns the sections at which a rule is drawn back into a rule: none, a full one or a partial
   * one. An outer rule, at the table's top or bottom, is a booktabs rule only in full length.
   */
  normalizeLineInfo(
    sections: readonly boolean[],
    line: Rule,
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

function setCount(line: Rule, nOfLines: number): TableRuleLine {
  const { borders: _sections, ...others } = line ?? {};
  return { ...others, nOfLines };
}

function isFull(sections: readonly boolean[], nOfSections: number): boolean {
  return sections.slice(0, nOfSections).filter(Boolean).length === nOfSections;
}
