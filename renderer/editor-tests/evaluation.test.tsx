/*
 * Evaluates a selected formula through the editor's own buttons: a first answer that is not JSON
 * shows an error, then Retry asks again and shows the result. `fetch` and the address are mocked,
 * so the order of the queued answers decides which request fails.
 */
import { afterEach, expect, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { appEnvironment } from "../model/environment/appEnvironment.ts";
import { modelFactory } from "../model/records/modelFactory.ts";
import { batchedUpdates } from "../ui/dom/batchedUpdates.ts";
import { composite, enter, mountEditor, unmountEditor } from "./mountedEditor.tsx";
import "../ui/theme.css";

afterEach(() => {
  unmountEditor();
  vi.restoreAllMocks();
});

test("selected mathematics is evaluated, and a failure can be tried again", async () => {
  vi.spyOn(appEnvironment, "getEvaluationApiUrl").mockReturnValue("http://127.0.0.1:1/evaluate");
  vi.spyOn(console, "error").mockImplementation(() => {});
  // Each request shifts one answer off, so the first cannot be parsed and the second can. A body
  // can be read only once, hence a new `Response` per call.
  const answers = ["no json", '{"lines":[{"blocks":[{"text":"42"}]}]}'];
  const ask = vi
    .spyOn(window, "fetch")
    .mockImplementation(async () => new Response(answers.shift()));

  const formula = composite("\\math-container", { mathValue: "6*7" });
  const editor = await mountEditor({
    model: modelFactory.createEditorWith(formula),
    style: { padding: 60 },
  });
  // Offset 3 is the end of `6*7`, the text the request has to carry.
  batchedUpdates.in(() => editor.setSelection(enter(["mathValue"]), enter(["mathValue"], 3)));
  await expect.element(page.getByRole("button", { name: "fx" })).toBeVisible();
  await userEvent.click(page.getByRole("button", { name: "fx" }));
  await expect.element(page.getByText("Error on loading Result")).toBeVisible();
  await userEvent.click(page.getByRole("button", { name: "Retry" }));
  await expect.element(page.getByText("42")).toBeVisible();
  // This is the failed first request; the one sent by Retry is not checked.
  const [address, request] = ask.mock.calls[0] as [string, RequestInit];
  expect(address).toBe("http://127.0.0.1:1/evaluate");
  expect(JSON.parse(request.body as string)).toMatchObject({
    lines: [{ blocks: [{ text: "6*7" }] }],
  });
  await userEvent.click(page.getByRole("button", { name: "Close" }).last());
  expect(document.querySelector("modal-dialog")).toBeNull();
});
