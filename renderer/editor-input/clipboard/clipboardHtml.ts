/*
 * Writes copied lines as HTML that carries the editor's own JSON in an attribute of the outer
 * element, and gets that JSON back from pasted HTML. The visible content is built from lines down
 * to words: lines become headings, paragraphs or nested lists, blocks become formatted words or
 * tables, and table cells and scripts go through the same word writer again. What has no element
 * of its own is turned into text by the function that the caller passes in. All text has to pass
 * the escaping at the end of the file before it is joined into markup.
 */
import { LineNumberingTracker } from "../../model/numbering/LineNumberingTracker.ts";
import { blockKinds } from "../../model/records/blockKinds.ts";
import { blockUtils } from "../../model/records/blockUtils.ts";
import { modelFactory } from "../../model/records/modelFactory.ts";
import { writePlainFormulas } from "../../model/records/plainFormulas.ts";
import { safeLinkAddress } from "../../model/records/safeLinkAddress.ts";
import type {
  Block,
  CompositeBlock,
  EditorModel,
  LineModel,
  TabularBlock,
} from "../../model/records/types.ts";
import { blockStyles } from "../../model/styles/blockStyles.ts";
import { colorUtils } from "../../model/styles/colorUtils.ts";
import { listBullets } from "../../model/styles/listBullets.ts";
import type { TableCellStyle } from "../../model/tables/tableBlock.ts";
import { tabularKeys } from "../../model/tables/tabularKeys.ts";

const attribute = "data-tolvane";

type ToText = (lines: readonly LineModel[]) => string;

/** Our own format inside HTML. On Linux that reaches the next window, and other programs read the
 * words and the tables in it. */
export const clipboardHtml = {
  /** @param toText for what HTML has no element for, and for lines of a formula */
  write(json: string, lines: readonly LineModel[], toText: ToText, isFormula: boolean): string {
    const content = isFormula ? `<p>${toHtml(toText(lines))}</p>` : writeLines(lines, toText);
    // The attribute stands in single quotes, so the many double quotes of JSON can stay as they
    // are, while single quotes must be escaped.
    return `<div ${attribute}='${escapeHtml(json)}'>${content}</div>`;
  },

  read(html: string): string | undefined {
    // A cheap test that spares parsing for HTML from elsewhere.
    if (!html.includes(attribute)) return undefined;
    const { body } = parse(html);
    // The parser has already decoded the entities, so the JSON comes back as it was before
    // escaping.
    return body.querySelector(`[${attribute}]`)?.getAttribute(attribute) ?? undefined;
  },

  /** Whether there are words beside what a picture shows. */
  hasText: (html: string): boolean => html !== "" && parse(html).body.textContent.trim() !== "",
};

/**
 * The name is the element to write, and the key tells under which entry of the block its content
 * lies.
 */
const scripts: Readonly<Record<string, { readonly name: string; readonly key: string }>> = {
  "\\super-script": { name: "sup", key: "tsuperValue" },
  "\\sub-script": { name: "sub", key: "tsubValue" },
};

const isTable = (block: Block) => blockKinds.isTable(block) || blockKinds.isLatexTable(block);

function writeLines(lines: readonly LineModel[], toText: ToText): string {
  const parts: string[] = [];
  // Keeps count from line to line, so it has to be given every line in order, including those that
  // are no items.
  const tracker = new LineNumberingTracker();
  /** The open lists, from the outside in. */
  const lists: string[] = [];
  const endLists = (count: number) => {
    // Each open list has an open item, so both are closed together. With two lists open and a
    // count of 1, only the inner one ends.
    while (lists.length > count) parts.push(`</li></${lists.pop()}>`);
  };
  for (const line of lines) {
    const { indentIndex: level = 0 } = tracker.next(line);
    const { listItemResetIndex: start, listType, listTypeSkip } = line.style ?? {};
    // A part of one item or heading is a piece of text.
    const isPiece = lines.length === 1;
    // Levels count from 0, so a heading of the top level becomes h1.
    const isHeading = listType === "section" && !isPiece;
    const content = writeLine(line, toText, isHeading ? `h${level + 1}` : "p");
    if (!blockStyles.isItem(line) || isPiece) {
      endLists(0);
      parts.push(content);
      continue;
    }
    // An item that skips its number stays inside the item before it, as a further paragraph. Lists
    // deeper than its level are closed first.
    if (listTypeSkip && lists.length > level) {
      endLists(level + 1);
      parts.push(content);
      continue;
    }
    const isOrdered = listBullets.isOrderListType(listType, level);
    const name = isOrdered ? "ol" : "ul";
    // A list of the same kind at this level stays open. One of the other kind is closed too, so a
    // numbered item after a bulleted one at the same level starts a new list.
    endLists(lists[level] === name ? level + 1 : level);
    // In a list that goes on, the previous item ends here. For a new list it stays open, because
    // the deeper list belongs inside it.
    if (lists.length > level) parts.push("</li>");
    else {
      // Takes the numbering type from the first matching sign of the item's label, so a label such
      // as "(a)" gives "a".
      const [kind] = /[1ai]/i.exec(listBullets.getItemText(listType, level, undefined)) ?? [];
      parts.push(isOrdered ? `<ol type="${kind}">` : "<ul>");
      lists.push(name);
    }
    // The text of an item is no paragraph, which would have space around it.
    const text = content.replace(/^<p>(.*?)<\/p>/, "$1");
    // The stored index counts from 0 and HTML from 1, so 4 is written as 5.
    parts.push(start === undefined ? "<li>" : `<li value="${start + 1}">`, text);
  }
  endLists(0);
  return parts.join("");
}

/** Nothing stands beside a table. */
function writeLine({ blocks }: LineModel, toText: ToText, element: string): string {
  const parts: string[] = [];
  let words = "";
  const endWords = () => {
    // A line without any block still gives an element with a break, so blank lines survive. After
    // a table, nothing is added when no words follow.
    if (words || parts.length === 0) parts.push(`<${element}>${words || "<br>"}</${element}>`);
    words = "";
  };
  for (const block of blocks) {
    if (isTable(block)) {
      // Words before the table are closed first, and a table at the start of the line gets no
      // empty paragraph ahead of it.
      if (words) endWords();
      parts.push(toTable(block as TabularBlock, toText));
    } else words += writeWord(block, toText);
  }
  endWords();
  return parts.join("");
}

/** With the elements that say its format. */
function writeWord(block: Block, toText: ToText): string {
  const { hyperLink, isBold, isItalic, textDecoration } = block.style ?? {};
  const script = block.type === "composite" ? scripts[block.text] : undefined;
  const names = [
    script?.name,
    textDecoration === "underline" && "u",
    textDecoration === "line-through" && "s",
    isItalic && "i",
    isBold && "b",
  ].filter((name) => typeof name === "string");
  // Each name wraps what is there so far, so the first ends up innermost: underlined bold text has
  // u inside b, and a script element lies inside both.
  const words = names.reduce(
    (inner, name) => `<${name}>${inner}</${name}>`,
    script
      ? writeEditor((block as CompositeBlock).elements[script.key], toText)
      : toHtml(
          blockUtils.isTextBlock(block)
            ? block.text
            : toText([modelFactory.createLineFromBlock(block)]),
        ),
  );
  // Without an address that passes this check, only the words are written.
  const address = safeLinkAddress(hyperLink);
  return address ? `<a href='${escapeHtml(address)}'>${words}</a>` : words;
}

const writeEditor = (editor: EditorModel | undefined, toText: ToText): string =>
  (editor?.lines ?? [])
    .map(({ blocks }) => blocks.map((block) => writeWord(block, toText)).join(""))
    .join("<br>");

/** A merged cell stands for those that it hides. */
function toTable({ column, elements, row }: TabularBlock, toText: ToText): string {
  const toCell = (editor: EditorModel | undefined) => {
    const { colSpan, hidden, rowSpan } = editor ?? {};
    // A hidden cell writes nothing, since the spans of the merged cell already cover its place. An
    // editor that is missing still gives an empty cell, which keeps the columns aligned.
    if (hidden) return "";
    const spans = `${colSpan ? ` colspan="${colSpan}"` : ""}${rowSpan ? ` rowspan="${rowSpan}"` : ""}`;
    return `<td${spans}${writeGround(editor)}>${writeEditor(editor && writePlainFormulas(editor), toText)}</td>`;
  };
  const rows = Array.from({ length: row }, (_row, rowIndex) => {
    const cells = Array.from({ length: column }, (_cell, index) =>
      toCell(elements[tabularKeys.getKeyFromRowCol(rowIndex, index)]),
    );
    return `<tr>${cells.join("")}</tr>`;
  });
  const caption = elements.caption && `<caption>${writeEditor(elements.caption, toText)}</caption>`;
  return `<table>${caption ?? ""}${rows.join("")}</table>`;
}

/** Where the black words of other programs can be read on it. */
function writeGround(editor: EditorModel | undefined): string {
  const { backgroundColor } = (editor?.style ?? {}) as TableCellStyle;
  // A ground with a brightness below 128 is left out, as dark text would be hard to read on it.
  if (!backgroundColor || colorUtils.getBrightness(backgroundColor) < 128) return "";
  const { color = "" } = colorUtils.getHtmlColorWithOpacity(backgroundColor);
  return ` style='background-color:${escapeHtml(color)}'`;
}

/** A document of its own: nothing in it loads or runs. */
const parse = (html: string) => new DOMParser().parseFromString(html, "text/html");

/**
 * Double quotes aren't escaped, so any attribute that holds text from the document must be written
 * in single quotes.
 */
const entities: Readonly<Record<string, string>> = { "&": "&amp;", "<": "&lt;", "'": "&#39;" };
/**
 * Replaces in a single pass, so the ampersands of inserted entities aren't escaped a second time.
 */
const escapeHtml = (text: string) => text.replace(/[&<']/g, (sign) => entities[sign] as string);
/**
 * Escaping comes first, or the breaks put in for line ends would be escaped as well.
 */
const toHtml = (text: string) => escapeHtml(text).replaceAll("\n", "<br>");
