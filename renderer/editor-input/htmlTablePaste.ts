/*
 * Turns the first suitable table in pasted HTML into a table block and inserts it at the caret.
 * The HTML is parsed into a separate document, searched near its top for a table, read into plain
 * text cell by cell, and handed to the controller as a finished block. The answer tells the caller
 * whether the paste is done; with false, nothing has been passed to the editor.
 */
import type { MathEditor } from "../editor-view/MathEditor.tsx";
import { modelFactory } from "../model/modelFactory.ts";
import { modelSerializer } from "../model/modelSerializer.ts";
import { tabularKeys } from "../model/tabularKeys.ts";
import type { EditorModel, TabularBlock } from "../model/types.ts";
import { blockPlaces } from "./blockPlaces.ts";
import { getController } from "./editorContainerController.ts";

/**
 * Rows and columns beyond these limits are dropped, and the rest is still pasted.
 */
const maxRows = 301;
const maxColumns = 50;

/** Makes a table of one that a web page or a spreadsheet has put on the clipboard. */
export const htmlTablePaste = {
  /** True when the table was pasted; whatever fails leaves the content to the other ways. */
  tryHandle(editor: MathEditor, html: string): boolean {
    const cm = editor.getContainerModel();
    // Asked before parsing, so that a place that takes no table costs no work.
    if (!html || !blockPlaces.accepts(cm, "\\table")) return false;
    try {
      // A document of its own: nothing in it loads or runs.
      const table = findTable(new DOMParser().parseFromString(html, "text/html").body);
      if (!table) return false;
      const result = getController(editor).insertBlock(toTabularBlock(table), cm);
      // Without change information nothing was inserted, so another way of pasting may still try.
      if (!result.editorChangeInfo) return false;
      editor.handleResult(result);
      return true;
    } catch (error) {
      console.warn("Pasted table: ", error);
      return false;
    }
  },
};

/**
 * Looks at three levels: children of the body, then for each child its children and grandchildren.
 * A table in two nested div elements is found, one in three is not.
 */
function findTable(body: HTMLElement): HTMLTableElement | undefined {
  return (
    tableAmong(body) ??
    first(body.children, (child) => tableAmong(child) ?? first(child.children, tableAmong))
  );
}

function tableAmong({ children }: Element): HTMLTableElement | undefined {
  return first(children, (child) => (child instanceof HTMLTableElement ? child : undefined));
}

function first<T>(items: Iterable<Element>, find: (item: Element) => T | undefined): T | undefined {
  for (const item of items) {
    const found = find(item);
    if (found) return found;
  }
  return undefined;
}

function toTabularBlock(table: HTMLTableElement): TabularBlock {
  // Reads the rows of the first table body. The HTML parser puts rows that stand directly in a
  // table into such a body.
  const rows = [...(table.tBodies[0]?.children ?? [])]
    .slice(0, maxRows)
    .map((row) => [...row.children].map(toText));
  // Ends in the catch of tryHandle, which then answers false. It also keeps Math.max below from
  // running on an empty list.
  if (rows.length === 0) throw new Error("row is empty");
  const widest = Math.max(...rows.map((cells) => cells.length));
  // Rows of 2, 4 and 3 cells give 4 columns; a widest row of 60 gives 50, and rows without cells
  // give 1.
  const column = Math.max(1, Math.min(widest, maxColumns));

  const elements: Record<string, EditorModel> = {};
  for (const [rowIndex, cells] of rows.entries()) {
    for (let index = 0; index < column; index++) {
      // Short rows are filled up: a missing cell is undefined here and becomes an empty editor.
      elements[tabularKeys.getKeyFromRowCol(rowIndex, index)] = toCell(cells[index]);
    }
  }
  return {
    ...modelFactory.createComposite("\\table"),
    row: rows.length,
    column,
    columnWidths: readColumnWidths(table, column),
    elements,
  };
}

function toCell(text: string | undefined): EditorModel {
  return text
    ? modelFactory.createEditorWith(modelSerializer.handlePureText(text, true, true).lines)
    : modelFactory.createEmptyEditor();
}

function toText({ childNodes }: Element): string {
  const [only] = childNodes;
  // A lone line break is how an empty cell is often written; it must not become an empty line.
  if (childNodes.length === 1 && only?.nodeName === "BR") return "";
  return [...childNodes]
    .map((node, index) => {
      if (node.nodeName === "BR") return "\n";
      const text = node.textContent ?? "";
      // A text node of just a newline comes from the layout of the source, not from the content.
      if (node.nodeType === Node.TEXT_NODE && text === "\n") return "";
      // Two paragraphs "a" and "b" give "a\nb", with no newline behind the last node.
      const endsParagraph = node.nodeName === "P" && index < childNodes.length - 1;
      return endsParagraph ? `${text}\n` : text;
    })
    .join("");
}

/** The last column takes what the others leave. */
function readColumnWidths(table: HTMLTableElement, column: number): TabularBlock["columnWidths"] {
  const group = [...table.children].find(({ tagName }) => tagName === "COLGROUP");
  if (!group) return undefined;
  // A width that is missing, unreadable or 0 becomes undefined. With 3 columns, widths of 80, 90
  // and 100 end as 80, 90 and undefined; with fewer widths than columns, those present are kept.
  const widths = [...group.children]
    .filter(({ tagName }) => tagName === "COL")
    .slice(0, column)
    .map((col) => Number.parseFloat(col.getAttribute("width") ?? "") || undefined);
  if (widths.length >= column) widths[column - 1] = undefined;
  return widths;
}
