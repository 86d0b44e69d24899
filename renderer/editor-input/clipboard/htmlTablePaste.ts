import type { MathEditor } from "../../editor-view/editor/MathEditor.tsx";
import { modelFactory } from "../../model/records/modelFactory.ts";
import { modelNeighbours } from "../../model/records/modelNeighbours.ts";
import { modelSerializer } from "../../model/records/modelSerializer.ts";
import { narrowPlaces } from "../../model/records/narrowPlaces.ts";
import { placeRules } from "../../model/records/placeRules.ts";
import type {
  Block,
  BlockStyle,
  EditorModel,
  LineModel,
  TabularBlock,
} from "../../model/records/types.ts";
import { blockStyles } from "../../model/styles/blockStyles.ts";
import { cellSpanNormalizer } from "../../model/tables/cellSpanNormalizer.ts";
import { tabularKeys } from "../../model/tables/tabularKeys.ts";
import { getController } from "../editorContainerController.ts";
import { blockPlaces } from "./blockPlaces.ts";
import { htmlFormat } from "./htmlFormat.ts";
import { isDisplayed, isSecondForm, readFormula } from "./htmlFormulas.ts";
import { officeFormulas } from "./officeFormulas.ts";

const maxRows = 301;
const maxColumns = 50;

/** The tables, headings, lists, formulas and formatted text that a web page, a word processor or a
 * spreadsheet has put on the clipboard, with the text around them. Other text comes as plain text. A
 * table by itself fills the cells of the one that it is pasted into. */
export const htmlTablePaste = {
  /** True when it was pasted; whatever fails leaves the content to the other ways. */
  tryHandle(editor: MathEditor, html: string, plain: string): boolean {
    const cm = editor.getContainerModel();
    const kind = placeRules.placeKind(cm);
    const isMath = kind === "math";
    const takesScripts = isMath || kind === "plain" || blockPlaces.accepts(cm, "\\super-script");
    const isAtCell = !isMath && (cm.isAtTabularCell() || cm.isTabularCellsSelected());
    const takesTables = blockPlaces.accepts(cm, "\\table");
    const source = html || (isAtCell || takesTables ? writeColumns(plain, isAtCell) : "");
    if (!source || !takesScripts) return false;
    try {
      // A document of its own: nothing in it loads or runs.
      const page = new DOMParser().parseFromString(officeFormulas.toMathml(source), "text/html");
      if (!isMath && kind !== "plain") htmlFormat.applySheets(page);
      const { body } = page;
      const cells = isAtCell ? readContent(body, true) : [];
      const areCells = cells.length === 1 && cells[0] instanceof HTMLTableElement;
      const found = areCells ? cells : readContent(body, takesTables);
      const content = isMath || kind === "plain" ? found.map(withoutStyles) : found;
      const tables = content.filter((part) => part instanceof HTMLTableElement);
      const isFormatted = content.some((part) => typeof part === "string" && format.test(part));
      if (tables.length === 0 && !isFormatted) return false;
      const lines = content.flatMap((part) => toLines(part, cm.docWidth));
      if (cm.isOneLine() && lines.length > 1) return false;
      const result = getController(editor).insertLines(
        isMath ? narrowPlaces.fitMath(lines).lines : lines,
        cm,
        areCells,
      );
      if (!result?.editorChangeInfo) return false;
      const message = `Only the first ${maxRows} rows and ${maxColumns} columns are pasted.`;
      editor.handleResult(tables.some(isTooLarge) ? { ...result, message } : result);
      return true;
    } catch (error) {
      console.warn("Pasted HTML: ", error);
      return false;
    }
  },
};

/** The text of a program that knows no HTML, as a table: each line has as many tabs, and they don't
 * just indent it. */
function writeColumns(text: string, takesRow: boolean): string {
  const rows = text.split(/\r?\n/).map((line) => line.split("\t"));
  if (rows.at(-1)?.join("") === "") rows.pop();
  const [{ length } = []] = rows;
  const isGrid = rows.length > (takesRow ? 0 : 1) && rows.every((row) => row.length === length);
  if (!isGrid || length === 1 || rows.every(([first]) => !first)) return "";
  const table = document.createElement("table");
  for (const row of rows) {
    const cells = table.insertRow();
    for (const cell of row) cells.insertCell().textContent = cell;
  }
  return table.outerHTML;
}

type Content = readonly (string | HTMLTableElement)[];

const isTooLarge = ({ rows }: HTMLTableElement) =>
  rows.length > maxRows || [...rows].some(({ cells }) => cells.length > maxColumns);

function toLines(part: string | HTMLTableElement, docWidth: number): readonly LineModel[] {
  return typeof part === "string"
    ? toTextLines(part)
    : [modelFactory.createLineFromBlock(toTabularBlock(part, docWidth))];
}

function toTextLines(text: string): readonly LineModel[] {
  return modelSerializer
    .handlePureText(text, true, true)
    .lines.map(toAligned)
    .map(toListItem)
    .map((line) => ({ ...line, blocks: line.blocks.flatMap(toFormatted) }));
}

/** A line stands where its first formatted words do. */
function toAligned(line: LineModel): LineModel {
  const [, format = "0"] = styled.exec(line.blocks[0]?.text ?? "") ?? [];
  const align = htmlFormat.toAlign(Number.parseInt(format, 16));
  return align ? blockStyles.setLineStyle(line, "align", align) : line;
}

function toListItem(line: LineModel): LineModel {
  const text = line.blocks[0]?.text ?? "";
  const [mark, list = "", level] = item.exec(text) ?? [];
  if (!mark) return line;
  const blocks = [modelFactory.createTextBlock(text.slice(mark.length))];
  const style = { ...line.style, indentIndex: Number(level) || undefined };
  if (list === "H") return blockStyles.setListType({ ...line, blocks, style }, "section", true);
  const type = /ol/i.test(list) ? "order" : "unorder";
  const listed = blockStyles.setListType({ ...line, blocks, style }, type, true);
  const isFirst = list === list.toUpperCase();
  return isFirst ? listed : blockStyles.setLineStyle(listed, "listTypeSkip", true);
}

/** The text with its marked parts as formulas and as raised and lowered blocks. */
function toFormatted(block: Block): readonly Block[] {
  return formatted.test(block.text) ? readFormatted(block.text.split(formatted)) : [block];
}

/** Takes texts and marks up to the end of a script; within one, others may stand. */
function readFormatted(parts: string[]): readonly Block[] {
  const blocks: Block[] = [];
  let style: BlockStyle | undefined;
  for (let part = parts.shift(); part !== undefined && part !== scriptEnd; part = parts.shift()) {
    if (part === raised || part === lowered) {
      const [command, key] =
        part === raised ? ["\\super-script", "tsuperValue"] : ["\\sub-script", "tsubValue"];
      const content = modelFactory.createLineFromBlocks(readFormatted(parts));
      const elements = { [key]: modelFactory.createEditorWith([content]) };
      blocks.push({ ...modelFactory.createComposite(command), elements });
    } else if (part.startsWith(formula)) blocks.push(toFormula(part.slice(1, -1)));
    else if (part.startsWith(styleSign))
      style = htmlFormat.toStyle(Number.parseInt(part.slice(1), 16));
    else if (part) blocks.push(modelFactory.createTextBlock(part, style && { style }));
  }
  return blocks;
}

/** What can't be read stays LaTeX. */
function toFormula(marked: string): Block {
  const latex = marked.replace(displayed, "");
  const lines = modelNeighbours.readFormula(latex);
  if (lines.length === 0) return modelFactory.createTextBlock(latex);
  const elements = { mathValue: modelFactory.createEditorWith(lines) };
  return latex === marked
    ? { ...modelFactory.createComposite("\\inline-math"), elements }
    : { ...modelFactory.createComposite("\\math-container"), elements, displayMode: true };
}

// Text as the page shows it: runs of blanks and line breaks in its source are one blank

const block =
  /^(ADDRESS|ARTICLE|ASIDE|BLOCKQUOTE|CAPTION|D[DLT]|DIV|FIG(CAPTION|URE)|FOOTER|H[1-6R]|HEADER|LI|MAIN|NAV|OL|P|PRE|SECTION|TABLE|TR|UL)$/;
const hidden = /^(NOSCRIPT|SCRIPT|STYLE|TEMPLATE|TITLE)$/;
/** Signs that no text needs, for the edge of a paragraph, a table, and a blank that stays. */
const [edge, tableMark, firmBlank] = ["\u2029", "\ufffc", "\u2028"];
/** Signs around raised and lowered text. Those of right-to-left scripts would turn the line. */
const [raised, lowered, scriptEnd] = ["\ufff9", "\ufffa", "\ufffb"];
/** Around the LaTeX of a formula. */
const formula = "\ufff7";
const formatted = /([\ufff9-\ufffb]|\ufff7[^\ufff7]*\ufff7|\ufff5[\da-f]{2})/;
/** With two digits of `htmlFormat` behind it, before and behind formatted words. */
const styleSign = "\ufff5";
const styled = /\ufff5([\da-f]{2})/;
const wordsOfLine = /[^ \n\u2028\u00a0](?:[^\n]*[^ \n\u2028\u00a0])?/g;
/** Behind the first of them, where the formula has a line of its own. */
const displayed = "\ufff6";
/** Before an item of a list and a heading: the list's element and the level; small before the other
 * lines of an item. */
const item = /^\ufff8(OL|UL|H)(\d)/i;
const innerLine = /[\n\u2029][ \u2029]*(?=[^ \n\u2029\ufff8\ufffc])/g;
const format = /[\ufff5\ufff7-\ufffb]/;

/** The texts and tables of a fragment in turn. A single cell is text, as a number that was copied
 * from a spreadsheet, and so is a table inside another one. */
function readContent(body: HTMLElement, takesTables: boolean): Content {
  const tables: HTMLTableElement[] = [];
  const texts = toRawText(body, takesTables ? tables : undefined).split(tableMark);
  return texts
    .flatMap((text, index) => [tidy(text), tables[index] ?? ""])
    .filter((part) => part !== "");
}

function toRawText(node: Node, tables?: HTMLTableElement[]): string {
  if (node instanceof Text) {
    const data = node.data.replace(/[\ufff5-\ufffb]/g, "");
    const text = htmlFormat.keepsBlanks(node.parentElement)
      ? data.replace(/[ \u2029\ufffc]/g, firmBlank)
      : data.replace(/[ \t\r\n\f\u2028\u2029\ufffc]+/g, " ");
    const style = htmlFormat.read(node.parentElement).toString(16).padStart(2, "0");
    const toStyled = (words: string) => `${styleSign}${style}${words}${styleSign}00`;
    return style === "00" ? text : text.replace(wordsOfLine, toStyled);
  }
  if (!(node instanceof Element) || hidden.test(node.tagName) || isSecondForm(node)) return "";
  if (officeBullet.test(node.getAttribute("style") ?? "")) return "";
  if (node.tagName === "BR") return "\n";
  const latex = readFormula(node);
  if (latex && isDisplayed(node)) return edge + formula + displayed + latex + formula + edge;
  if (latex) return formula + latex + formula;
  if (tables && node instanceof HTMLTableElement && countCells(node) > 1) {
    tables.push(node);
    return tableMark;
  }
  const text = [...node.childNodes].map((child) => toRawText(child, tables)).join("");
  if (node instanceof HTMLTableCellElement) return `${text} `;
  if (tables && /^H[1-6]$/.test(node.tagName)) return edge + toHeading(node, text) + edge;
  if (tables && node.matches(items)) return edge + toItem(getItemMark(node), text) + edge;
  if (block.test(node.tagName)) return edge + text + edge;
  const mark = getScriptMark(node);
  // A script is a part of one line.
  if (!mark || !text.trim() || /[\n\u2029\ufffc]/.test(text)) return text;
  return mark + text + scriptEnd;
}

/** Its further lines have no number of their own. */
const toItem = (mark: string, text: string): string =>
  mark + text.trimStart().replace(innerLine, (start) => start + mark.toLowerCase());

/** One line; none of its own where it is all that was copied, which is a piece of text. */
function toHeading({ ownerDocument, tagName, textContent }: Element, text: string): string {
  if (ownerDocument.body.textContent.trim() === textContent.trim()) return text;
  const words = text.replace(/[ \n\u2029]+/g, " ").trim();
  return words && `\ufff8H${Math.min(3, Number(tagName[1])) - 1}${words}`;
}

/** Some word processors write paragraphs with a bullet or number as text, for others to leave out. */
const items = "li, p[style*='mso-list:']";
const officeLevel = /mso-list:\s*\S+\s+level(\d)/;
const officeBullet = /mso-list:\s*ignore/i;

/** None for an item alone, which is a piece of text. */
function getItemMark(node: Element): string {
  if (node.ownerDocument.querySelectorAll(items).length === 1) return "";
  const [, level] = officeLevel.exec(node.getAttribute("style") ?? "") ?? [];
  if (level) {
    const bullet = node.querySelector("[style*='mso-list:Ignore']")?.textContent ?? "";
    return `\ufff8${/[\p{L}\p{N}]\s*[.)]/u.test(bullet) ? "OL" : "UL"}${Number(level) - 1}`;
  }
  const list = node.closest("ol, ul");
  return `\ufff8${list?.tagName ?? "UL"}${Math.min(9, getListLevel(list))}`;
}

function getListLevel(list: Element | null): number {
  const around = list?.parentElement?.closest("ol, ul");
  return around ? getListLevel(around) + 1 : 0;
}

/** Some word processors write a style in place of the element. */
function getScriptMark(node: Element): string | undefined {
  const align = node instanceof HTMLElement ? node.style.verticalAlign : "";
  if (node.tagName === "SUP" || align === "super") return raised;
  return node.tagName === "SUB" || align === "sub" ? lowered : undefined;
}

const countCells = ({ rows }: HTMLTableElement) =>
  [...rows].reduce((count, { cells }) => count + cells.length, 0);

/** The line break that ends a paragraph begins no line. */
function tidy(raw: string): string {
  const text = raw
    .replace(/ *([\n\u2029]) */g, "$1")
    .replace(/ {2,}/g, " ")
    .replace(/\n?\u2029+/g, "\n")
    // Word processors keep an empty paragraph open with a blank.
    .replace(/^\u00a0+$/gm, "")
    .replace(/^[ \n]+|[ \n]+$/g, "")
    .replaceAll(firmBlank, " ");
  return text.trim() && text;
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
      cells.set(keyOf(row, start), {
        ...toEditor(tidy(toRawText(source))),
        ...(colSpan > 1 && { colSpan }),
        ...(rowSpan > 1 && { rowSpan }),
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
  const caption = table.caption && tidy(toRawText(table.caption));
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
  text ? modelFactory.createEditorWith(toTextLines(text)) : modelFactory.createEmptyEditor();

const withoutStyles = (part: Content[number]) =>
  typeof part === "string" ? part.replace(/\ufff5[\da-f]{2}/g, "") : part;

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
