import { idGenerator } from "../model/records/idGenerator.ts";
import { footnotePrinter } from "./footnotePrinter.ts";
import { printDomUtils } from "./printDomUtils.ts";
import { cloneLine } from "./printLineCloner.ts";
import type { LinePiece, PagedPrintDom, PrintDomInfo, SlottedLine, SlottedPage } from "./types.ts";

const { cloneShallow } = printDomUtils;

/** Makes the elements of the pages from copies of what stands on them. */
export const PrintPageBuilder = {
  createDom(
    printCopy: HTMLElement,
    pages: readonly SlottedPage[],
    info: PrintDomInfo,
  ): PagedPrintDom {
    const mathType = cloneShallow(printCopy);
    Object.assign(mathType.style, { width: `${info.pageWidth}px`, margin: "" });
    const container = printCopy.querySelector(":scope > math-edit-container") as HTMLElement;
    const area = cloneShallow(container.querySelector(":scope > editarea") as HTMLElement);
    const areaContainers = pages.map((page, index) => buildPage(page, index, info));
    area.append(...areaContainers);
    const containerCopy = cloneShallow(container);
    containerCopy.append(area);
    mathType.append(containerCopy);
    return { mathType, areaContainers };
  },
};

function buildPage(slotted: SlottedPage, index: number, info: PrintDomInfo): HTMLElement {
  const page = document.createElement("area-container");
  page.className = "print-page-level";
  page.setAttribute("page-index", String(index));
  page.setAttribute("page-number", String(Math.max(0, index - info.pageCountingShift + 1)));
  Object.assign(page.style, {
    width: `${info.pageWidth}px`,
    // Paper sizes aren't whole pixels; a page a fraction too high would take two sheets.
    height: `${info.pageHeight - 1}px`,
    padding: `${info.paddingTop}px ${info.paddingRight}px ${info.paddingBottom}px ${info.paddingLeft}px`,
  });
  page.append(...joinTableRows(slotted.lines).map(buildLine));
  const footnotes = footnotePrinter.cloneAndBuildFootnoteSection(slotted.footnoteItems, info);
  if (footnotes) page.append(footnotes);
  regeneratePatternId(page);
  return page;
}

/** The rows of a table that follow each other on a page are one table there. */
function joinTableRows(lines: readonly SlottedLine[]): readonly SlottedLine[] {
  const joined: SlottedLine[] = [];
  for (const slotted of lines) {
    const { line, piece } = slotted;
    const before = joined.at(-1);
    const isSameTable =
      line.type === "table-line" &&
      before?.line.type === "table-line" &&
      before.line.levels[0]?.block === line.levels[0]?.block;
    if (isSameTable && !piece && !before.piece) {
      const { trs, lineIndex } = before.line;
      // It begins where the first row did, and ends with this one.
      const rows = { ...line, lineIndex, toLineIndex: line.lineIndex, trs: [...trs, ...line.trs] };
      joined[joined.length - 1] = { ...before, line: rows };
    } else {
      joined.push(slotted);
    }
  }
  return joined;
}

function buildLine(slotted: SlottedLine): HTMLElement {
  const { piece } = slotted;
  if (!piece) return cloneLine(slotted);
  // Each of its pages shows the same element, moved up.
  return createPieceWindow(cloneLine({ ...slotted, atStartOfPage: true }), piece);
}

/** What hangs out of a line, such as the foot of a letter, shows around its piece as well. */
const overhang = 10;

/** Shows a part of a line that is taller than a page. */
function createPieceWindow(line: HTMLElement, piece: LinePiece): HTMLElement {
  const { height, linePosition, splitCount, splitIndex } = piece;
  const isFirst = splitIndex === 0;
  const isLast = splitIndex === splitCount - 1;
  const above = isFirst ? overhang : 0;
  const view = document.createElement("div");
  view.className = "print-as-area-container";
  Object.assign(view.style, {
    width: `calc(100% + ${2 * overhang}px)`,
    height: `${height + above}px`,
    margin: `${-above}px ${-overhang}px ${isLast ? -overhang : 0}px`,
    paddingBottom: `${isLast ? overhang : 0}px`,
  });
  Object.assign(line.style, {
    position: "relative",
    top: `${above - linePosition}px`,
    left: `${overhang}px`,
    width: `calc(100% - ${2 * overhang}px)`,
  });
  view.append(line);
  return view;
}

/** Drawings refer to their patterns by id, so each page needs patterns of its own. */
function regeneratePatternId(page: HTMLElement): void {
  const ids = new Map<string, string>();
  for (const definition of page.querySelectorAll("svg defs [id]")) {
    const id = idGenerator.nextId();
    ids.set(definition.id, id);
    definition.id = id;
  }
  if (ids.size === 0) return;
  for (const element of page.querySelectorAll("svg, svg *")) {
    for (const attribute of element.attributes) {
      const value = attribute.value.replace(/(url\(["']?#|^#)([^"')]+)/g, (reference, start, id) =>
        ids.has(id) ? start + ids.get(id) : reference,
      );
      if (value !== attribute.value) attribute.value = value;
    }
  }
}
