import { expect, test, vi } from "vitest";
import { chartPainter } from "./chartPainter.ts";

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
  const listen = vi.spyOn(HTMLCanvasElement.prototype, "addEventListener");
  await paint();
  const { length } = listen.mock.calls;
  await paint();
  expect([length > 0, listen.mock.calls.length - length]).toEqual([true, 0]);
});
