/*
 * Checks that snapVertex pulls a dragged corner of a three-point line to where its sides are level
 * and upright.
 */
import { expect, test } from "vitest";
import { at } from "../../diagram/diagramFixture.ts";
import type { ArrowEntity, DiagramBlock } from "../../diagram/types.ts";
import { snapVertex } from "./linePointSnapping.ts";

test("a corner goes where both its sides are level or upright, and the ends stay free", () => {
  const entity = { id: "da1", data: [at(0, 0), at(40, 30), at(103, 77)] } as ArrowEntity;
  const diagram = { id: "b", shapes: [entity], elements: {} } as unknown as DiagramBlock;
  const keys = { altKey: false, ctrlKey: false, shiftKey: false };
  // At zoom 1 the reach is 5: (100, 3) lies about 4.2 from (103, 0) and snaps, while (60, 3) stays
  // put.
  const drag = (index: number, x: number, y: number) =>
    snapVertex(at(x, y), { entity, index }, diagram, keys, { zoomRatio: 1 }).point;
  expect(drag(1, 100, 3)).toEqual(at(103, 0));
  expect(drag(1, 2, 74)).toEqual(at(0, 77));
  expect(drag(1, 60, 3)).toEqual(at(60, 3));
  expect(drag(0, 60, 3)).toEqual(at(60, 3));
});
