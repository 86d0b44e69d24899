/*
 * Drives a mounted editor with mouse events, keys and menu requests in a browser page, and checks
 * what they leave in the diagram block of its model. The diagram hands its items bar to a second
 * React root, made anew before each test, and the palette clicks go to that bar. Gestures run
 * through drag, which waits for the drawing to settle, so the model can be read right after it;
 * what follows from a click or a typed key is often polled for instead. Positions are pixels from
 * the left top corner of the diagram, and many expected values are plain sums of the drags before
 * them.
 */
import type { ReactElement } from "react";
import { createRoot, type Root } from "react-dom/client";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { entityBounds } from "../diagram/entities/entityBounds.ts";
import { getLinePoints } from "../diagram/paths/linePoints.ts";
import type {
  ArrowEntity,
  CompositeShapeEntity,
  DiagramBlock,
  LabelEditorModel,
} from "../diagram/types.ts";
import type { MathEditor } from "../editor-view/editor/MathEditor.tsx";
import { geometry } from "../model/geometry/geometry.ts";
import { modelFactory } from "../model/records/modelFactory.ts";
import type { Block, Point } from "../model/records/types.ts";
import { uploadService } from "../services/uploadService.ts";
import { symbolRegistry } from "../symbols/symbolRegistry.ts";
import {
  composite,
  line,
  mountLines,
  pressKey,
  readText,
  unmountEditor,
  whenDrawn,
} from "./mountedEditor.tsx";

let host: Root;
let element: HTMLElement;
beforeEach(async () => {
  await page.viewport(900, 700);
  element = document.body.appendChild(document.createElement("div"));
  // Starts at 650 px, beyond the 600 px width given to the editors, because drag sends its events
  // to whatever lies topmost at a point and a bar over the diagram would take them.
  element.style.cssText = "position: fixed; left: 650px; top: 0";
  host = createRoot(element);
});
afterEach(() => {
  vi.restoreAllMocks();
  unmountEditor();
  host.unmount();
  element.remove();
});

/**
 * The name has to match exactly, so that a button whose longer name merely contains "Text" isn't
 * taken for it.
 */
const item = (name: string) => page.getByRole("button", { name, exact: true });
/**
 * The palette button opens a menu and the entry is chosen there. It returns after the click
 * without waiting for the shape, so tests that need its handles poll for them.
 */
const insert = async (palette: string, name: string) => {
  await userEvent.click(item(palette));
  await userEvent.click(page.getByRole("menuitem", { name, exact: true }));
};
/**
 * The cast hides a null: without a match the result is null, which the polls with toBeTruthy and
 * the check with toBeNull rely on.
 */
const find = (selector: string) => document.querySelector(selector) as HTMLElement;
/**
 * Takes the first diagram of the document from the current model at every call. Call it again
 * after an edit instead of keeping the result. Without a diagram it gives undefined, despite the
 * cast.
 */
const diagramOf = (editor: MathEditor) =>
  editor
    .getModel()
    .lines.flatMap(({ blocks }) => blocks)
    .find(({ text }) => text === "\\diagram") as DiagramBlock;

/**
 * One mock for all editors made by mountDiagram. Tests read calls[0], the first recorded call, so
 * calls of an earlier step must be cleared before a new message is expected.
 */
const onRequestMsgBox = vi.fn();

/** An editor with an empty diagram, which is selected. */
async function mountDiagram(): Promise<MathEditor> {
  const editor = await mountLines([line("text")], {
    style: { width: 600 },
    onRequestMsgBox,
    // On a busy machine the diagram may ask for its items before there is a bar.
    requestRenderItemsBar: (bar: ReactElement | null) => {
      // Rendered into the root beside the editor; a null bar empties it.
      setTimeout(() => host.render(bar), 100);
    },
  });
  const info = symbolRegistry.getByName("\\diagram");
  if (info) editor.insertBySymbolInfo(info);
  // The bar comes by a timer, so this wait is what allows a test to click on the palettes at once.
  await expect.element(item("Text")).toBeVisible();
  return editor;
}

type Place = readonly [x: number, y: number];

/** A drag in pixels of the diagram, from the place or the middle of the element. */
async function drag(from: Element | Place, by: Place, keys: MouseEventInit = {}): Promise<void> {
  // A place counts from the corner of the diagram, while an element is gripped at the middle of
  // its bounding box. With by = [0, 0] the gesture is a plain press and release.
  const rect = (from instanceof Element ? from : find("math-diagram")).getBoundingClientRect();
  const [left, top] = from instanceof Element ? [rect.width / 2, rect.height / 2] : from;
  // Fixed before the first event, so the path of the pointer doesn't shift when the dragged
  // element moves along.
  const [x, y] = [rect.x + left, rect.y + top];
  // The target is looked up anew for every event, as with a real mouse: a handle lying over the
  // given element gets the press in its place. Outside the viewport elementFromPoint gives null
  // and the document receives the event.
  const send = (type: string, dx: number, dy: number) =>
    (document.elementFromPoint(x + dx, y + dy) ?? document).dispatchEvent(
      new MouseEvent(type, {
        clientX: x + dx,
        clientY: y + dy,
        buttons: 1,
        bubbles: true,
        cancelable: true,
        ...keys,
      }),
    );
  send("mousedown", 0, 0);
  // A stop halfway, so that the gesture has an intermediate state before its final one.
  send("mousemove", by[0] / 2, by[1] / 2);
  send("mousemove", by[0], by[1]);
  send("mouseup", by[0], by[1]);
  // Callers read the model and the page right after a drag; without this wait they could see the
  // state before it.
  await whenDrawn();
}

/**
 * A diagram that never had a shape may lack the list, which counts as empty here.
 */
const shapesOf = (editor: MathEditor) => diagramOf(editor).shapes ?? [];
/**
 * Comes in the key order of the elements, and tests take index 0 for the text written first. A
 * caption is kept among the elements too and would be counted.
 */
const labelsOf = (editor: MathEditor) =>
  Object.values(diagramOf(editor).elements) as LabelEditorModel[];
/**
 * Positions measured on the page can be fractions, so exact comparisons go through this rounding.
 */
const toWhole = ({ x, y }: Point): Point => ({ x: Math.round(x), y: Math.round(y) });
/** In whole pixels: the page may stand between two. */
const pointsOf = (editor: MathEditor) =>
  shapesOf(editor).map((shape) => getLinePoints(shape as ArrowEntity).map(toWhole));
const undo = (editor: MathEditor) => pressKey(editor, 90, { ctrlKey: true });
/**
 * Held in most drags because it turns snapping off: the shape then moves by exactly the given
 * distance, and the expected sums hold.
 */
const ctrl = { ctrlKey: true };
/**
 * Tests keep this spot free, since a press here drops the selection or ends the writing of a text.
 * It lies within the initial height of 300.
 */
const emptyPlace: Place = [500, 280];

/** A text with its left top corner there, selected and not edited. */
async function addText(text: string, at: Place): Promise<void> {
  await userEvent.click(item("Text"));
  await userEvent.keyboard(text);
  // Ends the writing first; otherwise the next drag would meet a text that is still being edited.
  await drag(emptyPlace, [0, 0]);
  const covers = document.querySelectorAll("coverlayer");
  // The new text is the last one on the page, after those that were there before.
  const cover = covers[covers.length - 1] as Element;
  const { x, y } = cover.getBoundingClientRect();
  const canvas = find("math-diagram").getBoundingClientRect();
  // The distance is the wanted corner minus the present one. A text standing at 250, 140 in the
  // diagram and wanted at 60, 60 is dragged by -190, -80.
  await drag(cover, [canvas.x + at[0] - x, canvas.y + at[1] - y], ctrl);
}

test("keys lead into a drawing and from shape to shape; what is written on stands below it", async () => {
  const shape = (id: string, type = "rectangle") => ({
    id,
    type,
    data: { p1: { x: 10, y: 10 }, p2: { x: 60, y: 60 } },
  });
  const drawing = { ...composite("\\diagram"), shapes: [shape("dp1"), shape("dp2")] };
  const figure = { ...composite("\\diagram"), shapes: [shape("dp3", "scientific-figure")] };
  const editor = await mountLines([line("a"), line(drawing), line(figure)], {
    style: { width: 600 },
    selected: { lineIndex: 1, charIndex: 1 },
  });
  // Gives the state after a key in one of three forms: the ids of the selected shapes, "drawing"
  // when the caret is in a drawing with no shape selected, or line and character index when it is
  // outside.
  const press = async (keyCode: number, key: string, modifiers = {}) => {
    await pressKey(editor, keyCode, { key, ...modifiers });
    const { charIndex, controlled, controlSelectedInfo, lineIndex } =
      editor.state.mainSelected ?? {};
    return controlled ? (controlSelectedInfo?.selectedIds ?? "drawing") : [lineIndex, charIndex];
  };
  // The caret starts behind the drawing. One arrow key enters it and the next leaves on the other
  // side, so the drawing takes two steps to pass.
  expect(await press(37, "ArrowLeft")).toBe("drawing");
  expect(await press(37, "ArrowLeft")).toEqual([1, 0]);
  expect(await press(39, "ArrowRight")).toBe("drawing");
  expect(await press(9, "Tab")).toEqual(["dp1"]);
  // Going back from the first shape wraps around to the last.
  expect(await press(9, "Tab", { shiftKey: true })).toEqual(["dp2"]);
  // Who works on shapes writes nothing.
  expect(await press(220, "\\")).toEqual(["dp2"]);
  // Leaves the drawing and goes to the end of the document, behind the figure in the last line.
  expect(await press(35, "End", { ctrlKey: true })).toEqual([2, 1]);

  expect(await press(37, "ArrowLeft")).toBe("drawing");
  expect(await press(9, "Tab")).toEqual(["dp3"]);
  expect(await press(220, "\\")).toEqual([3, 0]);
  expect(editor.state.autoCompleteInfo).toBeTruthy();
});

test("lines are moved, reshaped, given points and removed; each gesture is one step to undo", async () => {
  const editor = await mountDiagram();
  await insert("Lines, Polygons", "Arrow");
  // The two end handles show that the arrow is inserted and selected.
  await expect.poll(() => document.querySelectorAll(".main-point")).toHaveLength(2);
  // The default keeps the destructuring from throwing when there is no line, so that the clearer
  // error below is reached.
  const [[start, end] = []] = pointsOf(editor);
  if (!start || !end) throw new Error("no line");

  await drag(find(".shapes-region .transparent"), [30, 40], ctrl);
  const moved = [start, end].map(({ x, y }) => ({ x: x + 30, y: y + 40 }));
  expect(pointsOf(editor)).toEqual([moved]);
  await drag(find(".main-point:last-child"), [20, -60], ctrl);
  // Sum of both gestures for the end point: 30 + 20 = 50 across and 40 - 60 = -20 down. The start
  // took part only in the first.
  const last = { x: end.x + 50, y: end.y - 20 };
  expect(pointsOf(editor)).toEqual([[moved[0], last]]);
  // A double click on the line adds a vertex where it was hit, so two points become three.
  await userEvent.dblClick(find(".shapes-region .real"));
  await expect.poll(() => pointsOf(editor)[0]).toHaveLength(3);

  // A pressed vertex is what the keys move and remove.
  await drag(find(".main-point:nth-child(2)"), [0, 0]);
  await pressKey(editor, 46);
  expect(pointsOf(editor)).toEqual([[moved[0], last]]);
  // A key that is held stops at what can't be taken from the line, and before the whole diagram.
  await pressKey(editor, 46, { repeat: true });
  expect(pointsOf(editor)).toEqual([[moved[0], last]]);
  // A fresh press, unlike the held key, does take the line itself. The repeat after it must leave
  // the diagram standing, or shapesOf would find no block.
  await pressKey(editor, 46);
  await pressKey(editor, 46, { repeat: true });
  expect(shapesOf(editor)).toEqual([]);

  // Backwards through the history: the removed line returns with 2 points, then the deleted vertex
  // makes 3, then the double click is taken back. The held keys changed nothing and so left no
  // steps of their own.
  for (const count of [2, 3, 2]) {
    await undo(editor);
    expect(pointsOf(editor)[0]).toHaveLength(count);
  }
  // Takes back the drag of the end point, and the next undo the move of the whole line.
  await undo(editor);
  expect(pointsOf(editor)).toEqual([moved]);
  await undo(editor);
  expect(pointsOf(editor)).toEqual([[start, end]]);
});

test("a text is written, moved, edited again by a double click, and tied to another", async () => {
  const editor = await mountDiagram();
  await addText("one", [60, 60]);
  await addText("two", [220, 180]);
  expect(labelsOf(editor).map((label) => readText(label))).toEqual(["one", "two"]);
  const [one, two] = labelsOf(editor).map(({ shape }) => shape.data.p);
  if (!one || !two) throw new Error("no texts");
  // The difference of the two places given above: 220 - 60 = 160 and 180 - 60 = 120.
  expect(toWhole(geometry.substractPoint(two, one))).toEqual({ x: 160, y: 120 });

  await userEvent.dblClick(document.querySelectorAll("coverlayer")[0] as Element);
  await whenDrawn();
  await userEvent.keyboard("{End}!");
  await expect.poll(() => readText(labelsOf(editor)[0])).toBe("one!");
  // While it is written, its frame moves it.
  const frame = find("coverlayer.frame-only").getBoundingClientRect();
  const canvas = find("math-diagram").getBoundingClientRect();
  // A point 5 px inside the left edge at half height, so the press meets the frame and not the
  // letters.
  const edge = [frame.x + 5 - canvas.x, frame.y + frame.height / 2 - canvas.y] as const;
  const before = labelsOf(editor)[0]?.shape.data.p as Point;
  await drag(edge, [0, -20], ctrl);
  // With 0 digits the comparison allows a deviation of less than half a pixel.
  expect(labelsOf(editor)[0]?.shape.data.p.y).toBeCloseTo(before.y - 20, 0);
  // Ends the writing, so that the next press on the text selects it.
  await drag(emptyPlace, [0, 0]);

  // Selecting the text brings up its connection points, which the next line looks for.
  await drag(document.querySelectorAll("coverlayer")[0] as Element, [0, 0]);
  const point = document.querySelectorAll(".connection-point .frame-rect")[1] as Element;
  const [from, to] = [point, document.querySelectorAll("coverlayer")[1] as Element].map((shown) =>
    shown.getBoundingClientRect(),
  );
  // The way between the left top corners of both boxes. As the press is at the middle of the small
  // point, the release lands just inside the corner of the other text.
  await drag(point, [(to?.x ?? 0) - (from?.x ?? 0), (to?.y ?? 0) - (from?.y ?? 0)]);
  expect(diagramOf(editor).connections).toMatchObject([
    { fromEditorId: labelsOf(editor)[0]?.id, toEditorId: labelsOf(editor)[1]?.id, head: ">" },
  ]);
  await expect.poll(() => find(".connection-group .real")).toBeTruthy();
});

test("a press inside an outline means its shape; the text there goes along", async () => {
  const editor = await mountDiagram();
  await insert("Document Shapes, Flow Chart", "Rectangle");
  await expect.poll(() => shapesOf(editor)).toHaveLength(1);
  const getBox = () => (shapesOf(editor)[0] as CompositeShapeEntity).data;
  const getMiddle = (): Place => {
    const { x, y } = geometry.getCenterPoint(getBox());
    return [x, y];
  };
  // Drops the selection left by the insertion, so the press in the middle has to find the shape by
  // itself.
  await drag(emptyPlace, [0, 0]);
  await drag(getMiddle(), [0, 0]);
  // The event carries no coordinates, so the place of the text can't come from it; the text ends
  // up in the middle of the shape selected before.
  find("math-diagram").dispatchEvent(new MouseEvent("dblclick", { bubbles: true }));
  await whenDrawn();
  await userEvent.keyboard("Start");
  const getText = () => toWhole(labelsOf(editor)[0]?.shape.data.p as Point);
  expect(getText()).toEqual(toWhole(geometry.getCenterPoint(getBox())));

  // Beside the text, which would take the press
  await drag(emptyPlace, [0, 0]);
  const { x, y } = getBox().p1;
  // 6 px inside the corner is within the outline but away from the text in the middle. The first
  // press selects the shape, the second moves it.
  await drag([x + 6, y + 6], [0, 0]);
  await drag([x + 6, y + 6], [60, 40], ctrl);
  expect(toWhole(getBox().p1)).toEqual(toWhole({ x: x + 60, y: y + 40 }));
  expect(getText()).toEqual(toWhole(geometry.getCenterPoint(getBox())));
  // By its word, too
  await drag(emptyPlace, [0, 0]);
  await drag(find("coverlayer"), [30, 20], ctrl);
  // Both moves added up: 60 + 30 across and 40 + 20 down. Dragging the word took the shape along,
  // and the text is still at its middle.
  expect(toWhole(getBox().p1)).toEqual(toWhole({ x: x + 90, y: y + 60 }));
  expect(getText()).toEqual(toWhole(geometry.getCenterPoint(getBox())));
  // Deleting the shape removes the text inside it as well.
  await pressKey(editor, 46);
  expect([shapesOf(editor).length, labelsOf(editor).length]).toEqual([0, 0]);
});

test("inside a frame a drag catches what lies there, and a double click writes", async () => {
  const frame = (id: string, x: number, y: number, right: number, bottom: number) => ({
    id,
    type: "rectangle",
    data: { p1: { x, y }, p2: { x: right, y: bottom } },
  });
  // The second rectangle lies wholly inside the first. The place 100, 60 used below is inside the
  // outer one only.
  const shapes = [frame("dp1", 20, 20, 500, 260), frame("dp2", 200, 100, 300, 180)];
  const drawing = { ...composite("\\diagram"), shapes };
  const editor = await mountLines([line(drawing)], {
    style: { width: 600 },
  });
  await drag([100, 60], [0, 0]);
  expect(editor.state.mainSelected?.controlSelectedInfo?.selectedIds).toEqual(["dp1"]);
  // Reaches from 100, 60 to 350, 240 and so encloses the inner rectangle but not the outer one.
  // Although the outer one was selected, the drag has to catch instead of move, which the
  // unchanged shapes confirm.
  await drag([100, 60], [250, 180]);
  expect(editor.state.mainSelected?.controlSelectedInfo?.selectedIds).toEqual(["dp2"]);
  expect(shapesOf(editor)).toMatchObject(shapes);

  await drag([100, 60], [0, 0]);
  const { x, y } = find("math-diagram").getBoundingClientRect();
  const place = { clientX: x + 100, clientY: y + 60, bubbles: true };
  find("math-diagram").dispatchEvent(new MouseEvent("dblclick", place));
  await expect.poll(() => labelsOf(editor)).toHaveLength(1);
  // The text stands where the click was and not at the middle of the frame, which would be 260,
  // 140.
  expect(toWhole(labelsOf(editor)[0]?.shape.data.p as Point)).toEqual({ x: 100, y: 60 });
});

// Both figures fill the same box, from 100, 50 to 250, 200, so one set of expected numbers serves
// for both.
test.each([
  { id: "dp1", type: "circle", data: { p1: { x: 100, y: 50 }, p2: { x: 250, y: 200 } } },
  {
    id: "ds1",
    type: "polygon",
    data: [
      { x: 100, y: 50 },
      { x: 250, y: 125 },
      { x: 100, y: 200 },
    ],
  },
])("a letter in a large $type is dragged by itself, and goes along with it", async (figure) => {
  const letter = modelFactory.createEditorWith("O");
  const drawing = {
    ...composite("\\diagram"),
    elements: { de1: { ...letter, id: "de1", shape: { data: { p: { x: 175, y: 125 } } } } },
    shapes: [figure],
  };
  const editor = await mountLines([line(drawing)], { style: { width: 600 } });
  // The left top corner of the figure's bounds, then the place of the letter.
  const getPlaces = () =>
    [entityBounds.get(shapesOf(editor)[0], {})?.p1, labelsOf(editor)[0]?.shape.data.p].map(
      (point) => toWhole(point as Point),
    );
  // Only the letter moves: 175 + 6 = 181 and 125 + 14 = 139, while the figure keeps its corner.
  await drag(find("coverlayer"), [6, 14], ctrl);
  expect(getPlaces()).toEqual([
    { x: 100, y: 50 },
    { x: 181, y: 139 },
  ]);
  await drag(emptyPlace, [0, 0]);
  // 100, 125 is on the outline of both figures: the leftmost point of the circle and the middle of
  // the polygon's left side. Figure and letter each move by 20, 10, and the letter keeps its
  // offset from before.
  await drag([100, 125], [20, 10], ctrl);
  expect(getPlaces()).toEqual([
    { x: 120, y: 60 },
    { x: 201, y: 149 },
  ]);
});

test("letters typed on a selected shape or label are its text", async () => {
  const editor = await mountDiagram();
  // Taken before the shape is inserted, so the expected text differs from it only by what is
  // typed.
  const text = readText(editor.getModel());
  await insert("Document Shapes, Flow Chart", "Rectangle");
  // The handles show that the shape is selected; letters typed earlier could go elsewhere.
  await expect.poll(() => find(".shape-control-points .control-handle")).toBeTruthy();
  await userEvent.keyboard("Right pati");
  // Out of the text, which is selected then
  await userEvent.keyboard("{Escape}ent{Escape}{Enter}?");
  // Letters typed on the selected text continue it, and Enter opens it again at its end, so the
  // three pieces join to "Right patient?".
  const written = text.replace("\\diagram", "\\diagram{Right patient?}");
  await expect.poll(() => readText(editor.getModel())).toBe(written);
});

test("a turned text is edited upright, with the caret at what was pressed", async () => {
  const editor = await mountDiagram();
  await addText("abcdef", [200, 100]);
  editor.getSelectedDiagramInstance()?.handleMenuRequest?.("rotate", "clockwise");
  await expect.poll(() => find("position-container").style.transform).toBe("rotate(90deg)");
  const cover = find("coverlayer");
  const { height, width } = cover.getBoundingClientRect();
  expect(height).toBeGreaterThan(width);
  // Its end is at the bottom.
  const place = { clientX: 0, clientY: 0, bubbles: true, cancelable: true };
  const rect = cover.getBoundingClientRect();
  place.clientX = rect.x + width / 2;
  // The turned text runs downwards, and each of its six letters takes about a sixth of the height.
  // The point is 2 px above the border between e and f, so the caret goes between them.
  place.clientY = rect.bottom - height / 6 - 2;
  cover.dispatchEvent(new MouseEvent("dblclick", place));
  await whenDrawn();
  // The rotation is lifted only while the text is written, and it returns once the press on the
  // empty place ends that.
  expect(find("position-container").style.transform).toBe("");
  await userEvent.keyboard("-");
  await expect.poll(() => readText(labelsOf(editor)[0])).toBe("abcde-f");
  await drag(emptyPlace, [0, 0]);
  await expect.poll(() => find("position-container").style.transform).toBe("rotate(90deg)");
});

test("what a rectangle catches is moved, resized, turned and grouped together", async () => {
  const editor = await mountDiagram();
  await insert("Lines, Polygons", "Line");
  await drag(find(".shapes-region .transparent"), [-60, -60], ctrl);
  await insert("Lines, Polygons", "Polygon");
  // One that missed everything leaves Delete nothing to take.
  await drag([500, 5], [50, 20]);
  await pressKey(editor, 46);
  // Spans from 5, 5 to 585, 285, nearly the whole diagram, so both shapes lie inside.
  await drag([5, 5], [580, 280]);
  await expect.poll(() => find(".group-outline")).toBeTruthy();
  const before = pointsOf(editor);

  await drag(find(".group-box-move"), [10, 0], ctrl);
  expect(pointsOf(editor)).toEqual(
    before.map((points) => points.map(({ x, y }) => ({ x: x + 10, y }))),
  );
  // Width over the points of all shapes together, since the group box resizes them as one.
  const width = () => {
    const xs = pointsOf(editor)
      .flat()
      .map(({ x }) => x);
    return Math.max(...xs) - Math.min(...xs);
  };
  const wide = width();
  // Pulling the right handle out by the full width doubles it.
  await drag(find(".control-handle.right"), [wide, 0], ctrl);
  expect(width()).toBeCloseTo(2 * wide);

  const view = editor.getSelectedDiagramInstance();
  expect(view?.allowRequestAction?.("rotate-flip")).toBe(true);
  view?.handleMenuRequest?.("group", "group");
  await whenDrawn();
  expect(shapesOf(editor)).toMatchObject([{ entities: [{}, {}] }]);
  view?.handleMenuRequest?.("rotate", "clockwise");
  await whenDrawn();
  // The angle is kept in the data of the group, one value for both members.
  expect(shapesOf(editor)).toMatchObject([{ data: { rotation: 90 } }]);
  view?.handleMenuRequest?.("group", "ungroup");
  await whenDrawn();
  expect(shapesOf(editor)).toHaveLength(2);
  // The former members stay selected after the group is dissolved.
  expect(document.querySelectorAll(".group-selected")).toHaveLength(2);
});

test("the text in the middle of a group is opened, and left for the group", async () => {
  const editor = await mountDiagram();
  await insert("Document Shapes, Flow Chart", "Diamond");
  await userEvent.click(item("Text"));
  await userEvent.keyboard("5");
  await drag([5, 5], [580, 280]);
  editor.getSelectedDiagramInstance()?.handleMenuRequest?.("group", "group");
  await drag(emptyPlace, [0, 0]);

  const cover = find("coverlayer").getBoundingClientRect();
  // Measured while nothing is selected; the box of the group covers the text afterwards.
  const middle = [cover.x + cover.width / 2, cover.y + cover.height / 2] as const;
  await drag(find("coverlayer"), [0, 0]);
  await expect.poll(() => find(".group-box-move")).toBeTruthy();
  // With the group selected, its move box is topmost over the text. The double click has to go
  // there, as a real one would, and still reach the text below.
  const handle = document.elementFromPoint(...middle);
  expect(handle?.closest(".group-box-move")).toBeTruthy();
  const place = { clientX: middle[0], clientY: middle[1], bubbles: true };
  handle?.dispatchEvent(new MouseEvent("dblclick", place));
  await whenDrawn();
  await userEvent.keyboard("{Control>}a{/Control}7");
  await expect.poll(() => readText(labelsOf(editor)[0])).toBe("7");
  await userEvent.keyboard("{Escape}");
  await expect.poll(() => find(".group-box-move")).toBeTruthy();
  // Escape gives the selection back to the group; connection points would mean that the text alone
  // is selected.
  expect(find(".connection-point")).toBeNull();
});

test("a click on a handle that lies on another text selects that text", async () => {
  const editor = await mountDiagram();
  await addText("1", [100, 100]);
  // Just 22 px to the right of the first, so the handles of a selected text can reach over its
  // neighbour.
  await addText("2", [122, 100]);
  const [one, two] = [...document.querySelectorAll("coverlayer")] as [Element, Element];
  const selected = () => editor.getSafeSelected()?.controlSelectedInfo?.selectedIds;
  const [first, second] = labelsOf(editor).map(({ id }) => id);
  await drag(one, [0, 0]);
  await drag(two, [0, 0]);
  expect(selected()).toEqual([second]);
  await drag(one, [0, 0]);
  expect(selected()).toEqual([first]);
});

test("a selected line is taken hold of over a text, another one leaves the press to that", async () => {
  const editor = await mountDiagram();
  await insert("Lines, Polygons", "Line");
  const [[start, end] = []] = pointsOf(editor);
  if (!start || !end) throw new Error("no line");
  const middle = [(start.x + end.x) / 2, (start.y + end.y) / 2] as const;
  await addText("wide text", [middle[0] - 20, middle[1] - 10]);
  // The text was selected last and lies over the middle of the line, so this drag moves the text
  // and the line stays.
  await drag(middle, [30, 40], ctrl);
  expect(pointsOf(editor)).toEqual([[start, end]]);
  // Puts the text back over the line for the second attempt.
  await undo(editor);
  // A point on the line itself, 2 px from its start and clear of the text: y follows the slope.
  // The fallback to 1 avoids a division by zero for a vertical line.
  await drag([start.x + 2, start.y + ((end.y - start.y) * 2) / (end.x - start.x || 1)], [0, 0]);
  // The same drag as before, but now the line is selected and is moved in spite of the text above
  // it.
  await drag(middle, [30, 40], ctrl);
  expect(pointsOf(editor)).toEqual([[start, end].map(({ x, y }) => ({ x: x + 30, y: y + 40 }))]);
  // A click there still means the text.
  await undo(editor);
  await drag(middle, [0, 0]);
  expect(editor.getSafeSelected()?.controlSelectedInfo?.selectedIds).toEqual([
    labelsOf(editor)[0]?.id,
  ]);
});

test("a text is copied by a drag with Alt, and the copy goes again", async () => {
  const editor = await mountDiagram();
  await addText("one", [60, 60]);
  await drag(find("coverlayer"), [80, 80], { altKey: true, ctrlKey: true });
  expect(labelsOf(editor).map((label) => readText(label))).toEqual(["one", "one"]);
  // The copy has to be drawn as well, not just stand in the model.
  expect(find("diagram-editors").textContent.match(/one/g)).toHaveLength(2);
  await undo(editor);
  expect(labelsOf(editor).map((label) => readText(label))).toEqual(["one"]);
});

test("a drag with Alt leaves the original and takes a copy along, in one step", async () => {
  const editor = await mountDiagram();
  await insert("Lines, Polygons", "Line");
  const [original] = pointsOf(editor);
  await drag(find(".shapes-region .transparent"), [50, 50], { altKey: true, ctrlKey: true });
  // The original keeps its index and the copy is added behind it.
  expect(pointsOf(editor)).toEqual([
    original,
    original?.map(({ x, y }) => ({ x: x + 50, y: y + 50 })),
  ]);
  await undo(editor);
  expect(pointsOf(editor)).toEqual([original]);
});

test("the page stays where it is while its part of a large diagram is edited", async () => {
  const editor = await mountDiagram();
  const scroller = find("math-type").parentElement as HTMLElement;
  // Smaller than the diagram in both directions, so there is room to scroll and a jump would show.
  Object.assign(scroller.style, { height: "250px", width: "300px", overflow: "auto" });
  editor.setScrollElement(scroller);
  scroller.scrollTo(200, 80);
  await insert("Lines, Polygons", "Arrow");
  await whenDrawn();
  expect(shapesOf(editor)).toHaveLength(1);
  // Longer than the page would take
  await new Promise((resolve) => setTimeout(resolve, 300));
  expect([scroller.scrollLeft, scroller.scrollTop]).toEqual([200, 80]);
});

test("the diagram's lower edge is dragged, and a caption is written below", async () => {
  const editor = await mountDiagram();
  await drag(find("diagram-expander.bottom"), [0, 40]);
  // The height was 300, and the drag adds its 40.
  expect(diagramOf(editor).settings?.diagramHeight).toBe(340);
  await userEvent.click(find(".add-caption"));
  await userEvent.keyboard("Forces");
  await expect.poll(() => readText(diagramOf(editor).elements.caption)).toBe("Forces");
  // Arrows stay in the labels of a drawing, but lead out of its caption.
  await userEvent.keyboard("{ArrowRight}");
  // The selection is a plain place in the line again, without the marks of a controlled diagram.
  expect(editor.getEditState().mainSelected).toEqual({ lineIndex: 0, charIndex: 1 });
});

test("the end of a line snaps to a corner, a guide or the angle of a side; Ctrl leaves it free", async () => {
  const corner = { x: 200, y: 100 };
  const drawing = {
    ...composite("\\diagram"),
    shapes: [
      {
        id: "da1",
        data: [
          { x: 40, y: 40 },
          { x: 120, y: 60 },
        ],
      },
      { id: "dp1", type: "rectangle", data: { p1: corner, p2: { x: 260, y: 160 } } },
    ],
    verticalGuides: [{ id: "g1", x: 150 }],
  };
  const editor = await mountLines([line(drawing)], { style: { width: 600 } });
  await drag(find(".shapes-region .transparent"), [0, 0]);
  await expect.poll(() => document.querySelectorAll(".main-point")).toHaveLength(2);
  const endOf = () => toWhole(getLinePoints(shapesOf(editor)[0] as ArrowEntity)[1] as Point);
  // Drags the end from where it is now to the given place, so the steps build on one another, and
  // returns where it came to rest.
  const dragEnd = async (to: Point, keys?: MouseEventInit) => {
    const { x, y } = endOf();
    await drag(find(".main-point:last-child"), [to.x - x, to.y - y], keys);
    return endOf();
  };
  // 3 px and 2 px away from the corner is near enough to be drawn onto it.
  expect(await dragEnd({ x: 203, y: 98 })).toEqual(corner);
  expect(await dragEnd({ x: 203, y: 98 }, ctrl)).toEqual({ x: 203, y: 98 });
  // The guide at 150 catches x from 2 px away; y is free, as the guide is vertical.
  expect(await dragEnd({ x: 152, y: 220 })).toEqual({ x: 150, y: 220 });
  // Seen from the start at 40, 40 the pointer is 70 across and 73 down. That is close to 45
  // degrees, and the line gets 73 in both directions.
  expect(await dragEnd({ x: 110, y: 113 }, { shiftKey: true })).toEqual({ x: 113, y: 113 });
  // Along the line that it ends, whose length alone changes.
  expect(await dragEnd({ x: 80, y: 70 }, { altKey: true })).toEqual({ x: 75, y: 75 });
});

test("a line is caught by a guide, which is removed by dragging it out", async () => {
  const editor = await mountDiagram();
  const { lines, ...root } = editor.getModel();
  const addGuide = (block: Block) =>
    block.text === "\\diagram" ? { ...block, verticalGuides: [{ id: "guide1", x: 300 }] } : block;
  // Sets the guide through the model and leaves everything else as it was.
  editor.onDataChanged({
    ...root,
    lines: lines.map((one) => ({ ...one, blocks: one.blocks.map(addGuide) })),
  });
  await expect.poll(() => find(".guide")).toBeTruthy();
  await insert("Lines, Polygons", "Line");
  const [start] = pointsOf(editor)[0] ?? [];
  if (!start) throw new Error("no line");
  // Brings the start to 297, 3 px short of the guide. Without Ctrl the line snaps the rest of the
  // way, and its end goes along to 400.
  await drag(find(".shapes-region .transparent"), [297 - start.x, 0]);
  expect(pointsOf(editor)).toEqual([
    [
      { ...start, x: 300 },
      { x: 400, y: start.y },
    ],
  ]);
  // Upwards past the edge of the diagram, which removes the guide.
  await drag([300, 20], [0, -200]);
  expect(diagramOf(editor).verticalGuides).toEqual([]);
});

test("the hand draws strokes until Escape", async () => {
  const editor = await mountDiagram();
  await userEvent.click(item("Free Drawing"));
  await expect.poll(() => find(".free-drawing")).toBeTruthy();
  await drag([100, 100], [80, 40]);
  await expect.poll(() => shapesOf(editor)).toHaveLength(1);
  expect(shapesOf(editor)).toMatchObject([
    { type: "free-drawing", data: { p1: { x: 135 }, paths: [{}] }, style: { thickness: 2 } },
  ]);
  await pressKey(editor, 46);
  await userEvent.keyboard("{Escape}");
  await pressKey(editor, 46);
  await drag([100, 100], [80, 40]);
  // Still the one stroke: Delete hasn't taken it, and the drag after Escape has added none.
  expect(shapesOf(editor)).toHaveLength(1);
});

test("a dropped picture is stored and stands where it was dropped", async () => {
  const upload = vi.spyOn(uploadService, "requestFileUploadFromService");
  const editor = await mountDiagram();
  const { left, top } = find("math-diagram").getBoundingClientRect();
  // Takes a place in the diagram and adds the diagram's own position, since uploadImages gets its
  // place in coordinates of the window.
  const drop = (x: number, y: number) =>
    editor
      .getSelectedDiagramInstance()
      ?.uploadImages?.([new File(["x"], "a.png")], { left: left + x, top: top + y });
  // The answer has to be set before the drop that uses it up; it replaces a single call of the
  // service.
  upload.mockResolvedValueOnce("a.png");
  drop(100, -50);
  await expect
    .poll(() => shapesOf(editor))
    .toMatchObject([{ type: "image", data: { url: "a.png" } }]);
  const [{ data: box }] = shapesOf(editor) as [CompositeShapeEntity];
  // The drop was 50 px above the diagram, and the middle of the picture is brought to its upper
  // edge, y = 0.
  expect(toWhole(geometry.getCenterPoint(box))).toEqual({ x: 100, y: 0 });
  upload.mockRejectedValueOnce(new Error("full"));
  drop(100, 50);
  await expect.poll(() => onRequestMsgBox.mock.calls[0]?.[1]).toBe("Upload Image Failed!");
  // A failed upload shows the message and leaves no shape behind.
  expect(shapesOf(editor)).toHaveLength(1);
});

test("a shape of the palette is inserted, reshaped by its handles, and removed", async () => {
  const editor = await mountDiagram();
  await insert("Document Shapes, Flow Chart", "Rectangle");
  await expect.poll(() => find(".shape-control-points .control-handle")).toBeTruthy();
  const sizeOf = () => geometry.rectWidthHeight((shapesOf(editor)[0] as CompositeShapeEntity).data);
  const { height, width } = sizeOf();
  const corner = find(".composite-shape").getBoundingClientRect();
  const canvas = find("math-diagram").getBoundingClientRect();
  // 3 px inside the lower right corner, where the press meets the handle.
  await drag([corner.right - canvas.x - 3, corner.bottom - canvas.y - 3], [30, 20], ctrl);
  // The limits are 10 px below the distances dragged, so the exact spot where the handle is
  // gripped doesn't matter.
  expect(sizeOf().width).toBeGreaterThan(width + 20);
  expect(sizeOf().height).toBeGreaterThan(height + 10);
  await undo(editor);
  expect(sizeOf()).toEqual({ height, width });
  // As the context menu does it
  editor.handleDelete();
  await expect.poll(() => shapesOf(editor)).toEqual([]);
});

test("shapes are combined into one, lines aren't", async () => {
  const editor = await mountDiagram();
  await insert("Lines, Polygons", "Polygon");
  await insert("Lines, Polygons", "Curved Polygon");
  // Catches everything in the diagram first, as the operation works on the selection.
  const combine = async (operation: string) => {
    await drag([5, 5], [580, 280]);
    editor.getSelectedDiagramInstance()?.handleMenuRequest?.("combine", operation);
  };
  await combine("unite");
  await expect.poll(() => shapesOf(editor)).toMatchObject([{ type: "path-data-shape" }]);
  await insert("Lines, Polygons", "Line");
  // The message is read from calls[0], which must not be one from before this step.
  onRequestMsgBox.mockClear();
  await combine("subtract");
  await expect.poll(() => onRequestMsgBox.mock.calls[0]?.[1]).toMatch(/^Plots, Lines, Arrows/);
  // The request is refused as a whole: the united shape and the line both remain.
  expect(shapesOf(editor)).toHaveLength(2);
});
