import { beforeAll, expect, test } from "vitest";
import { diagramClipboard } from "../diagramClipboard.ts";
import { at, box, diagramOf, label, line, registerBoxShapes } from "../diagramFixture.ts";
import type { LabelEditorModel, ShapeEntity } from "../types.ts";
import { alignEntities } from "./entityArranging.ts";
import { removeEntitiesAndRelating } from "./entityRemoval.ts";
import { shapeInteriors } from "./shapeInteriors.ts";

beforeAll(registerBoxShapes);

// A box in a larger one that was drawn later, and an open line around both
const inner = box("dp1", at(20, 20), at(120, 60));
const outer = box("dp2", at(0, 0), at(300, 200));
const shapes = [inner, outer, line("da1", at(-9, -9), at(400, -9), at(400, 400), at(-9, 400))];

test.each([
  ["the innermost", at(30, 30), "dp1"],
  ["the outer one beside it", at(200, 30), "dp2"],
  ["nothing on the canvas", at(350, 30), undefined],
])("a point inside outlines means %s", (_, point, id) => {
  expect(shapeInteriors.findShapeAround(diagramOf({ shapes }), point)?.id).toBe(id);
});

const middle = label("de1", at(70, 40));
const corner = label("de2", at(30, 30));
const beside = label("de3", at(200, 100));

function placesAfter(changed: ShapeEntity, moved?: LabelEditorModel) {
  const before = diagramOf({ shapes }, middle, corner, beside);
  const after = {
    ...before,
    shapes: shapes.map((shape) => (shape.id === changed.id ? changed : shape)),
    elements: { ...before.elements, ...(moved && { [moved.id]: moved }) },
  };
  const { elements } = shapeInteriors.takeLabelsAlong(before, after);
  return [middle, corner, beside].map(({ id }) => (elements[id] as LabelEditorModel).shape.data.p);
}

test.each([
  [
    "moved: its text goes along, and no letter beside its corner",
    [box("dp1", at(30, 70), at(130, 110))],
    [at(80, 90), at(30, 30), at(200, 100)],
  ],
  [
    "resized: what is in its middle stays there",
    [box("dp1", at(20, 20), at(220, 60))],
    [at(120, 40), at(30, 30), at(200, 100)],
  ],
  [
    "moved around another: its own labels go along",
    [box("dp2", at(5, 0), at(305, 200))],
    [at(70, 40), at(30, 30), at(205, 100)],
  ],
  [
    "moved together with a label: that goes once",
    [box("dp1", at(30, 20), at(130, 60)), label("de1", at(80, 40))],
    [at(80, 40), at(30, 30), at(200, 100)],
  ],
] as const)("a shape is %s", (_, [shape, moved], expected) => {
  expect(placesAfter(shape, moved)).toEqual(expected);
});

test("a shape is copied and removed with its text, and with nothing else that it surrounds", () => {
  const diagram = diagramOf({ shapes }, middle, corner, beside);
  const ids = new Set(["dp1"]);
  const copy = diagramClipboard.extractSelectedEntities(diagram, ids);
  expect([copy.shapes, Object.keys(copy.elements)]).toEqual([[inner], ["de1"]]);
  const rest = removeEntitiesAndRelating(diagram, ids);
  expect(Object.keys(rest.elements)).toEqual(["de2", "de3"]);
});

test("texts are aligned with their shapes, not by themselves", () => {
  const lower = box("dp3", at(50, 300), at(100, 320));
  const diagram = diagramOf({ shapes: [inner, lower] }, middle);
  const aligned = alignEntities(diagram, [inner, lower, middle], {}, "left");
  expect(aligned.shapes).toMatchObject([inner, { data: { p1: at(20, 300) } }]);
  expect(aligned.elements.de1).toBe(middle);
});
