/*
 * Goes through the finished pages in order and appends a header and a footer to each page that
 * `findHeaderFooter` has elements for. Two things are carried along: `running`, the section
 * headings in force where the last page ended, and `copies`, the prepared clone of each source
 * element. The order matters, as a page without headings shows the sections that earlier pages
 * left in `running`. Numbers and titles are written into a further clone for each page.
 */
import type { BatchUpdater } from "../editor-view/types.ts";
import { romanNumerals } from "../model/styles/romanNumerals.ts";
import { edgeRoom, type PrintContext } from "./PrintContext.ts";
import { printCloner } from "./printCloner.ts";
import { printDomUtils } from "./printDomUtils.ts";
import type { HeaderFooterElements, PagedPrintDom } from "./types.ts";

const levels = [1, 2, 3] as const;
type Level = (typeof levels)[number];

/** The headings of the sections that a place in the document stands in. */
type RunningSections = Partial<Record<Level, HTMLElement>>;

interface Heading {
  readonly level: Level;
  readonly line: HTMLElement;
}

interface PageInfo {
  readonly pageNumber: number;
  readonly pageCount: number;
  readonly sections: RunningSections;
}

/** Puts headers and footers on the pages and writes page numbers and section titles into them. */
export const headerFooterAssigner = {
  async assignHeaderFooter(
    { areaContainers }: PagedPrintDom,
    elements: HeaderFooterElements,
    context: PrintContext,
    updater: BatchUpdater,
  ): Promise<void> {
    const { width } = context.contentSizePixel();
    const copies = new Map<HTMLElement, HTMLElement>();
    let running: RunningSections = {};
    for (const [index, page] of areaContainers.entries()) {
      const headings = findHeadings(page);
      const sections = findSectionInfo(headings, running);
      // This has to follow `findSectionInfo`, which needs the sections from before this page. It
      // also has to precede the `continue`, as a page without a header still moves the sections
      // on. The next page starts from the last headings here, not from those shown.
      running = headings.reduce(enterSection, running);
      const found = context.findHeaderFooter(index, elements);
      if (!found) continue;
      // With a shift of 2, the pages at index 0 and 1 get the number 0 and index 2 gets 1. Of 10
      // pages the count is then 8.
      const info = {
        pageNumber: Math.max(0, index + 1 - context.getPageCountShift()),
        pageCount: areaContainers.length - context.getPageCountShift(),
        sections,
      };
      for (const side of ["header", "footer"] as const) {
        const source = found[side];
        // Preparing a source has to be awaited, so it is done once for the pages that share it.
        const copy =
          copies.get(source) ?? (await printCloner.cloneForPrint(updater, source, width));
        copies.set(source, copy);
        // A DOM node has just one parent, and the values differ, so each page needs its own clone.
        const content = printDomUtils.cloneDeep(copy);
        assignPageInfo(content, info);
        page.append(createContainer(side, content, context));
      }
    }
  },
};

function findHeadings(page: HTMLElement): readonly Heading[] {
  return [...page.querySelectorAll<HTMLElement>("line.root.section")].flatMap((line) => {
    // The class counts from 0, so `sindent-0` is level 1. A section line that has none of the
    // three classes is left out.
    const level = levels.find((found) => line.classList.contains(`sindent-${found - 1}`));
    return level ? [{ level, line }] : [];
  });
}

/** The sections below the one before it have ended with that. */
const enterSection = (running: RunningSections, { level, line }: Heading): RunningSections => ({
  ...Object.fromEntries(levels.slice(0, level - 1).map((outer) => [outer, running[outer]])),
  [level]: line,
});

/** A page shows the first section that begins on it, and of that the first one inside it. */
function findSectionInfo(headings: readonly Heading[], running: RunningSections): RunningSections {
  let shown = running;
  let inside = headings;
  // Take a page with the headings 1.3, 2 and 2.1. Level 1 finds 2 and leaves only 2.1 inside it,
  // so level 2 finds 2.1, and the page shows 2 and 2.1 although 1.3 stands above them.
  for (const level of levels) {
    const start = inside.findIndex((heading) => heading.level === level);
    // Without a heading of this level the running one stays, and the next level is sought in the
    // same range.
    if (start < 0) continue;
    shown = enterSection(shown, inside[start] as Heading);
    const behind = inside.slice(start + 1);
    // The section ends at the next heading of its own level or an outer one. Without this limit a
    // title from a later section could be shown under this one.
    const end = behind.findIndex((heading) => heading.level <= level);
    inside = end < 0 ? behind : behind.slice(0, end);
  }
  return shown;
}

function createContainer(
  side: "header" | "footer",
  content: HTMLElement,
  context: PrintContext,
): HTMLElement {
  const { left, top, right, bottom } = context.marginPixel();
  const container = document.createElement("div");
  container.className = `role-${side}-container`;
  // The header starts `edgeRoom` below the page's edge and takes the rest of the top margin, so it
  // ends where the margin does. A margin smaller than `edgeRoom` gives the height 0, not a
  // negative one.
  Object.assign(
    container.style,
    { left: `${left}px`, right: `${right}px` },
    side === "header"
      ? { top: `${edgeRoom}px`, height: `${Math.max(0, top - edgeRoom)}px` }
      : { bottom: "-1px", height: `${Math.max(0, bottom - edgeRoom)}px` },
  );
  container.append(content);
  return container;
}

function assignPageInfo(element: HTMLElement, info: PageInfo): void {
  // The third value is written for a number below 1, which has no Roman numeral: the page number
  // vanishes, and the page count reads "0".
  const values = [
    [".role-page-number-value", info.pageNumber, ""],
    [".role-page-count-value", info.pageCount, "0"],
  ] as const;
  for (const [selector, number, belowOne] of values) {
    for (const value of element.querySelectorAll<HTMLElement>(selector)) {
      value.textContent = pageNumberToText(number, value.dataset.displayType, belowOne);
    }
  }
  for (const mark of element.querySelectorAll(".role-page-info-bg, .page-print-item-hover")) {
    mark.remove();
  }
  for (const level of levels) {
    for (const place of element.querySelectorAll(`.role-page-section-level-${level}`)) {
      // Where no section of this level is running, a single space replaces what stood in the
      // place.
      const heading = info.sections[level];
      place.replaceChildren(
        heading ? cloneSectionLine(heading, place.classList.contains("isolate-style")) : " ",
      );
    }
  }
}

function pageNumberToText(number: number, style: string | undefined, belowOne: string): string {
  if (number < 1) return belowOne;
  if (style === "i") return romanNumerals.toRomanLower(number);
  return style === "I" ? romanNumerals.toRoman(number) : String(number);
}

/** @param isolated takes the style of the text around it instead of the heading's own */
function cloneSectionLine(heading: HTMLElement, isolated: boolean): HTMLElement {
  const line = printDomUtils.cloneDeep(heading);
  // It stands in the text of another line, and is no heading there. Its notes are on its own page.
  line.removeAttribute("data-line-id");
  for (const mark of line.querySelectorAll(".footnote-symbol")) mark.remove();
  const blocks = [...line.querySelectorAll<HTMLElement>(":scope > blocks > block")];
  // This has to come before the styles set below, which would be lost with the attribute. Classes
  // stay, so only inline styles are dropped.
  if (isolated) {
    const styled = [line, ...blocks, ...line.querySelectorAll(":scope > prefix")];
    for (const element of styled) element.removeAttribute("style");
  }
  for (const block of blocks) block.style.whiteSpace = "pre-wrap";
  line.style.display = "inline-block";
  return line;
}
