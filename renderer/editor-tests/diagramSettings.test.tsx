/*
 * Checks the toolbar controls for whatever is selected in a diagram: lines, boxes, images, labels
 * and connections. The editor hands its toolbar to a separate React root outside itself, so the
 * tests click real buttons there and then read the diagram back from the model. A test mounts the
 * shared drawing, selects items by id, changes a setting and compares the stored shapes. Several
 * tests also undo, to check how many steps a change has left in the history. Most checks poll,
 * since toolbar and model may catch up a moment after the click.
 */
import type { ReactElement } from "react";
import { createRoot, type Root } from "react-dom/client";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import {
  at,
  box,
  connection,
  diagramOf,
  label,
  line as lineOf,
} from "../diagram/diagramFixture.ts";
import type { DiagramBlock } from "../diagram/types.ts";
import type { DiagramView } from "../diagram-view/DiagramView.tsx";
import { EditorContainerController } from "../editor-input/editorContainerController.ts";
import { registerEditorHandlers } from "../editor-view/editor/handlers.ts";
import type { MathEditor } from "../editor-view/editor/MathEditor.tsx";
import { appEnvironment } from "../model/environment/appEnvironment.ts";
import { uploadService } from "../services/uploadService.ts";
import { formatHandlers } from "../toolbar/formatHandlers.ts";
import { modalService } from "../ui/dialogs/modalService.tsx";
import { batchedUpdates } from "../ui/dom/batchedUpdates.ts";
import { dragForTest } from "../ui/dom/dragForTest.ts";
import "../ui/theme.css";
import { line, mountLines, pressKey, unmountEditor } from "./mountedEditor.tsx";

// Done when the module loads, before a test mounts an editor.
registerEditorHandlers({
  ...formatHandlers,
  editorContainerController: () => new EditorContainerController(),
});
const ModalRoot = modalService.getModalDialogContainer();

let toolbar: Root;
let host: HTMLElement;
beforeEach(async () => {
  await page.viewport(1000, 800);
  host = document.body.appendChild(document.createElement("div"));
  toolbar = createRoot(host);
});
afterEach(() => {
  // Puts the upload service and the environment back after the image test has replaced one method
  // of each.
  vi.restoreAllMocks();
  unmountEditor();
  toolbar.unmount();
  host.remove();
});

const find = (selector: string) => document.querySelector(selector) as HTMLElement;
const control = (title: string) => page.getByTitle(title, { exact: true });
const option = (name: string) => page.getByRole("button", { name, exact: true });
const undo = (editor: MathEditor) => pressKey(editor, 90, { ctrlKey: true });
const read = (editor: MathEditor) =>
  editor.getModel().lines[0]?.blocks.find(({ text }) => text === "\\diagram") as DiagramBlock;

const arrows = [lineOf("da1", at(20, 20), at(120, 20)), lineOf("da2", at(20, 60), at(120, 60))];
const rectangle = box("dp1", at(200, 20), at(300, 80));
/**
 * Drawn 80 by 10 although the picture itself is 200 by 100, so that resetting the ratio has
 * something to correct.
 */
const picture = {
  ...box("dp2", at(400, 20), at(480, 30)),
  type: "image",
  ___size: { width: 200, height: 100 },
};
const text = label("de1", at(100, 150));
const neighbour = label("de2", at(250, 150));
/**
 * Two connections join the same labels in opposite directions, and each is moved 6 aside so that
 * they do not lie on each other.
 */
const aside = { settings: { perpendicularDistance: 6 } };
const connections = [
  connection("dc1", "de1", "de2", aside),
  connection("dc2", "de2", "de1", aside),
];

/**
 * The tests address shapes by this order: 0 and 1 are the lines, 2 is the rectangle, 3 is the
 * image.
 */
const shapes = [...arrows, rectangle, picture];

async function mountDiagram(...selectedIds: readonly string[]): Promise<MathEditor> {
  const editor = await mountLines([line(diagramOf({ shapes, connections }, text, neighbour))], {
    style: { width: 600 },
    // The dialogs are rendered next to the toolbar, since a choice such as the custom dash pattern
    // opens one.
    requestRenderToolbar: (element: ReactElement) =>
      toolbar.render(
        <div>
          {element}
          <ModalRoot />
        </div>,
      ),
  });
  // The click selects the diagram at a point clear of its items. "Show Grid" then tells that the
  // toolbar for the diagram is up, and the selection by id has to wait for it because the view is
  // taken from the selected diagram.
  await userEvent.click(find("math-diagram"), { position: { x: 400, y: 200 } });
  await expect.element(control("Show Grid")).toBeVisible();
  select(editor, ...selectedIds);
  await expect.element(control("Remove Selected Item")).toBeVisible();
  return editor;
}

function select(editor: MathEditor, ...ids: readonly string[]): void {
  const view = editor.getSelectedDiagramInstance() as unknown as DiagramView;
  batchedUpdates.in(() => view.selectedOf.selectGroup(ids));
}

test("everything selected gets the chosen look, each choice one step to undo", async () => {
  const editor = await mountDiagram("da1", "dp1");
  // A line and a rectangle are selected together, so a control that fits just the line is not
  // offered.
  await expect.element(control("Shaft Type")).not.toBeInTheDocument();
  await userEvent.click(control("Stroke Thickness"));
  await userEvent.click(option("4 px"));
  const thick = { style: { thickness: 4 } };
  await expect.poll(() => read(editor).shapes).toMatchObject([thick, {}, thick, {}]);
  expect(read(editor).shapes?.[1]).toEqual(arrows[1]);

  // The diagram follows the pointer; only where it lets go counts.
  await userEvent.click(control("Fill Color"));
  // Finds the rectangle's path by the 200 in its outline, its left edge, to see the colour that is
  // drawn as opposed to stored.
  const drawn = () => find(".shapes-region .real[d*='200']").style.fill;
  // While the pointer is held the model must still have the thickness alone; the colour is stored
  // on release, which makes the whole drag one step to undo.
  await dragForTest(
    find(".react-colorful__saturation"),
    [
      [10, 0],
      [40, 0],
    ],
    { onHold: () => expect(read(editor).shapes?.[2]?.style).toEqual({ thickness: 4 }) },
  );
  await expect.poll(() => read(editor).shapes?.[2]?.style?.fillColor).toBeTruthy();
  expect(drawn()).not.toBe("none");
  // The popup stays for further colours.
  await userEvent.click(page.getByTitle("#D0021B"));
  await expect.poll(() => read(editor).shapes?.[0]?.style?.fillColor).toEqual([208, 2, 27]);

  // The history holds three steps: thickness, dragged colour, preset colour. Two undos take both
  // colours back, and the third restores the original shapes.
  await undo(editor);
  await undo(editor);
  expect(read(editor).shapes).toMatchObject([thick, {}, thick, {}]);
  // An exact comparison, because toMatchObject would let a leftover fillColor pass.
  expect(read(editor).shapes?.[2]?.style).toEqual({ thickness: 4 });
  await undo(editor);
  expect(read(editor).shapes).toEqual(shapes);
});

test("arrows get tips and dashes of the user's own; a first tip in the middle is centred", async () => {
  const editor = await mountDiagram("da1", "da2");
  await userEvent.click(control("Arrow Head"));
  await userEvent.click(option("f>"));
  await userEvent.click(control("Middle Arrow Type"));
  await userEvent.click(option(">>"));
  const tips = { head: "f>", middle: ">>", mVer: 1 };
  await expect.poll(() => read(editor).shapes).toMatchObject([tips, tips, {}, {}]);

  await userEvent.click(control("Shaft Type"));
  await userEvent.click(option("Custom dash pattern"));
  const field = page.getByRole("textbox", { name: "Dash Array Pattern:" });
  await expect.element(field).toHaveValue("5 4 10 2");
  // Commas and blanks both separate numbers, and the "x" is dropped, giving 3, 6 and 1.5. Nothing
  // reaches the model until OK.
  await field.fill("3, 6 x 1.5");
  expect(read(editor).shapes?.[0]).not.toHaveProperty("shaft");
  await userEvent.click(option("OK"));
  const shaft = { type: "dash", pattern: [3, 6, 1.5] };
  await expect.poll(() => read(editor).shapes).toMatchObject([{ shaft }, { shaft }, {}, {}]);

  await userEvent.click(control("Remove Selected Item"));
  await expect.poll(() => read(editor).shapes).toEqual([rectangle, picture]);
  await expect.element(control("Show Grid")).toBeVisible();
});

test("a label has a stroke once it has a frame, and stays in place under another anchor", async () => {
  const editor = await mountDiagram("de1");
  const shape = () => (read(editor).elements.de1 as typeof text).shape;
  await expect.element(control("Stroke Color")).not.toBeInTheDocument();
  await userEvent.click(control("Ellipse Frame"));
  await expect.element(control("Stroke Color")).toBeVisible();
  // The same button takes the frame off again, and the stroke control goes with it.
  await userEvent.click(control("Ellipse Frame"));
  await expect.element(control("Stroke Color")).not.toBeInTheDocument();

  const place = () => {
    const { x, y } = find("coverlayer").getBoundingClientRect();
    return x + y;
  };
  const before = place();
  await userEvent.click(control("Text Anchor"));
  await userEvent.click(option("left-top"));
  await expect.poll(() => shape().anchor).toBe("left-top");
  // The stored point has to change with the anchor, for the label to stay where it is on the
  // screen to within a pixel.
  expect(shape().data.p).not.toEqual(text.shape.data.p);
  expect(Math.abs(place() - before)).toBeLessThanOrEqual(1);
});

test("an image gets its own ratio back, another picture, and an angle that is typed", async () => {
  // With both methods replaced, changing the image gets "new" as its address without a file being
  // chosen.
  const choose = vi.spyOn(uploadService, "requestFileUploadFromService").mockResolvedValue("new");
  vi.spyOn(appEnvironment, "isUploadHandleByService").mockReturnValue(true);
  const editor = await mountDiagram("dp2");
  const data = () => read(editor).shapes?.[3]?.data;
  await userEvent.click(control("Reset Size Ratio"));
  // The width of 80 is kept and the 2:1 ratio gives a height of 40, so the lower corner moves from
  // y 30 to 60.
  await expect.poll(data).toEqual({ p1: at(400, 20), p2: at(480, 60) });
  await userEvent.click(control("Change Image"));
  await expect.poll(data).toMatchObject({ p2: at(480, 60), url: "new" });
  expect(choose).toHaveBeenCalledOnce();

  const angle = page.getByRole("spinbutton", { name: "Rotation in degree" });
  await userEvent.dblClick(angle);
  // Typing "45" passes through 4, yet the field keeps the focus and a single undo removes the
  // rotation as a whole.
  await userEvent.keyboard("{Control>}a{/Control}45");
  await expect.poll(data).toMatchObject({ rotation: 45 });
  await expect.element(angle).toHaveFocus();
  // Not back to 4.
  await undo(editor);
  expect(data()).not.toHaveProperty("rotation");
});

test("a connection bends, and the one beside it takes the straight way", async () => {
  const editor = await mountDiagram("dc1");
  await userEvent.click(control("Curved Connection"));
  // Bending the selected connection frees the middle, so the offset of both becomes 0, the
  // unselected one included. Going straight again brings back the 6 for both.
  const straight = { settings: { perpendicularDistance: 0 } };
  await expect
    .poll(() => read(editor).connections)
    .toMatchObject([{ ...straight, type: "quadratic", data: { cp: { ratio: 0.5 } } }, straight]);
  await userEvent.click(control("Straight Connection"));
  await expect.poll(() => read(editor).connections).toMatchObject([aside, aside]);
  expect(read(editor).connections?.[0]?.type).toBeUndefined();
});
