/*
 * Makes the lines, polygons and labels that get inserted into a diagram, and moves a shape back
 * inside its canvas. createLine and createLabel both ask findPlace for a box and take their
 * coordinates from its corners. They return new objects and add nothing to a diagram, so the
 * caller has to store them. keepOnCanvas starts from a finished shape and works through the
 * registry's management for it.
 */
import { compositeShapeRegistry } from "../../diagram/entities/compositeShapeRegistry.ts";
import { shapePlacement } from "../../diagram/shapePlacement.ts";
import type {
  ArrowEntity,
  CompositeShapeEntity,
  LabelEditorModel,
  LineLook,
  PolygonEntity,
  ShapeCreationInfo,
} from "../../diagram/types.ts";
import { geometry } from "../../model/geometry/geometry.ts";
import { idGenerator } from "../../model/records/idGenerator.ts";
import { modelFactory } from "../../model/records/modelFactory.ts";
import type { Box, Point } from "../../model/records/types.ts";

const lineKinds = [
  "straight-no-head",
  "cubic-no-head",
  "straight",
  "cubic",
  "polygon",
  "polygon-curve",
] as const;

export type LineKind = (typeof lineKinds)[number];

/**
 * The cast widens the tuple, whose own includes would accept a LineKind as its argument but no
 * other string.
 */
export const isLineKind = (type: string): type is LineKind =>
  (lineKinds as readonly string[]).includes(type);

export type LabelKind = "math" | "text" | "text-box";

const plainLine: LineLook = { head: "no", tail: "no", shaft: "-", mVer: 1 };
const arrow: LineLook = { ...plainLine, head: ">" };

/** What the items bar inserts, where the user sees it. */
export const newEntities = {
  createLine(kind: LineKind, info: ShapeCreationInfo): ArrowEntity | PolygonEntity {
    const isPolygon = kind === "polygon" || kind === "polygon-curve";
    const { p1, p2 } = findPlace(info, 100, isPolygon ? 70 : 50);
    switch (kind) {
      case "straight":
      case "straight-no-head":
        // The end takes its y from p1, so the line is level whatever the height of the box.
        return {
          id: idGenerator.nextDiagramArrowId(),
          ...(kind === "straight" ? arrow : plainLine),
          data: [p1, { x: p2.x, y: p1.y }],
        };
      case "cubic":
      case "cubic-no-head":
        // The control points are fixed offsets, so they stay at 50 even where findPlace makes the
        // box narrower than 100.
        return {
          id: idGenerator.nextDiagramArrowId(),
          type: "cubic",
          ...(kind === "cubic" ? arrow : plainLine),
          data: [{ p1, p2, cp: { dx: 50, dy: 0 }, cp2: { dx: -50, dy: 0 } }],
        };
      case "polygon": {
        // A box from (0, 0) to (100, 70) gives the triangle (50, 0), (100, 70), (0, 70).
        const top = { x: (p1.x + p2.x) / 2, y: p1.y };
        const data = [top, p2, { x: p1.x, y: p2.y }];
        return { id: idGenerator.nextDiagramShapeId(), type: "polygon", data };
      }
      case "polygon-curve":
        return {
          id: idGenerator.nextDiagramShapeId(),
          type: "polygon-curve",
          data: geometry.ellipseToCubicBeziers(p1, p2).map(geometry.toRelativeControlPointCubic),
        };
    }
  },

  /** With the room that it may take. */
  createLabel(
    kind: LabelKind,
    info: ShapeCreationInfo,
    center?: Point,
  ): { readonly label: LabelEditorModel; readonly box: Box } {
    // The box comes from findPlace even when a center is given, so the label need not lie in the
    // middle of it.
    const box = findPlace(info, 120, 50);
    const label: LabelEditorModel = {
      ...modelFactory.createEmptyEditor(),
      id: idGenerator.nextDiagramEditorId(),
      ...(kind !== "math" && { isTextMode: true }),
      shape: {
        data: {
          p: center ?? geometry.getCenterPoint(box),
          ...(kind === "text-box" && { size: geometry.rectWidthHeight(box) }),
        },
        ...(kind === "text-box" && { frameType: "rectangle" as const }),
      },
    };
    return { label, box };
  },
};

/** A small canvas may end before the usual place of a new shape. */
export function keepOnCanvas(
  shape: CompositeShapeEntity,
  { offsetHeight, offsetWidth }: Pick<HTMLElement, "offsetHeight" | "offsetWidth">,
): CompositeShapeEntity {
  const management = compositeShapeRegistry.getShapeManagement(shape);
  const { p1, p2 } = management.getBoundingRect(shape);
  // The shift along one axis. With start 380, end 480 and size 400 it is -80. The outer max puts
  // the start first: a shape from 10 to 500 moves by -10, not -100, so its beginning stays
  // visible.
  const getWayBack = (start: number, end: number, size: number) =>
    Math.max(-start, Math.min(0, size - end));
  const x = getWayBack(p1.x, p2.x, offsetWidth);
  const y = getWayBack(p1.y, p2.y, offsetHeight);
  // Without a shift the same object comes back, so callers can compare by identity.
  return x || y ? management.move(shape, { x, y }) : shape;
}

/** On a small canvas with room around it. */
function findPlace(info: ShapeCreationInfo, width: number, height: number): Box {
  // A canvas 300 wide at zoom 2 allows 0.6 * 300 / 2 = 90. The height is then capped by that
  // width, so a shape never gets taller than wide.
  const shapeWidth = Math.min(width, (0.6 * info.diagramRect.width) / info.dzc.zoomRatio);
  const shape = { ...info, shapeWidth, shapeHeight: Math.min(height, shapeWidth) };
  const { p1, p2 } = shapePlacement.createRectWrapShape(shape, "rectangle").data;
  return { p1, p2 };
}
