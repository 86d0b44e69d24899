/*
 * Checks how plots, charts and scientific figures behave in the diagram, with small stubs in place
 * of their real contents. The stubs are registered once, and the tests then reach each type
 * through the registry. What is drawn or announced is collected in two lists that the whole module
 * shares and nobody empties. Each list is compared as a whole in a single test, so another test
 * that draws a plot or a chart would upset it.
 */
import { beforeAll, expect, test } from "vitest";
import { at } from "../diagram/diagramFixture.ts";
import { compositeShapeRegistry } from "../diagram/entities/compositeShapeRegistry.ts";
import type { CompositeShapeEntity, ShapeCreationInfo } from "../diagram/types.ts";
import { renderForTest } from "../ui/dom/renderForTest.tsx";
import { registerShapeLibrary } from "./shapeLibrary.ts";

const drawn: string[] = [];
const notices: string[] = [];

beforeAll(() =>
  registerShapeLibrary({
    plots: {
      // Keeps the box it is given as the data and ignores the origin, so the tests can read the
      // box from the new plot.
      createFunctionPlot: (shape, data) => ({ ...shape, data }),
      View({ width }) {
        // Adds an entry for each rendering, so the length of the list tells how often the curves
        // were drawn.
        drawn.push(`plot ${width}`);
        return null;
      },
    },
    charts: { create: (kind) => ({ type: kind }) },
    figures: {
      computeFigureGeometry: () => ({ paths: [], points: [at(1, 2)] }),
      Drawing: () => null,
      Dialog: () => null,
    },
  }),
);

const managementOf = (type: string) =>
  compositeShapeRegistry.getCompositeShapeManagementFromType(type);

const visible = (width: number, height: number): ShapeCreationInfo => ({
  dzc: { zoomRatio: 1 },
  diagramRect: { left: 0, top: 0, right: width, bottom: height, width, height },
});

function drawShape(shape: CompositeShapeEntity) {
  const View = managementOf(shape.type).getComponent();
  return (
    <svg aria-hidden="true">
      <View
        shape={shape}
        className=""
        styleInfo={{ style: {} }}
        diagramFixedCtxHandler={{
          // Keeps only the kind of a notice, not the chart or id that comes with it.
          notifyPlotly: ({ type }: { readonly type: string }) => notices.push(type),
        }}
        onShapeChanged={() => {}}
        onMouseDown={() => {}}
        getBaseElement={() => null}
      />
    </svg>
  );
}

test("a new figure fits into what is visible; its box can't be given", () => {
  // The `p1` given here must lose against the computed place, which starts at about 12 and not at
  // 9.
  const info = { ...visible(200, 150), customData: { figure: "spring-mass", p1: at(9, 9) } };
  const { data } = managementOf("scientific-figure").createShape(info);
  expect(data).toMatchObject({ figure: "spring-mass", autoLabelLayout: true });
  expect(data.p1.x).toBeCloseTo(12);
  expect(data.p2.y - data.p1.y).toBeCloseTo(121);
});

test("curves are drawn anew when a plot is resized, not when it moves", () => {
  const plot = managementOf("plot").createShape(visible(600, 400));
  expect(plot.data).toEqual({ p1: at(20, 20), p2: at(450, 220) });
  const draw = renderForTest(drawShape(plot));
  // Moving leaves the width at 450 - 20 = 430, so no second entry may appear.
  draw(drawShape(managementOf("plot").move(plot, at(5, 5))));
  expect(drawn).toEqual(["plot 430"]);
  draw(drawShape({ ...plot, data: { p1: at(0, 0), p2: at(100, 100) } }));
  expect(drawn).toEqual(["plot 430", "plot 100"]);
});

test("the origin of a plot keeps its place in the picture when that gets smaller", () => {
  const management = managementOf("plot");
  const resize = (centerXDelta: number, centerYDelta: number) => {
    const settings = { centerXDelta, centerYDelta };
    const plot = { ...management.createShape(visible(600, 400)), settings };
    // The new plot is 430 by 200, so this halves both sides, and an origin that is near the box
    // moves to half its distance.
    return management.handleResize?.(plot, 215, 100);
  };
  expect(resize(200, -100)).toMatchObject({ settings: { centerXDelta: 100, centerYDelta: -50 } });
  // The curve that is shown is far from it.
  expect(resize(-900, -500)).toMatchObject({
    settings: { centerXDelta: -900, centerYDelta: -500 },
  });
});

test("a plot that is resized together with others goes on showing the same", () => {
  const management = managementOf("plot");
  const plot = {
    ...management.createShape(visible(600, 400)),
    settings: { centerXDelta: 200, centerYDelta: -100 },
    axes: { yAxis: { settings: { scale: 13 } } },
  };
  // The group becomes half as wide and twice as high. So x goes from 20 to 10, y from 20 to 40,
  // and the scale of the y axis from 13 to 26. The x axis has no stored scale here, yet the result
  // must hold one.
  const [from, to] = [
    { p1: at(0, 0), p2: at(500, 400) },
    { p1: at(0, 0), p2: at(250, 800) },
  ];
  expect(management.scale(plot, from, to)).toMatchObject({
    data: { p1: at(10, 40), p2: at(225, 440) },
    settings: { centerXDelta: 100, centerYDelta: -200 },
    axes: { xAxis: { settings: { scale: 4 } }, yAxis: { settings: { scale: 26 } } },
  });
});

test("the layer of charts hears of every chart that comes, changes and goes", () => {
  const chart = managementOf("plotly").createShape(visible(600, 400));
  const draw = renderForTest(drawShape(chart));
  // A copy with the same content is a new object, and that alone has to count as a change. Drawing
  // nothing afterwards takes the chart away.
  draw(drawShape({ ...chart }));
  draw(null);
  expect(notices).toEqual(["change", "change", "remove"]);
});
