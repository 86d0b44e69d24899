/*
 * Holds ready-made section settings, each with the label it goes by. A template is plain data, and
 * the shared level constants are reused by reference, so a change to one of them reaches each
 * template that names it.
 */
import type { PageSection, SectionLevelStyle } from "../model/records/types.ts";

interface SectionTemplate {
  readonly label: string;
  /** Takes the place of all the document's section settings. */
  readonly pageSection: PageSection;
}

/**
 * Sets the numbering alone and leaves prefix, suffix and padding unset, unlike the levels that are
 * spelled out further down.
 */
const roman: SectionLevelStyle = { numbering: "I" };
const unnumbered: SectionLevelStyle = { numbering: "None", suffix: "", paddingLeft: 0 };
export const unnumberedSections: PageSection = {
  level1: unnumbered,
  level2: unnumbered,
  level3: unnumbered,
};

/**
 * Because a template replaces the old settings completely, the empty object of the first entry
 * clears them. Prefix and suffix enclose the number: "(" and ")" around "a" give "(a)".
 */
export const sectionTemplates: readonly SectionTemplate[] = [
  { label: "Decimal sections", pageSection: {} },
  {
    label: "Roman numeral sections",
    pageSection: { level1: roman, level2: roman, level3: roman },
  },
  {
    label: "Alphabetic sections",
    pageSection: {
      includingUpperSection: false,
      level1: { numbering: "A", prefix: "", suffix: ".", paddingLeft: 0 },
      level2: { numbering: "a", prefix: "   ", suffix: ".", paddingLeft: 0 },
      level3: { numbering: "i", prefix: "      ", suffix: ".", paddingLeft: 0 },
    },
  },
  {
    label: "Article sections",
    pageSection: {
      includingUpperSection: false,
      level1: { numbering: "I", prefix: "Article ", suffix: "", paddingLeft: 0 },
      level2: { numbering: "1", prefix: "Section ", suffix: "", paddingLeft: 0 },
      level3: { numbering: "a", prefix: "(", suffix: ")", paddingLeft: 0 },
    },
  },
  {
    label: "Chapter sections",
    pageSection: {
      includingUpperSection: false,
      level1: { numbering: "1", prefix: "Chapter ", suffix: "", paddingLeft: 0 },
      level2: unnumbered,
      level3: unnumbered,
    },
  },
  {
    label: "No section numbering",
    pageSection: unnumberedSections,
  },
];
