/*
 * Checks which default a setting falls back to for different kinds of entities, and when the grid
 * size takes effect for a move.
 */
import { beforeAll, expect, test } from "vitest";
import { at, box, diagramOf, label, line, registerBoxShapes } from "../diagramFixture.ts";
import { diagramPlacement } from "../diagramPlacement.ts";
import type { DiagramBlock, DiagramEntity } from "../types.ts";
import { entitySettings } from "./entitySettings.ts";

// getSettings asks the registry about the box shape, so its type has to be registered before the
// first case runs.
beforeAll(registerBoxShapes);

const shape = box("dp1", at(0, 0), at(9, 9));

test.each<[string, DiagramEntity | DiagramBlock, string, unknown]>([
  ["a diagram", diagramOf({}), "snapToOtherShapes", true],
  [
    "a stored false",
    diagramOf({ settings: { snapToOtherShapes: false } }),
    "snapToOtherShapes",
    false,
  ],
  ["a line", line("da1", at(0, 0)), "separatorDistance", 10],
  ["a shape's own default", shape, "separatorDistance", 20],
  ["corners, whatever the shape", shape, "cornerRadius", 0],
  ["a label", label("de1", at(0, 0)), "fontSize", "\\normalsize"],
  ["nothing of the diagram for a label", label("de1", at(0, 0)), "gridSize", undefined],
])("settings of %s", (_, entity, key, expected) => {
  expect(entitySettings.getSettings(entity, key)).toBe(expected);
});

test("the grid holds moves only when it is on and Ctrl is up", () => {
  const grid = (settings: DiagramBlock["settings"], ctrlKey = false) =>
    diagramPlacement.getGridSizeIfSnapEnabled(diagramOf({ settings }), { ctrlKey });
  // Here 10 is the default gridSize. The last case gives 0 because textSnapToGrid is off unless
  // stored, and 0 is below the 2 from which moves snap to the grid.
  expect(grid({ grid: true, textSnapToGrid: true })).toBe(10);
  expect(grid({ grid: true, textSnapToGrid: true }, true)).toBe(0);
  expect(grid({ grid: true })).toBe(0);
});
