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
    // A document of its own: nothing in it loads or runs.
    const { body } = new DOMParser().parseFromString(html, "text/html");
    const rows = [...body.querySelectorAll("tr")].map(({ cells }) =>
      [...cells].map(({ textContent }) => textContent.trim()),
    );
    return rows.length > 0 ? rows : undefined;
  },

  read(text: string): Cells {
    // The line break behind the last row begins no other one.
    const table = text.replace(/(\r\n|\r|\n)$/, "");
    const cell = /(?:"((?:[^"]|"")*)"(?=[\t\r\n]|$)|([^\t\r\n]*))(\t|\r\n|\r|\n|$)/y;
    const rows: string[][] = [[]];
    for (let end: string | undefined = "\t"; end; ) {
      const [, quoted, plain = "", separator] = cell.exec(table) as RegExpExecArray;
      rows.at(-1)?.push(quoted === undefined ? plain : quoted.replaceAll('""', '"'));
      end = separator;
      if (end && end !== "\t") rows.push([]);
    }
    return rows;
  },
};
