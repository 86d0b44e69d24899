/*
 * Walks through a document and its shared state together, from the root to the editor inside a
 * block or table cell. Each step gives a `PlacedEditor`, from which `linesOf` and `charsOf` read
 * the positions for the next one. The shared state may be missing at any level. Positions are then
 * counted from `parent`, the operation that the content was made with, so `parent` must be passed
 * down correctly or the places won't match those of other sites.
 */
import { modelQueries } from "../../model/records/modelQueries.ts";
import { remainderKeys } from "../../model/records/remainderKeys.ts";
import type {
  CompositeBlock,
  EditorModel,
  LineModel,
  TabularBlock,
} from "../../model/records/types.ts";
import { tabularKeys } from "../../model/tables/tabularKeys.ts";
import { defaultSiteOperation } from "./CrdtCommon.ts";
import { initialChars, isBlockChar, positionOfChar, rawBlocksToCharArrs } from "./charUnits.ts";
import {
  itemPositionFromIndex,
  siteOperationOfField,
  siteOperationOfItem,
} from "./crdtIdentifiers.ts";
import type { PlacedDocument } from "./cursorReposition.ts";
import { isSharedTable } from "./documentDs.ts";
import { findPlace } from "./positionSearch.ts";
import type {
  CellPosition,
  CharInfo,
  CrdtCursor,
  CrdtItem,
  CrdtNode,
  ItemPosition,
  NodeOf,
  SiteOperation,
  StructureType,
} from "./types.ts";

// Ways through a document and what is known of it side by side.

export type Node = CrdtNode | null | undefined;

/** An editor, with what is known of it, and where what it was made with is counted from. */
export interface PlacedEditor {
  readonly editor: EditorModel;
  readonly node: Node;
  /**
   * Used for counting positions where `node` has none; see `linesOf`.
   */
  readonly parent: SiteOperation;
}

export const rootOf = ({ editor, crdt }: PlacedDocument): PlacedEditor => ({
  editor,
  node: crdt?.editor,
  parent: defaultSiteOperation,
});

/**
 * The known entries if there are any; otherwise a line gets its position from its index and the
 * parent.
 */
export function linesOf({ editor, node, parent }: PlacedEditor): readonly CrdtItem[] {
  return (
    nodeOf("enl", fieldOf(node, "lines"))?.[1] ??
    editor.lines.map((_, index) => ({ pos: itemPositionFromIndex(index, parent) }))
  );
}

/**
 * Characters without shared state are counted from the operation that put their line, taken from
 * the line's position.
 */
export function charsOf({ blocks }: LineModel, { pos, vl }: CrdtItem): readonly CharInfo[] {
  return (
    nodeOf("blocks", fieldOf(vl, "blocks"))?.[1].chars ??
    initialChars(rawBlocksToCharArrs(blocks).flat(), siteOperationOfItem(pos))
  );
}

export interface PlacedElement extends PlacedEditor {
  readonly key: string;
  readonly cell?: CellPosition | undefined;
}

/** The editor inside the block; nothing if there is none. */
export function enterBlock(
  line: LineModel,
  charIndex: number,
  char: CharInfo,
  key: NonNullable<CrdtCursor["key"]>,
): PlacedElement | undefined {
  const block = modelQueries.blockFromIndex(line, charIndex)?.block;
  if (block?.type !== "composite") return undefined;
  const node = isBlockChar(char) ? char[3].crdt : undefined;
  // What is inside a block was made together with it, so its positions count from the operation
  // that inserted the block's character.
  const parent = siteOperationOfItem(positionOfChar(char));
  const isCell = typeof key !== "string" || tabularKeys.isKeyInTabularFormat(key);
  // Keys of cells lead into the grid only in shared tables. In other blocks a text key is looked
  // up among the elements, and a cell position finds nothing.
  if (isCell && isSharedTable(block)) return enterCell(block as TabularBlock, node, parent, key);
  if (typeof key !== "string") return undefined;
  const editor = block.elements[key];
  return editor && { key, editor, ...findElement(block, node, parent, key) };
}

/** Cells are named by their row and column, which may have got others before them. */
function enterCell(
  table: TabularBlock,
  node: Node,
  parent: SiteOperation,
  key: NonNullable<CrdtCursor["key"]>,
): PlacedElement | undefined {
  const grid = nodeOf("tab", node)?.[1].cEl;
  const rows = grid?.rows ?? countFrom(table.row, parent);
  const columns = grid?.cols ?? countFrom(table.column, parent);
  // A text key already holds the numbers of row and column. A cell position is searched for, and
  // if its row is gone, the result is the row that now stands at that place.
  const index =
    typeof key === "string"
      ? tabularKeys.getTabularCellIndexFromKey(key)
      : {
          row: findPlace(rows, key.row, (position) => position),
          column: findPlace(columns, key.column, (position) => position),
        };
  // A search past the end gives the length of the list. With 3 rows, a place behind the last one
  // gives 3, which becomes row 2.
  const row = Math.min(index.row, rows.length - 1);
  const column = Math.min(index.column, columns.length - 1);
  const cellKey = tabularKeys.getKeyFromRowCol(row, column);
  const editor = table.elements[cellKey];
  if (!editor) return undefined;
  // A cell with an entry of its own counts from that entry's `si`, any other from the parent of
  // the table.
  const entry = grid?.cells[row]?.[column];
  return {
    key: cellKey,
    editor,
    node: entry?.vl,
    parent: entry?.si ?? parent,
    cell: { row: rows[row] as ItemPosition, column: columns[column] as ItemPosition },
  };
}

export function findElement(
  block: CompositeBlock,
  node: Node,
  parent: SiteOperation,
  key: string,
): Pick<PlacedEditor, "node" | "parent"> {
  switch (node?.[0]) {
    case "map": {
      const elements = fieldOf(node, "elements");
      return elements?.[0] === "lde"
        ? { node: findRemainder(elements, key), parent }
        : findField(elements, key, parent);
    }
    case "tab":
      return findField(node[1].nEl, key, parent);
    case "tem":
      return findField(node[1].elements, key, parent);
    case "togem":
      // The key isn't used here: which of the two fields belongs to the visible editor depends on
      // whether the placeholder is shown.
      return findField(node[1].elements, isSecondaryShown(block) ? "secondary" : "primary", parent);
    default:
      return { node: undefined, parent };
  }
}

/** A folded group shows its placeholder in the place of its content. */
const isSecondaryShown = ({ hiddenData, ...block }: CompositeBlock): boolean =>
  !!hiddenData && !!(block as { collapsed?: boolean }).collapsed;

/**
 * Remainders are a list, so their key is parsed into an index; the other parts are named by the
 * key itself.
 */
function findRemainder([, content]: NodeOf<"lde">, key: string): Node {
  if (!remainderKeys.isRemainderKey(key)) {
    return content[key as "divident" | "divisor" | "quotient"] as Node;
  }
  return content.remainders?.[1][remainderKeys.parseRemainderIndex(key)]?.vl;
}

/**
 * A field that was put later has its own version, and its content counts from that. Without a
 * field the given parent goes on.
 */
function findField(
  map: Node,
  key: string,
  parent: SiteOperation,
): Pick<PlacedEditor, "node" | "parent"> {
  const field = nodeOf("map", map)?.[1].find(({ pos }) => pos[1] === key);
  return field
    ? { node: field.vl, parent: siteOperationOfField(field.pos) }
    : { node: undefined, parent };
}

/**
 * The default operation is just a filler, since the parent in the result is dropped.
 */
export const fieldOf = (map: Node, key: string): Node =>
  findField(map, key, defaultSiteOperation).node;

/**
 * Gives undefined for an absent node and for one of another type, so callers can fall back with
 * `?.` and `??`.
 */
export function nodeOf<T extends StructureType>(type: T, node: Node): NodeOf<T> | undefined {
  return node?.[0] === type ? (node as unknown as NodeOf<T>) : undefined;
}

const countFrom = (count: number, parent: SiteOperation): ItemPosition[] =>
  Array.from({ length: count }, (_, index) => itemPositionFromIndex(index, parent));
