/*
 * Mounts a two-exercise document in the editor, renders the print dialog over its model in a
 * separate React root, and works the dialog as a user would. The one test goes from the initial
 * view, through a margin change, to the answer key of a single exercise.
 */
import { createRoot } from "react-dom/client";
import { afterEach, expect, test } from "vitest";
import { page, userEvent } from "vitest/browser";
import { WorksheetPrintDialog } from "../print/WorksheetPrintDialog.tsx";
import { batchedUpdates } from "../ui/dom/batchedUpdates.ts";
import "../ui/theme.css";
import { composite, line, mountLines, unmountEditor } from "./mountedEditor.tsx";

/**
 * Does nothing until a dialog is mounted, so the cleanup also works when a test fails before that.
 */
let unmount = () => {};
afterEach(() => {
  unmount();
  unmountEditor();
});

test("a worksheet shows what its readers may see, of the document or of one exercise", async () => {
  await page.viewport(900, 700);
  const exercises = ["First", "Second"].map((name) =>
    composite("\\exercise", { question: `${name} question`, solution: `${name} solution` }),
  );
  const editor = await mountLines(
    exercises.map((block) => line(block)),
    {
      docPersistableDataProvider: {
        // Nothing is stored: `get` returns the initial value even after a `set`, so no earlier
        // choice can leak in.
        create: (_key, initial) => ({ get: () => initial, set: (value) => value }),
      },
    },
  );
  const host = document.body.appendChild(document.createElement("div"));
  const root = createRoot(host);
  unmount = () => {
    root.unmount();
    host.remove();
  };
  batchedUpdates.in(() =>
    root.render(
      <WorksheetPrintDialog
        model={editor.getModel()}
        contextHandler={editor.getFixedContextHandler()}
        exerciseId={exercises[1]?.id}
        settings={undefined}
        onClose={() => {}}
      />,
    ),
  );
  const text = () => document.querySelector(".worksheet-print-preview")?.textContent;
  const choose = async (list: string, item: string) => {
    await userEvent.click(page.getByTitle(list));
    await userEvent.click(page.getByText(item, { exact: true }));
  };
  const print = page.getByRole("button", { name: "Print / Save PDF" });
  // The text checks below read the preview once without retrying, so this wait has to come first.
  await expect.element(print).toBeEnabled();
  expect(text()).toContain("First question");
  expect(text()).not.toContain("solution");

  // The preview itself can't be changed.
  await print.click();
  await userEvent.fill(page.getByLabelText("Page Margin left"), "2");
  await userEvent.keyboard("{Enter}");
  expect(editor.getPageSettings().printedPageSize?.margin?.left).toBe(2);
  await page.getByRole("button", { name: "Close", exact: true }).last().click();

  await choose("Worksheet version", "Teacher answer key");
  await choose("Print scope", "This exercise");
  await expect.element(print).toBeEnabled();
  // The exercise keeps its number 2 though it is printed alone, and `^` rules out anything of the
  // first one before it.
  expect(text()).toMatch(/^Exercise 2\s*Second question\s*Solution\s*Second solution/);
});
