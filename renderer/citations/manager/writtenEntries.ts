import type { CslObject } from "../../model/records/citationRecords.ts";

/** The number of an entry, in a column of its own or before the text. */
const column = /<div class="csl-left-margin">.*?<\/div>/s;
const number = /(?<=<div class="csl-entry">)\s*[[(]?\d+[\]).]*\s/;

/**
 * Entries that came as a text, which is all in their title. Styles would say the year in it once more.
 * Their own fields only serve to cite them.
 */
export const writtenEntries = {
  /** The entry as it was written, behind the number that the style gives it. */
  write(html: string, item: CslObject | undefined, isNumericFormat: boolean): string {
    if (item?.type !== "document" || !item["available-date"]) return html;
    const text = [item.title, item.URL].filter(Boolean).map(escapeSigns).join(" ");
    const mark = column.exec(html)?.[0];
    if (mark) return toEntry(`${mark}<div class="csl-right-inline">${text}</div>`);
    return toEntry(((isNumericFormat && number.exec(html)?.[0]) || "") + text);
  },
};

const toEntry = (content: string): string => `<div class="csl-entry">${content}</div>`;

/** Except for the markup that titles may have. */
const escapeSigns = (text: unknown): string =>
  String(text)
    .replaceAll("&", "&amp;")
    .replace(/<(?!\/?(?:i|b|su[bp])>)/g, "&lt;");
