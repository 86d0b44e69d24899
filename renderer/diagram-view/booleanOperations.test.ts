/*
 * Runs combineShapes on small hand-made diagrams and looks at the diagram that comes back. The
 * squares have sides of 10 and overlap in part, so the pieces expected of a cut can be worked out
 * by hand. One case follows a division through two cuts, the other follows the labels and the
 * connection of nested groups when a union swallows their group.
 */
import { expect, test } from "vitest";
import { at, connection, diagramOf, label } from "../diagram/diagramFixture.ts";
import { genericPaths } from "../diagram/paths/genericPaths.ts";
import type { PolygonEntity } from "../diagram/types.ts";
import { combineShapes } from "./booleanOperations.ts";

const square = (id: string, x: number, y: number): PolygonEntity => ({
  id,
  type: "polygon",
  data: [at(x, y), at(x + 10, y), at(x + 10, y + 10), at(x, y + 10)],
});

test("a third shape cuts the pieces of the first cut, and their border stays", async () => {
  // The second square takes a corner off the first, which leaves an L and a square of 5 by 5. The
  // third runs through both, so 2 pieces become 4.
  const shapes = [square("ds1", 0, 0), square("ds2", 5, -5), square("ds3", 2, 2)];
  const ids = new Set(shapes.map(({ id }) => id));
  const result = await combineShapes(diagramOf({ shapes }), ids, "divide");
  const [shape, ...others] = result?.diagram.shapes ?? [];
  expect(others).toEqual([]);
  const { paperData } = (shape as unknown as { path: { paperData: never } }).path;
  // The four pieces have 6, 6, 4 and 4 corners. A single outline around the first square would
  // have far fewer lines.
  expect(genericPaths.pathToLines(paperData).length).toBeGreaterThan(12);
  expect(paperData[1]).toMatchObject({ children: [{}, {}, {}, {}] });
});

test("the texts of a group that becomes part of another shape are free again", async () => {
  const group = { id: "dg1", entities: [square("ds1", 0, 0), { id: "dl1", linkedId: "de1" }] };
  const links = [{ id: "dl2", linkedId: "de2" }];
  const outer = { id: "dg2", entities: [group, ...links] };
  const diagram = diagramOf(
    {
      shapes: [outer, square("ds2", 5, 5)],
      connections: [connection("dc1", "de1", "de2", { isInGroup: true })],
    },
    { ...label("de1", at(0, 0)), isInGroup: true },
    { ...label("de2", at(0, 0)), isInGroup: true },
  );
  const result = await combineShapes(diagram, new Set(["dg2", "ds2"]), "unite");
  const { connections, elements, shapes } = result?.diagram ?? {};
  expect(shapes).toMatchObject([{ type: "path-data-shape" }]);
  const labels = Object.values(elements ?? {});
  expect(labels).toMatchObject([{ isInGroup: false }, { isInGroup: false }]);
  expect(connections).toMatchObject([{ isInGroup: false }]);
  // The ends are compared with the ids that the labels have in the result, not with "de1" and
  // "de2", so the connection has to follow its labels even if they get new ids.
  const ends = connections?.flatMap((line) => [line.fromEditorId, line.toEditorId]);
  expect(ends?.toSorted()).toEqual(labels.map((text) => text?.id).toSorted());
});
