/*
 * Lets the user edit a freely shaped path point by point. The path data is the only geometry
 * stored, so bounds and centre are derived from it, and moving, scaling, turning, skewing and
 * flipping all rewrite its points through movePoints. Points are numbered through all simple paths
 * in turn, and that number links the control points, the sub-selection and the settings panel.
 * Double-clicking the drawing splits the path to add a point, while the panel removes the selected
 * point or opens a closed path there. Changes produce new shape objects and leave the old one
 * untouched.
 */
import type { MouseEvent, ReactNode } from "react";
import { genericPaths } from "../diagram/paths/genericPaths.ts";
import { paperPathOperations } from "../diagram/paths/paperPathOperations.ts";
import { paperPathTransforms } from "../diagram/paths/paperPathTransforms.ts";
import { pathSegments } from "../diagram/paths/pathSegments.ts";
import { pathVisitor } from "../diagram/paths/pathVisitor.ts";
import { shapePlacement } from "../diagram/shapePlacement.ts";
import { gridSnapper } from "../diagram/snapping/gridSnapper.ts";
import type {
  BreakdownInfo,
  CompositeShapeEntity,
  ControlPointMoveInfo,
  MinMax,
  MoveOptions,
  PathJson,
  PathPoint,
  ShapeControlPoint,
  ShapeCreationInfo,
  ShapeSettingsProps,
  ShapeViewProps,
  SimplePath,
  SubSelection,
} from "../diagram/types.ts";
import type { FixedContextHandler } from "../editor-view/types.ts";
import { geometry } from "../model/geometry/geometry.ts";
import { pointScaling } from "../model/geometry/pointScaling.ts";
import { skewGeometry } from "../model/geometry/skewGeometry.ts";
import { idGenerator } from "../model/records/idGenerator.ts";
import type { Box, Point } from "../model/records/types.ts";
import { PanelIcon } from "../ui/icons/PanelIcon.tsx";
import { ShapeManagementBase } from "./ShapeManagementBase.tsx";
import { ShapeGroup, ShapeParts } from "./ShapeView.tsx";
import { PanelButton, PanelRow } from "./shapePanels.tsx";
import { snapHandle } from "./snapHandle.ts";

type ComplexShape = CompositeShapeEntity<PathJson>;

/**
 * Marks a sub-selection as a point of this kind of shape. The control points write it, and the
 * settings panel ignores a sub-selection of another type.
 */
const controlType = "complex-shape-control";

/** A path whose points the user edits. It has no box: its data is the path itself. */
export class ComplexManagement extends ShapeManagementBase<ComplexShape> {
  getType(): string {
    return "complex";
  }

  getComponent() {
    return ComplexView;
  }

  override getSettingsComponent() {
    return ComplexSettings;
  }

  createShape(info: ShapeCreationInfo): ComplexShape {
    const { p1, p2 } = shapePlacement.createRectWrapShape(info, this.getType()).data;
    // A V across the wrapping box: a box from (0, 0) to (100, 60) gives (0, 0), (50, 60) and (100,
    // 0).
    const points = [p1, { x: (p1.x + p2.x) / 2, y: p2.y }, { x: p2.x, y: p1.y }];
    return {
      id: idGenerator.nextDiagramCompositeShapeId(),
      type: this.getType(),
      data: genericPaths.fromPoints(points),
    };
  }

  /**
   * Hands out the shape's own data without copying it, so callers must not alter it in place.
   */
  getPaperPath = ({ data }: ComplexShape): PathJson => data;

  getBreakdownInfoWhenInvalidCache({ data }: ComplexShape): BreakdownInfo {
    return { data: genericPaths.pathToLines(data) };
  }

  override getSnapablePoints({ data }: ComplexShape): readonly Point[] {
    return getPoints(data);
  }

  /**
   * Measured from the lines of the breakdown and not from the points, since a curve can bulge past
   * the points it joins.
   */
  getBoundingRect(shape: ComplexShape): Box {
    return geometry.genericLinesBbox(this.getBreakdownInfo(shape).data);
  }

  minMaxHorizontal(shape: ComplexShape): MinMax {
    const { p1, p2 } = this.getBoundingRect(shape);
    return { min: p1.x, max: p2.x };
  }

  minMaxVertical(shape: ComplexShape): MinMax {
    const { p1, p2 } = this.getBoundingRect(shape);
    return { min: p1.y, max: p2.y };
  }

  getCentralPoint(shape: ComplexShape): Point {
    return geometry.getCenterPoint(this.getBoundingRect(shape));
  }

  override getControlPoints(
    { data }: ComplexShape,
    subSelection: SubSelection | undefined,
  ): readonly ShapeControlPoint[] {
    // The key is the point's number as text, which moveControlPoint compares with its own count.
    // The same number goes into the sub-selection, where findPoint turns it back into a place.
    return getPoints(data).map((p, index) => ({
      key: String(index),
      p,
      type: "circle",
      selected: subSelection?.type === controlType && subSelection.index === index,
      subSelectionOnClick: { type: controlType, index },
    }));
  }

  override moveControlPoint(info: ControlPointMoveInfo<ComplexShape>): ComplexShape {
    const { x, y } = snapHandle(info);
    // Starts at -1 because the callback counts up before it compares, so the first segment is 0.
    // The count matches the keys only as long as segmentTransform visits segments in the order of
    // getPoints.
    let index = -1;
    const data = paperPathTransforms.segmentTransform((segment) => {
      index++;
      return String(index) === info.key
        ? paperPathOperations.changeSegmentPoint(segment, [x, y])
        : segment;
    }, info.shape.data);
    return { ...info.shape, data };
  }

  /**
   * With no box or parameters beside the path, there is nothing to derive anew, and the same
   * object comes back.
   */
  changeShapeData(shape: ComplexShape): ComplexShape {
    return shape;
  }

  // Transforms

  move(shape: ComplexShape, delta: Point, { snapGridOptions }: MoveOptions = {}): ComplexShape {
    // With a grid of 2 or more the step is worked out from the shape's points and `delta` is not
    // used. One step serves all points, so snapping cannot distort the shape.
    const way =
      snapGridOptions && snapGridOptions.gridSize >= 2
        ? gridSnapper.getMinDeltaForPoints(getPoints(shape.data), snapGridOptions)
        : delta;
    return movePoints(shape, (point) => geometry.addPoint(point, way));
  }

  scale(shape: ComplexShape, from: Box, to: Box, isFlipX = false): ComplexShape {
    return movePoints(shape, (point) => pointScaling.scalePoint(point, from, to, isFlipX));
  }

  /**
   * The turn is written into the points and no angle is kept. The centre is that of the current
   * bounding box, which may shift after a turn, so two turns of 45 degrees can end elsewhere than
   * one of 90. Use rotateAround with a fixed centre where that matters.
   */
  rotate(shape: ComplexShape, degrees: number): ComplexShape {
    return this.rotateAround(shape, degrees, this.getCentralPoint(shape));
  }

  rotateAround(shape: ComplexShape, degrees: number, center: Point): ComplexShape {
    return movePoints(shape, geometry.rotatorAround(center, degrees));
  }

  skewXAtCenter(shape: ComplexShape, skewX: number, center: Point): ComplexShape {
    return movePoints(shape, (point) => skewGeometry.pointSkewed(center, skewX, point));
  }

  flipHorizontally(shape: ComplexShape): ComplexShape {
    // Read once before any point moves, so all points are mirrored about the same axis.
    const { x } = this.getCentralPoint(shape);
    return movePoints(shape, (point) => geometry.flipHorizontallyPoint(point, x));
  }

  flipVertically(shape: ComplexShape): ComplexShape {
    const { y } = this.getCentralPoint(shape);
    return movePoints(shape, (point) => geometry.flipVerticallyPoint(point, y));
  }

  flipToLineThroughPoint(shape: ComplexShape, point: Point): ComplexShape {
    // The mirror line runs through `point` and `along`, the latter found by a quarter turn from
    // the shape's centre and `point`.
    const along = geometry.pointRotate(this.getCentralPoint(shape), point, -90);
    return movePoints(shape, (place) => geometry.reflectPointOverLine(place, point, along));
  }

  flipToPoint(shape: ComplexShape, point: Point): ComplexShape {
    return movePoints(shape, (place) => geometry.reflectPoint(place, point));
  }
}

const toPoint = ([x, y]: PathPoint): Point => ({ x, y });

/** Of all simple paths in turn, which is also how points are numbered. */
const getPoints = (path: PathJson): readonly Point[] =>
  pathVisitor
    .getSimplePaths(path)
    .flatMap(([, { segments }]) =>
      segments.map((segment) => toPoint(pathSegments.getSegmentPoint(segment))),
    );

/**
 * Applies one mapping of points to the whole path, curves included. All transforms of the class go
 * through here, so they need only say where a single point goes.
 */
function movePoints(shape: ComplexShape, move: (point: Point) => Point): ComplexShape {
  const movePair = (pair: PathPoint): PathPoint => {
    const { x, y } = move(toPoint(pair));
    return [x, y];
  };
  const data = paperPathTransforms.segmentTransform((segment) => {
    const before = pathSegments.getSegmentPoint(segment);
    const point = movePair(before);
    // Handles are stored relative to their point, so each is made absolute, moved, and made
    // relative to the moved point again. Doubling about the origin takes point (10, 10) with
    // handle (5, 0) to (20, 20): the handle's end goes from (15, 10) to (30, 20), leaving (10, 0).
    // Mapping the bare handle would add any shift to it. A missing handle stays missing.
    const moveHandle = (handle: PathPoint | undefined) =>
      handle &&
      pathSegments.segPointSubstract(movePair(pathSegments.segPointAdd(before, handle)), point);
    return pathSegments.create(
      point,
      moveHandle(pathSegments.getHandleIn(segment)),
      moveHandle(pathSegments.getHandleOut(segment)),
    );
  }, shape.data);
  return { ...shape, data };
}

function ComplexView(props: ShapeViewProps<ComplexShape>): ReactNode {
  const { fixedContextHandler, getBaseElement, onShapeChanged, shape } = props;
  const addPoint = (event: MouseEvent) => {
    // Without a mounted base element the click cannot be placed in the diagram, so it is ignored.
    const base = getBaseElement()?.getBoundingClientRect();
    if (!base) return;
    const context = fixedContextHandler as FixedContextHandler | undefined;
    const zoom = context?.getMtFuncs().getDocZoomContainer().zoomRatio ?? 1;
    // From window pixels to diagram units: a click at 300 with the base at 100 and a zoom of 2
    // lands at 100.
    const [x, y] = [(event.clientX - base.left) / zoom, (event.clientY - base.top) / zoom];
    const data = paperPathOperations.splitAtPoint(shape.data, x, y);
    // Getting the same object back means that nothing was split, and no change is reported.
    if (data !== shape.data) onShapeChanged({ ...shape, data });
  };
  return (
    <ShapeGroup view={props}>
      <g onDoubleClick={addPoint}>
        <ShapeParts view={props} parts={[{ lines: genericPaths.pathToLines(shape.data) }]} />
      </g>
    </ShapeGroup>
  );
}

function ComplexSettings({
  entity,
  onEntityChanged,
  subSelection,
}: ShapeSettingsProps<ComplexShape>): ReactNode {
  // Looked up anew at each render, so a number beyond the current points yields undefined and both
  // buttons are disabled.
  const selected =
    subSelection?.type === controlType
      ? findPoint(entity.data, Number(subSelection.index))
      : undefined;
  const change = (data: PathJson) => {
    if (data !== entity.data) onEntityChanged({ ...entity, data });
  };
  return (
    <PanelRow>
      <PanelButton
        title="Remove Selected Point"
        disabled={!selected}
        onPress={() => selected && change(removePoint(entity.data, selected))}
      >
        <PanelIcon d="M1 12 L7 5 L17 10 M5 5 a2 2 0 1 0 4 0 a2 2 0 1 0 -4 0 M11 3 H17" />
      </PanelButton>
      <PanelButton
        title="Unclose Path At this Point"
        disabled={!selected?.path[1].closed}
        onPress={() =>
          selected &&
          change(paperPathOperations.unclosePath(entity.data, selected.path, selected.index))
        }
      >
        <PanelIcon d="M7 2 L2 13 H16 L11 2" />
      </PanelButton>
    </PanelRow>
  );
}

/**
 * A point as its simple path and its position there, in place of the number that runs through all
 * paths.
 */
interface PathPlace {
  readonly path: SimplePath;
  /** Within that path. */
  readonly index: number;
}

/**
 * Turns the running number into a place by taking off the length of each path passed. With paths
 * of 3 and 4 points, number 5 becomes index 2 of the second one. A number past the end, or NaN,
 * finds nothing.
 */
function findPoint(path: PathJson, number: number): PathPlace | undefined {
  let index = number;
  for (const simple of pathVisitor.getSimplePaths(path)) {
    const count = simple[1].segments.length;
    if (index < count) return { path: simple, index };
    index -= count;
  }
  return undefined;
}

/**
 * Leaves out one point and keeps the others with their handles as they are. A path of three points
 * may shrink to two, but one of two points is left alone.
 */
const removePoint = (path: PathJson, selected: PathPlace): PathJson =>
  pathVisitor.update(path, (simple) => {
    const [kind, attributes] = simple;
    // Paths are told apart by reference and not by content, so `selected` must have been found in
    // this same `path` object.
    if (simple !== selected.path || attributes.segments.length <= 2) return simple;
    const segments = attributes.segments.filter((_, index) => index !== selected.index);
    return [kind, { ...attributes, segments }];
  });
