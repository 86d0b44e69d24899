// The text form in which spreadsheets exchange cells: tabs between columns, line breaks between rows.
// A text that has either of them stands in quotation marks, with its own ones doubled.

import type { Cells } from "./cells.ts";

export const clipboardTable = {
  write: (block: Cells): string =>
    block
      .map((row) =>
        row
          .map((text) => (/["\t\r\n]/.test(text) ? `"${text.replaceAll('"', '""')}"` : text))
          .join("\t"),
      )
      .join("\n"),

  /** Documents tell the cells of a table in HTML only. */
  readHtml(html: string): Cells | undefined {
    const rows = parseRows(html).map((row) => row.map(({ textContent }) => textContent.trim()));
    return rows.length > 0 ? rows : undefined;
  },

  /** Whether the first row, unlike the next ones, is bold or has a colour. */
  hasHeadings(html: string): boolean {
    const [first = false, ...others] = parseRows(html).slice(0, 3).map(isSetOff);
    return first && others.length > 0 && !others.includes(true);
  },

  read: (text: string): Cells =>
    // The line break behind the last row begins no other one.
    readTextFile(text) ?? split(text.replace(/(\r\n|\r|\n)$/, ""), "\t"),
};

/** In a document of its own: nothing in it loads or runs. */
const parseRows = (html: string): readonly (readonly HTMLTableCellElement[])[] =>
  [...new DOMParser().parseFromString(html, "text/html").querySelectorAll("tr")].map(
    ({ cells }) => [...cells],
  );

const isSetOff = (row: readonly HTMLTableCellElement[]): boolean =>
  row.every(
    (cell) =>
      !cell.textContent.trim() ||
      cell.matches("th, [bgcolor], [style*=background], [style*=bold]") ||
      cell.querySelector("b, strong"),
  );

function split(table: string, sign: string): Cells {
  const end = `${sign}|\\r\\n|\\r|\\n|$`;
  const cell = new RegExp(`(?:"((?:[^"]|"")*)"(?=${end})|([^${sign}\\r\\n]*))(${end})`, "y");
  const rows: string[][] = [[]];
  for (let separator: string | undefined = sign; separator; ) {
    const [, quoted, plain = "", next] = cell.exec(table) as RegExpExecArray;
    rows.at(-1)?.push(quoted === undefined ? plain : quoted.replaceAll('""', '"'));
    separator = next;
    if (separator && separator !== sign) rows.push([]);
  }
  return rows;
}

const number = /^[-+−]?[\d.,]*\d\.?(e[-+−]?\d+)?\s?%?$/i;
const dateOrNumber = new RegExp(`^\\d{4}-\\d\\d-\\d\\d|${number.source}`, "i");
/** "1,5 kg", "1.234,5", "1,234.5", "12 500" and "Jan 5, 2027" stand in one cell. */
const oneCell =
  /^[^\d,]*((\d+|\d{1,3}([.'’\s]\d{3})+),\d+|\d{1,3}(,\d{3})+(\.\d+)?)[^\d,]*$|^[-+−]?[1-9]\d{0,2}( \d{3})+$|^\p{L}+\.? \d+, \d{4}$/u;

/** Measuring programs write other signs than tabs between their columns, and often a line of names
 * above them. Nothing for a text that may as well be one column. */
function readTextFile(text: string): Cells | undefined {
  const lines = text.trim().split(/\s*[\r\n]\s*/);
  // "Length, cm" above "1,5" is the name of that column.
  const values = /\p{L}.*, /u.test(lines[0] as string) ? lines.slice(1) : lines;
  if (/\t|^\s*=/m.test(text) || values.every((line) => oneCell.test(line))) return undefined;
  const read = (sign: string) =>
    split(lines.join("\n").replace(/ +/g, " "), sign).map((row) => row.map((cell) => cell.trim()));
  const isNumber = (cell: string) => number.test(cell);
  const isTable = ([first = [], ...rows]: Cells, isData: (row: readonly string[]) => boolean) =>
    first.length > 1 &&
    (rows.length > 0 || first.every(isNumber)) &&
    rows.every((row) => row.length === first.length && isData(row));
  const byBlanks = read(" ");
  if (isTable(byBlanks, (row) => row.every((cell) => dateOrNumber.test(cell)))) return byBlanks;
  return [";", ","].map(read).find((rows) => isTable(rows, (row) => row.some(isNumber)));
}
