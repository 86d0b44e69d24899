import type { MathEditor } from "../../editor-view/editor/MathEditor.tsx";
import { modelFactory } from "../../model/records/modelFactory.ts";
import { narrowPlaces } from "../../model/records/narrowPlaces.ts";
import { placeRules } from "../../model/records/placeRules.ts";
import type { EditorModel, LineModel, TabularBlock } from "../../model/records/types.ts";
import { cellSpanNormalizer } from "../../model/tables/cellSpanNormalizer.ts";
import { tabularKeys } from "../../model/tables/tabularKeys.ts";
import { getController } from "../editorContainerController.ts";
import { blockPlaces } from "./blockPlaces.ts";
import { removeHidden } from "./hiddenHtml.ts";
import { htmlFormat } from "./htmlFormat.ts";
import { htmlPictures } from "./htmlPictures.ts";
import { htmlText } from "./htmlText.ts";
import { officeFormulas } from "./officeFormulas.ts";
import { writeOfficeLists } from "./officeLists.ts";
import { writeSymbols } from "./symbolFonts.ts";

const maxRows = 301;
const maxColumns = 50;
const cutMessage = `Only the first ${maxRows} rows and ${maxColumns} columns are pasted.`;

/** The tables, headings, lists, formulas, pictures and formatted text that a web page, a word processor
 * or a spreadsheet has put on the clipboard, with the text around them. Other text comes as plain text.
 * A table by itself fills the cells of the one that it is pasted into. */
export const htmlTablePaste = {
  /**
   * True when it was pasted; whatever fails leaves the content to the other ways.
   * @param hasFiles the clipboard has the pictures as files, too
   */
  tryHandle(editor: MathEditor, html: string, plain: string, hasFiles: boolean): boolean {
    const cm = editor.getContainerModel();
    const kind = placeRules.placeKind(cm);
    const isMath = kind === "math";
    const takesScripts = isMath || kind === "plain" || blockPlaces.accepts(cm, "\\super-script");
    const isAtCell = cm.isAtTabularCell() || cm.isTabularCellsSelected();
    const takesTables = blockPlaces.accepts(cm, "\\table");
    const source = html || (isAtCell || takesTables ? writeColumns(plain, isAtCell) : "");
    if (!source || !takesScripts) return false;
    try {
      // A document of its own: nothing in it loads or runs.
      const page = new DOMParser().parseFromString(officeFormulas.toMathml(source), "text/html");
      htmlFormat.applySheets(page);
      const { body } = page;
      removeHidden(body);
      writeOfficeLists(page);
      const hasSymbols = writeSymbols(body);
      const takesPictures = !hasFiles && blockPlaces.accepts(cm, "\\inline-image");
      const missing = htmlPictures.removeMissing(body, takesPictures);
      const leftOut = hasFiles ? undefined : missing;
      const cells = isAtCell ? htmlText.readContent(body, true) : [];
      const areCells = cells.length === 1 && cells[0] instanceof HTMLTableElement;
      const found = areCells ? cells : htmlText.readContent(body, takesTables);
      const takesStyles = !isMath && kind !== "plain";
      const content = found.map((part) =>
        typeof part === "string" && !takesStyles ? htmlText.withoutStyles(part) : part,
      );
      const tables = content.filter((part) => part instanceof HTMLTableElement);
      const isFormatted =
        hasSymbols ||
        content.some((part) => typeof part === "string" && htmlText.isFormatted(part));
      if (tables.length === 0 && !isFormatted) {
        if (leftOut) editor.showMessage(leftOut, "info", true);
        return false;
      }
      const lines = content.flatMap((part) => toLines(part, cm.docWidth));
      if (cm.isOneLine() && lines.length > 1) return false;
      const result = getController(editor).insertLines(
        isMath && !areCells ? narrowPlaces.fitMath(lines).lines : lines,
        cm,
        areCells,
      );
      if (!result?.editorChangeInfo) return false;
      const isCut = tables.some(isTooLarge);
      const messages = [isCut ? cutMessage : result.message, leftOut].filter(Boolean);
      const message = messages.join(" ") || undefined;
      editor.handleResult({ ...result, message, changeInfo: { undo: "own-step" } });
      void htmlPictures.store(editor, body);
      return true;
    } catch (error) {
      console.warn("Pasted HTML: ", error);
      return false;
    }
  },
};

/** The text of a program that knows no HTML, as a table: each line has as many tabs, or most have
 * several, and they don't just indent it. */
function writeColumns(text: string, takesRow: boolean): string {
  const rows = readRows(text);
  if (rows.at(-1)?.join("") === "") rows.pop();
  const [{ length } = []] = rows;
  const isEven = length > 1 && rows.every((row) => row.length === length);
  const wide = rows.filter(([first, ...others]) => first && others.filter(Boolean).length > 1);
  const isWide = wide.length > rows.length / 2 && rows.every(mayBeRow);
  const isGrid = isWide || (isEven && rows.some(([first]) => first));
  if (!isGrid || rows.length < (takesRow ? 1 : 2)) return "";
  const table = document.createElement("table");
  for (const row of rows) {
    const cells = table.insertRow();
    for (const cell of row) {
      const parts = cell.split(breakInCell).flatMap((part) => [document.createElement("br"), part]);
      cells.insertCell().append(...parts.slice(1));
    }
  }
  return table.outerHTML;
}

/** Not a sentence among them, nor a line that is only indented. Empty rows are, and a short title. */
const mayBeRow = (row: readonly string[], index: number): boolean =>
  row.slice(0, -1).some(Boolean) ||
  row.every((cell) => cell === "") ||
  (index === 0 && row.length === 1 && /^\S+(?: \S+){0,2}(?<!:)$/.test(row[0] ?? ""));

const breakInCell = "\u2028";

/** A cell of several lines stands in quotation marks, and those in it are doubled. */
function readRows(text: string): string[][] {
  return text
    .replaceAll("\r\n", "\n")
    .replace(/(?<=^|[\t\n])"([^"]*(?:""[^"]*)*)"(?=[\t\n]|$)/g, (quoted, cell: string) =>
      cell.includes("\n")
        ? cell.replaceAll('""', '"').replaceAll("\t", " ").replaceAll("\n", breakInCell)
        : quoted,
    )
    .split("\n")
    .map((line) => line.split("\t"));
}

const isTooLarge = ({ rows }: HTMLTableElement) =>
  rows.length > maxRows || [...rows].some(({ cells }) => cells.length > maxColumns);

function toLines(part: string | HTMLTableElement, docWidth: number): readonly LineModel[] {
  return typeof part === "string"
    ? htmlText.toLines(part)
    : [modelFactory.createLineFromBlock(toTabularBlock(part, docWidth))];
}

// Tables

function toTabularBlock(table: HTMLTableElement, docWidth: number): TabularBlock {
  const rows = [...table.rows].slice(0, maxRows);
  const cells = new Map<string, EditorModel>();
  const keyOf = tabularKeys.getKeyFromRowCol;
  let column = 1;
  for (const [row, { cells: sources }] of rows.entries()) {
    let start = 0;
    for (const source of sources) {
      while (cells.has(keyOf(row, start))) start += 1;
      if (start >= maxColumns) break;
      const colSpan = Math.min(source.colSpan, maxColumns - start);
      const rowSpan = Math.min(source.rowSpan || maxRows, rows.length - row);
      // What a merged cell covers is there, too, and hidden.
      for (let below = 0; below < rowSpan; below += 1) {
        for (let beside = 0; beside < colSpan; beside += 1) {
          cells.set(keyOf(row + below, start + beside), modelFactory.createEmptyEditor());
        }
      }
      const backgroundColor = htmlFormat.readGround(source);
      cells.set(keyOf(row, start), {
        ...toEditor(htmlText.read(source, true)),
        ...(colSpan > 1 && { colSpan }),
        ...(rowSpan > 1 && { rowSpan }),
        ...(backgroundColor && { style: { backgroundColor } }),
      });
      start += colSpan;
      column = Math.max(column, start);
    }
  }
  const elements: Record<string, EditorModel> = {};
  for (let row = 0; row < rows.length; row += 1) {
    for (let index = 0; index < column; index += 1) {
      const key = keyOf(row, index);
      elements[key] = cells.get(key) ?? modelFactory.createEmptyEditor();
    }
  }
  const caption = table.caption && htmlText.read(table.caption, false);
  if (caption) elements.caption = toEditor(caption);
  return cellSpanNormalizer.normalizeCells({
    ...modelFactory.createComposite("\\table"),
    row: rows.length,
    column,
    columnWidths: readColumnWidths(table, column, docWidth),
    elements,
  });
}

const toEditor = (text: string): EditorModel =>
  text ? modelFactory.createEditorWith(htmlText.toLines(text)) : modelFactory.createEmptyEditor();

/** Where each column has a width, the table fills the line in their proportions: those of a sheet are
 * too narrow for the cells of a page. Else the columns without one take what the others leave. */
function readColumnWidths(
  table: HTMLTableElement,
  column: number,
  docWidth: number,
): TabularBlock["columnWidths"] {
  const columns = table.querySelectorAll<HTMLTableColElement>(
    ":scope > colgroup > col, :scope > colgroup[width]:not(:has(col))",
  );
  const fullRow = [...table.rows].find(({ cells }) => cells.length === column);
  const sources = columns.length > 0 ? [...columns].slice(0, column) : [...(fullRow?.cells ?? [])];
  const widths = sources
    .flatMap((source) => {
      const span = "span" in source ? source.span : 1;
      return Array<number>(span).fill(Number.parseFloat(source.width) || 0);
    })
    .slice(0, column);
  const total = widths.reduce((sum, width) => sum + width, 0);
  if (total === 0) return undefined;
  const isWhole = widths.length === column && widths.every((width) => width > 0);
  // Margins are part of the document's width, and the table shrinks to its line.
  const scale = isWhole ? docWidth / total : Math.min(1, (docWidth * 0.9) / total);
  return widths.map((width) => (width ? Math.round(width * scale) : undefined));
}
