/**
 * Reads the section headings out of the rendered DOM in document order, taking each line's id, its
 * numbering prefix and its shortened text.
 */
export interface SectionLine {
  readonly lineId: string;
  readonly prefix: string;
  readonly text: string;
}

/** The headings of a rendered document, for a list to choose one from. */
export const sectionLineSelector = {
  select(root: Element): SectionLine[] {
    return Array.from(root.querySelectorAll<HTMLElement>("line.section.text-mode"), (line) => ({
      lineId: line.dataset.lineId ?? "",
      prefix: textOfChildren(line, "prefix"),
      text: shorten(textOfChildren(line, "blocks")),
    }));
  },
};

function textOfChildren(line: Element, name: string): string {
  return Array.from(line.children)
    .filter((child) => child.localName === name)
    .map((child) => child.textContent)
    .join("");
}

/**
 * A text of 51 characters becomes 47 and three dots, so the result never exceeds 50.
 */
function shorten(text: string): string {
  return text.length > 50 ? `${text.slice(0, 47)}...` : text;
}
