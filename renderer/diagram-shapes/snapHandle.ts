import { guideDetector } from "../diagram/snapping/guideDetector.ts";
import { snapPointDetector } from "../diagram/snapping/snapPointDetector.ts";
import type { CompositeShapeEntity, ControlPointMoveInfo } from "../diagram/types.ts";
import { geometry } from "../model/geometry/geometry.ts";
import type { Point } from "../model/records/types.ts";

const reach = 5;

/**
 * Where a dragged handle goes: to a point of another shape, else to a guide, else to the grid.
 * Ctrl switches all of it off. The caller shows what the handle snapped to.
 */
export function snapHandle(info: ControlPointMoveInfo<CompositeShapeEntity<object>>): Point {
  const { dzc, isControl, otherShapes, point, snapToGridSize } = info;
  if (isControl) return point;
  info.outputSnapPoint =
    snapPointDetector.detectPoint(point, otherShapes, [], reach / dzc.zoomRatio)?.snapPoint ??
    findPlaceOnGuides(info);
  return info.outputSnapPoint ?? geometry.snapToGridSize(point, snapToGridSize);
}

function findPlaceOnGuides({
  diagramModel: { horizontalGuides, verticalGuides },
  point,
}: ControlPointMoveInfo<CompositeShapeEntity<object>>): Point | undefined {
  const vertical = guideDetector.detectVerticalWithPoints(verticalGuides, [point]);
  const horizontal = guideDetector.detectHorizontalWithPoints(horizontalGuides, [point]);
  if (!vertical && !horizontal) return undefined;
  return { x: vertical?.guide.x ?? point.x, y: horizontal?.guide.y ?? point.y };
}
