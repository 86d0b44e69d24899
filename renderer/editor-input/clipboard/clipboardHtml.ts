import { blockKinds } from "../../model/records/blockKinds.ts";
import { textOnlyConverter } from "../../model/records/textOnlyConverter.ts";
import type { EditorModel, LineModel, TabularBlock } from "../../model/records/types.ts";
import { tabularKeys } from "../../model/tables/tabularKeys.ts";

const attribute = "data-tolvane";

/** Our own format inside HTML. On Linux that reaches the next window, and other programs read the
 * words and the tables in it. */
export const clipboardHtml = {
  write: (json: string, lines: readonly LineModel[]): string =>
    `<div ${attribute}='${escapeHtml(json)}'>${lines.map(toHtml).join("")}</div>`,

  read(html: string): string | undefined {
    if (!html.includes(attribute)) return undefined;
    const { body } = parse(html);
    return body.querySelector(`[${attribute}]`)?.getAttribute(attribute) ?? undefined;
  },

  /** Whether there are words beside what a picture shows. */
  hasText: (html: string): boolean => html !== "" && parse(html).body.textContent.trim() !== "",
};

function toHtml(line: LineModel): string {
  const table = line.blocks.find((block) => blockKinds.isTable(block));
  if (table) return toTable(table as TabularBlock);
  return textOnlyConverter
    .toLatex([line])
    .split("\n")
    .map((text) => `<p>${escapeHtml(text) || "<br>"}</p>`)
    .join("");
}

/** In plain text a spreadsheet finds no cells. */
function toTable({ column, elements, row }: TabularBlock): string {
  const toText = (editor: EditorModel | undefined) =>
    escapeHtml(textOnlyConverter.toLatexFromEditor(editor)).replaceAll("\n", "<br>");
  const rows = Array.from({ length: row }, (_row, rowIndex) => {
    const cells = Array.from({ length: column }, (_cell, index) =>
      toText(elements[tabularKeys.getKeyFromRowCol(rowIndex, index)]),
    );
    return `<tr>${cells.map((cell) => `<td>${cell}</td>`).join("")}</tr>`;
  });
  const caption = elements.caption && `<caption>${toText(elements.caption)}</caption>`;
  return `<table>${caption ?? ""}${rows.join("")}</table>`;
}

/** A document of its own: nothing in it loads or runs. */
const parse = (html: string) => new DOMParser().parseFromString(html, "text/html");

const entities: Readonly<Record<string, string>> = { "&": "&amp;", "<": "&lt;", "'": "&#39;" };
const escapeHtml = (text: string) => text.replace(/[&<']/g, (sign) => entities[sign] as string);
