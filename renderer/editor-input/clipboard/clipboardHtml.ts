import { LineNumberingTracker } from "../../model/numbering/LineNumberingTracker.ts";
import { blockKinds } from "../../model/records/blockKinds.ts";
import type { Block, EditorModel, LineModel, TabularBlock } from "../../model/records/types.ts";
import { blockStyles } from "../../model/styles/blockStyles.ts";
import { listBullets } from "../../model/styles/listBullets.ts";
import { tabularKeys } from "../../model/tables/tabularKeys.ts";

const attribute = "data-tolvane";

type ToText = (lines: readonly LineModel[]) => string;

/** Our own format inside HTML. On Linux that reaches the next window, and other programs read the
 * words and the tables in it. */
export const clipboardHtml = {
  write: (json: string, lines: readonly LineModel[], toText: ToText): string =>
    `<div ${attribute}='${escapeHtml(json)}'>${writeLines(lines, toText)}</div>`,

  read(html: string): string | undefined {
    if (!html.includes(attribute)) return undefined;
    const { body } = parse(html);
    return body.querySelector(`[${attribute}]`)?.getAttribute(attribute) ?? undefined;
  },

  /** Whether there are words beside what a picture shows. */
  hasText: (html: string): boolean => html !== "" && parse(html).body.textContent.trim() !== "",
};

const isTable = (block: Block) => blockKinds.isTable(block) || blockKinds.isLatexTable(block);

function writeLines(lines: readonly LineModel[], toText: ToText): string {
  const parts: string[] = [];
  const tracker = new LineNumberingTracker();
  /** The open lists, from the outside in. */
  const lists: string[] = [];
  let others: LineModel[] = [];
  const endOthers = () => {
    parts.push(writeParagraphs(others, toText));
    others = [];
  };
  const endLists = (count: number) => {
    while (lists.length > count) parts.push(`</li></${lists.pop()}>`);
  };
  for (const line of lines) {
    const { indentIndex: level = 0 } = tracker.next(line);
    // A part of one item is a piece of text.
    if (!blockStyles.isItem(line) || lines.length === 1) {
      endLists(0);
      others.push(line);
      continue;
    }
    endOthers();
    const { listItemResetIndex: start, listType, listTypeSkip } = line.style ?? {};
    const content = writeParagraphs([line], toText);
    if (listTypeSkip && lists.length > level) {
      endLists(level + 1);
      parts.push(content);
      continue;
    }
    const isOrdered = listBullets.isOrderListType(listType, level);
    const name = isOrdered ? "ol" : "ul";
    endLists(lists[level] === name ? level + 1 : level);
    if (lists.length > level) parts.push("</li>");
    else {
      const [kind] = /[1ai]/i.exec(listBullets.getItemText(listType, level, undefined)) ?? [];
      parts.push(isOrdered ? `<ol type="${kind}">` : "<ul>");
      lists.push(name);
    }
    // The text of an item is no paragraph, which would have space around it.
    const text = content.replace(/^<p>(.*?)<\/p>/, "$1");
    parts.push(start === undefined ? "<li>" : `<li value="${start + 1}">`, text);
  }
  endOthers();
  endLists(0);
  return parts.join("");
}

function writeParagraphs(lines: readonly LineModel[], toText: ToText): string {
  const parts: string[] = [];
  let paragraphs: LineModel[] = [];
  const endParagraphs = () => {
    if (paragraphs.length === 0) return;
    const texts = toText(paragraphs).split("\n");
    parts.push(...texts.map((text) => `<p>${escapeHtml(text) || "<br>"}</p>`));
    paragraphs = [];
  };
  for (const line of lines) {
    let from = 0;
    for (const [index, block] of line.blocks.entries()) {
      if (!isTable(block)) continue;
      if (index > from) paragraphs.push({ ...line, blocks: line.blocks.slice(from, index) });
      endParagraphs();
      parts.push(toTable(block as TabularBlock, toText));
      from = index + 1;
    }
    if (from === 0) paragraphs.push(line);
    else if (from < line.blocks.length)
      paragraphs.push({ ...line, blocks: line.blocks.slice(from) });
  }
  endParagraphs();
  return parts.join("");
}

/** A merged cell stands for those that it hides. */
function toTable({ column, elements, row }: TabularBlock, toText: ToText): string {
  const toContent = (editor: EditorModel | undefined) =>
    escapeHtml(toText(editor?.lines ?? [])).replaceAll("\n", "<br>");
  const toCell = (editor: EditorModel | undefined) => {
    const { colSpan, hidden, rowSpan } = editor ?? {};
    if (hidden) return "";
    const spans = `${colSpan ? ` colspan="${colSpan}"` : ""}${rowSpan ? ` rowspan="${rowSpan}"` : ""}`;
    return `<td${spans}>${toContent(editor)}</td>`;
  };
  const rows = Array.from({ length: row }, (_row, rowIndex) => {
    const cells = Array.from({ length: column }, (_cell, index) =>
      toCell(elements[tabularKeys.getKeyFromRowCol(rowIndex, index)]),
    );
    return `<tr>${cells.join("")}</tr>`;
  });
  const caption = elements.caption && `<caption>${toContent(elements.caption)}</caption>`;
  return `<table>${caption ?? ""}${rows.join("")}</table>`;
}

/** A document of its own: nothing in it loads or runs. */
const parse = (html: string) => new DOMParser().parseFromString(html, "text/html");

const entities: Readonly<Record<string, string>> = { "&": "&amp;", "<": "&lt;", "'": "&#39;" };
const escapeHtml = (text: string) => text.replace(/[&<']/g, (sign) => entities[sign] as string);
