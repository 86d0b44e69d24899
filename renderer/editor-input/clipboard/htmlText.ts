import { turnToScript } from "../../model/edit/rtlDetector.ts";
import { LineNumberingTracker } from "../../model/numbering/LineNumberingTracker.ts";
import { modelFactory } from "../../model/records/modelFactory.ts";
import { modelNeighbours } from "../../model/records/modelNeighbours.ts";
import { modelSerializer } from "../../model/records/modelSerializer.ts";
import { safeLinkAddress } from "../../model/records/safeLinkAddress.ts";
import type { Block, BlockStyle, LineModel } from "../../model/records/types.ts";
import { blockStyles } from "../../model/styles/blockStyles.ts";
import { listBullets } from "../../model/styles/listBullets.ts";
import { type HtmlFormat, htmlFormat } from "./htmlFormat.ts";
import { isDisplayed, isSecondForm, readFormula, writeOverlined } from "./htmlFormulas.ts";
import { htmlPictures } from "./htmlPictures.ts";

interface Taken {
  readonly takesLists?: boolean;
  /** Takes those that are found. Where no table can stand there are no headings either. */
  readonly tables?: HTMLTableElement[];
}

/**
 * The text of pasted HTML, with signs in it for what isn't text: that keeps runs of blanks and the ends
 * of paragraphs simple, whatever elements they are in. `toLines` makes blocks and lines of the signs.
 */
export const htmlText = {
  /** The texts and tables of a fragment in turn. A single cell is text, as a number that was copied
   * from a spreadsheet, and so is a table inside another one. */
  readContent(body: HTMLElement, takesTables: boolean): readonly (string | HTMLTableElement)[] {
    const tables: HTMLTableElement[] = [];
    const texts = toRawText(body, takesTables ? { tables, takesLists: true } : {}).split(tableMark);
    const content = texts
      .flatMap((text, index) => [tidy(text), tables[index] ?? ""])
      .filter((part) => part !== "");
    const [only] = content;
    return content.length === 1 && typeof only === "string" ? [toPiece(only)] : content;
  },

  read: (node: Node, takesLists: boolean): string => tidy(toRawText(node, { takesLists })),

  /** Whether plain text would lose something. */
  isFormatted: (text: string): boolean => /[\ufff3\ufff5\ufff7-\ufffb]/.test(text),
  withoutStyles: (text: string): string => text.replace(/([\ufff3\ufff5])[^\ufff3\ufff5]*\1/g, ""),

  toLines: (text: string): readonly LineModel[] =>
    countItems(
      modelSerializer.handlePureText(text, true, false).lines.map(toAligned).map(toListItem),
    )
      .map((line) => ({ ...line, blocks: line.blocks.flatMap(toFormatted) }))
      .map(turnToScript),
};

/** One line alone belongs to the line that it is pasted into. */
function toPiece(text: string): string {
  if (text.includes("\n")) return text;
  const words = text
    .replace(/^\ufff8[HQ]\d/, "")
    .replace(/\ufff5([^\ufff5]*)\ufff5/g, (_, format) => {
      const { align: _side, ...style } = readFormat(format);
      return writeFormat(style);
    });
  return /\ufff5\{|\ufff3/.test(words) ? words : htmlText.withoutStyles(words);
}

/** A line stands where its first formatted words do. */
function toAligned(line: LineModel): LineModel {
  const [, format] = styled.exec(line.blocks[0]?.text ?? "") ?? [];
  const { align } = readFormat(format);
  return align ? blockStyles.setLineStyle(line, "align", align) : line;
}

function toListItem(line: LineModel): LineModel {
  const text = line.blocks[0]?.text ?? "";
  const [mark, list = "", level, marker, start] = item.exec(text) ?? [];
  if (!mark) return line;
  const blocks = [modelFactory.createTextBlock(text.slice(mark.length))];
  const style = { ...line.style, indentIndex: Number(level) || undefined };
  if (/q/i.test(list)) return { ...line, blocks, style };
  if (list === "H") return blockStyles.setListType({ ...line, blocks, style }, "section", true);
  const order = marker ? listBullets.numberWith(marker, Number(level)) : "order";
  const type = /ol/i.test(list) ? order : "unorder";
  const listed = blockStyles.setListType({ ...line, blocks, style }, type, true);
  if (start) return blockStyles.setLineStyle(listed, "listItemResetIndex", Number(start) - 1);
  const isFirst = list === list.toUpperCase();
  return isFirst ? listed : blockStyles.setLineStyle(listed, "listTypeSkip", true);
}

/** The document counts the items itself. Only where it would come to another number one is given. */
function countItems(lines: readonly LineModel[]): readonly LineModel[] {
  const tracker = new LineNumberingTracker();
  return lines.map((line) => {
    const count = line.style?.listItemResetIndex;
    const uncounted = blockStyles.setLineStyle(line, "listItemResetIndex", undefined);
    const { indentCounters, indentIndex = 0 } = tracker.next(uncounted);
    if (count === undefined || count === indentCounters?.[indentIndex]) return uncounted;
    // A further line of the item tells the tracker without counting again.
    tracker.next(blockStyles.setLineStyle(line, "listTypeSkip", true));
    return line;
  });
}

/** The text with its marked parts as formulas and as raised and lowered blocks. */
function toFormatted(block: Block): readonly Block[] {
  const [, alone] = onlyPicture.exec(block.text) ?? [];
  if (alone) return [htmlPictures.toBlock(alone, "\\image-container")];
  return formatted.test(block.text) ? readFormatted(block.text.split(formatted)) : [block];
}

/** Takes texts and marks up to the end of a script; within one, others may stand. */
function readFormatted(parts: string[]): readonly Block[] {
  const blocks: Block[] = [];
  let look: BlockStyle | undefined;
  let hyperLink: string | undefined;
  for (let part = parts.shift(); part !== undefined && part !== scriptEnd; part = parts.shift()) {
    if (part === raised || part === lowered) {
      const [command, key] =
        part === raised ? ["\\super-script", "tsuperValue"] : ["\\sub-script", "tsubValue"];
      const content = modelFactory.createLineFromBlocks(readFormatted(parts));
      const elements = { [key]: modelFactory.createEditorWith([content]) };
      blocks.push({ ...modelFactory.createComposite(command), elements });
    } else if (part.startsWith(formula)) blocks.push(toFormula(part.slice(1, -1)));
    else if (part.startsWith(styleSign)) {
      const { align: _side, ...style } = readFormat(part.slice(1, -1));
      look = Object.keys(style).length > 0 ? style : undefined;
    } else if (part.startsWith(linkSign)) hyperLink = part.slice(1, -1) || undefined;
    else if (part) {
      const style = hyperLink ? { ...look, hyperLink } : look;
      const [before, blank] = blocks.slice(-2);
      // Words are marked without the blanks around them.
      if (hyperLink && blank?.text === " " && before?.style?.hyperLink === hyperLink)
        blocks.splice(-1, 1, { ...blank, style: { hyperLink } });
      blocks.push(modelFactory.createTextBlock(part, style && { style }));
    }
  }
  return blocks;
}

/** What can't be read stays LaTeX. */
function toFormula(marked: string): Block {
  if (marked.startsWith(picture)) return htmlPictures.toBlock(marked.slice(1), "\\inline-image");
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
/** Signs around raised and lowered text. */
const [raised, lowered, scriptEnd] = ["\ufff9", "\ufffa", "\ufffb"];
/** Around the LaTeX of a formula, and around a picture, which the other sign begins. */
const [formula, picture] = ["\ufff7", "\ufff4"];
const formatted =
  /([\ufff9-\ufffb]|\ufff7[^\ufff7]*\ufff7|\ufff5[^\ufff5]*\ufff5|\ufff3[^\ufff3]*\ufff3)/;
const onlyPicture = /^\s*\ufff7\ufff4([^\ufff7]*)\ufff7\s*$/;
/** Around the format before formatted words, and around nothing behind them. */
const styleSign = "\ufff5";
const styled = /\ufff5([^\ufff5]*)\ufff5/;
const readFormat = (text: string | undefined): HtmlFormat => (text ? JSON.parse(text) : {});
const writeFormat = (format: HtmlFormat) =>
  styleSign + JSON.stringify(format).replace("{}", "") + styleSign;
const noFormat = writeFormat({});
/** Around the address before linked words, and around nothing behind them. */
const linkSign = "\ufff3";
const wordsOfLine = /[^ \n\u2028\u00a0](?:[^\n]*[^ \n\u2028\u00a0])?/g;
/** Behind the first of them, where the formula has a line of its own. */
const displayed = "\ufff6";
/** Before an item of a list, a heading and a quotation: its element, small before the other lines of an
 * item, and the level; for an item also the marker of its numbers, and its number. */
const item = /^\ufff8(OL|UL|H|Q)(\d)(?:\ufff8([^\ufff8]*)\ufff8(\d*)\ufff8)?/i;
const innerLine = /[\n\u2029][ \u2029]*(?=[^ \n\u2029\ufff8\ufffc])/g;

function toRawText(node: Node, taken: Taken): string {
  const { takesLists, tables } = taken;
  if (node instanceof Text) {
    const data = node.data.replace(/[\ufff3-\ufffb]/g, "");
    const text = htmlFormat.keepsBlanks(node.parentElement)
      ? data.replace(/[ \u2029\ufffc]/g, firmBlank)
      : data.replace(/[ \t\r\n\f\u2028\u2029\ufffc]+/g, " ");
    if (htmlFormat.isOverlined(node.parentElement) && !isProse(text))
      return text.replace(wordsOfLine, (words) => formula + writeOverlined(words) + formula);
    const style = writeFormat(htmlFormat.read(node.parentElement));
    const isStyled = style !== noFormat;
    const link = readLink(node);
    const toMarked = (words: string) => {
      const styledWords = isStyled ? style + words + noFormat : words;
      return link ? linkSign + link + linkSign + styledWords + linkSign + linkSign : styledWords;
    };
    return isStyled || link ? text.replace(wordsOfLine, toMarked) : text;
  }
  if (!(node instanceof Element) || hidden.test(node.tagName) || isSecondForm(node)) return "";
  if (node.tagName === "BR") return "\n";
  const latex = readFormula(node);
  if (latex && isDisplayed(node)) return edge + formula + displayed + latex + formula + edge;
  if (latex) return formula + latex + formula;
  if (node instanceof HTMLImageElement)
    return formula + picture + htmlPictures.read(node) + formula;
  if (tables && node instanceof HTMLTableElement && countCells(node) > 1) {
    tables.push(node);
    return tableMark;
  }
  const text = [...node.childNodes].map((child) => toRawText(child, taken)).join("");
  if (node instanceof HTMLTableCellElement) return `${text} `;
  if (tables && /^H[1-6]$/.test(node.tagName)) return edge + toHeading(node, text) + edge;
  if (takesLists && node.tagName === "LI") return edge + toItem(node, text) + edge;
  if (takesLists && node.tagName === "BLOCKQUOTE") return edge + toQuotation(node, text) + edge;
  if (block.test(node.tagName)) return edge + text + edge;
  const mark = getScriptMark(node);
  // A script is a part of one line.
  if (!mark || !text.trim() || /[\n\u2029\ufffc]/.test(text)) return text;
  return mark + text + scriptEnd;
}

/** A line above words is decoration. Above others it means something, such as another direction in a
 * crystal or a number that goes on without end. */
const isProse = (text: string): boolean => /\p{Ll}{3}/u.test(text);

/** An address within the page that was copied leads nowhere from here. */
function readLink({ parentElement }: Text): string | undefined {
  const address = parentElement?.closest("a[href]")?.getAttribute("href")?.trim() ?? "";
  return /^(https?:\/\/|mailto:)/i.test(address) ? safeLinkAddress(address) : undefined;
}

/** Its further lines have no number of their own. */
function toItem(node: Element, text: string): string {
  const content = text.trimStart();
  if (isPiece(node)) return content;
  const list = node.closest<HTMLElement>("ol, ul");
  const name = list?.tagName === "OL" ? "OL" : "UL";
  const level = Math.min(9, getListLevel(list));
  const marker = name === "OL" ? readMarker(node as HTMLElement, list as HTMLElement) : "";
  const write = (kind: string, number: number | undefined) =>
    `\ufff8${kind}${level}\ufff8${marker}\ufff8${number ?? ""}\ufff8`;
  const below = write(name.toLowerCase(), undefined);
  // Its text begins with what it has for a mark.
  const isUnmarked = list?.getAttribute("type") === "none";
  const mark = isUnmarked ? below : write(name, getNumber(node));
  return mark + content.replace(innerLine, (before) => before + below);
}

/** An item alone is one. */
const isPiece = ({ ownerDocument: { body }, textContent }: Element): boolean =>
  body.querySelectorAll("li").length === 1 && body.textContent.trim() === textContent.trim();

function getNumber(node: Element): number | undefined {
  const list = node.parentElement;
  if (!(list instanceof HTMLOListElement)) return undefined;
  const items = [...list.children].filter((item) => item instanceof HTMLLIElement);
  const index = items.indexOf(node as HTMLLIElement);
  const given = items.findLastIndex((item, at) => at <= index && item.value !== 0);
  const number = given < 0 ? list.start + index : (items[given]?.value ?? 0) + index - given;
  return number > 0 ? number : undefined;
}

/** Lists, headings and tables in it stay what they are. */
const toQuotation = (node: Element, text: string): string =>
  (edge + text).replace(innerLine, `$&\ufff8Q${Math.min(9, countQuotations(node))}`);

function countQuotations(node: Element): number {
  const around = node.parentElement?.closest("blockquote");
  return around ? countQuotations(around) + 1 : 1;
}

/** One line. */
function toHeading({ tagName }: Element, text: string): string {
  const words = text.replace(/[ \n\u2029]+/g, " ").trim();
  return words && `\ufff8H${Math.min(3, Number(tagName[1])) - 1}${words}`;
}

const numberStyles: Readonly<Record<string, string>> = {
  decimal: "1",
  "lower-alpha": "a",
  "lower-latin": "a",
  "lower-roman": "i",
  "upper-alpha": "A",
  "upper-latin": "A",
  "upper-roman": "I",
};

/** Nothing where the list doesn't say it. */
function readMarker(node: HTMLElement, list: HTMLElement): string {
  const style = node.style.listStyleType || list.style.listStyleType;
  const kind = (style ? numberStyles[style] : list.getAttribute("type")) ?? "";
  const marker = kind.length === 1 ? `${kind}.` : kind;
  return listBullets.isOrderListType([marker], 0) ? marker : "";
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
