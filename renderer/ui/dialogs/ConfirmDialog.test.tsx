/*
 * Drives ConfirmDialog in a browser with an action that never answers by itself. Each confirmed
 * run leaves its two callbacks in runs, so a test decides when a run succeeds or fails, even after
 * the dialog has moved on.
 */
import { expect, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { renderForTest } from "../dom/renderForTest.tsx";
import { ConfirmDialog, type ConfirmDialogProps } from "./ConfirmDialog.tsx";

/**
 * The pair handed to onOk: entry 0 reports success, entry 1 takes the error message.
 */
type Run = Parameters<NonNullable<ConfirmDialogProps["onOk"]>>;

function renderConfirm(props: Partial<ConfirmDialogProps> = {}) {
  const runs: Run[] = [];
  const onClose = vi.fn();
  const onOk = vi.fn((...run: Run) => void runs.push(run));
  const dialog = (show: boolean) => (
    <ConfirmDialog show={show} label="Delete it?" onOk={onOk} onClose={onClose} {...props} />
  );
  const draw = renderForTest(dialog(true));
  return { runs, onOk, onClose, setShown: (show: boolean) => draw(dialog(show)) };
}

const button = (name: string) => page.getByRole("button", { name, exact: true });

test("a failure is shown, and the action can be tried again", async () => {
  const { runs, onOk, onClose } = renderConfirm();
  await button("Confirm").click();
  await expect.element(button("Confirm")).toBeDisabled();
  runs[0]?.[1]("Error on save, please try again");
  await expect
    .element(page.getByRole("alert"))
    .toHaveTextContent("Error on save, please try again");
  await button("Confirm").click();
  runs[1]?.[0]();
  expect(onOk).toHaveBeenCalledTimes(2);
  expect(onClose.mock.calls).toEqual([[true]]);
});

test("a late answer of a cancelled run doesn't answer the next question", async () => {
  const { runs, onClose, setShown } = renderConfirm();
  await button("Confirm").click();
  await button("Close").click();
  setShown(false);
  setShown(true);
  await button("Confirm").click();
  // The first run was dropped when Close was pressed, so its success must not add a call to
  // onClose, though the dialog is asking again.
  runs[0]?.[0]();
  expect(onClose.mock.calls).toEqual([[false]]);
  runs[1]?.[0]();
  expect(onClose.mock.calls).toEqual([[false], [true]]);
});

test("who is writing when a question comes doesn't answer it", async () => {
  const { onOk, onClose } = renderConfirm({ mustBeRead: true });
  // Space and Enter would press a focused button and Escape would cancel, so this covers each way
  // of answering by accident.
  await userEvent.keyboard("a b{Enter}{Escape}");
  expect([onOk, onClose].flatMap(({ mock }) => mock.calls)).toEqual([]);
  // The close mark is hidden here, so the first Tab reaches Cancel.
  await userEvent.keyboard("{Tab}{Enter}");
  expect(onClose.mock.calls).toEqual([[false]]);
});
