/*
 * Drives the page settings and worksheet labels dialogs of a mounted editor in a real browser and
 * compares what the page looks like with what the model holds. The settings tests go through
 * openSettings, act on the dialog by its labels and button names, and then close it. Model and
 * layout are read after the dialog has left the DOM, since confirming takes effect asynchronously.
 * The undo tests also wait for the editor to get the focus back before they send the key. The
 * mounted editor and document.body are shared state, which is cleared after each test.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import type { MathEditorProps } from "../editor-view/editor/editorProps.ts";
import { registerEditorHandlers } from "../editor-view/editor/handlers.ts";
import type { MathEditor } from "../editor-view/editor/MathEditor.tsx";
import { modelFactory } from "../model/records/modelFactory.ts";
import { formatHandlers } from "../toolbar/formatHandlers.ts";
import { batchedUpdates } from "../ui/dom/batchedUpdates.ts";
import "../ui/theme.css";
import { composite, line, mountEditor, pressKey, unmountEditor } from "./mountedEditor.tsx";

registerEditorHandlers(formatHandlers);

beforeEach(async () => {
  // A fixed viewport keeps the measured sizes comparable from test to test.
  await page.viewport(800, 600);
});
afterEach(() => {
  unmountEditor();
  document.body.replaceChildren();
});

/**
 * The cast hides that nothing may match: the result is then null, and both isClosed and the waits
 * for modal-container rely on that being falsy.
 */
const find = (selector: string) => document.querySelector<HTMLElement>(selector) as HTMLElement;
/**
 * Matching is exact because a short label such as Width could otherwise also match a longer one
 * that contains it.
 */
const control = (label: string) => page.getByLabelText(label, { exact: true });
const press = (name: string) => page.getByRole("button", { name, exact: true }).click();

/**
 * Resolves once the dialog is in the DOM. The props are spread last, so a test can replace the
 * model or the page width given here.
 */
async function openSettings(props: MathEditorProps = {}): Promise<MathEditor> {
  const fraction = composite("\\frac", { value: "a", sub1: "b" });
  // The order of the two lines matters: measure() takes the first as plain text and the second as
  // the one with the fraction.
  const model = modelFactory.createEditorWith([
    line("Text"),
    line(composite("\\inline-math", { mathValue: fraction })),
  ]);
  const editor = await mountEditor({ model, deprecatedPageWidth: 500, ...props });
  // With the optional call, an unregistered handler doesn't throw here; it shows as a timeout of
  // the wait below.
  batchedUpdates.in(() => editor.handlers.pageSettingsHandler?.showPageSetting());
  await vi.waitUntil(() => find("modal-container"));
  return editor;
}

/** What the settings make of the page. */
function measure() {
  // Lines inside the formula match the selector too, but they come after their outer line in
  // document order, so the first two matches are the two lines of the model.
  const [text, formula] = document.querySelectorAll("math-type line");
  return {
    text: text?.getBoundingClientRect().height ?? 0,
    formula: formula?.querySelector(".fraction-symbol")?.getBoundingClientRect().height ?? 0,
    width: find("math-type").getBoundingClientRect().width,
    background: getComputedStyle(find("math-type")).backgroundColor,
  };
}

/**
 * Leaves the dialog open with nothing confirmed, so that the caller can choose between OK and
 * Cancel. The page width sits in a part of its own, which is closed again at the end.
 */
async function changeEverything() {
  await userEvent.fill(control("Line Height"), "3");
  await userEvent.click(control("Document Dark Mode"));
  await userEvent.click(control("Math Font Size"));
  await userEvent.click(page.getByText("34 px", { exact: true }));
  await press("Configure Document Size");
  await userEvent.fill(control("Width"), "400");
  await userEvent.click(page.getByText("Close", { exact: true }));
}

const isClosed = () => !find("modal-container");

test("OK redraws the whole page, and one undo brings the old one back", async () => {
  const editor = await openSettings();
  const before = measure();
  await changeEverything();
  // Until OK is pressed the changes live in the dialog alone, and the page measures as before.
  expect(measure()).toEqual(before);
  await press("OK");
  await vi.waitUntil(isClosed);
  await editor.rootBatchUpdater.waitFree();
  const after = measure();
  // A factor of 3 gives 3 * 15 = 45 pixels; a precision of 0 digits lets the measured height be
  // off by less than half a pixel.
  expect(after.text).toBeCloseTo(3 * 15, 0);
  expect(after.formula).toBeGreaterThan(before.formula * 1.8);
  expect(after.width).toBe(400);
  expect(after.background).toBe("rgb(30, 30, 30)");
  // Lists the complete settings, so a value that the dialog stored without being asked would fail
  // here.
  expect(editor.getModel().pageSettings).toEqual({
    textLineHeight: 3,
    isDarkMode: true,
    mathFontSize: 34,
    pageSize: expect.objectContaining({ width: 400 }),
  });

  // The focus has to be back inside the editor before the undo key is sent, because the dialog
  // held it until now.
  await vi.waitUntil(() => document.activeElement?.closest("math-type"));
  await pressKey(editor, 90, { key: "z", ctrlKey: true });
  expect(measure()).toEqual(before);
});

test("formulas grow with the text, until they get a size of their own", async () => {
  const editor = await openSettings();
  await userEvent.click(control("Default Font Size"));
  await userEvent.click(page.getByText("30 px", { exact: true }));
  // The math size follows the chosen text size while it hasn't been picked itself: 30 px for text
  // shows 34 px here. Picking 32 px then breaks that link, and 32 is what gets stored.
  await expect.element(control("Math Font Size")).toHaveTextContent("34 px");
  await userEvent.click(control("Math Font Size"));
  await userEvent.click(page.getByText("32 px", { exact: true }));
  await press("OK");
  await vi.waitUntil(isClosed);
  expect(editor.getModel().pageSettings).toEqual({ fontSize: 30, mathFontSize: 32 });
});

test("Cancel and Escape change nothing", async () => {
  const editor = await openSettings();
  const model = editor.getModel();
  await changeEverything();
  await press("Cancel");
  await vi.waitUntil(isClosed);
  batchedUpdates.in(() => editor.handlers.pageSettingsHandler?.showPageSetting());
  await vi.waitUntil(() => find("modal-container"));
  await userEvent.keyboard("{Escape}");
  await vi.waitUntil(isClosed);
  // Compares identity, not content: even an equal copy of the model would mean that one of the two
  // ways out had written something.
  expect(editor.getModel()).toBe(model);
});

test("what somebody else sets meanwhile stays as they have set it", async () => {
  const editor = await openSettings({ inColMode: true });
  await editor.rootBatchUpdater.waitFree();
  // Arrives while the dialog is open and still shows the old line height.
  editor.colIncrementUpdate({ pageSettings: { textLineHeight: 3 } });
  await userEvent.click(control("Document Dark Mode"));
  await press("OK");
  await vi.waitUntil(isClosed);
  const { pageSettings } = editor.getModel();
  expect(pageSettings).toMatchObject({ textLineHeight: 3 });
  // Two keys are the line height set from outside and the one switch clicked here. Writing back
  // all that the dialog had shown would add more keys or undo the other change.
  expect(Object.keys(pageSettings ?? {})).toHaveLength(2);
});

test("settings for new documents that can't be stored stay in the dialog", async () => {
  vi.spyOn(console, "error").mockImplementationOnce(() => {});
  const onUserSettingsChange = vi.fn(async () => {});
  // Only the first call fails; the second falls back to the resolving mock, so the same steps can
  // be tried again in the same dialog.
  onUserSettingsChange.mockRejectedValueOnce(new Error("Locked"));
  const editor = await openSettings({ onUserSettingsChange });
  await userEvent.fill(control("Line Height"), "2");
  const saveAsDefault = async () => {
    await press("More ways to save");
    await userEvent.click(page.getByText("Save and Set as default for New document"));
  };
  await saveAsDefault();
  await expect.element(page.getByText("Could not save settings. Please try again.")).toBeVisible();
  // The failed attempt mustn't touch the open document either, although the button both saves and
  // sets the default.
  expect(editor.getModel().pageSettings).toBeUndefined();
  await saveAsDefault();
  await vi.waitUntil(isClosed);
  expect(onUserSettingsChange).toHaveBeenLastCalledWith(
    expect.objectContaining({ pageSettings: expect.objectContaining({ textLineHeight: 2 }) }),
  );
  expect(editor.getModel().pageSettings).toEqual({ textLineHeight: 2 });
});

test("the labels of worksheets are the document's, and one undo brings the old ones back", async () => {
  // Two marks, so that the heading uses the wording for several marks that is changed below.
  const exercise = { ...composite("\\exercise", { question: "Why?" }), marks: 2 };
  const editor = await mountEditor({ model: modelFactory.createEditorWith([line(exercise)]) });
  const heading = () => find(".exercise-heading").textContent;
  expect(heading()).toBe("Exercise 1(2 marks)");
  batchedUpdates.in(() => editor.handlers.pageSettingsHandler?.showWorksheetLabels());
  // The heading knows {number} but not {count}, so this text brings up the message and disables OK
  // until it is replaced.
  await userEvent.fill(control("Exercise heading"), "Task {count}:");
  await expect.element(page.getByText("Unsupported placeholder {count}.")).toBeVisible();
  await expect.element(page.getByRole("button", { name: "OK" })).toBeDisabled();
  await userEvent.fill(control("Exercise heading"), "Aufgabe {number}:");
  await userEvent.fill(control("Several marks"), "{count} Punkte");
  await press("OK");
  await vi.waitUntil(isClosed);
  await editor.rootBatchUpdater.waitFree();
  expect(heading()).toBe("Aufgabe 1:(2 Punkte)");
  // Only the labels that were changed are stored; the others stay out of the record.
  expect(editor.getModel().pageSettings?.worksheetLabels).toEqual({
    exerciseHeading: "Aufgabe {number}:",
    marks: { other: "{count} Punkte" },
  });

  await vi.waitUntil(() => document.activeElement?.closest("math-type"));
  await pressKey(editor, 90, { key: "z", ctrlKey: true });
  expect(heading()).toBe("Exercise 1(2 marks)");
});
