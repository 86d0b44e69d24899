import { fitDrawing, getRoom, shrink } from "../doc-composites/fitDrawing.ts";
import { tagPlacement } from "../doc-composites/references/tagPlacement.ts";
import { printDomUtils } from "./printDomUtils.ts";
import type { HeaderFooterElements, PageSide } from "./types.ts";

const { getPixels } = printDomUtils;

/** The part of a page that may stay white to keep something whole. */
export const mostWhite = 1 / 4;
/** A LaTeX table that pages may break between its rows. */
export const brokenTable = "print-broken-table";

/**
 * The text on paper may be narrower than that on the screen. What doesn't wrap is made to fit into
 * it here, before the lines are measured.
 * @param screenWidth of the text, in pixels
 */
export function fitToColumn(copy: HTMLElement, pageHeight: number, screenWidth: number): void {
  const find = (selector: string) => copy.querySelectorAll<HTMLElement>(selector);
  for (const picture of find(".image-content")) fitPicture(picture, pageHeight);
  for (const diagram of find("math-diagram")) fitDrawing(diagram, screenWidth / copy.clientWidth);
  for (const tag of find("ref-tag.line-tag")) tagPlacement.fit(tag);
  for (const block of find(".role-mathmode-area, .latex-table-symbol, .cas-item-math")) {
    // It has been made to fit on the screen.
    block.style.zoom = "";
    // The full stop behind a formula in a text stands in its margin.
    const margin = block.matches(".inline") ? getPixels(block, "margin-right") : 0;
    shrink(block, block.scrollWidth + margin, block.clientWidth + margin);
  }
  const broken = [...find(".latex-table-symbol")].filter((table) => {
    const { height } = table.getBoundingClientRect();
    return height > pageHeight || (height > pageHeight * mostWhite && standsAlone(table));
  });
  breakTables(broken);
}

/** Broken, it would have nothing beside it. */
const standsAlone = (block: Element): boolean =>
  [...(block.parentElement?.children ?? [])].every(
    (other) => other === block || (other.localName !== "compositeblock" && !other.textContent),
  );

/** On each page their columns would be as wide as their cells there, and they as their captions. */
function breakTables(tables: readonly HTMLElement[]): void {
  const sized = tables.flatMap((table) => [
    table,
    ...table.querySelectorAll<HTMLElement>(":scope > table, :scope > table > * > col"),
  ]);
  // Measured together, the copy is laid out once.
  const widths = sized.map(printDomUtils.getOwnWidth);
  for (const [index, { style }] of sized.entries()) style.width = `${widths[index]}px`;
  for (const table of tables) table.classList.add(brokenTable);
}

/** Taller than a page it would be cut, and its caption has to stand on the same one. */
function fitPicture(picture: HTMLElement, pageHeight: number): void {
  const { offsetHeight, offsetWidth, style } = picture;
  const frame = printDomUtils.getRectWithMargin(picture.closest("compositeblock") ?? picture);
  const captionHeight = frame.bottom - frame.top - offsetHeight;
  const heightRoom = Math.max(pageHeight - captionHeight - 2, pageHeight / 2);
  const scale = Math.min(getRoom(picture) / offsetWidth, heightRoom / offsetHeight);
  if (scale < 1) style.width = `${offsetWidth * scale}px`;
}

/** A header that is taller than its margin gets smaller: its last lines would be cut off. Its pictures
 * give up their room first, as the text has to be read. */
export function fitToMargins(pages: HTMLElement): void {
  const selector = ":is(.role-header-container, .role-footer-container) > math-type";
  for (const content of pages.querySelectorAll<HTMLElement>(selector)) {
    const room = content.parentElement?.clientHeight ?? 0;
    if (room === 0 || content.offsetHeight <= room + 1) continue;
    shrinkPictures(content, room);
    if (content.offsetHeight <= room + 1) continue;
    Object.assign(content.style, { width: "100%", zoom: room / content.offsetHeight });
  }
}

/** What the headers of all regions, or their footers, need at most when their pictures give up room. */
export function measureMargin({ main, others }: HeaderFooterElements, side: PageSide): number {
  return Math.max(...[main, ...others].map((region) => measureContent(region[side])));
}

function measureContent(content: HTMLElement): number {
  const isEmpty = !content.textContent?.trim() && !content.querySelector("compositeblock");
  const area = content.querySelector<HTMLElement>("editarea");
  if (isEmpty || !area) return 0;
  const scalePictures = createPictureScaler(content);
  scalePictures(smallestScale);
  const height = area.offsetHeight;
  scalePictures(1);
  return height;
}

function createPictureScaler(content: HTMLElement): (scale: number) => void {
  const pictures = [...content.querySelectorAll<HTMLElement>(".image-content")].map(
    ({ offsetWidth, style }) => ({ offsetWidth, style }),
  );
  return (scale) => {
    for (const { offsetWidth, style } of pictures) style.width = `${offsetWidth * scale}px`;
  };
}

/** No further than the content gets lower by it: a picture may stand beside text. */
function shrinkPictures(content: HTMLElement, room: number): void {
  const scalePictures = createPictureScaler(content);
  scalePictures(smallestScale);
  const height = Math.max(content.offsetHeight, room);
  let [fitting, tooLarge] = [smallestScale, 1];
  while (tooLarge - fitting > 0.02) {
    const scale = (fitting + tooLarge) / 2;
    scalePictures(scale);
    if (content.offsetHeight > height) tooLarge = scale;
    else fitting = scale;
  }
  scalePictures(fitting);
}

/** Below it a coat of arms is a dot, and the text gets smaller, too. */
const smallestScale = 0.3;
