/*
 * Drives two dialogs in a real browser page and checks what they report when OK is clicked. The
 * helpers look elements up in the whole document by selector, label or text, and the tests click
 * through them in the order a user would. The steps of a test build on each other: later
 * expectations hold the changes made earlier.
 */
import { expect, test, vi } from "vitest";
import { userEvent } from "vitest/browser";
import type { TheoremDefinition } from "../../model/records/types.ts";
import { renderForTest } from "../../ui/dom/renderForTest.tsx";
import { TheoremOptionsDialog } from "../theorems/TheoremOptionsDialog.tsx";
import { TagNumberingSettings } from "./TagNumberingSettings.tsx";

const find = (selector: string) => document.querySelector<HTMLElement>(selector) as HTMLElement;
/**
 * A negative index counts from the end, so -1 is the last match. The cast hides undefined, which a
 * test can check for.
 */
const named = (label: string, index = 0) =>
  [...document.querySelectorAll<HTMLElement>(`[aria-label="${label}"]`)].at(index) as HTMLElement;
const button = (text: string) =>
  [...document.querySelectorAll("button")].find(
    (candidate) => candidate.textContent === text,
  ) as HTMLElement;
const requestPickerSettings = () => ({
  allowChangePresetColor: () => false,
  onChangePresetColor: () => {},
});

/**
 * The options are looked up after the click, since they may not be on the page before the box
 * opens.
 */
async function choose(box: HTMLElement, text: string): Promise<void> {
  await userEvent.click(box);
  const options = [...document.querySelectorAll<HTMLElement>("[role='option']")];
  await userEvent.click(options.find((option) => option.textContent === text) as HTMLElement);
}

test("kinds of theorem: names are unique, used kinds stay, a failed save can be repeated", async () => {
  const save = vi.fn(
    async (
      _theorems: readonly TheoremDefinition[],
      _isItalic: boolean,
      _asDefault: boolean,
      _ownKind: string | undefined,
    ) => {},
  );
  // Fails the first save alone; the second one falls back to the function above and succeeds.
  save.mockRejectedValueOnce(new Error("Locked"));
  // The failed save is expected to be logged, and this keeps that one message out of the test
  // output.
  vi.spyOn(console, "error").mockImplementationOnce(() => {});
  const theorems = [
    { key: "t", name: "Theorem", env: "theorem" },
    { key: "l", name: "Lemma", env: "lemma" },
  ];
  renderForTest(
    <TheoremOptionsDialog
      theoremInfo={{ theorems }}
      theoremUsages={new Map([["t", 2]])}
      ownKind="t"
      requestPickerSettings={requestPickerSettings}
      onSave={save}
      onClose={() => {}}
    />,
  );
  expect(find("theorem-input").textContent).toContain("(2 used)");
  // "Theorem" is in use twice, so it offers no button to remove it.
  expect(named("Remove Theorem")).toBeUndefined();

  await choose(named("This one is a"), "Lemma");
  // The part itself was one of the two uses. Made a lemma, it takes the counts from 2 and 0 to 1
  // and 1.
  expect(find("theorem-content").textContent).toMatch(/\(1 used\).*\(1 used\)/);
  // Index 1 is the second row, that of the lemma.
  await choose(named("Numbering", 1), "Share With");
  await userEvent.click(button("Add"));
  // The second new kind gets the same name as the first, which brings up the error.
  await userEvent.click(button("Add"));
  expect(find("validation-error-message").textContent).toBe(
    "Duplication of theorem name is not allowed",
  );
  await userEvent.click(button("OK"));
  // OK with a duplicate name must not reach the save at all.
  expect(save).not.toHaveBeenCalled();
  await userEvent.click(named("Remove New Theorem", -1));

  await userEvent.click(button("OK"));
  await vi.waitUntil(() =>
    document.body.textContent?.includes("Error on Saving, please try again"),
  );
  // The dialog has to stay open with its entries after the failure for this second click to work.
  await userEvent.click(button("OK"));
  // Compares the listed properties alone, so the new theorem may carry more than its name and env.
  expect(save.mock.lastCall).toMatchObject([
    [
      theorems[0],
      { ...theorems[1], numeringType: "share", shareWith: "t" },
      { name: "New Theorem", env: "new theorem" },
    ],
    true,
    false,
    "l",
  ]);
});

test("a tag keeps only what was changed of its style", async () => {
  const report = vi.fn();
  const style = { isItalic: true, color: "#ff0000" };
  renderForTest(
    <TagNumberingSettings
      tagInfo={{ type: "auto", tagId: "tid0.1", style: { isItalic: true } }}
      resolvedStyle={style}
      ancestorStyle={{ color: "#ff0000" }}
      requestPickerSettings={requestPickerSettings}
      onOk={report}
      onClose={() => {}}
      onRequestDocTags={() => {}}
    />,
  );
  await choose(find(".numbering-settings [role='combobox']"), "Reset");
  await userEvent.click(find(`[title^="Bold"]`));
  await userEvent.click(button("OK"));
  // The red comes from the ancestor and must not turn up here, though the resolved style holds it.
  const own = { isItalic: true, isBold: true };
  const tag = { type: "reset", tagId: "tid0.1", resetNumber: 1, style: own };
  // Also proves that OK reports exactly once.
  expect(report.mock.calls).toEqual([[tag]]);
});
