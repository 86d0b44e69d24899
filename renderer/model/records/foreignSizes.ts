// How much a document may ask for. Every limit lies far above what is drawn by hand; without them a
// number in a document of a stranger would keep the window busy for good.

import { logService } from "../environment/logService.ts";
import { tabularKeys } from "../tables/tabularKeys.ts";
import { idGenerator } from "./idGenerator.ts";
import type { CompositeBlock, EditorModel, Mutable } from "./types.ts";

type Fields = Record<string, unknown>;

/** In pixels: some thirty widths of a page. */
const farthestPlace = 20_000;
/** No plot samples more, and a chart with more lines is one area. */
const mostSteps = 100;
/** The same in each direction of a space that is sampled all through. */
const mostSpaceSteps = 50;
const mostContours = 1000;
/** Beside one another, between two rows or columns of a table. */
const mostRules = 10;

export const foreignSizes = {
  /** Changes a record of any kind in place. */
  limit(record: Fields): void {
    if (idGenerator.isDiagramShapeOrArrowOrCompositeId(String(record.id))) limitPlaces(record.data);
    // Of a label; connections run between them.
    limitPlaces(record.shape);
    limitCounts(record);
  },
  limitGrid,
};

/** A grid has a cell at nearly every place. One that says more would be filled up without end. */
function limitGrid(block: Mutable<CompositeBlock>): void {
  const cells = tabularKeys.getAllValidTabularKeys(block);
  if (cells.length === 0 && block.row === undefined && block.column === undefined) return;
  const most = 2 * cells.length + 100;
  const places = cells.map(tabularKeys.getTabularCellIndexFromKey);
  const limit = (axis: "row" | "column", largest: number) => {
    const end = places.reduce((last, place) => Math.max(last, place[axis] + 1), 1);
    const size = Math.min(end, Math.max(largest, 1));
    const stored = block[axis];
    if (Number.isInteger(stored) && (stored as number) > 0 && (stored as number) <= size) return;
    logService.warn(`Corruption recovery: ${axis} is ${stored}`);
    block[axis] = size;
  };
  limit("row", most);
  limit("column", Math.floor(most / (block.row as number)));
  for (const key of cells) {
    const { column, row } = tabularKeys.getTabularCellIndexFromKey(key);
    limitSpan(block.elements[key], "rowSpan", (block.row as number) - row);
    limitSpan(block.elements[key], "colSpan", (block.column as number) - column);
  }
}

function limitSpan(
  cell: Mutable<EditorModel> | undefined,
  span: "rowSpan" | "colSpan",
  room: number,
): void {
  const stored = cell?.[span];
  if (cell && stored !== undefined && !(stored <= room)) cell[span] = Math.max(room, 1);
}

/** Waves and marks along a line of any length would never be drawn to its end. */
function limitPlaces(data: unknown): void {
  if (typeof data !== "object" || !data) return;
  const owner = data as Fields;
  for (const key of Object.keys(owner)) {
    const value = owner[key];
    if (typeof value === "object") limitPlaces(value);
    else if (typeof value === "number" && (Array.isArray(data) || key === "x" || key === "y")) {
      if (Math.abs(value) > farthestPlace) owner[key] = Math.sign(value) * farthestPlace;
    }
  }
}

/** Numbers that say how often something is drawn. */
function limitCounts(record: Fields): void {
  const { contoursSteps, end, from, nOfLines, size, start, step, to } = record;
  if ((nOfLines as number) > mostRules) record.nOfLines = mostRules;
  if (from !== undefined && to !== undefined && (step as number) > mostSteps) {
    record.step = mostSteps;
  }
  if (record.zRange) {
    for (const range of [record.xRange, record.yRange, record.zRange] as (Fields | undefined)[]) {
      if (range && (range.step as number) > mostSpaceSteps) range.step = mostSpaceSteps;
    }
  }
  if ((contoursSteps as number) > mostContours) record.contoursSteps = mostContours;
  if (size !== undefined && start !== undefined && end !== undefined) {
    const count = ((end as number) - (start as number)) / (size as number);
    if (count > mostContours || count < 0) record.size = undefined;
  }
}
