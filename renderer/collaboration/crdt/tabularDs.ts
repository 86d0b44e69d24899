/*
 * Compares two states of a table and returns the new shared content together with the operation
 * that tells others of the change. Rows and columns are aligned first, because their matches lead
 * from each new index to the old one, and cells and sizes are compared along these. The remaining
 * fields and the elements beside the cells go to map detectors of their own. At the end empty
 * lists are removed, which leaves no operation if nothing has changed.
 */
import type { EditorModel, TabularBlock } from "../../model/records/types.ts";
import { tabularKeys } from "../../model/tables/tabularKeys.ts";
import { createItemEqual } from "./entityItems.ts";
import { findDeleted } from "./entityListDs.ts";
import { lcsDiff } from "./lcsDiff.ts";
import { placeItems } from "./positionSearch.ts";
import { type DsContext, type StructureDs, structureDs } from "./StructureDs.ts";
import {
  type AxisName,
  axes,
  initialTable,
  isSameExtent,
  otherTableFields,
  spanOf,
  TabKinds,
  withoutCells,
} from "./tabularContent.ts";
import { cleanTabularOperation } from "./tabularOperations.ts";
import type {
  AxisOperation,
  CellEntry,
  CellPut,
  CellUpdate,
  ItemPosition,
  SiteOperation,
  SizePut,
  TabKind,
  TabularContent,
} from "./types.ts";

interface Detectors {
  readonly cells: StructureDs<"map">;
  readonly others: StructureDs<"map">;
  /** Of what stands beside the cells. */
  readonly elements: StructureDs<"map">;
}

/** Detects changes of a table: of its rows and columns, of what is in the cells, and of sizes. */
export function tabularDs(kind: TabKind, detectors: Detectors): StructureDs<"tab"> {
  return structureDs<"tab", TabularBlock>("tab", ({ data, next, content, parent }, context) => {
    const { cEl, oth, nEl } = content ?? initialTable(data, parent, kind);
    // As long as the same cells stand in the same places, the diff of rows and columns can be
    // skipped and their positions stay as they are.
    const isSameGrid = hasSameGrid(data, next);
    const detectAxis = (axis: AxisName): AxisChange => {
      const positions = cEl[axes[axis].positions];
      return isSameGrid
        ? { matches: positions.map((_, index) => index), positions, ops: [] }
        : alignAxis(axis, data, next, positions, context);
    };
    // Both axes must be finished before the cells, since a cell is traced back through its row and
    // its column.
    const [rows, cols] = [detectAxis("row"), detectAxis("column")];
    const cells = detectCells(kind, data, next, cEl.cells, rows, cols, detectors.cells, context);
    const hasSizes = TabKinds.support(kind, "csize");
    // Kinds without sizes get empty lists, which vanish from the operation when it is cleaned.
    const heights = hasSizes ? detectSizes("row", data, next, cEl.rHs, rows, context) : noSizes;
    const widths = hasSizes ? detectSizes("column", data, next, cEl.cWs, cols, context) : noSizes;
    const others = detectors.others(
      { data: otherTableFields(data), next: otherTableFields(next), crdt: oth, parent },
      context,
    );
    const elements = detectors.elements(
      { data: withoutCells(data.elements), next: withoutCells(next.elements), crdt: nEl, parent },
      context,
    );
    const changed: TabularContent = {
      cEl: {
        cells: cells.entries,
        rows: rows.positions,
        cols: cols.positions,
        ...(hasSizes && { rHs: heights.versions, cWs: widths.versions }),
      },
      oth: others.crdt,
      nEl: elements.crdt,
    };
    const op = cleanTabularOperation({
      type: "tabu",
      tk: kind,
      cEl: {
        rows: rows.ops,
        cols: cols.ops,
        cells: cells.ops,
        rHs: heights.ops,
        cWs: widths.ops,
      },
      oth: others.op,
      nEl: elements.op,
    });
    return { content: changed, op };
  });
}

interface AxisChange {
  /** The old index of each row or column, or -1. */
  readonly matches: readonly number[];
  /**
   * One for each row or column of the new table, in step with the matches.
   */
  readonly positions: readonly ItemPosition[];
  readonly ops: readonly AxisOperation[];
}

function hasSameGrid(a: TabularBlock, b: TabularBlock): boolean {
  if (a.row !== b.row || a.column !== b.column) return false;
  const keys = tabularKeys.getKeysOfRange({
    minRow: 0,
    minCol: 0,
    maxRow: a.row - 1,
    maxCol: a.column - 1,
  });
  // Only ids are compared. Writing in a cell keeps the grid the same, while replacing a cell makes
  // both axes be aligned again.
  return keys.every((key) => a.elements[key]?.id === b.elements[key]?.id);
}

/** A row is the same as long as one of its cells is. */
function alignAxis(
  axis: AxisName,
  data: TabularBlock,
  next: TabularBlock,
  before: readonly ItemPosition[],
  { common }: DsContext,
): AxisChange {
  const [old, now] = [collectCells(data, axis), collectCells(next, axis)];
  const isSame = createItemEqual(Object.values(data.elements), Object.values(next.elements));
  // Only cells with the same id are held against each other, so a row is still recognised after
  // columns were added or removed, provided one of its cells is left.
  const matches = lcsDiff(old.length, now.length, (a, b) =>
    [...(now[b]?.values() ?? [])].some((cell) => isSame(old[a]?.get(cell.id), cell)),
  );
  const positions = placeItems(matches, (index) => before[index], common);
  const ca = common.currentSiteOperationInfo;
  // If rows A and B become B and C, the matches are 1 and -1: C is sent as an insert, and A, whose
  // index 0 is matched by nothing, as a deletion.
  const inserted = positions.filter((_, index) => (matches[index] as number) < 0);
  return {
    matches,
    positions,
    ops: [
      ...inserted.map((pos) => ({ type: "iti", pos }) as const),
      ...findDeleted(old.length, matches).map(
        (index) => ({ type: "itd", pos: before[index] as ItemPosition, ca }) as const,
      ),
    ],
  };
}

/** The cells of each row or column, by id. */
function collectCells(table: TabularBlock, axis: AxisName): Map<string, EditorModel>[] {
  // Rows without cells get an empty map too, so that list indexes remain row or column indexes.
  const lists = Array.from({ length: table[axis] }, () => new Map<string, EditorModel>());
  for (const [key, cell] of Object.entries(table.elements)) {
    // Elements that are not cells of the table, such as a caption, give no index and are passed
    // over.
    const index = tabularKeys.isKeyInRange(key, table.row, table.column);
    if (cell && index) lists[index[axis]]?.set(cell.id, cell);
  }
  return lists;
}

function detectCells(
  kind: TabKind,
  data: TabularBlock,
  next: TabularBlock,
  before: TabularContent["cEl"]["cells"],
  rows: AxisChange,
  cols: AxisChange,
  cellDs: StructureDs<"map">,
  context: DsContext,
): { entries: CellEntry[][]; ops: (CellPut | CellUpdate)[] } {
  const ca = context.common.currentSiteOperationInfo;
  const canMerge = TabKinds.support(kind, "cmerge");
  const ops: (CellPut | CellUpdate)[] = [];
  const entries = rows.positions.map((row, rowIndex) =>
    cols.positions.map((col, columnIndex): CellEntry => {
      const editor = next.elements[tabularKeys.getKeyFromRowCol(rowIndex, columnIndex)];
      // In a new row or column one of these is -1, so no old entry is found and the cell is put as
      // a whole.
      const [oldRow, oldColumn] = [rows.matches[rowIndex], cols.matches[columnIndex]] as number[];
      const oldKey = tabularKeys.getKeyFromRowCol(oldRow as number, oldColumn as number);
      const old = data.elements[oldKey];
      const entry = before[oldRow as number]?.[oldColumn as number];
      // Where the new table has no cell, nothing is sent and the known entry is kept.
      if (!editor) return entry ?? { si: ca };
      const extent = canMerge
        ? spanOf(editor, rowIndex, columnIndex, rows.positions, cols.positions)
        : undefined;
      // Another id means another cell. It is sent whole, and the inner state of the old one is not
      // carried over.
      if (!entry || old?.id !== editor.id) {
        const span = extent && { ca, ...extent };
        const rec = context.undoRedo || undefined;
        ops.push({ type: "cep", ca, row, col, rec, vl: editor, span });
        return span ? { si: ca, span } : { si: ca };
      }
      // Spans are compared by the position they reach. A cell in row 0 spanning 2 rows ends at B;
      // with X inserted between, it spans 3 and still ends at B, so nothing is sent. If the cell
      // is no longer merged, the span holds only ca, which tells others that it ended.
      const span = canMerge && !isSameExtent(extent, entry.span) ? { ca, ...extent } : undefined;
      // An editor that is the very same object cannot have changed, which saves running the
      // detector on it.
      if (old === editor && !span) return entry;
      const detected = cellDs(
        { data: old, next: editor, crdt: entry.vl, parent: entry.si },
        context,
      );
      if (!span && !detected.op) return entry;
      // The version of the cell goes along as si, so that the receiver can tell whether the cell
      // was replaced in the meantime.
      ops.push({ type: "ceu", row, col, ca, si: entry.si, span, vl: detected.op });
      return { ...entry, vl: detected.crdt, span: span ?? entry.span };
    }),
  );
  return { entries, ops };
}

interface SizesChange {
  readonly versions: readonly SiteOperation[];
  readonly ops: readonly SizePut[];
}

/**
 * Stands in for the result of both axes where sizes are not supported.
 */
const noSizes: SizesChange = { versions: [], ops: [] };

function detectSizes(
  axis: AxisName,
  data: TabularBlock,
  next: TabularBlock,
  before: readonly SiteOperation[] | null | undefined,
  { matches, positions }: AxisChange,
  { common }: DsContext,
): SizesChange {
  const ca = common.currentSiteOperationInfo;
  const [old, now] = [data[axes[axis].sizes], next[axes[axis].sizes]];
  const ops: SizePut[] = [];
  const versions = positions.map((pos, index) => {
    const match = matches[index] as number;
    const vl = now?.[index];
    // A missing size and null count as the same. Heights of 20 and 30 that become 20 and 45 give
    // one put for the second row, and the first keeps its version. A new row without a size sends
    // nothing.
    if ((old?.[match] ?? null) === (vl ?? null)) return before?.[match] ?? ca;
    ops.push({ type: "itp", pos, vl, ca });
    return ca;
  });
  return { versions, ops };
}
