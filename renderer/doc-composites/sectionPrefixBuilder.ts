import type { LineInfo, ViewElement } from "../editor-view/types.ts";
import { listBullets } from "../model/listBullets.ts";
import type { LineModel, PageSection, SectionLevelStyle } from "../model/types.ts";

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
      return listBullets
        .getSection(level - 1, view.getLineInfo().indentCounters, {
          includingUpperSection: true,
          level1: numberingOf(pageSection?.level1),
          level2: numberingOf(pageSection?.level2),
          level3: numberingOf(pageSection?.level3),
        })
        .trim();
    }
    return "";
  },
};

function numberingOf(level: SectionLevelStyle | undefined): SectionLevelStyle {
  const { numbering } = level ?? {};
  return { numbering: numbering && numbering !== "None" ? numbering : "1" };
}
