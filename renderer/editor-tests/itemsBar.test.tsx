/*
 * Clicks the items of the toolbar and checks what they do to the document. The editor doesn't
 * place the bar itself but hands it to requestRenderItemsBar, which draws it here in a separate
 * React root beside the editor. Each test therefore needs that root before it mounts an editor.
 */
import type { ReactElement } from "react";
import { createRoot, type Root } from "react-dom/client";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { modelFactory } from "../model/records/modelFactory.ts";
import {
  composite,
  enter,
  line,
  mountEditor,
  mountLines,
  readText,
  unmountEditor,
} from "./mountedEditor.tsx";

let host: Root;
let element: HTMLElement;
beforeEach(() => {
  element = document.body.appendChild(document.createElement("div"));
  host = createRoot(element);
});
// The editor goes first, so a last request to draw the bar would still meet a live root; rendering
// into an unmounted one throws.
afterEach(() => {
  unmountEditor();
  host.unmount();
  element.remove();
});

/**
 * Reads host at the time of the call, so one function serves the new root of each test.
 */
const requestRenderItemsBar = (bar: ReactElement | null) => host.render(bar);
const item = (name: string) => page.getByRole("button", { name });

test("a table gets the size that the pointer marks, past the grid too", async () => {
  const editor = await mountEditor({ requestRenderItemsBar });
  const insert = vi.spyOn(editor, "insertBySymbolInfo");
  await userEvent.click(item("Insert Table"));
  // The chooser can gain columns while the pointer moves, so their number is read from the
  // computed style on each call. With 8 columns, row 2 and column 8 give the index 8 + 8 - 1 = 15.
  const cellOf = (row: number, column: number) => {
    const chooser = document.querySelector(".table-size-chooser") as HTMLElement;
    const columns = getComputedStyle(chooser).gridTemplateColumns.split(" ").length;
    return chooser.children[(row - 1) * columns + column - 1] as HTMLElement;
  };
  // Moves one column at a time, because a column past the edge can only be hovered once the
  // chooser has grown to it.
  for (const column of [6, 7, 8]) await userEvent.hover(cellOf(2, column));
  await userEvent.click(cellOf(2, 8));
  const size = expect.objectContaining({ names: ["\\table"], row: 2, column: 8 });
  expect(insert).toHaveBeenCalledWith(size);
  await userEvent.keyboard("a");
  expect(readText(editor.getModel())).toContain("a");
});

// The line that already has a checkbox must not get a second one. The first undo takes back the
// typed "d", the second removes both added boxes together.
test("selected lines become a checklist in one step", async () => {
  const lines = [line(composite("\\checkbox"), "a"), line("b"), line("c")];
  const editor = await mountLines(lines, { requestRenderItemsBar });
  await userEvent.keyboard("{Control>}a{/Control}");
  await userEvent.click(item("Insert Checkbox"));
  await userEvent.keyboard("d");
  expect(readText(editor.getModel())).toBe("\\checkboxa\n\\checkboxb\n\\checkboxcd");
  await userEvent.keyboard("{Control>}zz{/Control}");
  expect(readText(editor.getModel())).toBe("\\checkboxa\nb\nc");
});

test("inside a formula only the suggestion box is offered, and it opens with the focus", async () => {
  const editor = await mountEditor({
    requestRenderItemsBar,
    model: modelFactory.createEditorWith(composite("\\inline-math")),
    selected: enter(["mathValue"]),
  });
  // The item is marked through ARIA and stays in the bar, so the attribute is checked and not its
  // absence.
  await expect.element(item("Insert Table")).toHaveAttribute("aria-disabled", "true");
  await userEvent.click(item("Show Suggestion Box"));
  await userEvent.keyboard("alpha{Enter}");
  expect(readText(editor.getModel())).toBe("\\inline-math{𝛼}");
  // Who looks for something hasn't written it, neither with several words nor when they leave.
  await userEvent.click(item("Show Suggestion Box"));
  await userEvent.keyboard("no such thing{Escape}");
  expect(readText(editor.getModel())).toBe("\\inline-math{𝛼}");
  await userEvent.click(item("Show Suggestion Box"));
  await userEvent.keyboard("beta{Escape}x");
  expect(readText(editor.getModel())).toBe("\\inline-math{𝛼x}");
});
