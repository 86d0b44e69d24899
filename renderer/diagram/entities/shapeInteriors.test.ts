/*
 * Checks which labels count as the text of a shape, and what moving, copying, removing, grouping
 * and aligning shapes do with them. A label is text when it is less than a third of the box's
 * width and height away from the middle and the shape holds nothing but such labels. Several tests
 * share the same boxes and labels, and the code under test tells changed objects by identity, so
 * an object passed on as it is means one left alone.
 */
import { beforeAll, expect, test } from "vitest";
import type { Point } from "../../model/records/types.ts";
import { diagramClipboard } from "../diagramClipboard.ts";
import {
  at,
  box,
  connection,
  diagramOf,
  label,
  line,
  registerBoxShapes,
} from "../diagramFixture.ts";
import { alignEntities } from "./entityArranging.ts";
import { removeEntitiesAndRelating } from "./entityRemoval.ts";
import { group } from "./grouping.ts";
import { shapeInteriors } from "./shapeInteriors.ts";

// Whether a box can be filled is asked of the registry of shapes, so the boxes must be registered
// before a test looks for what is inside them.
beforeAll(registerBoxShapes);

// A box in a larger one that was drawn later, and an open line around both
const inner = box("dp1", at(20, 20), at(120, 60));
const outer = box("dp2", at(0, 0), at(300, 200));
/**
 * The areas are 4000 for dp1 and 60000 for dp2, and the smaller one wins whatever the drawing
 * order. The point (350, 30) lies in the line's box too, but a line can't hold anything.
 */
const shapes = [inner, outer, line("da1", at(-9, -9), at(400, -9), at(400, 400), at(-9, 400))];

test.each([
  ["the innermost", at(30, 30), "dp1"],
  ["the outer one beside it", at(200, 30), "dp2"],
  ["nothing on the canvas", at(350, 30), undefined],
])("a point inside outlines means %s", (_, point, id) => {
  expect(shapeInteriors.findShapeAround(diagramOf({ shapes }), point)?.id).toBe(id);
});

// The middle of the triangle's box, (45, 30), lies on its slanting side, so the mean of the three
// corners is expected: (0 + 90 + 0) / 3 = 30 and (0 + 60 + 60) / 3 = 40.
test.each([
  ["a box", inner, at(70, 40)],
  [
    "a right-angled triangle, away from its sides",
    { id: "ds1", type: "polygon", data: [at(0, 0), at(90, 60), at(0, 60)] } as const,
    at(30, 40),
  ],
])("a text is written into the middle of %s", (_, shape, middle) => {
  const { x, y } = shapeInteriors.findFreeMiddle(diagramOf({ shapes: [shape] }), shape) as Point;
  expect([x, y]).toEqual([expect.closeTo(middle.x), expect.closeTo(middle.y)]);
});

const text = label("de1", at(70, 40));
/**
 * This label is near the middle of dp2, yet isn't its text, because dp2 holds dp1 as well.
 */
const beside = label("de2", at(200, 100));

// The box dp3 has its middle at (450, 150), and text must be less than 40 across and about 33 down
// from it. So (420, 170) counts, while (400, 190) is 50 away. A line lying wholly inside is
// further content and leaves no text; the arrow begins at x = 600, outside the box, and doesn't
// count.
test.each([
  ["its only label", [], [label("de3", at(420, 170))], ["de3"]],
  ["no letter in its corner", [], [label("de3", at(400, 190))], []],
  [
    "two lines in its middle",
    [],
    [label("de3", at(450, 140)), label("de4", at(450, 165))],
    ["de3", "de4"],
  ],
  [
    "none of several that aren't all there",
    [],
    [label("de3", at(450, 150)), label("de4", at(410, 110))],
    [],
  ],
  [
    "none beside a line",
    [line("da2", at(450, 150), at(500, 150))],
    [label("de3", at(480, 140))],
    [],
  ],
  [
    "the one that an arrow reaches",
    [line("da2", at(600, 150), at(490, 150))],
    [label("de3", at(450, 150))],
    ["de3"],
  ],
] as const)("the text of a shape is %s", (_, others, labels, expected) => {
  const diagram = diagramOf(
    { shapes: [box("dp3", at(390, 100), at(510, 200)), ...others] },
    ...labels,
  );
  const texts = shapeInteriors.findTexts(diagram, new Set(["dp3"]));
  expect(texts.map(({ id }) => id)).toEqual(expected);
});

// The expected points are those of de1 and de2. When dp1 grows from 100 to 200 wide, de1 stays
// halfway across: 20 + 50 * 2 = 120.
test.each([
  [
    "moved: its text goes along",
    [box("dp1", at(30, 70), at(130, 110))],
    [at(80, 90), at(200, 100)],
  ],
  [
    "resized: its text keeps its place in it",
    [box("dp1", at(20, 20), at(220, 60))],
    [at(120, 40), at(200, 100)],
  ],
  [
    "moved around others: these stay, and so does the label among them",
    [box("dp2", at(5, 0), at(305, 200))],
    [at(70, 40), at(200, 100)],
  ],
  [
    "moved together with its text: that goes once",
    [box("dp1", at(30, 20), at(130, 60)), label("de1", at(80, 40))],
    [at(80, 40), at(200, 100)],
  ],
] as const)("a shape is %s", (_, [changed, moved = text], expected) => {
  // Where a row gives no moved label, the very object text is passed on and may be taken along. A
  // new object counts as moved already; otherwise the last row would end at x = 90.
  const before = diagramOf({ shapes }, text, beside);
  const after = {
    ...before,
    shapes: shapes.map((shape) => (shape.id === changed.id ? changed : shape)),
    elements: { ...before.elements, de1: moved },
  };
  const { elements } = shapeInteriors.takeTextsAlong(before, after);
  expect(Object.values(elements)).toMatchObject(expected.map((p) => ({ shape: { data: { p } } })));
});

test("a shape is copied and removed with its text, and with nothing that it surrounds", () => {
  const diagram = diagramOf({ shapes }, text, beside);
  const copy = diagramClipboard.extractSelectedEntities(diagram, new Set(["dp1"]));
  expect([copy.shapes, Object.keys(copy.elements)]).toEqual([[inner], ["de1"]]);
  const remove = (id: string) => removeEntitiesAndRelating(diagram, new Set([id])).elements;
  // These are the labels that remain: removing dp1 takes de1 with it, while removing dp2 takes
  // none.
  expect([remove("dp1"), remove("dp2")].map(Object.keys)).toEqual([["de2"], ["de1", "de2"]]);
});

test("connections to texts take their shapes into a group", () => {
  const other = box("dp3", at(400, 20), at(500, 60));
  const diagram = diagramOf(
    { shapes: [inner, other], connections: [connection("dc1", "de1", "de2")] },
    text,
    label("de2", at(450, 40)),
  );
  const { dg, groupId } = group(diagram, ["dp1", "de1"]);
  // Just dp1 and de1 are asked for. The connection brings in de2, and that its shape dp3, which
  // makes four members.
  expect(dg.shapes).toMatchObject([{ id: groupId, entities: { length: 4 } }]);
  // Their outlines still end the connection.
  expect([...shapeInteriors.findOutlines(dg).keys()]).toEqual(
    dg.connections?.flatMap(({ fromEditorId, toEditorId }) => [fromEditorId, toEditorId]),
  );
});

test("texts are aligned with their shapes, not by themselves", () => {
  const lower = box("dp3", at(50, 300), at(100, 320));
  const diagram = diagramOf({ shapes: [inner, lower] }, text);
  const aligned = alignEntities(diagram, [inner, lower, text], {}, "left");
  // The left edges are at 20 and 50, so just the lower box moves. The text is expected to be the
  // same object, as its shape stays.
  expect(aligned.shapes).toMatchObject([inner, { data: { p1: at(20, 300) } }]);
  expect(aligned.elements.de1).toBe(text);
});
