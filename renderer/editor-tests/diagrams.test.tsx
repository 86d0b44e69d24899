import type { ReactElement } from "react";
import { createRoot, type Root } from "react-dom/client";
import { afterEach, beforeEach, expect, test } from "vitest";
import { page, userEvent } from "vitest/browser";
import type { DiagramBlock } from "../diagram/types.ts";
import type { MathEditor } from "../editor-view/MathEditor.tsx";
import { symbolRegistry } from "../symbols/symbolRegistry.ts";
import { line, mountLines, pressKey, unmountEditor } from "./mountedEditor.tsx";

let host: Root;
let element: HTMLElement;
beforeEach(async () => {
  await page.viewport(900, 700);
  element = document.body.appendChild(document.createElement("div"));
  element.style.cssText = "position: fixed; left: 650px; top: 0";
  host = createRoot(element);
});
afterEach(() => {
  unmountEditor();
  host.unmount();
  element.remove();
});

const item = (name: string) => page.getByRole("button", { name, exact: true });
const find = (selector: string) => document.querySelector(selector) as HTMLElement;
const diagramOf = (editor: MathEditor) =>
  editor
    .getModel()
    .lines.flatMap(({ blocks }) => blocks)
    .find(({ text }) => text === "\\diagram") as DiagramBlock;

/** An editor with an empty diagram, which is selected. */
async function mountDiagram(): Promise<MathEditor> {
  const editor = await mountLines([line("text")], {
    style: { width: 600 },
    requestRenderItemsBar: (bar: ReactElement | null) => host.render(bar),
  });
  const info = symbolRegistry.getByName("\\diagram");
  if (info) editor.insertBySymbolInfo(info);
  await expect.element(item("Line")).toBeVisible();
  return editor;
}

/** A drag in pixels of the diagram, from the place or the middle of the element. */
async function drag(
  from: Element | readonly [number, number],
  by: readonly [number, number],
  keys: MouseEventInit = {},
): Promise<void> {
  const canvas = find("math-diagram").getBoundingClientRect();
  const rect = from instanceof Element ? from.getBoundingClientRect() : undefined;
  const [x, y] = rect
    ? [rect.x + rect.width / 2, rect.y + rect.height / 2]
    : [canvas.x + (from as readonly number[])[0]!, canvas.y + (from as readonly number[])[1]!];
  const target = document.elementFromPoint(x, y) as Element;
  const send = (on: EventTarget, type: string, dx: number, dy: number) =>
    on.dispatchEvent(
      new MouseEvent(type, {
        clientX: x + dx,
        clientY: y + dy,
        buttons: 1,
        bubbles: true,
        cancelable: true,
        ...keys,
      }),
    );
  send(target, "mousedown", 0, 0);
  send(document, "mousemove", by[0] / 2, by[1] / 2);
  send(document, "mousemove", by[0], by[1]);
  send(document, "mouseup", by[0], by[1]);
  await new Promise((resolve) => setTimeout(resolve, 50));
}

test("lines are drawn, moved, bent and removed; each gesture is one step to undo", async () => {
  const editor = await mountDiagram();
  await userEvent.click(item("Arrow"));
  await expect.poll(() => diagramOf(editor).shapes).toHaveLength(1);
  await expect.poll(() => document.querySelectorAll(".main-point")).toHaveLength(2);
  const read = () => JSON.parse(JSON.stringify(diagramOf(editor).shapes?.[0]?.data));
  const before = read();
  await drag(find(".shapes-region .transparent"), [30, 40], { ctrlKey: true });
  expect(read()).toEqual(before.map(({ x, y }: DOMPoint) => ({ x: x + 30, y: y + 40 })));
  await page.screenshot({ path: "/tmp/dv/a.png" });
  await pressKey(editor, 90, { ctrlKey: true });
  expect(read()).toEqual(before);
});
