import { editAreaDom } from "../../editor-view/editAreaDom.ts";
import type { PageSection } from "../../model/records/types.ts";
import { sectionPrefixBuilder } from "./sectionPrefixBuilder.ts";

export type SectionPrefixLevel = 1 | 2 | 3;

const beforeFirstSection = { 1: "0.", 2: "0.0.", 3: "0.0.0." };

/** The sections of a rendered document, read once for all that a pass numbers within them. */
export class SectionNumbers {
  private readonly sectionOfLine = new Map<Element, HTMLElement>();
  private readonly pageSection: PageSection | undefined;

  constructor(root: HTMLElement, pageSection: PageSection | undefined) {
    this.pageSection = pageSection;
    let section: HTMLElement | undefined;
    for (const line of editAreaDom.findEditLines(root)) {
      if (editAreaDom.isSectionLine(line)) section = line;
      if (section) this.sectionOfLine.set(line, section);
    }
  }

  /** In front of a number in the section that the element stands in, such as "2.1.". */
  getPrefix(element: Element, level: SectionPrefixLevel): string {
    const line = element.closest("line.root");
    const section = line && this.sectionOfLine.get(line);
    const prefix =
      section && sectionPrefixBuilder.buildPrefix(section, [section], level, this.pageSection);
    return prefix || beforeFirstSection[level];
  }
}
