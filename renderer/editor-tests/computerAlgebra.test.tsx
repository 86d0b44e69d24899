/*
 * Drives computer algebra in a mounted editor, through the dialog's buttons and through a row in
 * the document, and reads the model back as text to check the result. The `run` spy holds the
 * answer or failure that a test chooses, and records the request the editor sent. Handlers are
 * registered and the engine is reported as initialized before the first mount. After that, open()
 * mounts a formula above a line of text and waits for the dialog; a test then sets the answer,
 * presses a button and polls, because results arrive asynchronously.
 */
import { afterEach, beforeAll, expect, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { casEngine } from "../cas/casEngine.ts";
import { casHandlers } from "../cas/casHandler.tsx";
import type { CasBlocks } from "../cas/types.ts";
import { renderedEditorFinder } from "../editor-input/selection/renderedEditorFinder.ts";
import { registerEditorHandlers } from "../editor-view/editor/handlers.ts";
import type { MathEditor } from "../editor-view/editor/MathEditor.tsx";
import { findMathAreaBounds } from "../image-export/mathAreaBounds.ts";
import { modelFactory } from "../model/records/modelFactory.ts";
import type { Block } from "../model/records/types.ts";
import { fitToColumn } from "../print/fitToColumn.ts";
import { printCloner } from "../print/printCloner.ts";
import { composite, enter, line, mountEditor, readText, unmountEditor } from "./mountedEditor.tsx";

const run = vi.spyOn(casEngine, "run");

beforeAll(async () => {
  registerEditorHandlers(casHandlers);
  // The spied getter reads true although nothing has started the engine. afterEach resets `run`
  // alone and leaves this one in place.
  vi.spyOn(casEngine, "isInitialized", "get").mockReturnValue(true);
  await page.viewport(1200, 800);
});
afterEach(() => {
  unmountEditor();
  // Forgets recorded calls and queued answers, so that `mock.calls[0]` and `not.toHaveBeenCalled`
  // speak of the current test.
  run.mockReset();
});

/**
 * Created once and handed to formula() each time, so its id is known in advance; the first test
 * returns that id with the result.
 */
const root = composite("\\sqrt", { value: "x" });
const formula = () => composite("\\math-container", { mathValue: root });

/**
 * The `keys` lead from the first line's block down to the caret's place, and without them the
 * caret is not in math. Waiting for the dialog lets callers press its buttons at once.
 */
async function open(content: Block, keys: readonly string[] = []): Promise<MathEditor> {
  const model = modelFactory.createEditorWith([line(content), line("text")]);
  const editor = await mountEditor({ model, selected: enter(keys), casEnable: true });
  editor.handlers.casHandler?.requestCasDialog();
  await expect.element(page.getByRole("dialog", { name: "CAS Dialog" })).toBeVisible();
  return editor;
}

/**
 * Names match by substring unless `exact` is set, and then "Run" would also find "Run Solve".
 */
const press = (name: string) => userEvent.click(page.getByRole("button", { name, exact: true }));
const answer = (text: string): CasBlocks => [modelFactory.createTextBlock(text)];

test("the whole formula is computed from inside a root, and one undo takes the result back", async () => {
  const editor = await open(formula(), ["mathValue", "value"]);
  // As a variable that the result repeats
  run.mockResolvedValue([modelFactory.createTextBlock("y", { id: root.id })]);
  await press("Differentiate by x");
  const before = "\\math-container{\\sqrt{x}}\ntext";
  await expect.poll(() => readText(editor.getModel())).toBe("\\math-container{\\sqrt{x}\ny}\ntext");
  // Splitting by the id gives one piece more than it occurs, so 2 pieces mean one occurrence. The
  // answer came with the id of the root, and it must not enter the model as a duplicate.
  expect(JSON.stringify(editor.getModel()).split(root.id)).toHaveLength(2);
  // The caret is in the `x` under the root, yet the expression sent is the root itself.
  expect(run.mock.calls[0]?.[0]).toMatchObject({
    type: "differentiate",
    expr: [{ text: "\\sqrt" }],
    variable: [{ text: "x" }],
  });
  await expect
    .element(page.getByText("Differentiate inserted a result into the next line."))
    .toBeVisible();
  await userEvent.keyboard("{Control>}z{/Control}");
  await expect.poll(() => readText(editor.getModel())).toBe(before);
});

test("a late result goes below its formula and leaves the caret with the user", async () => {
  const editor = await open(formula(), ["mathValue", "value"]);
  // The empty function only gives the variable its type. A promise's executor runs while the
  // promise is constructed, so the real `resolve` is set before any button is pressed.
  let resolve = (_blocks: CasBlocks) => {};
  run.mockReturnValue(
    new Promise((settle) => {
      resolve = settle;
    }),
  );
  await press("Run Factor");
  // While one run is pending the others are disabled. This also makes sure that the run has begun
  // before the caret moves away.
  await expect.element(page.getByRole("button", { name: "Run Solve" })).toBeDisabled();
  editor.setSelected({ lineIndex: 1, charIndex: 4 });
  await userEvent.keyboard("!");
  resolve(answer("y"));
  // The "!" is typed before the result comes and the "?" after it. Their standing side by side
  // shows that inserting the result did not move the caret.
  const expected = "\\math-container{\\sqrt{x}\ny}\ntext!?";
  await expect.element(page.getByRole("button", { name: "Run Solve" })).toBeEnabled();
  await userEvent.keyboard("?");
  await expect.poll(() => readText(editor.getModel())).toBe(expected);
});

test("one of several aligned equations is computed as a whole, and the result is the next one", async () => {
  // Keys are row_column, so the caret in 0_1 is on the right side of the first equation, `c=2x`.
  const cells = { "0_0": "c", "0_1": "=2x", "1_0": "y", "1_1": "=3" };
  const grid = { ...composite("\\align", cells), row: 2, column: 2 };
  const editor = await open(grid, ["0_1"]);
  run.mockResolvedValue(answer("x=c"));
  await press("Solve for x");
  // The answer `x=c` is divided before its equals sign over the two columns. It becomes row 1, and
  // `y=3` moves from row 1 to row 2.
  await expect.poll(() => readText(editor.getModel())).toBe("\\align{c}{=2x}{x}{=c}{y}{=3}\ntext");
  expect(run.mock.calls[0]?.[0]).toMatchObject({ expr: [{ text: "c" }, { text: "=2x" }] });
  // The caret has gone to the start of the new row, so the digit lands before its `x`.
  await userEvent.keyboard("1");
  await expect.poll(() => readText(editor.getModel())).toContain("{1x}{=c}");

  // Two rows that come late, while the user writes on below
  const long = "1".repeat(60);
  // Moves the caret while the run is under way, to the `y` that is in row 2 at that moment. The
  // answer then breaks after its first comma into two rows, the second with an empty left cell.
  // They become rows 2 and 3, so the caret must follow `y` to row 4, where the "2" is typed.
  run.mockImplementation(async () => {
    editor.setSelected(enter(["2_0"]));
    return answer(`x=${long},${long}`);
  });
  await press("Run Solve");
  await expect.poll(() => readText(editor.getModel())).toContain(`{=${long},}{}{${long}}{y}{=3}`);
  await userEvent.keyboard("2");
  await expect.poll(() => readText(editor.getModel())).toContain("{2y}{=3}");
});

test("solutions that would leave the page go on in the next line", async () => {
  const editor = await open(formula());
  editor.setSelected(enter(["mathValue", "value"]));
  const long = "0.7648844336-0.352471546i";
  // The brackets are blocks of their own around the text. The expected break comes before the
  // opening one, not at the comma inside, so the pair stays together.
  const [left, right] = ["(", ")"].map((sign) => modelFactory.createSingleBlock(sign));
  const pair = [left, modelFactory.createTextBlock(`${long},${long}`), right] as CasBlocks;
  run.mockResolvedValue([...answer(`x=1,${long},${long},`), ...pair]);
  await press("Run Simplify");
  const lines = `x=1,${long},${long},\n(${long},${long})`;
  await expect
    .poll(() => readText(editor.getModel()))
    .toBe(`\\math-container{\\sqrt{x}\n${lines}}\ntext`);
});

test("what can't be computed is told on its card, until the next run", async () => {
  // No keys are given, so the caret is outside the formula and the run is refused before it
  // reaches the engine.
  const editor = await open(formula());
  await press("Run Solve");
  const card = page.getByRole("region", { name: "Solve", exact: true });
  const notInMath = "Current selection is not in math mode, so this CAS action cannot run.";
  await expect.element(card.getByRole("alert")).toHaveTextContent(notInMath);
  expect(run).not.toHaveBeenCalled();
  editor.setSelected(enter(["mathValue", "value"]));
  // The card shows just the message of the last line, without "ValueError:", and the whole
  // traceback is left to Details.
  run.mockRejectedValueOnce(new Error("Traceback\n  line 1\nValueError: No solution found"));
  await press("Run Solve");
  await expect.element(card.getByText("No solution found")).toBeVisible();
  await press("Details");
  await expect.element(page.getByText(/ValueError: No solution found/)).toBeVisible();
  await press("Close");
  // A suggestion is pressed while the cards of a search are shown.
  await userEvent.fill(page.getByLabelText("Search CAS actions"), "factor");
  await expect.element(card.getByText("No solution found")).toBeVisible();
  run.mockResolvedValue(answer("y"));
  // The error is on the card of Solve, but a run of another action clears it as well.
  await press("Run Factor");
  await expect.element(card.getByRole("alert")).not.toBeInTheDocument();
});

test("a field is as high as the fraction in it", async () => {
  await open(formula());
  const field = page.getByRole("group", { name: "Substitute: to" });
  // Taken before the fraction is typed, as the height to outgrow.
  const { offsetHeight } = field.element() as HTMLElement;
  await userEvent.click(field);
  await userEvent.keyboard("\\frac{Enter}1{Tab}2");
  await expect.poll(() => field.element().scrollHeight).toBeGreaterThan(offsetHeight);
  // Equal heights mean that the field has grown with its content and nothing in it is left to
  // scroll.
  expect(field.element().clientHeight).toBe(field.element().scrollHeight);
});

test("a closed panel stays closed, an open one comes back with what it held", async () => {
  await open(formula());
  await userEvent.click(page.getByRole("group", { name: "Sum: to" }));
  // The digit goes after the 10 that the field ends with, which gives the 107 looked for below.
  await userEvent.keyboard("{End}7");
  const readField = () => page.getByRole("group", { name: "Sum: to" }).element().textContent;
  await expect.poll(readField).toContain("107");
  await press("CAS settings");
  await userEvent.click(page.getByRole("menuitem", { name: "Float" }));
  unmountEditor();
  // The dialog is not requested here, so the panel has to come back by itself. The menu then
  // offers "Dock Right", which shows that it is floating as before.
  await mountEditor({ model: modelFactory.createEditorWith([line("a")]), casEnable: true });
  await expect.poll(readField).toContain("107");
  await press("CAS settings");
  await expect.element(page.getByRole("menuitem", { name: "Dock Right" })).toBeVisible();
  await userEvent.click(page.getByRole("menuitem", { name: "Close" }));
  await expect.element(page.getByRole("dialog")).not.toBeInTheDocument();
});

test("a row of the document computes its expression, and shows one result below it", async () => {
  // Resolves at once, so a call to it starts no engine.
  vi.spyOn(casEngine, "init").mockResolvedValue(undefined);
  const editor = await mountEditor({ model: modelFactory.createEditorWith() });
  // The first of the `lines` is the expression, and a second one is the result below it.
  const expectRow = (variable: string, ...lines: readonly string[]) =>
    expect
      .poll(() => readText(editor.getModel()))
      .toBe(`\\tvi-cas-item{${variable}}{${lines.join("\n")}}`);
  await userEvent.keyboard("\\tvi-cas{Enter}x^2");
  await userEvent.click(page.getByRole("combobox", { name: "Operation" }));
  await userEvent.keyboard("Diff{Enter}");
  await press("Run");
  await expect.element(page.getByRole("alert")).toHaveTextContent("Variable is missing");
  expect(run).not.toHaveBeenCalled();

  await userEvent.click(document.querySelector(".cas-item-fields editarea") as Element);
  await userEvent.keyboard("x");
  run.mockResolvedValueOnce(answer("2x"));
  await press("Run");
  await expectRow("x", "x\\power{2}", "2x");
  await expect.element(page.getByRole("alert")).not.toBeInTheDocument();

  // The next letter goes where the last one did.
  await userEvent.keyboard("y");
  run.mockRejectedValueOnce(new Error("ValueError: No solution found"));
  await press("Run");
  await expect.element(page.getByRole("alert")).toHaveTextContent("No solution found");
  run.mockResolvedValueOnce(answer("0"));
  await press("Run");
  // The failed run left `2x` where it was, and this answer takes its place instead of being added
  // as a third line.
  await expectRow("xy", "x\\power{2}", "0");
  // The expression sent is `x\power{2}` alone, without the old result that stands below it in the
  // same editor.
  expect(run).toHaveBeenLastCalledWith({
    type: "differentiate",
    expr: [expect.objectContaining({ text: "x" }), expect.objectContaining({ text: "\\power" })],
    variable: [expect.objectContaining({ text: "xy" })],
  });
  await userEvent.keyboard("{Control>}z{/Control}");
  // Replacing a result is a single step: one undo brings `2x` back and keeps the variable `xy`.
  await expectRow("xy", "x\\power{2}", "2x");
});

test("a long result scrolls with the caret in its row, and is whole in a picture and on paper", async () => {
  // The second line has 120 characters, far more than fit in an editor 700 pixels wide.
  const value = modelFactory.createEditorWith([line("x"), line("x+".repeat(60))]);
  const row = { ...composite("\\tvi-cas-item"), elements: { value } };
  const editor = await mountEditor({
    model: modelFactory.createEditorWith([line(row)]),
    selected: enter(["value"]),
    style: { width: 700 },
  });
  const find = (root: ParentNode, selector: string) =>
    (root.querySelector(selector) as Element).getBoundingClientRect();
  await userEvent.keyboard("{ArrowDown}{End}y");
  const column = find(document, ".cas-item-math");
  await expect.poll(() => find(document, ".text-cursor").left).toBeLessThan(column.right);
  // With the check above, this puts the caret in the last 30 pixels of the column, so the row has
  // scrolled to the end of the line.
  expect(find(document, ".text-cursor").left).toBeGreaterThan(column.right - 30);

  const root = editor.getEditorHtmlElement() as HTMLElement;
  const area = renderedEditorFinder.closestMathArea(root, enter(["value"])) as HTMLElement;
  // The bounds must take in what is scrolled out of sight, so they are wider than the visible
  // column.
  const bounds = findMathAreaBounds(area, 0, editor.getDocZoomContainer());
  expect(bounds.right - bounds.left).toBeGreaterThan(column.width + 100);

  const element = editor.getMathTypeHtmlElement() as HTMLElement;
  const copy = await printCloner.cloneForPrint(editor.rootBatchUpdater, element, 600);
  // The copy has to be in the document, since a detached element has no layout and its rectangles
  // would be all zero.
  element.after(copy);
  fitToColumn(copy, 800, 700);
  // The last block of the second line is the end of the result. It must lie inside the copy's
  // right edge but within 30 pixels of it, so it is neither cut off nor shrunk more than needed.
  const result = find(copy, ".cas-item-math line + line > block:last-of-type");
  expect(result.right).toBeLessThan(copy.getBoundingClientRect().right);
  expect(result.right).toBeGreaterThan(copy.getBoundingClientRect().right - 30);
  copy.remove();
});
