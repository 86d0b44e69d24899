import { pieceCuts } from "./pieceCuts.ts";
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
        return [{ id, contentHtml, fnHeight: measure(contentHtml), fnTop: 0, markTop }];
      });
  },

  calculateFootnoteHeights: (items: readonly FootnotePrintItem[]): number =>
    items.reduce((sum, { fnHeight }) => sum + fnHeight, items.length > 0 ? separatorHeight : 0),

  /**
   * Those that have room below others. The first one that hasn't begins there and goes on overleaf.
   * @param isForced also when a cut goes through its first line
   */
  consumeFootnotePrintItems(
    items: readonly FootnotePrintItem[],
    availableHeight: number,
    placed: readonly FootnotePrintItem[] = [],
    isForced = false,
  ): FittingFootnotes {
    const consumed: FootnotePrintItem[] = [];
    let room =
      availableHeight - (footnotePrinter.calculateFootnoteHeights(placed) || separatorHeight);
    for (const [index, item] of items.entries()) {
      if (item.fnHeight >= room) {
        const [begun, rest] = cut(item, room, isForced && index === 0);
        if (begun) consumed.push(begun);
        const others = items.slice(index + 1);
        return { consumed, remained: rest ? [rest, ...others] : others };
      }
      consumed.push(item);
      room -= item.fnHeight;
    }
    return { consumed, remained: [] };
  },

  cloneAndBuildFootnoteSection(
    items: readonly FootnotePrintItem[],
    { paddingBottom, paddingLeft, paddingRight }: PrintDomInfo,
  ): HTMLElement | undefined {
    const area = items[0]?.contentHtml.parentElement;
    if (!area) return undefined;
    const section = cloneShallow(area);
    if (area.firstElementChild) section.append(cloneShallow(area.firstElementChild));
    section.append(...items.map(cloneItem));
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

/** What of it has room, and the rest. One that isn't begun stays whole. */
function cut(
  item: FootnotePrintItem,
  room: number,
  isForced: boolean,
): readonly [begun?: FootnotePrintItem, rest?: FootnotePrintItem] {
  const { contentHtml, fnHeight, fnTop } = item;
  const wholes = pieceCuts.findWholes(
    [contentHtml],
    printDomUtils.getRectBounding(contentHtml).top,
  );
  if (!isForced && pieceCuts.findFirstEnd(wholes, fnTop) > fnTop + room) return [undefined, item];
  const end = pieceCuts.findCut(wholes, fnTop, fnTop + room);
  const height = end - fnTop;
  // Only the room below its last line would be left.
  if (pieceCuts.findFirstEnd(wholes, end) === Number.POSITIVE_INFINITY && wholes.length > 0) {
    return [{ ...item, fnHeight: height }];
  }
  return [
    { ...item, fnHeight: height },
    { ...item, fnTop: end, fnHeight: fnHeight - height },
  ];
}

/** Of one that is cut, each page shows its part. */
function cloneItem({ contentHtml, fnHeight, fnTop }: FootnotePrintItem): HTMLElement {
  const copy = cloneDeep(contentHtml);
  const { bottom, top } = printDomUtils.getRectBounding(contentHtml);
  if (bottom - top <= fnHeight) return copy;
  copy.style.top = `${-fnTop}px`;
  // Links lead to its beginning.
  if (fnTop > 0) copy.removeAttribute("data-footnote-id");
  const view = document.createElement("div");
  view.className = "print-footnote-part";
  view.style.height = `${fnHeight}px`;
  view.append(copy);
  return view;
}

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
