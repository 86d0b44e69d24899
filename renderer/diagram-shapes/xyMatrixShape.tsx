/*
 * Manages the box around a matrix of cells and arrows. Creating one fills the box with a small
 * starting diagram, and resizing is translated into gaps between columns and rows, stored in the
 * settings, instead of scaling the content. The view draws just an area and, when selected, a
 * dashed frame.
 */
import type { ReactNode } from "react";
import type {
  ShapeControlPoint,
  ShapeCreationInfo,
  ShapeViewProps,
  SubSelection,
  ZoomInfo,
} from "../diagram/types.ts";
import { geometry } from "../model/geometry/geometry.ts";
import type { Box } from "../model/records/types.ts";
import { chartIcons } from "./chartIcons.ts";
import { RectShapeManagement } from "./RectShapeManagement.ts";
import { ShapeGroup } from "./ShapeView.tsx";
import { drawIcon } from "./shapeIcon.tsx";
import type { XyMatrixData, XyMatrixShape } from "./xymatrix/types.ts";
import { countColumns, createCell, withCells, xyMatrixEdits } from "./xymatrix/xyMatrixEdits.ts";

/**
 * Lower limit for a gap, however small the box is drawn.
 */
const leastGap = 40;
/**
 * Room kept on each side of the cells, so it is taken off twice.
 */
const padding = 32;

/**
 * The place of a commutative diagram. What stands in it are labels and a layer of the drawing, and
 * it is as large as these need: a user who draws it larger gets more room between the cells.
 */
export class XyMatrixManagement extends RectShapeManagement<XyMatrixShape> {
  // It can't be turned.
  override getRotationPoints = undefined;

  getType(): string {
    return "xymatrix";
  }

  getComponent() {
    return XyMatrixView;
  }

  override getIcon() {
    return drawIcon("xymatrix", <path d={chartIcons.xymatrix} />, "XY");
  }

  override styleSupports(): readonly string[] {
    return [];
  }

  /**
   * The gaps don't follow from this size: a new shape starts with empty settings.
   */
  protected override getDefaultSize(): readonly [number, number] {
    return [260, 170];
  }

  /** A square with its upper side. */
  override createShape(info: ShapeCreationInfo): XyMatrixShape {
    const { data, ...shape } = super.createShape(info);
    // A function, so that each row gets cells of its own; one shared array would put the same
    // cells in both rows. The cells are made with the id of the new shape, which therefore has to
    // exist first.
    const row = () => [createCell(shape.id), createCell(shape.id)];
    // The matrix fields are added before the edits, which take a complete shape.
    const empty = { ...shape, data: { ...data, cells: [], arrows: [], settings: {}, source: "" } };
    return xyMatrixEdits.addArrow(withCells(empty, [row(), row()]));
  }

  override getControlPoints(
    shape: XyMatrixShape,
    subSelection: SubSelection | undefined,
    zoom: ZoomInfo,
  ): readonly ShapeControlPoint[] {
    return super.getControlPoints(shape, subSelection, zoom).filter(({ type }) => type !== "skew");
  }

  /**
   * A change of at most 0.5 counts as none, so merely moving the box keeps its gaps, as does a
   * single row or column, which has nothing between. Three columns in a box widened from 260 to
   * 360 get (360 - 64) / 2 = 148; narrowed to 120 they would get 28 and are held at 40.
   */
  protected override withRect({ data, ...shape }: XyMatrixShape, rect: Box): XyMatrixShape {
    const { p1, p2 } = geometry.normalizePointTupple(rect);
    const stretch = (before: number, now: number, count: number) =>
      Math.abs(before - now) > 0.5 && count > 1
        ? Math.max(leastGap, Math.round((now - 2 * padding) / (count - 1)))
        : undefined;
    const [old, next] = [geometry.rectWidthHeight(data), geometry.rectWidthHeight({ p1, p2 })];
    // A damaged file may lack them.
    const { cells = [] }: Partial<XyMatrixData> = data;
    const colGapPx = stretch(old.width, next.width, countColumns(cells));
    const rowGapPx = stretch(old.height, next.height, cells.length);
    // Spreading undefined adds nothing, so an unchanged direction keeps its former gap. A computed
    // gap is at least 40 and thus can't be mistaken for a missing one.
    const settings = {
      ...data.settings,
      ...(colGapPx && { colGapPx }),
      ...(rowGapPx && { rowGapPx }),
    };
    return { ...shape, data: { ...data, p1, p2, settings } };
  }
}

function XyMatrixView(props: ShapeViewProps<XyMatrixShape>): ReactNode {
  // The corners may be stored in any order, but an svg rect can't have a negative width or height.
  const { p1, p2 } = geometry.normalizePointTupple(props.shape.data);
  const box = { x: p1.x, y: p1.y, width: p2.x - p1.x, height: p2.y - p1.y };
  // The dashed frame lies on top of the plain area and ignores the pointer, so that events reach
  // what is beneath.
  return (
    <ShapeGroup view={props}>
      <rect className="transparent no-print" {...box} />
      {props.isSelected && (
        <rect
          className="real no-print"
          {...box}
          fill="none"
          stroke="#4caf50"
          strokeDasharray="4 3"
          pointerEvents="none"
        />
      )}
    </ShapeGroup>
  );
}
