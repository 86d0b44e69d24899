/*
 * Checks changes to whole diagrams: removing, spreading connections, moving with snapping,
 * aligning, changing label properties, pasting and growing the canvas. The tests share a few
 * records built at the top, so the operations must return new diagrams and leave their input
 * alone. Most expectations are exact coordinates that follow from the small numbers in each test.
 */
import { beforeAll, expect, test } from "vitest";
import { spreadConnections } from "./arrows/connectionSpread.ts";
import { diagramClipboard } from "./diagramClipboard.ts";
import {
  at,
  box,
  connection,
  diagramOf,
  label,
  line,
  registerBoxShapes,
  renderedAs,
} from "./diagramFixture.ts";
import { getAllSelectableEntityIds } from "./diagramSelection.ts";
import { alignEntities } from "./entities/entityArranging.ts";
import { entityBounds } from "./entities/entityBounds.ts";
import { emptyMovingInfo, moveEntities, moveEntitiesByIds } from "./entities/entityMoving.ts";
import { changePropertyEntities } from "./entities/entityProperties.ts";
import { removeEntities, removeEntitiesAndRelating } from "./entities/entityRemoval.ts";
import { growForEntity } from "./growCanvas.ts";
import type { DiagramBlock, DiagramEntity, GroupEntity } from "./types.ts";

// Boxes are looked up by their type, so it has to be registered before the first test runs.
beforeAll(registerBoxShapes);

const [a, b, c] = [label("de1", at(0, 0)), label("de2", at(100, 0)), label("de3", at(0, 200))];
/**
 * The group holds a line of its own but only links to the labels, which stay among the diagram's
 * elements.
 */
const group: GroupEntity = {
  id: "dg1",
  entities: [
    line("da9", at(0, 0), at(9, 9)),
    { id: "dl1", linkedId: "de1" },
    { id: "dl2", linkedId: "de2" },
  ],
};
/**
 * Label de3 is left out of the group, to show what an operation on the group must not touch.
 */
const grouped = diagramOf(
  { shapes: [group], connections: [connection("dc1", "de1", "de2", { isInGroup: true })] },
  { ...a, isInGroup: true },
  { ...b, isInGroup: true },
  c,
);
/**
 * The order is shapes, labels, connections, and the expected lists below depend on it.
 */
const contents = ({ shapes, elements, connections }: DiagramBlock) =>
  [shapes ?? [], Object.values(elements), connections ?? []].flat().map((entity) => entity?.id);

test("removing a label takes its connections; removing a twin gives the other its way", () => {
  const connections = [
    connection("dc1", "de1", "de2"),
    connection("dc2", "de2", "de1", { settings: { perpendicularDistance: 8 } }),
    connection("dc3", "de2", "de3"),
  ];
  const diagram = diagramOf({ connections }, a, b, c);
  // Both dc1 and dc2 end at de1, whichever way they go, so dc3 alone is left.
  expect(contents(removeEntities(diagram, new Set(["de1"])))).toEqual(["de2", "de3", "dc3"]);
  // Without dc1 nothing else joins de1 and de2, so dc2 goes back from 8 to the straight way at 0.
  const single = removeEntities(diagram, new Set(["dc1"]));
  expect(single.connections?.[0]?.settings?.perpendicularDistance).toBe(0);
});

test("connections between the same labels lie side by side, whichever way they go", () => {
  const added = connection("dc3", "de2", "de1");
  // Connection dc2 leads to another label and so must stay without a distance.
  const others = [connection("dc1", "de1", "de2"), connection("dc2", "de1", "de3"), added];
  const spread = spreadConnections(others, added);
  // Both keep to the same side of their own direction, which are two sides.
  const distances = (lines: typeof spread) =>
    lines.map(({ settings }) => settings?.perpendicularDistance);
  expect(distances(spread)).toEqual([6, undefined, 6]);
  // The outer ones of several still end at the word.
  const third = connection("dc4", "de1", "de2");
  // Three connections lie 8 apart, with the middle one on the straight way.
  expect(distances(spreadConnections([...spread, third], third))).toEqual([8, undefined, 0, -8]);
});

test("a group goes with its labels only when asked", () => {
  const ids = new Set(["dg1"]);
  expect(contents(removeEntitiesAndRelating(grouped, ids))).toEqual(["de3"]);
  // The plain removal takes the group away as a shape and leaves its labels and their connection.
  expect(contents(removeEntities(grouped, ids))).toEqual(["de1", "de2", "de3", "dc1"]);
  // Labels and connections inside a group are not selectable by themselves; the group stands for
  // them.
  expect(getAllSelectableEntityIds(grouped)).toEqual(["de3", "dg1"]);
  const copy = diagramClipboard.extractSelectedEntities(grouped, ids);
  expect(contents(copy)).toEqual(["dg1", "de1", "de2", "dc1"]);

  // What is tied to it from outside stays.
  const connections = [...(grouped.connections ?? []), connection("dc2", "de2", "de3")];
  // Connection dc2 joins a label of the group to one outside. It goes when the group is removed
  // and is missing from the copy, as one of its ends would be lacking in either case.
  const tied = { ...grouped, connections };
  expect(contents(removeEntitiesAndRelating(tied, ids))).toEqual(["de3"]);
  expect(contents(diagramClipboard.extractSelectedEntities(tied, ids))).toEqual(contents(copy));
});

test("a moved group takes its linked labels along, each once", () => {
  // Label de1 is selected directly and also linked from the group. It must move by 5, not by 10.
  const ids = new Set(["dg1", "de1"]);
  const { diagram } = moveEntitiesByIds(grouped, ids, at(5, 0));
  expect(diagram.elements.de1?.shape?.data.p).toEqual(at(5, 0));
  // What doesn't move keeps its identity, not just its value.
  expect(diagram.elements.de3).toBe(grouped.elements.de3);
});

/**
 * Its first point at x = 50 is the one the moved line can snap to.
 */
const still = line("da2", at(50, 0), at(60, 30));
// Columns are the name, the wanted shift, what there is to snap to, the zoom ratio and the
// resulting first point. At 48 the shape's point is 2 away and a guide at 47 is 1 away, so the
// guide wins; a guide at 46 is 2 away as well, and then the shape wins.
test.each([
  ["to a point of another shape", at(48, 0), { shapesToSnap: [still] }, 1, at(50, 0)],
  ["not so far when zoomed in", at(46, 0), { shapesToSnap: [still] }, 2, at(46, 0)],
  ["to a guide", at(48, 0), { vGuidesToSnap: [{ x: 46 }] }, 1, at(46, 0)],
  [
    "to the nearer of both",
    at(48, 0),
    { vGuidesToSnap: [{ x: 47 }], shapesToSnap: [still] },
    1,
    at(47, 0),
  ],
  [
    "to the shape when both are as near",
    at(48, 0),
    { vGuidesToSnap: [{ x: 46 }], shapesToSnap: [still] },
    1,
    at(50, 0),
  ],
  ["to the grid", at(48, 0), { snapToGridSize: 10 }, 1, at(50, 0)],
  ["to no grid of one pixel", at(48.5, 0), { snapToGridSize: 1 }, 1, at(48.5, 0)],
])("a shape snaps %s", (_, delta, info, zoomRatio, expected) => {
  // It starts at the origin, so the shift is also the place of its first point.
  const shape = line("da1", at(0, 0), at(0, 300));
  const { diagram } = moveEntities(
    diagramOf({ shapes: [shape, still] }),
    [shape],
    delta,
    { ...emptyMovingInfo, ...info },
    { zoomRatio },
  );
  // The second point has to follow by the same amount, or snapping would have bent the line.
  expect(diagram.shapes?.[0]).toMatchObject({ data: [expected, at(expected.x, 300)] });
});

const boxAt = (id: string, x: number, y = 0) => box(id, at(x, y), at(x + 10, y + 10));
const getPlaces = (diagram: DiagramBlock, axis: "x" | "y") =>
  diagram.shapes?.map((shape) => entityBounds.get(shape, {})?.p1[axis]);

// The boxes span 0 to 10, 15 to 25 and 100 to 110. Their common middle is 55, so centred boxes
// begin at 50. Spreading leaves 110 - 30 = 80 free, two gaps of 40, and the second box begins at
// 50.
test.each([
  ["left", "x", [0, 0, 0]],
  ["right", "x", [100, 100, 100]],
  ["center", "x", [50, 50, 50]],
  ["bottom", "y", [20, 20, 20]],
  ["distribute-horizontally", "x", [0, 50, 100]],
] as const)("align %s", (name, axis, expected) => {
  const shapes = [boxAt("dp1", 0), boxAt("dp2", 15, 20), boxAt("dp3", 100)];
  const diagram = diagramOf({ shapes });
  expect(getPlaces(alignEntities(diagram, shapes, {}, name), axis)).toEqual(expected);
});

test("gaps are equal, also when what begins first is longer than what ends first", () => {
  const shapes = [
    box("dp1", at(0, 0), at(60, 10)),
    box("dp2", at(10, 20), at(30, 30)),
    box("dp3", at(150, 40), at(200, 50)),
  ];
  const spread = alignEntities(diagramOf({ shapes }), shapes, {}, "distribute-horizontally");
  // The widths 60, 20 and 50 leave 70 of 200 free, so each gap is 35. The box that ends first
  // comes first: it takes 0 to 20, the long one 55 to 115, and the last stays at 150.
  expect(getPlaces(spread, "x")).toEqual([55, 0, 150]);
});

test("a label stays in place when its anchor or its rotation changes", () => {
  const corner = label("de1", at(100, 100), { anchor: "left-top" });
  const refs = renderedAs(40, 20, corner);
  const change = (group: "data" | null, key: string, value: unknown) =>
    changePropertyEntities(diagramOf({}, corner), [corner], group, key, value, refs);
  const getBox = ([entity]: readonly DiagramEntity[]) =>
    entityBounds.get(entity, { editorRef: refs });
  // The label covers (100, 100) to (140, 120). Its point moves to the opposite corner so that the
  // box can stay.
  expect(change(null, "anchor", "right-bottom")).toMatchObject([
    { shape: { data: { p: at(140, 120) } } },
  ]);
  expect(getBox(change(null, "anchor", "right-bottom"))).toEqual(getBox([corner]));
  const turned = getBox(change("data", "rotation", 180));
  expect(turned?.p1.x).toBeCloseTo(101);
  expect(turned?.p1.y).toBeCloseTo(101);
});

// In the narrow diagram the bounds with their margin would end at 80 + 20 + 10 = 110. The width is
// 100, so the shape is moved back by 10, from 90 to 80.
test.each([
  ["a little aside", boxAt("dp5", 10), {}, at(30, 20)],
  ["beside an earlier copy", boxAt("dp5", 10), { shapes: [boxAt("dp1", 30, 20)] }, at(50, 40)],
  [
    "inside a narrow diagram",
    boxAt("dp5", 70),
    { isInline: true, settings: { diagramWidth: 100 } },
    at(80, 20),
  ],
])("a pasted shape comes %s", (_, shape, fields, expected) => {
  // Shapes among the fields replace the default one, so the target has one shape in each row and
  // the pasted one is at index 1.
  const target = diagramOf({ shapes: [boxAt("dp1", 0)], ...fields });
  const { block, selected } = diagramClipboard.mergeLines(
    [{ id: "n1", blocks: [diagramOf({ shapes: [shape] })] }],
    target,
    { lineIndex: 0, charIndex: 0, controlled: true },
  );
  expect(block.shapes?.[1]).toMatchObject({ id: "dp5", data: { p1: expected } });
  expect(selected.controlSelectedInfo?.selectedIds).toEqual(["dp5"]);
});

test("the canvas grows for a pasted figure that is higher, and for each of its copies", () => {
  const figure = box("dp5", at(20, 600), at(120, 1050));
  const pasted = diagramOf({ shapes: [figure] });
  const options = { retainShapesInHeight: true };
  const once = diagramClipboard.mergeBlock(pasted, diagramOf({}), options);
  const twice = diagramClipboard.mergeBlock(pasted, once, options);
  // With the margin the figure begins at 590, is lifted by 510 and shifted by 20, so its top goes
  // from 600 to 110. The second copy finds that place taken and goes 20 further down; sideways the
  // first shift already put it at 40.
  expect(twice.shapes).toMatchObject([
    { data: { p1: at(40, 110) } },
    { data: { p1: at(40, 130) } },
  ]);
  expect([once, twice].map(({ settings }) => settings?.diagramHeight)).toEqual([590, 590]);
});

test("the canvas grows for a figure that draws beyond its box, and makes room above", () => {
  const figure = box("dp1", at(20, 10), at(120, 110));
  const diagram = diagramOf({ shapes: [figure], settings: { diagramHeight: 200 } });
  const inside = { p1: at(20, 0), p2: at(120, 200) };
  expect(growForEntity(diagram, "dp1", inside)).toBe(diagram);
  const grown = growForEntity(diagram, "dp1", { p1: at(20, -30), p2: at(120, 250) });
  expect(grown.shapes).toMatchObject([{ data: { p1: at(20, 60), p2: at(120, 160) } }]);
  expect(grown.settings?.diagramHeight).toBe(320);
});
