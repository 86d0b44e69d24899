/*
 * Checks that the dialog for unsaved text stays locked while the store works on "Keep saved text",
 * and goes away afterwards.
 */
import { expect, test, vi } from "vitest";
import { page } from "vitest/browser";
import { modelFactory } from "../../model/records/modelFactory.ts";
import { renderForTest } from "../../ui/dom/renderForTest.tsx";
import { appStore } from "../../workspace/appStore.ts";
import { UnsavedTextDialog } from "./UnsavedTextDialog.tsx";

test("while the saved text is read anew, nothing can be written in the old one", async () => {
  // Replaced by the promise's resolve as soon as the promise is made, so the test decides when the
  // reading ends.
  let finish = () => {};
  const reading = new Promise<void>((resolve) => {
    finish = resolve;
  });
  // The store's real work never runs; the dialog just waits for this promise.
  vi.spyOn(appStore, "dispatch").mockReturnValue(reading);
  const data = modelFactory.createEditorWith([]);
  renderForTest(
    <UnsavedTextDialog
      document={{
        id: "a",
        name: "a",
        data,
        settings: {},
        originalFetchedDataJson: "",
        requestRandomKey: "",
      }}
      text={{ model: data, updatedAt: "noon" }}
    />,
  );
  const keep = page.getByRole("button", { name: "Keep saved text" });
  await keep.click();
  await expect.element(keep).toBeDisabled();
  finish();
  await expect.element(keep).not.toBeInTheDocument();
});
