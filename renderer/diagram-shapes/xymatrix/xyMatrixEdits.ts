/*
 * Edits a matrix shape without changing the one it is given. Whatever adds, removes or moves rows
 * and columns passes through `withCells`, which gives the cells keys for their new places and
 * leads the arrows to them. Edits to a single cell or arrow move nothing and go straight to
 * `changeData`. Label edits read the labels with `getArrowLabels` and write them back as one list
 * with `withLabels`.
 */
import { idGenerator } from "../../model/records/idGenerator.ts";
import { getArrowLabels } from "./arrowLabels.ts";
import type {
  ArrowLabel,
  LabelPosition,
  XyMatrixArrow,
  XyMatrixCell,
  XyMatrixData,
  XyMatrixRow,
  XyMatrixShape,
} from "./types.ts";

export const labelPositions: readonly LabelPosition[] = ["above", "below", "middle"];

/** What the user does to the grid and to its arrows. The labels follow in `replaceShape`. */
export const xyMatrixEdits = {
  // The merge is shallow, so a new `cells` or `arrows` replaces the whole list. Keys aren't
  // renewed here; a change that moves cells has to take the way through `withCells`.
  changeData: (shape: XyMatrixShape, part: Partial<XyMatrixData>): XyMatrixShape => ({
    ...shape,
    data: { ...shape.data, ...part },
  }),

  addRow(shape: XyMatrixShape): XyMatrixShape {
    const { cells } = shape.data;
    const row = Array.from({ length: countColumns(cells) }, () => createCell(shape.id));
    return withCells(shape, [...cells, row]);
  },

  // The new cells stand below each other only if the rows are equally long.
  addColumn: (shape: XyMatrixShape): XyMatrixShape =>
    withCells(
      shape,
      shape.data.cells.map((row) => [...row, createCell(shape.id)]),
    ),

  /** Arrows at its cells go with it. */
  removeRow: (shape: XyMatrixShape, index: number): XyMatrixShape =>
    withCells(shape, shape.data.cells.toSpliced(index, 1)),

  // The keys of the removed cells are missing from the map in `withCells`, which is how their
  // arrows disappear too.
  removeColumn: (shape: XyMatrixShape, index: number): XyMatrixShape =>
    withCells(
      shape,
      shape.data.cells.map((row) => row.toSpliced(index, 1)),
    ),

  moveRow: (shape: XyMatrixShape, from: number, to: number): XyMatrixShape =>
    withCells(shape, moveItem(shape.data.cells, from, to)),

  moveColumn: (shape: XyMatrixShape, from: number, to: number): XyMatrixShape =>
    withCells(
      shape,
      shape.data.cells.map((row) => moveItem(row, from, to)),
    ),

  // The part shouldn't bring another key, because the arrows aren't led to it here.
  changeCell: (shape: XyMatrixShape, key: string, part: Partial<XyMatrixCell>): XyMatrixShape =>
    xyMatrixEdits.changeData(shape, {
      cells: shape.data.cells.map((row) =>
        row.map((cell) => (cell.key === key ? { ...cell, ...part } : cell)),
      ),
    }),

  /** Between the first neighbours that have none yet, so that a few presses join the whole grid. */
  addArrow(shape: XyMatrixShape): XyMatrixShape {
    const { arrows, cells } = shape.data;
    // Direction counts: an arrow from 0_1 to 0_0 leaves the hop from 0_0 to 0_1 free.
    const isFree = ([from, to]: Hop) =>
      !arrows.some(({ fromCellKey, toCellKey }) => fromCellKey === from && toCellKey === to);
    const hops = listHops(cells);
    // Once all hops are taken, the first one gets a further arrow. A single cell has no hops, so
    // its arrow becomes a loop at 0_0.
    const [fromCellKey, toCellKey] = hops.find(isFree) ?? hops[0] ?? ["0_0", "0_0"];
    const arrow = { id: idGenerator.nextXyMatrixArrowId(), fromCellKey, toCellKey };
    return xyMatrixEdits.changeData(shape, { arrows: [...arrows, arrow] });
  },

  removeArrow: (shape: XyMatrixShape, id: string): XyMatrixShape =>
    xyMatrixEdits.changeData(shape, {
      arrows: shape.data.arrows.filter((arrow) => arrow.id !== id),
    }),

  changeArrow: (shape: XyMatrixShape, id: string, part: Partial<XyMatrixArrow>): XyMatrixShape =>
    xyMatrixEdits.changeData(shape, {
      arrows: shape.data.arrows.map((arrow) => (arrow.id === id ? { ...arrow, ...part } : arrow)),
    }),

  addArrowLabel(
    shape: XyMatrixShape,
    arrow: XyMatrixArrow,
    position: LabelPosition,
  ): XyMatrixShape {
    const labels = getArrowLabels(arrow);
    // Each position holds one label at most. The same shape comes back, and no editor id is used
    // up.
    if (labels.some((label) => label.position === position)) return shape;
    const editorId = idGenerator.nextDiagramControlledEditorId(shape.id);
    return withLabels(shape, arrow, [...labels, { position, editorId }]);
  },

  removeArrowLabel: (
    shape: XyMatrixShape,
    arrow: XyMatrixArrow,
    position: LabelPosition,
  ): XyMatrixShape =>
    withLabels(
      shape,
      arrow,
      getArrowLabels(arrow).filter((label) => label.position !== position),
    ),

  /** In place of the one that stands there. */
  updateArrowLabelPosition: (
    shape: XyMatrixShape,
    arrow: XyMatrixArrow,
    label: ArrowLabel,
    position: LabelPosition,
  ): XyMatrixShape =>
    withLabels(
      shape,
      arrow,
      getArrowLabels(arrow)
        .filter((other) => other.editorId === label.editorId || other.position !== position)
        .map((other) => (other.editorId === label.editorId ? { ...other, position } : other)),
    ),
};

/**
 * Rows may differ in length, so the longest one counts. Without any rows the answer is 1, and
 * `addRow` still adds a cell.
 */
export const countColumns = (cells: readonly XyMatrixRow[]): number =>
  Math.max(1, ...cells.map((row) => row.length));

/**
 * The empty key marks a cell that has no place yet; `withCells` fills it in.
 */
export const createCell = (shapeId: string): XyMatrixCell => ({
  key: "",
  editorId: idGenerator.nextDiagramControlledEditorId(shapeId),
});

/** Names every cell by its place again; arrows follow their cells, and end with them. */
export function withCells(shape: XyMatrixShape, rows: readonly XyMatrixRow[]): XyMatrixShape {
  // From old key to new. If the first of two rows goes, 1_0 leads to 0_0 and 1_1 to 0_1, while the
  // old 0_0 has no entry.
  const newKeys = new Map<string, string>();
  const cells = rows.map((row, y) =>
    row.map((cell, x) => {
      const key = `${y}_${x}`;
      // A fresh cell has no old key, so no arrow can be led to it.
      if (cell.key) newKeys.set(cell.key, key);
      return cell.key === key ? cell : { ...cell, key };
    }),
  );
  // Both ends are looked up by their old keys in the finished map, so rows that change places
  // don't get mixed up. An arrow that loses either end is dropped.
  const arrows = shape.data.arrows.flatMap((arrow) => {
    const fromCellKey = newKeys.get(arrow.fromCellKey);
    const toCellKey = newKeys.get(arrow.toCellKey);
    return fromCellKey && toCellKey ? [{ ...arrow, fromCellKey, toCellKey }] : [];
  });
  return xyMatrixEdits.changeData(shape, { cells, arrows });
}

function withLabels(
  shape: XyMatrixShape,
  { id }: XyMatrixArrow,
  labels: readonly ArrowLabel[],
): XyMatrixShape {
  const { arrows } = shape.data;
  return xyMatrixEdits.changeData(shape, {
    arrows: arrows.map((arrow) => {
      if (arrow.id !== id) return arrow;
      // The list takes the place of the two single-label fields, so that a label isn't stored
      // twice.
      const { labelEditorId: _id, labelPosition: _position, ...rest } = arrow;
      return { ...rest, labels };
    }),
  });
}

type Hop = readonly [from: string, to: string];

/** To the right along each row, then down each column, then across the squares. */
const listHops = (cells: readonly XyMatrixRow[]): readonly Hop[] =>
  [
    [0, 1],
    [1, 0],
    [1, 1],
  ].flatMap(([down = 0, right = 0]) =>
    cells.flatMap((row, y) =>
      row.flatMap(({ key }, x): readonly Hop[] => {
        // Targets beyond the grid or a short row are left out. Two by two cells give 0_0 to 0_1,
        // 1_0 to 1_1, 0_0 to 1_0, 0_1 to 1_1, and last 0_0 to 1_1.
        const target = cells[y + down]?.[x + right];
        return target ? [[key, target.key]] : [];
      }),
    ),
  );

/**
 * The item is taken out first, so `to` is its index in the result: moving 0 to 2 turns a, b, c
 * into b, c, a. A `from` past the end changes nothing.
 */
const moveItem = <Item>(items: readonly Item[], from: number, to: number): readonly Item[] =>
  from < items.length && from !== to
    ? items.toSpliced(from, 1).toSpliced(to, 0, items[from] as Item)
    : items;
