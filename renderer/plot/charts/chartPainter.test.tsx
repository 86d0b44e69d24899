/*
 * Paints the same 3D surface twice and compares how many listeners canvases were given, then wraps
 * one layout at two widths and compares its titles.
 */
import { expect, test, vi } from "vitest";
import { chartPainter } from "./chartPainter.ts";
import { wrapTitles } from "./wrapTitles.ts";

test("a picture of a 3D scene leaves no listeners, which would keep the scene", async () => {
  const traces = [
    {
      type: "surface",
      z: [
        [1, 2],
        [3, 4],
      ],
    },
  ];
  const paint = () => chartPainter.paint({ traces, layout: {} }, 200, 150, false);
  // The spy stands on the prototype, so it counts calls on canvases that the engine makes itself.
  const listen = vi.spyOn(HTMLCanvasElement.prototype, "addEventListener");
  await paint();
  const { length } = listen.mock.calls;
  await paint();
  // The first count must be above zero, or an unchanged second one would prove nothing.
  expect([length > 0, listen.mock.calls.length - length]).toEqual([true, 0]);
});

test("a title that is too long for its picture has several lines", () => {
  const title = { text: "Heights <b class='a b'>above the sea</b>", automargin: true };
  const axis = { title: { text: "Heights above the sea" } };
  const layout = { title, xaxis: axis, yaxis: axis, margin: { t: 20 } };
  expect(wrapTitles(layout, 500, 400)).toEqual(layout);
  const { title: wrapped, xaxis, yaxis } = wrapTitles(layout, 150, 400);
  // Only the width shrank; the height is still 400.
  expect(yaxis).toEqual(axis);
  for (const { text } of [wrapped as typeof title, (xaxis as typeof axis).title]) {
    expect(text).toMatch(/^Heights.*<br>.*sea/);
    expect([title.text, axis.title.text]).toContain(text.replaceAll("<br>", " "));
  }
});
