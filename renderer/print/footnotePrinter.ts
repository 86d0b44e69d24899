import { printDomUtils } from "./printDomUtils.ts";
import type { ContentLine, FootnotePrintItem, PrintDomInfo } from "./types.ts";

const { cloneDeep, cloneShallow } = printDomUtils;

/** The rule above a page's footnotes, and the room around it. */
const separatorHeight = 10;
/** Of a footnote that can't be measured. */
const defaultHeight = 60;

interface FittingFootnotes {
  readonly consumed: readonly FootnotePrintItem[];
  readonly remained: readonly FootnotePrintItem[];
}

/** On screen the footnotes follow the document; each page shows those that its lines refer to. */
export const footnotePrinter = {
  findMtFootnotes: (mathType: HTMLElement): readonly HTMLElement[] => [
    ...mathType.querySelectorAll<HTMLElement>(
      ":scope > math-edit-container > .doc-footnote-container > .footnote-mt-container",
    ),
  ],

  findAllFootnotes(
    line: ContentLine,
    containers: readonly HTMLElement[],
  ): readonly FootnotePrintItem[] {
    if (containers.length === 0) return [];
    return findElements(line)
      .flatMap((element) => findMarks(element))
      .flatMap((mark) => {
        const id = (mark.firstElementChild as HTMLElement | null)?.dataset.footnoteId;
        const contentHtml = containers.find(({ dataset }) => id && dataset.footnoteId === id);
        if (!id || !contentHtml) return [];
        const markTop = printDomUtils.getRectBounding(mark).top;
        return [{ id, contentHtml, fnHeight: measure(contentHtml), markTop }];
      });
  },

  calculateFootnoteHeights: (items: readonly FootnotePrintItem[]): number =>
    items.reduce((sum, { fnHeight }) => sum + fnHeight, items.length > 0 ? separatorHeight : 0),

  consumeFootnotePrintItems(
    items: readonly FootnotePrintItem[],
    availableHeight: number,
  ): FittingFootnotes {
    let used = separatorHeight;
    const firstLeft = items.findIndex(({ fnHeight }) => {
      used += fnHeight;
      return used >= availableHeight;
    });
    const count = firstLeft < 0 ? items.length : firstLeft;
    return { consumed: items.slice(0, count), remained: items.slice(count) };
  },

  cloneAndBuildFootnoteSection(
    items: readonly FootnotePrintItem[],
    { paddingBottom, paddingLeft, paddingRight }: PrintDomInfo,
  ): HTMLElement | undefined {
    const area = items[0]?.contentHtml.parentElement;
    if (!area) return undefined;
    const section = cloneShallow(area);
    if (area.firstElementChild) section.append(cloneShallow(area.firstElementChild));
    section.append(...items.map(({ contentHtml }) => cloneDeep(contentHtml)));
    Object.assign(section.style, {
      position: "absolute",
      right: `${paddingRight}px`,
      bottom: `${paddingBottom}px`,
      left: `${paddingLeft}px`,
      margin: "0",
    });
    return section;
  },
};

/** Of a paragraph only what stands on this visual line of it. */
function findElements(line: ContentLine): readonly HTMLElement[] {
  const blocks = line.type === "text-mode-line" ? line.subLine.blocks : [];
  return blocks.length > 0
    ? blocks.flatMap((block) => ("blockHtml" in block ? block.blockHtml : []))
    : printDomUtils.getElementsOf(line);
}

function findMarks(element: HTMLElement): readonly Element[] {
  return element.classList.contains("footnote-symbol")
    ? [element]
    : [...element.querySelectorAll(".footnote-symbol")];
}

function measure(container: HTMLElement): number {
  const { bottom, top } = printDomUtils.getRectBounding(container);
  return bottom - top > 2 ? bottom - top : defaultHeight;
}
