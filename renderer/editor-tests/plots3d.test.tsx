/*
 * Goes through the dialog for 3D function plots with mouse and keyboard and checks when the
 * document changes. The plot's expressions are read from the editor's model, not from the dialog,
 * so comparing them before and after a step shows whether that step reached the document.
 */
import { afterEach, beforeEach, expect, test } from "vitest";
import { page, userEvent } from "vitest/browser";
import type { DiagramBlock } from "../diagram/types.ts";
import { registerShapeLibrary } from "../diagram-shapes/shapeLibrary.ts";
import { plotHandlers } from "../diagram-view/insertion/plotSelectionHandler.tsx";
import { registerEditorHandlers } from "../editor-view/editor/handlers.ts";
import type { MathEditor } from "../editor-view/editor/MathEditor.tsx";
import { plotTraceFactory } from "../plot/charts/plotTraceFactory.ts";
import type { ChartShape, Function3dPlot } from "../plot/charts/types.ts";
import "../ui/theme.css";
import { line, mountLines, pressKey, readText, unmountEditor } from "./mountedEditor.tsx";

// The chart library and the plot handlers are registered before an editor is mounted, as the test
// opens the plot selection through the editor's handlers.
beforeEach(async () => {
  await page.viewport(1200, 800);
  registerShapeLibrary({ charts: plotTraceFactory });
  registerEditorHandlers(plotHandlers);
});
afterEach(unmountEditor);

/**
 * Needs a diagram with a chart as its first shape. Without one the access to plotlyData throws, so
 * the test first waits for the canvas.
 */
function readPlot(editor: MathEditor) {
  const blocks = editor.getModel().lines.flatMap((each) => each.blocks) as DiagramBlock[];
  const shape = blocks.find(({ text }) => text === "\\diagram")?.shapes?.[0];
  const { expressions } = (shape as ChartShape<Function3dPlot>).plotlyData;
  return expressions.map(({ model, type }) => `${type}: ${readText(model)}`);
}

const press = (name: string) => userEvent.click(page.getByRole("button", { name, exact: true }));

test("a 3D plot gets its items in a dialog, which marks wrong ones; only OK changes the document", async () => {
  const editor = await mountLines([line("text")], { style: { width: 600 } });
  editor.handlers.plotSelectionHandler?.showPlotSelection();
  await page.getByText("Function 3d Plot").click();
  const dialog = page.getByRole("dialog", { name: "3D function plot" });
  await expect.poll(() => document.querySelector(".chart-plot-area canvas")).toBeTruthy();
  const before = readPlot(editor);

  await press("Add");
  await userEvent.click(page.getByRole("menuitem", { name: /Implicit/ }));
  // An expression that ends in an operator is incomplete, so the problem shows until "z" makes it
  // "x+z".
  await userEvent.keyboard("x+");
  const problem = dialog.getByLabelText("Problem");
  await expect.element(problem).toBeVisible();
  await userEvent.keyboard("z");
  await expect.element(problem).not.toBeInTheDocument();
  expect(readPlot(editor)).toEqual(before);
  await press("OK");
  await expect.element(dialog).not.toBeInTheDocument();
  expect(readPlot(editor)).toEqual([...before, "implicit: x+z"]);

  // What was done to the axes isn't lost by Escape either.
  await page.getByTitle("Chart settings").click();
  await press("Axes");
  await dialog.getByText("Visible All").click();
  // Escape must not close the dialog here and drop the change to the axes.
  await userEvent.keyboard("{Escape}");
  await expect.element(dialog).toBeVisible();
  await press("Cancel");
  expect(readPlot(editor)).toEqual([...before, "implicit: x+z"]);
  // A single undo takes back all that OK had applied.
  await pressKey(editor, 90, { ctrlKey: true });
  expect(readPlot(editor)).toEqual(before);
});
