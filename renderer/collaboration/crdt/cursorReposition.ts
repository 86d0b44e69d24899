import { modelQueries } from "../../model/modelQueries.ts";
import { remainderKeys } from "../../model/remainderKeys.ts";
import { tabularKeys } from "../../model/tabularKeys.ts";
import type {
  CompositeBlock,
  CursorRoute,
  EditorModel,
  LineModel,
  TabularBlock,
} from "../../model/types.ts";
import { defaultSiteOperation } from "./CrdtCommon.ts";
import { initialChars, isBlockChar, positionOfChar, rawBlocksToCharArrs } from "./charUnits.ts";
import {
  itemPositionFromIndex,
  positionComparator,
  siteOperationOfField,
  siteOperationOfItem,
} from "./crdtIdentifiers.ts";
import { findPlace } from "./positionSearch.ts";
import type {
  CharInfo,
  CrdtCursor,
  CrdtItem,
  CrdtNode,
  CrdtRoot,
  ItemPosition,
  NodeOf,
  SiteOperation,
  StructureType,
} from "./types.ts";

/** A document, and the places of everything in it. */
export interface PlacedDocument {
  readonly editor: EditorModel;
  readonly crdt: CrdtRoot | undefined;
}

type Node = CrdtNode | null | undefined;

/** An editor, with what is known of it, and where what it was made with is counted from. */
interface PlacedEditor {
  readonly editor: EditorModel;
  readonly node: Node;
  readonly parent: SiteOperation;
}

/** Carets that stay at their text, whatever others write around it. */
export const cursorReposition = {
  getCursorCrdt(
    route: CursorRoute | null | undefined,
    document: PlacedDocument,
  ): CrdtCursor | undefined {
    return route ? detectCursor(route, rootOf(document)) : undefined;
  },

  /** Always a place that exists: where the text was, if it is gone. */
  toCursorSelected(
    cursor: CrdtCursor | null | undefined,
    document: PlacedDocument,
  ): CursorRoute | undefined {
    return cursor ? mergeCursor(cursor, rootOf(document)) : undefined;
  },

  /** Carries a selection from one state of the document to another. */
  reposition(
    route: CursorRoute | null | undefined,
    before: PlacedDocument,
    after: PlacedDocument,
  ): CursorRoute | undefined {
    const cursor = cursorReposition.getCursorCrdt(route, before);
    return cursorReposition.toCursorSelected(cursor, after);
  },
};

const rootOf = ({ editor, crdt }: PlacedDocument): PlacedEditor => ({
  editor,
  node: crdt?.editor,
  parent: defaultSiteOperation,
});

function detectCursor(route: CursorRoute, place: PlacedEditor): CrdtCursor {
  const { controlled, listTypeSelect, controlSelectedInfo, key, selected } = route;
  const extras = { controlled, listTypeSelect, controlSelectedInfo };
  const { lines } = place.editor;
  const lineIndex = Math.min(route.lineIndex, lines.length - 1);
  const line = lines[lineIndex] as LineModel;
  const entry = linesOf(place)[lineIndex] as CrdtItem;
  const chars = charsOf(line, entry);
  const char = chars[toUnitIndex(line, chars, route.charIndex)];
  const last = chars.at(-1);
  if (!char) {
    return last
      ? { lineIndex: entry.pos, charIndex: positionOfChar(last), anchorRight: true, ...extras }
      : { lineIndex: entry.pos, charIndex: [0, [0, 0]], ...extras };
  }
  const cursor = { lineIndex: entry.pos, charIndex: positionOfChar(char), ...extras };
  const inner = key !== undefined && selected && enterBlock(line, route.charIndex, char, key);
  return inner
    ? { ...cursor, key: inner.cell ?? key, selected: detectCursor(selected, inner) }
    : cursor;
}

function mergeCursor(cursor: CrdtCursor, place: PlacedEditor): CursorRoute {
  const { controlled, listTypeSelect, controlSelectedInfo } = cursor;
  const entries = linesOf(place);
  const found = findPlace(entries, cursor.lineIndex, ({ pos }) => pos);
  const entry = entries[found];
  if (!entry || positionComparator(entry.pos, cursor.lineIndex) !== 0) {
    return { lineIndex: Math.min(found, entries.length - 1), charIndex: 0 };
  }
  const line = place.editor.lines[found] as LineModel;
  const at = cursor.charIndex;
  const chars = charsOf(line, entry);
  const unit = at ? findPlace(chars, at, positionOfChar) : 0;
  const char = chars[unit];
  const isThere = char && at && positionComparator(positionOfChar(char), at) === 0;
  const charIndex = toCharIndex(line, chars, isThere && cursor.anchorRight ? unit + 1 : unit);
  if (!isThere || cursor.anchorRight) return { lineIndex: found, charIndex };
  const extras = withoutAbsent({ controlled, listTypeSelect, controlSelectedInfo });
  const route = { lineIndex: found, charIndex, ...extras };
  const { key, selected } = cursor;
  const inner = key !== undefined && selected ? enterBlock(line, charIndex, char, key) : undefined;
  return inner && selected
    ? { ...route, key: inner.key, selected: mergeCursor(selected, inner) }
    : route;
}

function linesOf({ editor, node, parent }: PlacedEditor): readonly CrdtItem[] {
  return (
    nodeOf("enl", fieldOf(node, "lines"))?.[1] ??
    editor.lines.map((_, index) => ({ pos: itemPositionFromIndex(index, parent) }))
  );
}

function charsOf({ blocks }: LineModel, { pos, vl }: CrdtItem): readonly CharInfo[] {
  return (
    nodeOf("blocks", fieldOf(vl, "blocks"))?.[1].chars ??
    initialChars(rawBlocksToCharArrs(blocks).flat(), siteOperationOfItem(pos))
  );
}

// Characters of several people may join to one, so what is shared is counted in units of the text.

function toUnitIndex(line: LineModel, chars: readonly CharInfo[], charIndex: number): number {
  let rest = modelQueries.toRawIndex(line, charIndex);
  const index = chars.findIndex((char) => {
    rest -= char[2] ?? 1;
    return rest < 0;
  });
  return index < 0 ? chars.length : index;
}

function toCharIndex(line: LineModel, chars: readonly CharInfo[], unitIndex: number): number {
  const raw = chars.slice(0, unitIndex).reduce((sum, char) => sum + (char[2] ?? 1), 0);
  return modelQueries.toCharIndex(line, raw);
}

interface PlacedElement extends PlacedEditor {
  readonly key: string;
  readonly cell?: { readonly row: ItemPosition; readonly column: ItemPosition } | undefined;
}

/** The editor inside the block; nothing if there is none. */
function enterBlock(
  line: LineModel,
  charIndex: number,
  char: CharInfo,
  key: NonNullable<CrdtCursor["key"]>,
): PlacedElement | undefined {
  const block = modelQueries.blockFromIndex(line, charIndex)?.block;
  if (block?.type !== "composite") return undefined;
  const node = isBlockChar(char) ? char[3].crdt : undefined;
  const parent = siteOperationOfItem(positionOfChar(char));
  if (typeof key !== "string" || tabularKeys.isKeyInTabularFormat(key)) {
    return enterCell(block as TabularBlock, node, parent, key);
  }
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
  const index =
    typeof key === "string"
      ? tabularKeys.getTabularCellIndexFromKey(key)
      : {
          row: findPlace(rows, key.row, (position) => position),
          column: findPlace(columns, key.column, (position) => position),
        };
  const row = Math.min(index.row, rows.length - 1);
  const column = Math.min(index.column, columns.length - 1);
  const cellKey = tabularKeys.getKeyFromRowCol(row, column);
  const editor = table.elements[cellKey];
  if (!editor) return undefined;
  const entry = grid?.cells[row]?.[column];
  return {
    key: cellKey,
    editor,
    node: entry?.vl,
    parent: entry?.si ?? parent,
    cell: { row: rows[row] as ItemPosition, column: columns[column] as ItemPosition },
  };
}

function findElement(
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
      return findField(node[1].elements, isSecondaryShown(block) ? "secondary" : "primary", parent);
    default:
      return { node: undefined, parent };
  }
}

/** A folded group shows its placeholder in the place of its content. */
const isSecondaryShown = ({ hiddenData, ...block }: CompositeBlock): boolean =>
  !!hiddenData && !!(block as { collapsed?: boolean }).collapsed;

function findRemainder([, content]: NodeOf<"lde">, key: string): Node {
  if (!remainderKeys.isRemainderKey(key)) {
    return content[key as "divident" | "divisor" | "quotient"] as Node;
  }
  return content.remainders?.[1][remainderKeys.parseRemainderIndex(key)]?.vl;
}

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

const fieldOf = (map: Node, key: string): Node => findField(map, key, defaultSiteOperation).node;

function nodeOf<T extends StructureType>(type: T, node: Node): NodeOf<T> | undefined {
  return node?.[0] === type ? (node as unknown as NodeOf<T>) : undefined;
}

const countFrom = (count: number, parent: SiteOperation): ItemPosition[] =>
  Array.from({ length: count }, (_, index) => itemPositionFromIndex(index, parent));

function withoutAbsent<T extends object>(record: T): T {
  const entries = Object.entries(record).filter(([, value]) => value !== undefined);
  return Object.fromEntries(entries) as T;
}
