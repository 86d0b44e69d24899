import type { PageSection, SectionLevelStyle } from "../records/types.ts";
import { listBullets } from "../styles/listBullets.ts";
import type { LineNumber } from "./LineNumberingTracker.ts";

export type SectionPrefixLevel = 1 | 2 | 3;

/** What stands in front of the number that is counted next. */
export type GetPrefix = (level: SectionPrefixLevel) => string;

const beforeFirstSection = { 1: "0.", 2: "0.0.", 3: "0.0.0." };

/**
 * What stands in front of a number that is counted within sections, such as "2.1.". A level that the
 * document doesn't number counts here all the same.
 * @param section the last heading before it
 */
export function getSectionPrefix(
  section: LineNumber | undefined,
  level: SectionPrefixLevel,
  pageSection: PageSection | undefined,
): string {
  if (!section) return beforeFirstSection[level];
  const counters = [0, 1, 2].map((index) => section.indentCounters?.[index] ?? notYet);
  const [level1, level2, level3] = counters.map((counter, index) =>
    numberingOf(counter, pageSection?.[`level${index + 1}` as "level1"]),
  );
  return listBullets
    .getSection(level - 1, counters, { includingUpperSection: true, level1, level2, level3 })
    .trim();
}

/** Shows as 0: the section has no part of that level so far. */
const notYet = -1;

function numberingOf(counter: number, level: SectionLevelStyle | undefined): SectionLevelStyle {
  const { numbering } = level ?? {};
  const isUsable = counter !== notYet && numbering && numbering !== "None";
  return { numbering: isUsable ? numbering : "1" };
}
