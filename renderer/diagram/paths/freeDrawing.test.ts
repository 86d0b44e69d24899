/*
 * Draws a circle by hand at several zooms and checks that the finished shape stays near the
 * stroke, measured in pixels of the screen.
 */
import { expect, test } from "vitest";
import { geometry } from "../../model/geometry/geometry.ts";
import { at } from "../diagramFixture.ts";
import { createFreeDrawing } from "./freeDrawing.ts";

test.each([1, 4, 8])("a small letter keeps its round form at %d times the size", async (zoom) => {
  // As large on the screen at each zoom
  const radius = 20 / zoom;
  // The 200 points go round once, in steps of a hundredth of π.
  const stroke = Array.from({ length: 200 }, (_, index) => {
    const angle = (index / 100) * Math.PI;
    return at(50 + radius * Math.cos(angle), 50 + radius * Math.sin(angle));
  });
  const pen = { thickness: 2, strokeColor: "#000", defaultStrokeColor: "#000" };
  const { data } = await createFreeDrawing(stroke, pen, zoom);
  const { height, width } = geometry.rectWidthHeight(data);
  // The paths are stored in fractions of the box, so they are scaled back before they can be
  // compared with the stroke.
  const place = ({ x, y }: { readonly x: number; readonly y: number }) =>
    at(data.p1.x + x * width, data.p1.y + y * height);
  const lines = data.paths.map((path) => geometry.mapLinePoints(path, place));
  const away = stroke.map((point) =>
    Math.min(...lines.map((line) => geometry.distanceToGenericLine(line, point))),
  );
  // At zoom 8 the limit of 3 pixels is 0.375 units of the diagram.
  expect(Math.max(...away) * zoom).toBeLessThan(3);
});
