/*
 * Checks that turning, skewing, scaling and mirroring put entities and boxes where geometry says
 * they belong. The tests for entities run whole transformations on small fixtures and compare
 * points, rotations and the labels that groups link to. Going there and back again must restore
 * the original, which is tried for a group's frame, a curve and mirrored boxes. The shapes are
 * registered once beforehand, because composite shapes are looked up in a registry.
 */
import { beforeAll, expect, test } from "vitest";
import { geometry } from "../../model/geometry/geometry.ts";
import { shapeTransforms } from "../../model/geometry/shapeTransforms.ts";
import type { Box, Point, ShapeRect } from "../../model/records/types.ts";
import {
  at,
  box,
  connection,
  diagramOf,
  label,
  line,
  registerBoxShapes,
  renderedAs,
} from "../diagramFixture.ts";
import { rectTransforms } from "../paths/rectTransforms.ts";
import type { CurveEntity, DiagramEntity, GroupEntity } from "../types.ts";
import {
  groupTransform,
  rotateEntities,
  scaleEntities,
  skewEntities,
  untransformedGroupRect,
} from "./entityTransforms.ts";

beforeAll(registerBoxShapes);

const rounded = (points: readonly Point[]) =>
  points.map(geometry.roundPoint).map(({ x, y }) => `${x + 0},${y + 0}`);
const pointsOf = (entity: DiagramEntity | undefined) =>
  rounded((entity as { data: readonly Point[] }).data);

const text = label("de1", at(10, 0), { data: { p: at(10, 0), rotation: 300 } });
/**
 * The label isn't a member itself; the group holds a link to it, and the label lives in the
 * elements.
 */
const group: GroupEntity = {
  id: "dg1",
  entities: [line("da1", at(0, 0), at(10, 0)), { id: "dl1", linkedId: "de1" }],
};
const { elements } = diagramOf({}, text);

test("a group turns with the labels it links to", () => {
  const { entities, linkedEditors, allEditors } = rotateEntities([group], at(0, 0), 90, elements);
  const turned = entities[0] as GroupEntity;
  expect(turned.data?.rotation).toBe(90);
  expect(pointsOf(turned.entities[0])).toEqual(["0,0", "0,10"]);
  // 300 + 90 passes the full circle, which leaves 30.
  expect(linkedEditors[0]?.shape.data.rotation).toBe(30);
  expect(rounded([linkedEditors[0]?.shape.data.p as Point])).toEqual(["0,10"]);
  // The map must hold the very object that is reported, not an equal copy.
  expect(allEditors?.de1).toBe(linkedEditors[0]);
});

test("only text boxes with a size are skewed themselves", () => {
  const sized = label("de2", at(0, 10), {
    data: { p: at(0, 10), size: { width: 20, height: 10 } },
  });
  const loose = label("de3", at(0, 10));
  const [a, b] = skewEntities([sized, loose], at(0, 0), 45, {}).entities as (typeof sized)[];
  // At 45 degrees the sideways shift equals the distance below the centre, so x goes from 0 to 10
  // for both labels.
  expect(rounded([a?.shape.data.p as Point, b?.shape.data.p as Point])).toEqual(["10,10", "10,10"]);
  expect(a?.shape.data.skewX).toBe(45);
  expect(b?.shape.data.skewX).toBeUndefined();
});

test("scaling moves text without stretching it and bends connections", () => {
  const [from, to] = [label("de1", at(0, 0)), label("de2", at(100, 0))];
  const curve = connection("dc1", "de1", "de2", {
    type: "quadratic",
    data: { cp: { ratio: 0.5, dh: 10 } },
  });
  const source: Box = { p1: at(0, 0), p2: at(100, 10) };
  const target = { rect: { p1: at(0, 0), p2: at(100, 30) }, isFlipX: true };
  // The connection finds both of its labels here, although the second one isn't scaled itself.
  const all = diagramOf({}, from, to).elements;
  const refs = renderedAs(20, 10, from, to);
  const [label1, bent] = scaleEntities([from, curve], source, target, all, refs).entities;
  expect(label1).toMatchObject({ shape: { data: { p: at(100, 0), flipX: true } } });
  // The box keeps its width and becomes three times as high, so a bend of 10 beside a level line
  // grows to 30; mirroring turns its sign.
  expect(bent).toMatchObject({ data: { cp: { ratio: 0.5, dh: -30 } } });
});

test("a box without extent, missing labels and labels off the page do no harm", () => {
  const flat = { p1: at(5, 5), p2: at(5, 5) };
  const lost: GroupEntity = { id: "dg2", entities: [{ id: "dl2", linkedId: "de-lost" }] };
  const { entities } = scaleEntities([text, lost, line("da2", at(5, 5), at(5, 9))], flat, {
    rect: { p1: at(0, 0), p2: at(10, 10) },
  });
  // JSON writes NaN and infinite numbers as null, so the search finds them.
  expect(JSON.stringify(entities)).not.toMatch(/null|NaN/);
});

test("a group's own frame is as large as its members were before it turned", () => {
  const members = [box("dp1", at(0, 0), at(40, 20)), line("da1", at(0, 0), at(40, 20))];
  const center = at(20, 10);
  const turned = groupTransform.transform(members, 30, 0, center);
  // Gets just the turned members and the angle, and must find the old corners without being told
  // the centre.
  const frame = untransformedGroupRect(30, 0, turned.entities);
  expect(rounded([frame.p1, frame.p2])).toEqual(["0,0", "40,20"]);

  const curve: CurveEntity = {
    id: "da3",
    type: "cubic",
    data: [{ p1: at(0, 0), cp: { dx: 5, dy: 5 }, cp2: { dx: -5, dy: 5 }, p2: at(30, 0) }],
  };
  // With a skew as well as a turn, the round trip also depends on undoing them in reverse order.
  const there = groupTransform.transform([curve], 30, 20, center).entities;
  const [back] = groupTransform.unTransform(there, 30, 20, center).entities as [CurveEntity];
  expect(back.data[0]?.cp.dx).toBeCloseTo(5);
  expect(back.data[0]?.p2.x).toBeCloseTo(30);
});

const rect: ShapeRect = { p1: at(10, 10), p2: at(50, 30), rotation: 30, skewX: 10 };
const corners = (frame: ShapeRect) => shapeTransforms.rectTo4Points(frame);
const area = { p1: at(10, 10), p2: at(50, 30) };

// The boxes are calculated while the tests are collected, before beforeAll has run, so nothing in
// these rows may need the registered shapes.
test.each<[string, ShapeRect, ShapeRect]>([
  ["mirrored twice", rectTransforms.flipHorizontally(rectTransforms.flipHorizontally(rect)), rect],
  ["upside down twice", rectTransforms.flipVertically(rectTransforms.flipVertically(rect)), rect],
  ["turned all the way", rectTransforms.rotateAround(area, 360, at(0, 0)), area],
  [
    "turned by half about its centre",
    rectTransforms.flipToPoint(area, at(30, 20)),
    { ...area, rotation: 180 },
  ],
  [
    "scaled and mirrored in place",
    rectTransforms.scaleFromTo(area, area, area, true),
    { ...area, flipX: true },
  ],
])("a box %s", (_, actual, expected) => {
  // A full turn has to leave the rotation undefined, as in the plain box, not 0 or 360.
  expect(actual.rotation).toBe(expected.rotation);
  expect(actual.flipX).toBe(expected.flipX);
  // Corners are compared in order: half a turn covers the same area, yet would not match.
  corners(actual).forEach((corner, index) => {
    const place = corners(expected)[index] as Point;
    expect(geometry.distance2Points(corner, place)).toBeLessThan(0.05);
  });
});
