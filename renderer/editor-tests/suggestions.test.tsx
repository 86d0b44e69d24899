import { afterEach, describe, expect, test } from "vitest";
import { cdp, page, userEvent } from "vitest/browser";
import type { MathEditor } from "../editor-view/MathEditor.tsx";
import { modelFactory } from "../model/modelFactory.ts";
import type { Block, CursorRoute } from "../model/types.ts";
import "../ui/theme.css";
import { composite, enter, mountEditor, readText, unmountEditor } from "./mountedEditor.tsx";

afterEach(() => unmountEditor());

const textOf = (editor: MathEditor) => readText(editor.getModel());
const edit = (content?: string | Block, selected?: CursorRoute, props = {}) =>
  mountEditor({ model: modelFactory.createEditorWith(content), selected, ...props });
const formula = (content?: string | Block) =>
  edit(composite("\\inline-math", content ? { mathValue: content } : {}), enter(["mathValue"]));
const box = () => document.querySelector(".auto-complete-container");
const rows = () => [...document.querySelectorAll<HTMLElement>(".symbol-container")];
const selectedName = () => document.querySelector(".selected > .symbol-name")?.textContent;

/** Key events as a keyboard sends them, the next one without waiting for what the last one did. */
async function typeWithoutPause(text: string): Promise<void> {
  const keyCodes: Readonly<Record<string, number>> = { "\\": 220, Enter: 13, Tab: 9, $: 52 };
  const keys = text.match(/\{\w+\}|./gu)?.map((key) => key.replace(/^\{(\w+)\}$/, "$1")) ?? [];
  const sent = keys.flatMap((key) => {
    const windowsVirtualKeyCode = keyCodes[key] ?? key.toUpperCase().charCodeAt(0);
    const typed = key.length === 1 ? { text: key } : {};
    const event = { key, windowsVirtualKeyCode };
    return [
      cdp().send("Input.dispatchKeyEvent", {
        type: typed.text ? "keyDown" : "rawKeyDown",
        ...event,
        ...typed,
      }),
      cdp().send("Input.dispatchKeyEvent", { type: "keyUp", ...event }),
    ];
  });
  await Promise.all(sent);
}

test("look", async () => {
  const editor = await edit(undefined, undefined, { style: { width: 700, height: 500 } });
  await userEvent.keyboard("a $\\");
  await page.screenshot({ path: "/tmp/s1.png" });
  await userEvent.keyboard("fra");
  await page.screenshot({ path: "/tmp/s2.png" });
  expect(textOf(editor)).toBe("a \\inline-math{}");
  await userEvent.keyboard("{Tab}{Tab}");
  await page.screenshot({ path: "/tmp/s3.png" });
  await userEvent.keyboard("{Escape}x");
  expect(textOf(editor)).toBe("a \\inline-math{x}");
});

test("fast", async () => {
  for (let round = 0; round < 5; round++) {
    const editor = await edit();
    await typeWithoutPause("$\\frac{Enter}a{Tab}b");
    await expect.poll(() => textOf(editor)).toBe("\\inline-math{\\frac{a}{b}}");
    unmountEditor();
  }
});
