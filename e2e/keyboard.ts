import { setTimeout as delay } from "node:timers/promises";
import type { Application } from "../main/application.ts";

/** What a key is called on the keyboard, where its character doesn't say so. */
const keyCodes: Readonly<Record<string, number>> = {
  ArrowLeft: 37,
  $: 52,
  "^": 54,
  "-": 189,
  "=": 187,
  ".": 190,
  "\\": 220,
  Enter: 13,
  Tab: 9,
  Escape: 27,
  Backspace: 8,
  F10: 121,
  Delete: 46,
};
const namedKeys: Readonly<Record<string, string>> = { "\n": "Enter", "\t": "Tab" };
/** Ctrl, and Cmd on a Mac. */
export const controlModifier = process.platform === "darwin" ? 4 : 2;

/** Types into the window as a keyboard does, key by key; line breaks and tabs are keys too. */
export async function typeText(application: Application, text: string) {
  for (const character of text) {
    const name = namedKeys[character];
    if (name) await pressKey(application, name, 0);
    else await pressKey(application, character, 0, character);
  }
}

export const pressControl = (application: Application, key: string) =>
  pressKey(application, key, controlModifier);

export async function pressKey(
  { shell }: Application,
  key: string,
  modifiers: number,
  text?: string,
) {
  const windowsVirtualKeyCode = keyCodes[key] ?? key.toUpperCase().charCodeAt(0);
  const event = { key, windowsVirtualKeyCode, modifiers };
  await shell.window.command("Input.dispatchKeyEvent", {
    ...event,
    type: text ? "keyDown" : "rawKeyDown",
    text,
  });
  await shell.window.command("Input.dispatchKeyEvent", { ...event, type: "keyUp" });
  // Faster than anybody types.
  await delay(10);
}
