/** Where an entry of a table of contents says what it leads to, and which element that is. */
const targets = [
  { name: "data-line-id", place: "area-container > line.root" },
  { name: "data-caption-block-id", place: ".role-caption-container" },
  { name: "data-toc-block-id", place: ".toc-item-symbol > *" },
] as const;

/**
 * Writes the numbers of the printed pages into the tables of contents. An entry whose page has no
 * number keeps what it shows.
 */
export function assignPageNumbersToContents(mathType: HTMLElement): void {
  for (const symbol of mathType.querySelectorAll(".toc-page-number-symbol:not(.disabled)")) {
    const entry = symbol.closest("line")?.querySelector(":scope > blocks > .prefix-block > span");
    const number = entry && findPageNumber(mathType, entry);
    const text = symbol.querySelector(":scope > span");
    if (number && number !== "0" && text) text.textContent = number;
  }
}

function findPageNumber(mathType: HTMLElement, entry: Element): string | null | undefined {
  for (const { name, place } of targets) {
    const id = entry.getAttribute(name);
    const target = id && mathType.querySelector(`${place}[${name}="${CSS.escape(id)}"]`);
    // A caption may stand in a table, whose cells have containers of their own.
    if (target) return target.closest(".print-page-level")?.getAttribute("page-number");
  }
  return undefined;
}
