/*
 * Checks what the registered shape types do beyond drawing: scaling and moving, snapping to the
 * grid, caching of outlines, sizes of new shapes, and the way to and from paths. The managements
 * are looked up by type, so the library has to be registered before the first test. Shapes are
 * plain objects made anew by a helper, and the operations return changed copies, so the tests
 * don't depend on their order.
 */
import { beforeAll, expect, test } from "vitest";
import { at } from "../diagram/diagramFixture.ts";
import { compositeShapeRegistry } from "../diagram/entities/compositeShapeRegistry.ts";
import { gridSnapper } from "../diagram/snapping/gridSnapper.ts";
import type {
  CompositeShapeEntity,
  DiagramBlock,
  GroupEntity,
  ShapeCreationInfo,
  ShapeEntity,
} from "../diagram/types.ts";
import { geometry } from "../model/geometry/geometry.ts";
import { entityOutlines } from "./entityOutlines.ts";
import { matchesShowWhen } from "./matchesShowWhen.ts";
import { pathDataShapeConversions } from "./pathDataShapeConversions.ts";
import { registerShapeLibrary } from "./shapeLibrary.ts";

beforeAll(() => registerShapeLibrary());

const managementOf = (type: string) =>
  compositeShapeRegistry.getCompositeShapeManagementFromType(type);

/**
 * More fields go into the data, not the shape, and may override the corners. Every shape has the
 * same id, also where a test puts two of them together.
 */
const boxOf = (type: string, width: number, height: number, more = {}): CompositeShapeEntity => ({
  id: "dp1",
  type,
  data: { p1: at(0, 0), p2: at(width, height), ...more },
});

/**
 * The least a new shape needs to know; at a zoom of 1 the expected sizes need no conversion.
 */
const diagram: ShapeCreationInfo = {
  dzc: { zoomRatio: 1 },
  diagramRect: { left: 0, top: 0, right: 600, bottom: 600, width: 600, height: 600 },
};

test("stretched with others, a square becomes a rectangle and an axis keeps its crossing", () => {
  // The second box doubles the width alone, the third doubles both sides.
  const [from, wide, large] = [
    { p1: at(0, 0), p2: at(50, 50) },
    { p1: at(0, 0), p2: at(100, 50) },
    { p1: at(0, 0), p2: at(100, 100) },
  ];
  // Uneven stretching can't leave a square, so the type changes; even stretching keeps it, also
  // when the shape is turned.
  const square = managementOf("square");
  expect(square.scale(boxOf("square", 50, 50), from, wide).type).toBe("rectangle");
  expect(square.scale(boxOf("square", 50, 50, { rotation: 30 }), from, large).type).toBe("square");

  // The crossing at (10, 40) goes to x 20 as the width doubles, while y stays. The move starts
  // again from the unscaled axis, hence (15, 45). The spring's data holds no lengths, so its
  // doubled defaults appear.
  const axis = boxOf("axis2d", 50, 50, { cp: at(10, 40) });
  expect(managementOf("axis2d").scale(axis, from, wide).data).toMatchObject({ cp: at(20, 40) });
  expect(managementOf("axis2d").move(axis, at(5, 5)).data).toMatchObject({ cp: at(15, 45) });
  expect(managementOf("spring").scale(boxOf("spring", 50, 50), from, wide).data).toMatchObject({
    distance: 40,
    smallDistance: 12,
    endLength: 40,
  });
});

test("symbols go to the grid by their terminals, also with others and in groups", () => {
  // The cast is needed because the helper's shape has no subType, which names the symbol.
  const symbol = (subType: string, height: number, more = {}) =>
    ({ ...boxOf("generic-shape", 80, height, more), subType }) as ShapeEntity;
  const [resistor, box] = [symbol("resistor-1", 24), boxOf("rectangle", 80, 24) as ShapeEntity];
  const group = { id: "dg1", entities: [box, resistor] } as GroupEntity;
  const groupBox = { p1: at(0, 0), p2: at(80, 24) };
  // Moved by 4, the resistor's terminals go from y 12 to 16 and on to 20, the next multiple of 10,
  // which makes 8 in all. In x, 3 goes back to 0.
  const grid = { gridSize: 10, delta: at(3, 4), groupBox, diagram: {} as DiagramBlock };
  // The resistor's are at half its height, or at (40, -28) and (40, 52) when it is upright.
  expect(gridSnapper.snapSingle(resistor, grid).delta).toEqual(at(0, 8));
  // Turned about its center (40, 12): the ends at -28 and 52 become -20 and 60, again 8.
  const upright = symbol("resistor-1", 24, { rotation: 90 });
  expect(gridSnapper.snapSingle(upright, grid).delta).toEqual(at(0, 8));
  // Its terminal is at the middle of the top, so at (40, 0), and the move by (3, 4) rounds back to
  // nothing.
  expect(gridSnapper.snapSingle(symbol("signal-ground", 66), grid).delta).toEqual(at(0, 0));
  expect(gridSnapper.snapSingle(group, grid).delta).toEqual(at(0, 8));
  expect(gridSnapper.snapEntities([box, resistor], grid)).toEqual(at(0, 8));
  // Without a symbol among them the same move rounds to 0, which shows that the 8 above comes from
  // the resistor.
  expect(gridSnapper.snapEntities([box, box], grid)).toEqual(at(0, 0));
});

test("an outline is computed anew only when data or settings change", () => {
  const shape = boxOf("rectangle", 10, 10);
  const management = managementOf("rectangle");
  const first = management.getBreakdownInfo(shape);
  // A new shape object and another style leave the cached result in place, as data is still the
  // same object.
  expect(management.getBreakdownInfo({ ...shape, style: { thickness: 3 } })).toBe(first);
  // A copy with equal content counts as a change: identity decides, not the values.
  expect(management.getBreakdownInfo({ ...shape, data: { ...shape.data } })).not.toBe(first);
});

test("new shapes have the size of their type", () => {
  const getSize = (type: string, more: Partial<ShapeCreationInfo> = {}) => {
    const { data } = managementOf(type).createShape({ ...diagram, ...more });
    return [geometry.rectWidth(data), geometry.rectHeight(data)];
  };
  expect(getSize("rectangle")).toEqual([70, 40]);
  // A width of 0 acts like none given, so the type's own size is used.
  expect(getSize("arrow-head-1", { shapeWidth: 0 })).toEqual([30, 30]);
  expect(getSize("circle", { shapeWidth: 20, shapeHeight: 20 })).toEqual([20, 20]);
  // The symbol is drawn as 100 by 60; 80 by 48 keeps that proportion.
  expect(getSize("generic-shape", { customData: "capacitor-1" })).toEqual([80, 48]);
  // The info has no style, so this fill comes from the type.
  expect(managementOf("curve-left-arrow").createShape(diagram).style).toEqual({
    fillColor: [255, 255, 255, 1],
  });
});

test("a shape of an unknown type can be moved and keeps its fields", () => {
  // The casts get past the types, which don't know such a shape. The registry still has to hand
  // out a management for it, and moving mustn't drop the extra field.
  const shape = { id: "dp1", type: "hologram", depth: 3 } as unknown as CompositeShapeEntity;
  const management = compositeShapeRegistry.getShapeManagement(shape);
  expect(management.getBoundingRect(shape)).toBeDefined();
  expect(management.move(shape, at(10, 0))).toMatchObject({ type: "hologram", depth: 3 });
});

test("the result of a path operation becomes a shape that stands in its place", () => {
  const path = [
    "Path",
    {
      applyMatrix: true,
      closed: true,
      segments: [
        [10, 20],
        [50, 20],
        [30, 60],
      ],
    },
  ] as const;
  // The box is that of the segments: x from 10 to 50 and y from 20 to 60. Converting back has to
  // give the very path that went in.
  const shape = pathDataShapeConversions.createShape(path, undefined);
  expect(shape.data).toEqual({ p1: at(10, 20), p2: at(50, 60) });
  expect(pathDataShapeConversions.getPaperPathForImporting(shape)).toEqual(path);
});

test("polygons and shapes with an inside can be combined", () => {
  const corners = [at(0, 0), at(10, 0), at(0, 10)];
  const polygon = { id: "ds1", type: "polygon", data: corners } as const;
  // Same corners as the polygon but without a type, so it counts as a line and has no path to
  // combine.
  const line = { id: "da1", data: corners };
  const entities = [polygon, line, boxOf("doc-cube", 10, 10), boxOf("parabola", 10, 10)];
  // The first item of a path is its kind; the optional access turns a missing path into undefined.
  expect(entities.map((entity) => entityOutlines.getPaperPath(entity)?.[0])).toEqual([
    "Path",
    undefined,
    "Path",
    undefined,
  ]);
  // The first part has no paint of its own, the other two are mere strokes.
  expect(entityOutlines.getParts(boxOf("doc-cube", 10, 10)).map(({ paint }) => paint)).toEqual([
    undefined,
    "stroke",
    "stroke",
  ]);
});

// The expected values are for counts of 1, 2 and 3. In the third row both conditions have to hold:
// 1 fails the minimum and 2 isn't listed, so 3 remains. Without a condition everything shows.
test.each([
  [{ parameter: "count", atLeast: 2 }, [false, true, true]],
  [{ parameter: "count", equals: 1 }, [true, false, false]],
  [{ parameter: "count", atLeast: 2, oneOf: [1, 3] }, [false, false, true]],
  [undefined, [true, true, true]],
])("what a figure shows when %o", (showWhen, expected) => {
  expect([1, 2, 3].map((count) => matchesShowWhen({ showWhen }, { count }))).toEqual(expected);
});
