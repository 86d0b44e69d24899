import type { LineInfo, ViewElement } from "../../editor-view/types.ts";
import type { LineModel, PageSection, SectionLevelStyle } from "../../model/records/types.ts";
import { listBullets } from "../../model/styles/listBullets.ts";

interface LineView {
  getLineData(): LineModel;
  getLineInfo(): LineInfo;
}

/** The number of the section that something stands in, for what is numbered within sections. */
export const sectionPrefixBuilder = {
  /**
   * "2.1." for a root line in section 2.1, and nothing before the first section. A level that the
   * document doesn't number counts here all the same.
   */
  buildPrefix(
    lineElement: Element,
    lineElements: readonly Element[],
    level: 1 | 2 | 3,
    pageSection: PageSection | undefined,
  ): string {
    for (let index = lineElements.indexOf(lineElement); index >= 0; index--) {
      const view = (lineElements[index] as ViewElement<LineView>).componentInstance;
      if (view?.getLineData().style?.listType !== "section") continue;
      const { indentCounters } = view.getLineInfo();
      const counters = [0, 1, 2].map((index) => indentCounters?.[index] ?? notYet);
      const [level1, level2, level3] = counters.map((counter, index) =>
        numberingOf(counter, pageSection?.[`level${index + 1}` as "level1"]),
      );
      return listBullets
        .getSection(level - 1, counters, { includingUpperSection: true, level1, level2, level3 })
        .trim();
    }
    return "";
  },
};

/** Shows as 0: the section has no part of that level so far. */
const notYet = -1;

function numberingOf(counter: number, level: SectionLevelStyle | undefined): SectionLevelStyle {
  const { numbering } = level ?? {};
  const isUsable = counter !== notYet && numbering && numbering !== "None";
  return { numbering: isUsable ? numbering : "1" };
}
