/*
 * Checks how labels of the sample figure become text boxes, when they keep their identity, and
 * when measuring them yields a new layout. Most cases go through a fresh ScientificLabelManager,
 * first getEditors and then measure with made-up boxes, so no page is needed. Layouts are kept
 * outside the manager, where computeFigureGeometry finds them too. The last case builds a row of
 * mathematics directly.
 */
import { beforeAll, expect, test } from "vitest";
import { diagramOf } from "../../diagram/diagramFixture.ts";
import type { DiagramBlock, GroupEntity, ShapeEntity } from "../../diagram/types.ts";
import { blockContents } from "../../model/records/blockContents.ts";
import { modelFactory } from "../../model/records/modelFactory.ts";
import { computeFigureGeometry } from "../computeFigureGeometry.ts";
import { figureOf, registerSample } from "../figureFixture.ts";
import type { FigureShape, ScientificFigureData } from "../types.ts";
import { buildFigureLabelModel } from "./figureLabelModels.ts";
import { ScientificLabelManager } from "./ScientificLabelManager.ts";

// The figures refer to the template by key, so it must be registered before their geometry is
// computed.
beforeAll(() => {
  registerSample();
});

const diagramWith = (...shapes: readonly (FigureShape | GroupEntity)[]): DiagramBlock =>
  diagramOf({ shapes: shapes as readonly ShapeEntity[] });
/**
 * Stands in for the page: a box of 40 by 16 around each editor's point. Another width leaves the
 * left edge in place. Every editor gets a box, because measure skips a figure when one of its
 * labels has none.
 */
const withSizes = (manager: ScientificLabelManager, diagram: DiagramBlock, width = 40) =>
  new Map(
    manager.getEditors(diagram).map(({ editor }) => {
      const { x, y } = editor.shape.data.p;
      return [editor.id, { x: x - 20, y: y - 8, width, height: 16 }];
    }),
  );

test("labels become text boxes beside, on or above what they name", () => {
  // The rod has a key and stands free, so it can be moved; the ball is written inside its circle
  // and the value has no key, which makes both fixed.
  const labels = new ScientificLabelManager().getEditors(diagramWith(figureOf()));
  expect(
    labels.map(({ editor, fixed, identity }) => [
      identity,
      blockContents.readLetters(editor),
      editor.shape.anchor,
      fixed,
    ]),
  ).toEqual([
    ["rod", "L", "bottom", false],
    ["ball", "ball", "center", true],
    ["value-4", "100 cm", "center", true],
  ]);
  // Its base line is at the label's point, a quarter of the letters above the bottom.
  expect(labels[0]?.editor.shape.data.p).toEqual({ x: 150, y: 110 - 17 + 0.25 * 17 });
});

test("what didn't change stays the same, also inside a group that selects it", () => {
  const manager = new ScientificLabelManager();
  // The same record is used throughout, since the manager caches labels by the figure object and
  // not by its id.
  const figure = figureOf();
  const alone = manager.getEditors(diagramWith(figure));
  expect(manager.getEditors(diagramWith(figure))).toBe(alone);
  const inner: GroupEntity = { id: "dg0.1", entities: [figure as unknown as ShapeEntity] };
  const outer: GroupEntity = { id: "dg0.2", entities: [inner] };
  const grouped = manager.getEditors(diagramWith(outer));
  // The group changes the owner, so the label is a new object, but its editor must be the one from
  // before.
  expect(grouped[0]?.editor).toBe(alone[0]?.editor);
  // Of the two nested groups the outer one counts. getOwner searches the labels given last, so it
  // has to follow getEditors.
  expect(manager.getOwner(grouped[0]?.editor.id ?? "")).toBe(outer);
});

test("measured labels are laid out once, and stay so when the figure moves", () => {
  const manager = new ScientificLabelManager();
  const measure = (data: Partial<ScientificFigureData>, width?: number) => {
    const diagram = diagramWith(figureOf(data));
    return manager.measure(diagram, undefined, withSizes(manager, diagram, width));
  };
  // Without automatic layout or a stored placement the figure is passed over, whatever its boxes
  // are.
  expect(measure({})).toBe(false);
  const placed = {
    autoLabelLayout: true,
    labelPlacements: { rod: { x: 0, y: -80, leader: "auto" as const } },
  };
  expect(measure(placed)).toBe(true);
  expect(measure(placed)).toBe(false);
  // Measured again, the same label has another fraction of a pixel.
  expect(measure(placed, 40.4)).toBe(false);
  // Both corners move by 10.1, so the size and the labels' places relative to the figure stay as
  // they were.
  const moved = { ...placed, p1: { x: 10.1, y: 0 }, p2: { x: 330.1, y: 220 } };
  expect(measure(moved)).toBe(false);
  // The leader comes from the stored layout yet follows the figure: the rod's point at x = 150 is
  // now at 160.1.
  const [, leader] = computeFigureGeometry(figureOf(moved)).paths;
  expect(leader?.lines[0]?.p1).toEqual({ x: 160.1, y: 110 });
  // Two pixels more are a real change, unlike the 0.4 above, and give a new layout.
  expect(measure(moved, 42)).toBe(true);
});

test("a row of mathematics holds numbers, labels as they were edited, text and units", () => {
  const lines = ["a", "b"].map((text) => modelFactory.createPureTextLine(text));
  const model = buildFigureLabelModel(
    {
      text: "",
      mode: "math",
      mathParts: [
        { id: "0", type: "literal", text: "x = " },
        { id: "1", type: "fraction", numerator: "1", denominator: "2" },
        { id: "2", type: "label", key: "sum", text: "", mode: "math" },
        { id: "3", type: "label", key: "unit", text: "cm", mode: "text" },
        { id: "4", type: "value", text: "5 m/s" },
      ],
    },
    "base",
    { sum: { id: "1", lines } },
  );
  // Five parts give six blocks, since the value splits into number and unit; the two lines of
  // `sum` share one block.
  const blocks = model?.lines[0]?.blocks ?? [];
  expect(blocks.map(({ text }) => text)).toEqual([
    "x=",
    "\\frac",
    "\\gathered",
    "\\text",
    "5",
    " m/s",
  ]);
  expect(blocks[5]).toMatchObject({ style: { mathType: "\\mathrm" } });
  expect(blocks[2]).toMatchObject({ row: 2, column: 1 });
});
