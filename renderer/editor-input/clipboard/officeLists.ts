import { listBullets } from "../../model/styles/listBullets.ts";

// A word processor writes the items of its lists as paragraphs that begin with their marks. Other
// programs are to leave these out, and yet nothing else says how the items are numbered.

interface Item {
  readonly mark: Element;
  /** What the mark shows. */
  readonly text: string;
  readonly paragraph: HTMLElement;
  /** Its name, with the level. */
  readonly list: string;
  readonly level: number;
}

/** Puts HTML lists in their place, whose type is the marker. A mark that no list counts, such as "1.2.",
 * stays as text of an item without one. */
export function writeOfficeLists(page: Document): void {
  const items = [...page.querySelectorAll("[style*='mso-list:ignore' i]")].flatMap(readItem);
  const markers = findMarkers(items);
  let last: Element | undefined;
  /** Those around the current item, and its own. */
  let levels: number[] = [];
  for (const { level, list, mark, paragraph, text } of items) {
    const marker = markers.get(list);
    mark.replaceWith(marker === undefined ? `${text} ` : "");
    if (paragraph.previousElementSibling !== last) levels = [];
    levels = [...levels.filter((outer) => outer < level), level];
    const item = page.createElement("li");
    item.setAttribute("style", paragraph.getAttribute("style") ?? "");
    item.append(...paragraph.childNodes);
    const inner = page.createElement(marker ? "ol" : "ul");
    inner.append(item);
    if (marker) {
      const { count = 0 } = listBullets.readMark(text).find((read) => read.marker === marker) ?? {};
      item.value = count + 1;
    }
    inner.setAttribute("type", marker ?? "none");
    last = levels.slice(1).reduce<Element>((content) => {
      const outer = page.createElement("ul");
      outer.append(content);
      return outer;
    }, inner);
    paragraph.replaceWith(last);
  }
}

/** Headings are numbered by the document. */
function readItem(mark: Element): readonly Item[] {
  const paragraph = mark.closest("p");
  if (!paragraph) {
    mark.remove();
    return [];
  }
  const style = paragraph.getAttribute("style") ?? "";
  const [, name = "", level = "1"] = /mso-list:\s*(\w+)\s+level(\d)/.exec(style) ?? [];
  const text = mark.textContent.replace(/\s+/g, " ").trim();
  return [{ mark, text, paragraph, list: `${name} ${level}`, level: Number(level) }];
}

/** The markers of numbered lists by their names, an empty one for bullets, and none for other marks. */
function findMarkers(items: readonly Item[]): ReadonlyMap<string, string | undefined> {
  const marks = new Map<string, Set<string>>();
  for (const { list, text } of items) marks.set(list, (marks.get(list) ?? new Set()).add(text));
  return new Map(Array.from(marks, ([list, texts]) => [list, findMarker([...texts])]));
}

function findMarker(marks: readonly string[]): string | undefined {
  const [first = ""] = marks;
  // Fonts for bullets have them in place of letters.
  const isBullet = marks.length === 1 && /^\p{L}?$/u.test(first);
  if (isBullet || !marks.some((mark) => /[\p{L}\p{N}]/u.test(mark))) return "";
  const readings = marks.map(listBullets.readMark);
  // "i)" is rather the first number than the ninth letter.
  return readings[0]
    ?.filter(({ marker }) => readings.every((read) => read.some((one) => one.marker === marker)))
    .toSorted((one, other) => one.count - other.count)[0]?.marker;
}
