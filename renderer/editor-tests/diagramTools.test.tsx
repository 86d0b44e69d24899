/*
 * Checks the larger diagram tools: gradient and pattern fills, cutting and grouping lines, charts,
 * insertion by keys, and the full view. The editor renders two bars through callbacks, a toolbar
 * and an items bar, and each gets its own React root beside the editor. A test mounts a drawing,
 * works the bars, the keyboard or a drag, and polls the model until the expected shapes are there.
 * The full view is the exception to direct changes, since the document gets its edits when they
 * are saved.
 */
import type { ReactElement } from "react";
import { createRoot, type Root } from "react-dom/client";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { at, box, diagramOf, line as lineOf } from "../diagram/diagramFixture.ts";
import type { DiagramBlock } from "../diagram/types.ts";
import type { DiagramView } from "../diagram-view/DiagramView.tsx";
import { registerEditorHandlers } from "../editor-view/editor/handlers.ts";
import type { MathEditor } from "../editor-view/editor/MathEditor.tsx";
import { createSampleChart } from "../plot/charts/sampleCharts.ts";
import { formatHandlers } from "../toolbar/formatHandlers.ts";
import { batchedUpdates } from "../ui/dom/batchedUpdates.ts";
import { dragForTest } from "../ui/dom/dragForTest.ts";
import "../ui/theme.css";
import { line, mountLines, readText, unmountEditor } from "./mountedEditor.tsx";

registerEditorHandlers(formatHandlers);

/**
 * The first root takes the toolbar and the second the items bar; both are made anew for every
 * test.
 */
let bars: readonly (readonly [HTMLElement, Root])[] = [];
const requestSave = vi.fn();
beforeEach(async () => {
  await page.viewport(1200, 900);
  bars = [0, 1].map(() => {
    const host = document.body.appendChild(document.createElement("div"));
    return [host, createRoot(host)];
  });
});
afterEach(() => {
  unmountEditor();
  for (const [host, root] of bars) {
    root.unmount();
    host.remove();
  }
});

const control = (title: string) => page.getByTitle(title, { exact: true });
const button = (name: string) => page.getByRole("button", { name, exact: true });
/**
 * Gives undefined once the drawing has been cut from its line, which is why the chart test reads
 * the shapes with "?.".
 */
const read = (editor: MathEditor) => editor.getModel().lines[0]?.blocks[0] as DiagramBlock;
const styleOf = (editor: MathEditor) => read(editor).shapes?.[0]?.style;

const rectangle = { ...box("dp1", at(200, 20), at(300, 80)), type: "rectangle" };
const polyline = lineOf("da1", at(20, 20), at(60, 20), at(60, 60));

async function mountDiagram(
  shapes: DiagramBlock["shapes"],
  ...selectedIds: readonly string[]
): Promise<MathEditor> {
  // The root is looked up when the editor renders, not when the callback is made. A null element
  // empties the bar.
  const show = (index: number) => (element: ReactElement | null) =>
    bars[index]?.[1].render(element);
  const editor = await mountLines([line(diagramOf({ shapes }))], {
    style: { width: 600 },
    requestSave,
    requestRenderToolbar: show(0),
    requestRenderItemsBar: show(1),
  });
  const canvas = document.querySelector("math-diagram") as HTMLElement;
  await userEvent.click(canvas, { position: { x: 500, y: 250 } });
  await expect.element(control("Show Grid")).toBeVisible();
  // Both bars must be there before a test goes on: "Show Grid" is waited for first, and "Text"
  // second.
  await expect.element(button("Text")).toBeVisible();
  const view = editor.getSelectedDiagramInstance() as unknown as DiagramView;
  // Without ids the diagram stays selected with nothing selected in it.
  if (selectedIds.length > 0) batchedUpdates.in(() => view.selectedOf.selectGroup(selectedIds));
  return editor;
}

test("a shape is filled with a gradient, whose stops are dragged, or with a pattern", async () => {
  const editor = await mountDiagram([rectangle], "dp1");
  await userEvent.click(control("Fill Color"));
  await userEvent.click(button("Gradient"));
  await userEvent.click(button("Gradient 1"));
  const colors = ["#ffffff", "#000000"];
  // The index serves as the position, so the two colours stand at 0 and 1, the ends of the
  // gradient.
  const stops = colors.map((color, pos) => ({ pos, color }));
  await expect.poll(() => styleOf(editor)).toEqual({ fillColor: { stops } });

  const handle = document.querySelector(".gradient-stop") as Element;
  const whileHeld = () => expect(styleOf(editor)).toEqual({ fillColor: { stops } });
  // A move of 70 px to the right takes the stop from 0 to 0.25, so the full range is 280 px long.
  // The model must not change until the pointer lets go.
  await dragForTest(handle, [[70, 0]], { onHold: whileHeld });
  const moved = [{ pos: 0.25, color: "#ffffff" }, stops[1]];
  await expect.poll(() => styleOf(editor)).toEqual({ fillColor: { stops: moved } });
  // Two are the fewest.
  await dragForTest(handle, [[0, 60]]);
  await expect.poll(() => styleOf(editor)).toEqual({ fillColor: { stops: moved } });

  const rotation = page.getByRole("spinbutton", { name: "Rotation in degree" });
  await userEvent.dblClick(rotation);
  await userEvent.keyboard("9{Enter}");
  await expect.poll(() => styleOf(editor)?.fillColor).toMatchObject({ rotation: 9 });
  // Takes back the rotation alone; the moved stop was an earlier step and stays.
  await userEvent.keyboard("{Control>}z{/Control}");
  await expect.poll(() => styleOf(editor)).toEqual({ fillColor: { stops: moved } });

  await userEvent.click(control("Fill Color"));
  await userEvent.click(button("Pattern"));
  await userEvent.click(button("DotsPattern"));
  const dots = { name: "DotsPattern", size: 8, thickness: 1, color: "rgba(0, 0, 0, 1)", radius: 1 };
  // Compared exactly, so nothing of the gradient may be left beside the pattern.
  await expect.poll(() => styleOf(editor)).toEqual({ fillColor: dots });
});

test("a line is closed, opened, cut into pieces and put into a box", async () => {
  const editor = await mountDiagram([polyline, rectangle], "da1");
  const shapes = () => read(editor).shapes;
  await userEvent.click(control("Closed"));
  // Closing changes the type and keeps the points as they are; opening again gives a line without
  // a tip.
  await expect.poll(shapes).toMatchObject([{ type: "polygon", data: polyline.data }, {}]);
  await userEvent.click(control("Unclosed"));
  await expect.poll(shapes).toMatchObject([{ head: "no", data: polyline.data }, {}]);
  await userEvent.click(control("Several Points"));
  await userEvent.fill(page.getByLabelText("Number of points"), "1");
  await userEvent.click(control("Split"));
  // The one added point falls at (40,20), halfway along the first stretch. The cut is made there
  // and at the corner (60,20), which gives three pieces in place of the line, ahead of the
  // rectangle.
  const pieces = [
    [at(20, 20), at(40, 20)],
    [at(40, 20), at(60, 20)],
    [at(60, 20), at(60, 60)],
  ];
  await expect.poll(shapes).toMatchObject([...pieces.map((data) => ({ data })), rectangle]);
  // The pieces are still selected after the cut, so they can be grouped without picking them
  // again. The group counts as one shape; ungrouping gives 3 + 1 = 4.
  await userEvent.click(control("Group"));
  await expect.poll(shapes).toMatchObject([{ entities: [{}, {}, {}] }, rectangle]);
  await userEvent.click(control("Ungroup"));
  await expect.poll(() => shapes()?.length).toBe(4);
});

const chart = {
  ...box("dp2", at(20, 20), at(160, 80)),
  type: "plotly",
  plotlyData: createSampleChart("pie"),
};

// The last value is what remains after the cut. With the chart alone the whole drawing goes and
// nothing is left to read; beside the rectangle just the chart goes. The same value decides
// whether a caption button is expected.
test.each([
  ["alone is offered a caption, and is cut with its drawing", [], undefined],
  ["beside other shapes is one of them", [rectangle], [rectangle]],
])("a chart %s", async (_what, others, left) => {
  const shapes = [chart, ...others];
  const editor = await mountDiagram(shapes, "dp2");
  await expect.poll(() => button("Add Caption").elements().length).toBe(left ? 0 : 1);
  await userEvent.keyboard("{Control>}x{/Control}");
  await expect.poll(() => read(editor)?.shapes).toEqual(left);
  await userEvent.keyboard("{Control>}z{/Control}");
  await expect.poll(() => read(editor)?.shapes).toEqual(shapes);
});

test("numbers insert a shape while Alt is held, and letters colour it", async () => {
  const editor = await mountDiagram([]);
  // Alt stays down over the three digits, which together pick one shape; it is released before the
  // letters are tried.
  await userEvent.keyboard("{Alt>}463");
  await expect.poll(() => read(editor).shapes).toMatchObject([{ type: "flow-decision" }]);
  await userEvent.keyboard("{/Alt}");
  // The settings of a new shape are drawn a moment after it.
  await expect.element(control("Fill Color")).toBeVisible();
  await userEvent.keyboard("{Alt>}f");
  await expect.poll(() => document.querySelector(".preset-color")).toBeTruthy();
  // The "f" has opened the preset colours, and "1" picks the one stored as 208, 2, 27. Picking it
  // this way also closes the popup.
  await userEvent.keyboard("1{/Alt}");
  await expect.poll(() => styleOf(editor)).toEqual({ fillColor: [208, 2, 27] });
  expect(document.querySelector(".preset-color")).toBeNull();
});

test("the full view changes the document when it saves, and asks before work is lost", async () => {
  const editor = await mountDiagram([rectangle]);
  await userEvent.click(control("Full View"));
  const dialog = page.getByRole("dialog", { name: "Diagram editor" });
  await userEvent.click(dialog.getByTitle("Cube", { exact: true }));
  const left = dialog.getByRole("spinbutton", { name: "Left" });
  await userEvent.dblClick(left);
  await userEvent.keyboard("{Control>}a{/Control}12{Enter}");
  // The cube and its new left edge exist in the dialog alone so far.
  expect(read(editor).shapes).toEqual([rectangle]);
  // "Select all" in a text is that text, not the drawing around it.
  await userEvent.click(dialog.getByTitle("Text", { exact: true }));
  // The "x" replaces the selected "ab". Had the shortcut selected the drawing, the text would not
  // end up as "x" alone.
  await userEvent.keyboard("ab{Control>}a{/Control}x");

  await userEvent.keyboard("{Control>}s{/Control}");
  const cube = { type: "doc-cube", data: { p1: { x: 12 } } };
  await expect.poll(() => read(editor).shapes).toMatchObject([rectangle, cube]);
  expect(Object.values(read(editor).elements).map((text) => readText(text))).toEqual(["x"]);
  // Saving in the dialog writes the drawing into the document and also asks for the document to be
  // saved, once.
  await expect.poll(() => requestSave.mock.calls.length).toBe(1);

  // A change made after the save is what brings up the question on closing. Once it is discarded,
  // the document keeps the two saved shapes, the rectangle and the cube.
  await userEvent.click(dialog.getByTitle("Cloud", { exact: true }));
  await userEvent.click(dialog.getByRole("button", { name: "Close", exact: true }).first());
  await userEvent.click(button("Discard"));
  await expect.element(dialog).not.toBeInTheDocument();
  expect(read(editor).shapes).toHaveLength(2);
  // The diagram is as it was selected before.
  await expect.element(control("Full View")).toBeVisible();
});
