import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { diagramOf } from "../diagram/diagramFixture.ts";
import { compositeShapeRegistry } from "../diagram/entities/compositeShapeRegistry.ts";
import type { DiagramBlock } from "../diagram/types.ts";
import { registerShapeLibrary } from "../diagram-shapes/shapeLibrary.ts";
import { plotHandlers } from "../diagram-view/insertion/plotSelectionHandler.tsx";
import { registerEditorHandlers } from "../editor-view/editor/handlers.ts";
import type { MathEditor } from "../editor-view/editor/MathEditor.tsx";
import { buildPlotInfo } from "../plot/buildPlotInfo.ts";
import { FunctionPlotView } from "../plot/FunctionPlotView.tsx";
import { functionPlotContent } from "../plot/functionPlotContent.tsx";
import { plotExpressionFactory } from "../plot/plotExpressionFactory.ts";
import { PlotIntervalFields } from "../plot/settings/PlotNumberFields.tsx";
import type {
  FunctionPlotShape,
  PlotError,
  PlotExpressionKind,
  PoincareExpression,
} from "../plot/types.ts";
import { fitToColumn } from "../print/fitToColumn.ts";
import { printCloner } from "../print/printCloner.ts";
import { renderForTest } from "../ui/dom/renderForTest.tsx";
import { line, mountLines, pressKey, readText, unmountEditor } from "./mountedEditor.tsx";

beforeEach(async () => {
  await page.viewport(1200, 800);
  registerShapeLibrary({ plots: functionPlotContent });
  registerEditorHandlers(plotHandlers);
});
afterEach(unmountEditor);

const plotOf = (editor: MathEditor) =>
  (editor.getModel().lines.flatMap(({ blocks }) => blocks) as DiagramBlock[]).find(
    ({ text }) => text === "\\diagram",
  )?.shapes?.[0] as FunctionPlotShape | undefined;

const readFormulas = (editor: MathEditor) =>
  plotOf(editor)?.functions?.map(({ model }) => readText(model));

test("a new plot opens its settings, the diagram gets each change, and undo takes it back", async () => {
  const editor = await mountLines([line("text")], { style: { width: 600 } });
  editor.handlers.plotSelectionHandler?.showPlotSelection();
  await page.getByText("Function Plot").click();
  const preview = page.getByText("Drag to move, or scroll to zoom");
  await expect.element(preview).toBeVisible();
  await userEvent.keyboard("5");
  await vi.waitFor(() => expect(readFormulas(editor)).toEqual(["5"]));
  const before = plotOf(editor);
  expect(before?.settings).toEqual({ centerXDelta: 280, centerYDelta: -140 });

  const area = document.querySelector(".plot-preview-area") as HTMLElement;
  const { left, top } = area.getBoundingClientRect();
  const send = (type: string, dx: number, dy: number) =>
    area.dispatchEvent(
      new MouseEvent(type, {
        clientX: left + 100 + dx,
        clientY: top + 100 + dy,
        buttons: 1,
        bubbles: true,
        cancelable: true,
      }),
    );
  send("mousedown", 0, 0);
  send("mousemove", 30, -10);
  send("mouseup", 30, -10);
  await page.getByRole("button", { name: "Add", exact: true }).click();
  await page.getByRole("menuitem", { name: /Implicit/ }).click();
  await page.getByRole("button", { name: "Add Variable" }).click();
  await userEvent.keyboard("{Escape}");
  await expect.element(preview).not.toBeInTheDocument();

  const after = plotOf(editor);
  expect(after?.settings).toEqual({ centerXDelta: 310, centerYDelta: -150 });
  expect(after?.functions?.map(({ type }) => type)).toEqual([undefined, "implicit"]);
  expect(after?.variables).toEqual([{ type: "value", name: "a", value: 1 }]);
  // A step for each pause between two changes.
  await vi.waitFor(async () => {
    await pressKey(editor, 90, { ctrlKey: true });
    expect(plotOf(editor)).toEqual(before);
  });
  await expect.element(preview).not.toBeInTheDocument();
});

test("the next letter goes into the expression that was just added", async () => {
  const editor = await mountLines([line("text")], { style: { width: 600 } });
  editor.handlers.plotSelectionHandler?.showPlotSelection();
  await page.getByText("Function Plot").click();
  for (const [at, kind] of [/Implicit/, /Points/, /Vector Field/].entries()) {
    await page.getByRole("button", { name: "Add", exact: true }).click();
    await page.getByRole("menuitem", { name: kind }).click();
    await userEvent.keyboard("9");
    await vi.waitFor(() => expect(readFormulas(editor)?.[at + 1]).toBe("9"));
  }
  // The example in the other formula of the field goes as well.
  await userEvent.keyboard("{Tab}8");
  await vi.waitFor(() =>
    expect([...document.querySelectorAll(".plot-math-input")].at(-1)?.textContent).toBe("8"),
  );
  // What is written on stands below the plot.
  await page.getByRole("button", { name: "Done" }).click();
  await userEvent.keyboard("on");
  await vi.waitFor(() => expect(readText(editor.getModel())).toBe("\\diagram\non\ntext"));
});

test("a click into a phase portrait adds the trajectory through that point", async () => {
  const editor = await mountLines([line("text")], { style: { width: 600 } });
  editor.handlers.plotSelectionHandler?.showPlotSelection();
  await page.getByText("Function Plot").click();
  await page.getByRole("button", { name: "Add", exact: true }).click();
  await page.getByRole("menuitem", { name: /Poincar/ }).click();
  const trajectories = () => {
    const portrait = plotOf(editor)?.functions?.at(-1) as PoincareExpression | undefined;
    return portrait?.trajectories?.map(({ x0, y0 }) => [x0, y0]);
  };
  await expect.poll(trajectories).toBeTruthy();
  await page.getByRole("button", { name: "Click to Add" }).click();
  const disc = document.querySelector(".plot-preview-drawing ellipse") as Element;
  const { height, left, top, width } = disc.getBoundingClientRect();
  const press = (x: number, y: number) => {
    const place = { clientX: left + (width * (1 + x)) / 2, clientY: top + (height * (1 - y)) / 2 };
    const event = new MouseEvent("mousedown", { ...place, bubbles: true, cancelable: true });
    document.elementFromPoint(place.clientX, place.clientY)?.dispatchEvent(event);
    return place;
  };
  // Beside the disc there is nothing to add.
  press(0.9, 0.9);
  const { clientX: x, clientY: y } = press(0.5, -0.25);
  const near = (value: number) => expect.closeTo(value, 1);
  await expect.poll(trajectories).toEqual([[near(0.5), near(-0.25)]]);
  const drawn = () => document.querySelectorAll<SVGPathElement>(".test-plot-expression path");
  const passesPress = (path: SVGPathElement) =>
    path.isPointInStroke(new DOMPoint(x, y).matrixTransform(path.getScreenCTM()?.inverse()));
  await expect.poll(() => [...drawn()].some(passesPress)).toBe(true);
  await page.getByRole("button", { name: "Remove trajectory" }).click();
  await expect.poll(trajectories).toEqual([]);
});

const createPlot = () => {
  const diagramRect = { left: 0, top: 0, right: 600, bottom: 400, width: 600, height: 400 };
  return compositeShapeRegistry
    .getCompositeShapeManagementFromType("plot")
    .createShape({ dzc: { zoomRatio: 1 }, diagramRect });
};
const curves = (element: Element) => element.querySelectorAll(".test-plot-expression path");

test("a curve that leaves its plot makes it no smaller on paper", async () => {
  const outside = {
    ...plotExpressionFactory.create("parametric", 0),
    model: plotExpressionFactory.wrapMathModel("200t,t"),
  };
  const shapes = [{ ...createPlot(), functions: [outside] }];
  const editor = await mountLines([line(diagramOf({ shapes }))], { style: { width: 600 } });
  const element = editor.getMathTypeHtmlElement() as HTMLElement;
  await expect.poll(() => curves(element)).toHaveLength(1);
  const copy = await printCloner.cloneForPrint(editor.rootBatchUpdater, element, 600);
  element.after(copy);
  fitToColumn(copy, 800, 600);
  expect(curves(copy)[0]?.getBoundingClientRect().width).toBeGreaterThan(1200);
  expect(copy.querySelector<HTMLElement>("math-diagram")?.currentCSSZoom).toBe(1);
  copy.remove();
});

test("the curves of a dark document are there on paper", async () => {
  const shapes = [createPlot()];
  const editor = await mountLines([line(diagramOf({ shapes }))], { darkMode: true });
  const element = editor.getMathTypeHtmlElement() as HTMLElement;
  await expect.poll(() => curves(element)).toHaveLength(1);
  editor.drawForPaper(true);
  const copy = await printCloner.cloneForPrint(editor.rootBatchUpdater, element, 600);
  expect(curves(copy)).toHaveLength(1);
});

const kinds: readonly PlotExpressionKind[] = [
  "regular",
  "inequality",
  "bounded-inequality",
  "xtermy",
  "parametric",
  "implicit",
  "point-list",
  "vector",
  "vector-field",
  "poincare-disc",
];

test("every kind of expression is drawn, and a wrong one is reported", async () => {
  const reports: (readonly PlotError[])[] = [];
  const size = { width: 400, height: 300 };
  const wrong = { model: plotExpressionFactory.wrapMathModel("2x+") };
  const expressions = [...kinds.map((kind, index) => plotExpressionFactory.create(kind, index))];
  renderForTest(
    <svg {...size} aria-hidden="true">
      <FunctionPlotView
        styleId="id"
        plotInfo={buildPlotInfo(undefined, { ...size, isDark: false })}
        expressions={[wrong, ...expressions]}
        variables={[]}
        shapeView={{ p1: { x: 0, y: 0 }, p2: { x: 400, y: 300 } }}
        delta={{ x: 200, y: -150 }}
        isDark={false}
        onRendered={(errors) => reports.push(errors)}
      />
    </svg>,
  );
  const find = () => [
    ...document.querySelectorAll<SVGGElement>(".test-plot-expression > svg > g > *"),
  ];
  await vi.waitUntil(() => find().length > 0);
  expect(reports[0]?.map(({ modelId }) => modelId)).toEqual([wrong.model.id]);
  const drawn = find();
  expect(drawn).toHaveLength(kinds.length);
  for (const [index, element] of drawn.entries()) {
    expect(element.getBBox().width, kinds[index]).toBeGreaterThan(5);
  }
});

test("a new expression has a colour of its own, also after another one was removed", () => {
  const second = plotExpressionFactory.create("regular", 1);
  const next = plotExpressionFactory.findFreeIndex([second]);
  expect(plotExpressionFactory.pickColor(next)).not.toEqual(plotExpressionFactory.pickColor(1));
});

test("the end of an interval is a number or a formula, and marked when it is neither", async () => {
  const onIntervalChange = vi.fn();
  renderForTest(
    <PlotIntervalFields
      variable="t"
      interval={{ lo: 0, hi: 1 }}
      fallback={0}
      onIntervalChange={onIntervalChange}
    />,
  );
  const end = page.getByLabelText("Highest t");
  await end.fill("foo");
  await expect.element(end).toBeInvalid();
  await end.fill("2pi");
  await expect.element(end).toBeValid();
  expect(onIntervalChange).toHaveBeenLastCalledWith({ lo: 0, hi: 2 * Math.PI });
});
