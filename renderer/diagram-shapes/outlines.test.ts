/*
 * Checks the geometry of shapes through the registry that registerShapeLibrary fills once before
 * all tests. Shapes are plain records, and helpers write their outlines and handles as short texts
 * that are easy to compare. Two tests compare chosen shapes with known coordinates. The other two
 * walk through the registered types, so a type that is added later is checked without being named
 * here.
 */
import { beforeAll, expect, test } from "vitest";
import { at, diagramOf } from "../diagram/diagramFixture.ts";
import { compositeShapeRegistry } from "../diagram/entities/compositeShapeRegistry.ts";
import { pathVisitor } from "../diagram/paths/pathVisitor.ts";
import type { CompositeShapeEntity, ShapeManagement } from "../diagram/types.ts";
import type { PathSegment } from "../model/geometry/genericLines.ts";
import { registerShapeLibrary } from "./shapeLibrary.ts";

// The tables of test.each are built before this hook runs. They may hold plain records from
// shapeOf, but managementOf has to wait until a test's body.
beforeAll(() => registerShapeLibrary());

/**
 * The box starts at 0, 0, so coordinates can be read as distances from its corner. Entries of
 * `more` go into data after the corners and could replace them.
 */
const shapeOf = (
  type: string,
  width: number,
  height: number,
  more: object = {},
  settings?: CompositeShapeEntity["settings"],
): CompositeShapeEntity => ({
  id: "dp1",
  type,
  data: { p1: at(0, 0), p2: at(width, height), ...more },
  settings,
});

const managementOf = (shape: CompositeShapeEntity): ShapeManagement =>
  compositeShapeRegistry.getShapeManagement(shape);

/**
 * Keeps one decimal, and adding 0 turns a negative zero into a plain one: -0.04 becomes 0.
 */
const round = (value: number) => Math.round(value * 10) / 10 + 0;

/** The ends of the outline's lines. */
const trace = (shape: CompositeShapeEntity) =>
  (managementOf(shape).getBreakdownInfo(shape).data as readonly PathSegment[])
    .map(({ p2 }) => `${round(p2.x)},${round(p2.y)}`)
    .join(" ");

/**
 * Keeps the square handles alone, in the order in which the management returns them, so a changed
 * order fails the test too.
 */
const traceHandles = (shape: CompositeShapeEntity) =>
  managementOf(shape)
    .getControlPoints(shape, undefined, { zoomRatio: 1 })
    .filter(({ type }) => type === "square")
    .map(({ p }) => `${round(p.x)},${round(p.y)}`)
    .join(" ");

// The turned component has its centre at 40, 12. Its ends lie 40 to the left and right of that,
// and a turn by 90 degrees puts them 40 above and below, at 40,-28 and 40,52.
test.each([
  [
    "a component",
    { ...shapeOf("generic-shape", 80, 24), subType: "resistor-1" },
    ["0,12", "80,12"],
  ],
  [
    "a turned one",
    { ...shapeOf("generic-shape", 80, 24, { rotation: 90 }), subType: "resistor-1" },
    ["40,-28", "40,52"],
  ],
  ["a spring", shapeOf("spring", 90, 20, { ends: "both" }), ["0,10", "90,10"]],
  ["a cut spring", shapeOf("spring", 70, 40), ["0,20", "70,1.5"]],
])("both ends of %s attract others", (_name, shape, ends) => {
  const points = managementOf(shape).getSnapablePoints(shape);
  // Further points may be there, and the order is free.
  expect(points.map(({ x, y }) => `${round(x)},${round(y)}`)).toEqual(expect.arrayContaining(ends));
});

// Each outline lists only the ends of lines, so a closed one starts at its last entry. The pie
// shows it: from 60,30 the arc runs to 30,60, then come the centre 30,30 and the way back to
// 60,30.
test.each([
  [shapeOf("right-arrow", 100, 40), "60,10 60,0 100,20 60,40 60,30 0,30 0,10", "60,0 0,10"],
  [
    shapeOf("right-arrow", 100, 40, { flipX: true, arrowPercentage: 0.5 }),
    "50,10 50,0 0,20 50,40 50,30 100,30 100,10",
    "50,0 100,10",
  ],
  [
    shapeOf("bend-arrow", 70, 40),
    "0,25.6 21.6,4 50,4 50,0 70,10 50,20 50,16 21.6,16 12,25.6 12,40 0,40",
    "50,0 12,40 70,20 21.6,0",
  ],
  [
    shapeOf("curve-left-arrow", 50, 70),
    "50,0 50,15 0,40 30,62.9 30,67.9 50,57.5 30,42.9 30,47.9 0,25 0,25",
    "30,70 50,15 50,45",
  ],
  [shapeOf("doc-rounded-rect", 70, 40), "8,0 62,0 70,8 70,32 62,40 8,40 0,32 0,8", "8,0"],
  [shapeOf("doc-half-frame", 100, 100, { widthPercentage: 1 }), "100,0 0,100 0,0", "100,0 0,30"],
  [shapeOf("doc-trapezoid", 100, 50, { percentage: 2 }), "50,0 100,50 0,50", "50,0"],
  [shapeOf("doc-pie", 60, 60, { angle2: 90 }), "30,60 30,30 60,30", "60,30 30,60"],
  [shapeOf("flow-data", 80, 40), "80,0 65,40 0,40 15,0", ""],
  // Rounded corners are for the eye only.
  [shapeOf("rectangle", 100, 40, {}, { cornerRadius: 30 }), "100,0 100,40 0,40 0,0", ""],
  [shapeOf("spring", 60, 0), "60,0", ""],
] as const)("outline and handles of %o", (shape, outline, handles) => {
  expect([trace(shape), traceHandles(shape)]).toEqual([outline, handles]);
});

const turned = { rotation: 40, skewX: 15, flipX: true };

/** Every type with handles of its own, as it is and transformed. */
test("a handle lies where it was dragged to", () => {
  // Collected instead of failing at the first, so that one run names all the handles that stray.
  const strays: string[] = [];
  for (const management of compositeShapeRegistry.getCompositesMts()) {
    if (management.getType() === "complex") continue;
    for (const shape of [
      shapeOf(management.getType(), 100, 60),
      shapeOf(management.getType(), 70, 90, turned),
    ]) {
      // Found by key, since a drag returns another shape whose handles lie elsewhere.
      const findHandle = (owner: CompositeShapeEntity, key: string) =>
        management
          .getControlPoints(owner, undefined, { zoomRatio: 1 })
          .find((handle) => handle.key === key)?.p;
      // No other shapes, grid or modifier keys take part, so the result depends on the point
      // alone.
      const drag = (owner: CompositeShapeEntity, key: string, x: number, y: number) =>
        management.moveControlPoint({
          key,
          point: at(x, y),
          shape: owner,
          otherShapes: [],
          diagramModel: diagramOf({}),
          dzc: { zoomRatio: 1 },
          snapToGridSize: 0,
          isShift: false,
          isControl: false,
          isAlt: false,
          e: { ctrlKey: false, shiftKey: false, altKey: false },
        });
      for (const { key, p } of management.getControlPoints(shape, undefined, { zoomRatio: 1 })) {
        // A handle may slide along a track only, so this first drag needn't end at the pointer.
        // Where it did end is the reference for the second drag.
        const moved = drag(shape, key, p.x + 4, p.y + 3);
        const place = findHandle(moved, key);
        // The sum is finite only if both coordinates are, so one check finds a NaN or an infinity
        // in either.
        if (!place || !Number.isFinite(place.x + place.y)) {
          strays.push(`${shape.type} ${key}`);
          continue;
        }
        // Taken up and put down again, it changes nothing.
        const again = findHandle(drag(moved, key, place.x, place.y), key);
        // Stays undefined if the handle is gone after the second drag, which counts as straying as
        // well.
        const way = again && Math.hypot(again.x - place.x, again.y - place.y);
        if (way === undefined || way > 0.05) strays.push(`${shape.type} ${key} ${way}`);
      }
    }
  }
  expect(strays).toEqual([]);
});

test("outlines that are combined with others are closed and whole", () => {
  // Gives one flag for each simple path, or undefined for a shape that has no paper path.
  const count = (shape: CompositeShapeEntity) => {
    const path = managementOf(shape).getPaperPath?.(shape);
    return path && pathVisitor.getSimplePaths(path).map(([, { closed }]) => closed);
  };
  // Shapes without a paper path drop out here, as undefined passes no filter.
  const open = compositeShapeRegistry
    .getCompositesMts()
    .map((management) => shapeOf(management.getType(), 100, 60, turned))
    .filter((shape) => !["complex", "line-box", "generic-shape"].includes(shape.type))
    .filter((shape) => count(shape)?.includes(false))
    .map(({ type }) => type);
  // The order is that of the registry. A new type with an open path fails here until it is listed.
  expect(open).toEqual(["arc", "curve-left-arrow", "curve-right-arrow", "flow-sort", "doc-arc"]);
  // The lengths count separate paths: a donut has two, the disk one, and an image offers no path
  // at all.
  expect(count(shapeOf("doc-donut", 60, 60))).toHaveLength(2);
  expect(count(shapeOf("flow-magnetic-disk", 60, 70))).toHaveLength(1);
  expect(count(shapeOf("image", 60, 70))).toBeUndefined();
});
