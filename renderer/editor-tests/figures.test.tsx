/*
 * Tests scientific figures in the browser, from the drawn diagram to the dialog that edits or
 * inserts them. Some tests mount an editor with a diagram; others render the dialog or its button
 * into a separate React root and read the outcome from mocked callbacks. The templates and
 * handlers are registered once and shared by all tests, while the host element and root are made
 * anew for each.
 */
import { createRoot, type Root } from "react-dom/client";
import { afterEach, beforeAll, beforeEach, expect, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { at, box, diagramOf } from "../diagram/diagramFixture.ts";
import type { ShapeEntity } from "../diagram/types.ts";
import { registerShapeLibrary } from "../diagram-shapes/shapeLibrary.ts";
import {
  type FigureInsertion,
  ScientificFiguresButton,
} from "../diagram-view/bars/ScientificFiguresButton.tsx";
import { moveToFreePlace } from "../diagram-view/insertion/freePlace.ts";
import { registerEditorHandlers } from "../editor-view/editor/handlers.ts";
import { conversionHandlers } from "../equation-image/conversionHandlers.ts";
import { ScientificFigureDialog } from "../figures/dialog/ScientificFigureDialog.tsx";
import { figureContent } from "../figures/figureContent.ts";
import { figureOf, registerSample, sampleTemplate } from "../figures/figureFixture.ts";
import { drawingTemplateRegistry } from "../figures/templates/drawingTemplateRegistry.ts";
import type { ScientificFigureData } from "../figures/types.ts";
import { formatHandlers } from "../toolbar/formatHandlers.ts";
import { modalService } from "../ui/dialogs/modalService.tsx";
import { dragForTest } from "../ui/dom/dragForTest.ts";
import "../ui/theme.css";
import { line, mountEditor, mountLines, unmountEditor } from "./mountedEditor.tsx";

const ModalRoot = modalService.getModalDialogContainer();

beforeAll(() => {
  registerSample();
  const other = { key: "other", name: "Other line", field: "Chemistry" };
  // The later spread wins, so this is the sample template with another key, name and field. The
  // word "line" in both names lets one search find the two of them.
  drawingTemplateRegistry.register({ ...sampleTemplate, ...other });
  // The viewport gives this template a size of its own, which the insertion test below expects to
  // find in the new figure.
  const tower = { key: "tower", name: "Tower", viewport: { width: 400, height: 500 } };
  drawingTemplateRegistry.register({ ...sampleTemplate, ...tower });
  registerShapeLibrary({ figures: figureContent });
  registerEditorHandlers(conversionHandlers);
  registerEditorHandlers(formatHandlers);
});

let host: HTMLElement;
let root: Root;
beforeEach(async () => {
  // Several tests work with screen coordinates and drags, so the page size is fixed before
  // anything is laid out.
  await page.viewport(1280, 800);
  host = document.body.appendChild(document.createElement("div"));
  root = createRoot(host);
});
afterEach(() => {
  // This runs after dialog tests too, so it has to cope with no editor being mounted.
  unmountEditor();
  root.unmount();
  host.remove();
});

const findAll = (selector: string) => [...document.querySelectorAll<HTMLElement>(selector)];
/**
 * The search covers the whole document, so it finds labels in an editor's diagram as well as in
 * the dialog's preview. Index 0 is the first in document order.
 */
const labelBoxes = () => findAll("dg-editor-container[data-editor-id^='de-scientific-']");

test("a diagram shows a figure with its labels, which select it, and LaTeX gets them", async () => {
  const figure = figureOf({ autoLabelLayout: true, labels: { rod: "ω₁" }, rotation: 90 });
  const editor = await mountLines(
    [line(diagramOf({ shapes: [figure as unknown as ShapeEntity] }))],
    { style: { width: 600 } },
  );
  expect(labelBoxes().map((box) => box.textContent)).toEqual(["𝜔1", "ball", "100 cm"]);

  // Its lines take a press beside them, as those of other shapes do.
  const rod = findAll(".scientific-figure-drawing > path")[0]?.getBoundingClientRect() as DOMRect;
  // The point is 2 pixels to the right of the middle of the path's box, so it tests the area
  // around the line and not the line itself.
  const [x, y] = [rod.x + rod.width / 2 + 2, rod.y + rod.height / 2];
  expect(document.elementFromPoint(x, y)?.closest(".composite-shape")).not.toBeNull();

  const cover = labelBoxes()[0]?.querySelector("coverlayer") as HTMLElement;
  // The events go straight to the cover layer of the first label, and must bubble to reach
  // handlers on elements above it.
  cover.dispatchEvent(new MouseEvent("mousedown", { bubbles: true, cancelable: true, button: 0 }));
  cover.dispatchEvent(new MouseEvent("mouseup", { bubbles: true }));
  // The selection is read from the editor's state, so pending batched updates have to be finished
  // first.
  await editor.rootBatchUpdater.waitFree();
  expect(editor.state.mainSelected?.controlSelectedInfo?.selectedIds).toEqual(["dp0.1"]);

  const latex = editor.handlers.latexIoHandler?.getSelectedLatex("latex-latex", false);
  // Only the title comment and the label nodes are kept, so changes to the drawing commands do not
  // touch this snapshot. In each `\fontsize` the second number is 1.2 times the first, as 12.75
  // gives 15.3.
  expect(latex?.split("\n").filter((command) => /^%|node/.test(command))).toMatchInlineSnapshot(`
    [
      "% Scientific figure: Sample line",
      "\\draw (171.9,100) node[anchor=base west,inner sep=0pt,font=\\fontsize{12.75}{15.3}\\selectfont] {\\ensuremath{\\omega _{1}}};",
      "\\draw (220,0) node[anchor=base,inner sep=0pt,font=\\fontsize{11.25}{13.5}\\selectfont\\sffamily] {ball};",
      "\\draw (160,167) node[anchor=base,inner sep=0pt,font=\\fontsize{12.75}{15.3}\\selectfont] {\\ensuremath{100\\mathrm{\\ cm}}};",
    ]
  `);
});

/**
 * Renders the dialog for a new figure or an existing one, which also decides whether its button is
 * called Insert or Apply. The mocked `onConfirm` does not take the dialog away, so `confirm` can
 * be called repeatedly to look at the data between steps. It returns the data of the latest call.
 */
function openDialog(data: Partial<ScientificFigureData> = {}, isNew = false) {
  const figure = figureOf(data);
  const onConfirm = vi.fn<(data: ScientificFigureData) => void>();
  root.render(
    <>
      <ScientificFigureDialog
        {...(isNew ? { insertionShape: figure } : { shape: figure })}
        pageSettings={undefined}
        onCancel={() => {}}
        onConfirm={onConfirm}
      />
      <ModalRoot />
    </>,
  );
  const confirm = async () => {
    await page.getByRole("button", { name: isNew ? "Insert" : "Apply" }).click();
    return onConfirm.mock.lastCall?.[0] as ScientificFigureData;
  };
  return { confirm, onConfirm };
}

test("a diagram has room for a figure's labels when the document's letters are larger", async () => {
  const shapes = [figureOf({}) as unknown as ShapeEntity];
  const diagram = diagramOf({ shapes, settings: { diagramHeight: 120 } });
  const measure = async (fontSize: number) => {
    const lines = [line(diagram)] as const;
    const pageSettings = { fontSize, mathFontSize: fontSize };
    await mountEditor({ model: { id: "root", lines, pageSettings }, style: { width: 600 } });
    const height = findAll("math-diagram")[0]?.offsetHeight;
    // Unmounting here keeps the next measurement from finding this diagram at index 0.
    unmountEditor();
    return height;
  };
  // The set height of 120 holds while the labels fit; at letter size 60 the diagram becomes 25
  // pixels higher than that.
  expect([await measure(15), await measure(60)]).toEqual([120, 145]);
});

test("a number out of range is told and not used", async () => {
  const { confirm } = openDialog();
  const field = page.getByRole("textbox", { name: "Length" });
  // 12 lies below the minimum of 50, so it must block Apply; 120 then reaches both the slider and
  // the confirmed data, with the other parameters unchanged.
  await field.fill("12");
  await expect.element(page.getByText("Enter a number from 50 to 200.")).toBeVisible();
  await expect.element(page.getByRole("button", { name: "Apply" })).toBeDisabled();
  await field.fill("120");
  await expect.element(page.getByRole("slider", { name: "Length" })).toHaveValue("120");
  expect((await confirm()).parameters).toEqual({ length: 120, count: 3, kind: 0 });
});

test("the library is searched and gone through by keys; another figure begins anew", async () => {
  const { confirm } = openDialog({ labels: { rod: "mine" } }, true);
  const choice = (name: string) => page.getByRole("button", { name, exact: true });
  await page.getByRole("searchbox").fill("chem");
  await expect.element(choice("Other line")).toHaveAttribute("aria-pressed", "true");
  await page.getByRole("searchbox").fill("no such thing");
  await expect.element(page.getByRole("button", { name: "Insert" })).toBeDisabled();
  // Both lines match now, yet the one chosen by "chem" is still pressed: a search without results
  // disables Insert but does not lose the choice.
  await page.getByRole("searchbox").fill("line");
  await expect.element(choice("Other line")).toHaveAttribute("aria-pressed", "true");
  (choice("Other line").element() as HTMLElement).focus();
  // If only the two lines match, the first ArrowUp reaches "Sample line" and the second must stay
  // there instead of wrapping round.
  await userEvent.keyboard("{ArrowUp}{ArrowUp}");
  await expect.element(choice("Sample line")).toHaveFocus();
  const data = await confirm();
  expect(data.figure).toBe("sample");
  // The dialog was opened on the sample with a label of its own. Going to another figure and back
  // drops that label, even though the figure is the same again.
  expect(data.labels).toBeUndefined();
});

test("the search's keys go through the figures and insert one", async () => {
  const { onConfirm } = openDialog({}, true);
  await page.getByRole("searchbox").fill("line");
  // The arrows move the choice while the focus stays in the search field, so Enter can insert from
  // there. The mock is read directly because no button is clicked.
  await userEvent.keyboard("{ArrowUp}{ArrowUp}{ArrowDown}");
  await expect.element(page.getByRole("searchbox")).toHaveFocus();
  await userEvent.keyboard("{Enter}");
  expect(onConfirm.mock.lastCall?.[0].figure).toBe("other");
});

test("a new figure is as large as it was drawn, and the diagram grows for it", async () => {
  const insert = vi.fn<FigureInsertion["insert"]>();
  const insertion: FigureInsertion = {
    // This box is 320 by 220, unlike the template chosen below, so the test can tell which of the
    // two sizes is used.
    create: () => figureOf({ p1: { x: 140, y: 40 }, p2: { x: 460, y: 260 } }),
    getPageSettings: () => ({}),
    getWidth: () => 600,
    insert,
  };
  root.render(
    <>
      <ScientificFiguresButton insertion={insertion} isDisabled={false} />
      <ModalRoot />
    </>,
  );
  await page.getByRole("button", { name: "Scientific figures…" }).click();
  await page.getByRole("button", { name: "Tower", exact: true }).click();
  await expect.element(page.getByRole("button", { name: "Move label L" })).toBeVisible();
  await page.getByRole("button", { name: "Insert" }).click();

  // `expect.unreachable()` throws, so the test stops here if nothing was inserted, and the tuple
  // is known to exist afterwards.
  const [figure, drawn] = insert.mock.lastCall ?? expect.unreachable();
  const { p1, p2 } = figure.data;
  // 400 by 500 is the viewport of "Tower", not the size of the box made by `create`.
  expect([p2.x - p1.x, p2.y - p1.y]).toEqual([400, 500]);
  // The label above the line is part of it, and lies in the diagram.
  expect(drawn.p1.y).toBeGreaterThan(0);
  expect(drawn.p1.y).toBeLessThan(p1.y + 110 - 13);

  const diagram = diagramOf({ shapes: [figure as unknown as ShapeEntity] });
  // The box ends at 700 while the visible part ends at 300, so it cannot fit without a higher
  // diagram.
  const tall = { p1: drawn.p1, p2: { x: 500, y: 700 } };
  const visible = { left: 0, top: 0, right: 600, bottom: 300 };
  const { settings } = moveToFreePlace(diagram, { id: figure.id, box: tall }, visible, {});
  expect(settings?.diagramHeight).toBeGreaterThan(700);

  // One that is only low would still be drawn through what is there.
  const full = diagramOf({
    shapes: [box("dp9", at(0, 0), at(600, 300)), figure as unknown as ShapeEntity],
  });
  // The existing box fills the visible 600 by 300. A figure 100 high has to go below it, and 300 +
  // 100 gives the 400 that must be exceeded.
  const low = { p1: at(100, 100), p2: at(500, 200) };
  const grown = moveToFreePlace(full, { id: figure.id, box: low }, visible, {});
  expect(grown.settings?.diagramHeight).toBeGreaterThan(400);
});

test("a double click on a figure opens what its button opens", async () => {
  const shapes = [figureOf({}) as unknown as ShapeEntity];
  await mountLines([line(diagramOf({ shapes }))], {
    style: { width: 600 },
    // The editor hands its toolbar out instead of drawing it, so the test renders it next to the
    // modal container, where the dialog can open.
    requestRenderToolbar: (bar) =>
      root.render(
        <>
          {bar}
          <ModalRoot />
        </>,
      ),
  });
  await userEvent.dblClick(labelBoxes()[0]?.querySelector("coverlayer") as Element);
  await expect.element(page.getByRole("button", { name: "Apply" })).toBeVisible();
});

test("a label is edited in its field", async () => {
  const { confirm } = openDialog({ labels: { rod: "" } });
  const field = page.getByRole("group", { name: "Rod", exact: true });
  await field.click();
  await userEvent.keyboard("ab");
  // The preview is polled because it may be redrawn only after the keystrokes; the labels are
  // looked up afresh on each try.
  await expect.poll(() => labelBoxes()[0]?.textContent).toBe("ab");
  expect((await confirm()).labels).toEqual({ rod: "ab" });
});

test("a label of the preview is dragged and nudged; Escape takes it back", async () => {
  const { confirm } = openDialog({ rotation: 90 });
  const target = page.getByRole("button", { name: "Move label L" });
  await expect.element(target).toBeVisible();
  // A drag of one pixel counts as no drag, so no placement is stored.
  await dragForTest(target.element(), [[1, 0]]);
  expect((await confirm()).labelPlacements).toBeUndefined();
  // The points are distances from the start, not steps to add up: the result is 30, not 45.
  await dragForTest(target.element(), [
    [15, 0],
    [30, 0],
  ]);
  // To the right on the screen is up in a figure that is turned by a quarter.
  expect((await confirm()).labelPlacements?.rod).toEqual({ x: 0, y: -30, leader: "auto" });
  // Confirming clicks a button, which can take the focus, so the label needs it back before the
  // keys.
  (target.element() as HTMLElement).focus();
  // With Shift an arrow moves by 10, without it by 1, which makes 11. Down on the screen is the
  // figure's own x axis after the quarter turn.
  await userEvent.keyboard("{Shift>}{ArrowDown}{/Shift}{ArrowDown}");
  expect((await confirm()).labelPlacements?.rod).toEqual({ x: 11, y: -30, leader: "auto" });
  (target.element() as HTMLElement).focus();
  // ArrowDown would make it 12; Escape takes back just that step, keeps the confirmed 11 and
  // leaves the dialog open.
  await userEvent.keyboard("{ArrowDown}{Escape}");
  expect((await confirm()).labelPlacements?.rod?.x).toBe(11);
});
