/*
 * Checks that Escape closes the item editor once its text is back to what it started with, even
 * after typing.
 */
import { expect, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { renderForTest } from "../../ui/dom/renderForTest.tsx";
import { BibItemEditDialog } from "./BibItemEditDialog.tsx";

test("Escape closes the dialog only while nothing was entered", async () => {
  const onClose = vi.fn();
  renderForTest(
    <BibItemEditDialog item={undefined} existingItems={[]} onOk={() => {}} onClose={onClose} />,
  );
  // Keys go to the focused element, so typing has to wait for this.
  await expect.element(page.getByLabelText("Items")).toHaveFocus();
  await userEvent.keyboard("@{Escape}");
  expect(onClose).not.toHaveBeenCalled();
  await userEvent.keyboard("{Backspace}{Escape}");
  expect(onClose).toHaveBeenCalledOnce();
});
