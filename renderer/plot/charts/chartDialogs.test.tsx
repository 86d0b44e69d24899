/*
 * Mounts the chart layer in a browser and drives it from outside: notices go in through its ref,
 * and messages are dispatched at the page's window as if the chart editor had sent them. One test
 * watches which charts are drawn and in what order, the other which message gets through to
 * `onPlotlyChange`. Rendering may come later than the call, so the tests wait for its results.
 */
import { createRef } from "react";
import { afterEach, expect, test, vi } from "vitest";
import { page } from "vitest/browser";
import { renderForTest } from "../../ui/dom/renderForTest.tsx";
import { chartEditorOrigin } from "./chartEditorMessages.ts";
import { PlotlyLayer } from "./PlotlyLayer.tsx";
import { plotTraceFactory } from "./plotTraceFactory.ts";
import type { ChartShape, DataChart, EditedChart } from "./types.ts";

afterEach(() => vi.restoreAllMocks());

const shape = (id: string, kind = "bar"): ChartShape =>
  ({
    id,
    type: "plotly",
    data: { p1: { x: 0, y: 0 }, p2: { x: 100, y: 80 } },
    plotlyData: plotTraceFactory.create(kind),
  }) as ChartShape;

function mountLayer() {
  const layer = createRef<PlotlyLayer>();
  const onPlotlyChange = vi.fn();
  renderForTest(
    <PlotlyLayer
      ref={layer}
      isDark={false}
      requestPickerSettings={vi.fn()}
      requestMathTypeClss={vi.fn()}
      onPlotlyChange={onPlotlyChange}
      onCancel={vi.fn()}
    />,
  );
  return { layer: layer.current as PlotlyLayer, onPlotlyChange };
}

test("reports are applied together, in their order", async () => {
  const { layer } = mountLayer();
  const [a, b] = [
    shape("dp1"),
    { ...shape("dp2"), data: { p1: { x: 9, y: 9 }, p2: { x: 60, y: 60 } } },
  ];
  // Elements come in document order, so the list also tells which chart stands above: "0px" is a,
  // and "9px" is b.
  const getPlaces = () =>
    Array.from(
      document.querySelectorAll<HTMLElement>(".plotly-render-container"),
      ({ style }) => style.left,
    );
  layer.notifyPlotly({ type: "change", plotly: a });
  layer.notifyPlotly({ type: "change", plotly: b });
  // A damaged record shows nothing, and takes nothing else along.
  layer.notifyPlotly({ type: "change", plotly: { ...shape("dp3"), plotlyData: {} } as never });
  expect(getPlaces()).toEqual([]);
  layer.processPlotly();
  await vi.waitFor(() => expect(getPlaces()).toEqual(["0px", "9px"]));
  // What comes back stands above the others.
  layer.notifyPlotly({ type: "remove", id: a.id });
  layer.notifyPlotly({ type: "change", plotly: a });
  layer.processPlotly();
  await vi.waitFor(() => expect(getPlaces()).toEqual(["9px", "0px"]));
});

test("only the chart editor in the frame changes the chart", async () => {
  const { layer, onPlotlyChange } = mountLayer();
  const chart = shape("dp1") as ChartShape<DataChart>;
  layer.notifyPlotly({ type: "edit", plotly: chart });
  await expect.element(page.getByText("Chart settings")).toBeVisible();
  const frame = document.querySelector("iframe")?.contentWindow;
  const edited: EditedChart = { ...chart.plotlyData, traces: [{ type: "pie" }] };
  const send = (source: Window | null | undefined, origin: string, message: object) =>
    window.dispatchEvent(
      new MessageEvent("message", { source, origin, data: JSON.stringify(message) }),
    );
  // The type differs from the chart's own on purpose: the expected record below keeps the chart's
  // type and takes the new traces.
  const answer = { action: "plotly_data_received", ...edited, type: "scatter" };
  // These three messages each differ from the accepted one in a single point: the sending window,
  // the origin, or traces that aren't a list.
  send(window, chartEditorOrigin, answer);
  send(frame, "http://elsewhere.localhost", answer);
  send(frame, chartEditorOrigin, { ...answer, traces: "none" });
  // `dispatchEvent` runs its listeners before it returns, so a message that got through would
  // already show here.
  expect(onPlotlyChange).not.toHaveBeenCalled();

  send(frame, chartEditorOrigin, answer);
  const plotlyData = { ...chart.plotlyData, traces: edited.traces, calculatedMap: undefined };
  expect(onPlotlyChange).toHaveBeenCalledExactlyOnceWith({ ...chart, plotlyData });
  // The accepted answer also closes the dialog, and its frame goes with it.
  await vi.waitFor(() => expect(document.querySelector("iframe")).toBe(null));
});
