/*
 * Checks in a real browser how focus traps lead Tab, hold the focus and give it back. Each test
 * builds its own small page, focuses elements in the order a user would, mounts one or two traps
 * and reads `document.activeElement`. The order of focusing matters, since a trap mounted without
 * a previous focus looks that up in the focus history.
 */
import { afterEach, expect, test } from "vitest";
import { userEvent } from "vitest/browser";
import { FocusTrap } from "./FocusTrap.ts";

// This removes the elements only. The stack of traps is static and outlives a test, so each test
// unmounts its own traps.
afterEach(() => document.body.replaceChildren());

const byId = (id: string) => document.getElementById(id) as HTMLElement;

test("Tab visits what can be used, positive tab indexes first", async () => {
  document.body.innerHTML = `<div id="root" tabindex="-1">
    <input id="two" tabindex="2"><input id="a"><input id="one" tabindex="1">
    <button disabled></button><div hidden><button></button></div>
    <div style="visibility:hidden"><button></button></div><button id="b"></button></div>`;
  const trap = new FocusTrap();
  trap.mount(byId("root"));
  expect(trap.controls().map(({ id }) => id)).toEqual(["one", "two", "a", "b"]);
  // The focus is still on the root, which is not among the controls, so Shift+Tab starts with the
  // last one, and the Tab after it wraps round to the first.
  await userEvent.keyboard("{Shift>}{Tab}{/Shift}");
  expect(document.activeElement?.id).toBe("b");
  await userEvent.keyboard("{Tab}");
  expect(document.activeElement?.id).toBe("one");
  trap.unmount();
});

test("an editor types Tab, unless Tab has only led through it; Ctrl+Tab leaves it", async () => {
  document.body.innerHTML = `<div id="root" tabindex="-1">
    <input id="a"><textarea id="editor"></textarea><input id="b"></div>`;
  const typed: string[] = [];
  byId("editor").addEventListener("keydown", (event) => {
    typed.push(event.key);
    event.preventDefault();
  });
  const trap = new FocusTrap();
  trap.mount(byId("root"));
  await userEvent.keyboard("{Tab}{Tab}");
  expect(document.activeElement?.id).toBe("editor");
  await userEvent.keyboard("{Tab}");
  expect(document.activeElement?.id).toBe("b");
  // The "x" ends the walk through the editor, so the Tab behind it is left to the editor. The
  // earlier Tab that led on to "b" was stopped before it got there, hence only two entries in
  // `typed`.
  await userEvent.keyboard("{Shift>}{Tab}{/Shift}x{Tab}");
  expect(document.activeElement?.id).toBe("editor");
  expect(typed).toEqual(["x", "Tab"]);
  await userEvent.keyboard("{Control>}{Tab}{/Control}");
  expect(document.activeElement?.id).toBe("b");
  trap.unmount();
});

test("a view inside a dialog keeps the keyboard although the dialog mounts after it", () => {
  document.body.innerHTML = `<button id="opener"></button>
    <div id="dialog" tabindex="-1"><div id="view" tabindex="-1"></div><input id="field"></div>`;
  byId("opener").focus();
  const [view, dialog] = [new FocusTrap(), new FocusTrap()];
  view.mount(byId("view"));
  // Mounted second, yet placed below the view in the stack, because its root contains the view's.
  dialog.mount(byId("dialog"), byId("opener"));
  expect(view.isTop()).toBe(true);
  byId("field").focus();
  expect(document.activeElement?.id).toBe("view");

  view.unmount();
  byId("opener").remove();
  byId("field").focus();
  expect(document.activeElement?.id).toBe("field");
  dialog.unmount();
});

test("a text that asks for the focus below a dialog gets it when that closes", () => {
  document.body.innerHTML = `<button id="opener"></button><textarea id="text"></textarea>
    <div id="dialog"><input id="field"></div>`;
  byId("opener").focus();
  const trap = new FocusTrap();
  byId("field").focus();
  trap.mount(byId("dialog"));
  // The trap sends the focus back into the field, but remembers this textarea as the place to
  // return to.
  byId("text").focus();
  expect(document.activeElement?.id).toBe("field");
  trap.unmount();
  expect(document.activeElement?.id).toBe("text");
});

test("when what opened a dialog is gone, nothing older gets the focus", () => {
  document.body.innerHTML = `<button id="menu"></button><button id="entry"></button>
    <div id="dialog" tabindex="-1"></div>`;
  byId("menu").focus();
  byId("entry").focus();
  // `unmount` focuses only an element that is still connected, or else the root of the next trap,
  // and here there is none.
  byId("entry").remove();
  const trap = new FocusTrap();
  trap.mount(byId("dialog"));
  trap.unmount();
  expect(document.activeElement?.id).not.toBe("menu");
});
