/*
 * Checks which page-wide key presses GlobalKeyHandler acts on and which still reach the page. Each
 * test mounts one handler whose callbacks log into calls, while its tabs and search state come
 * from module variables read at the moment of the press, so a test sets them first and then
 * dispatches a keydown. Ctrl acts as the command key, so the expectations hold where
 * appEnvironment.isMac() is false.
 */
import { createRoot } from "react-dom/client";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { batchedUpdates } from "../ui/dom/batchedUpdates.ts";
import { GlobalKeyHandler } from "./GlobalKeyHandler.ts";

const calls: unknown[] = [];
let shownTabs = 0;
let selectedTab = 0;
let isFindOpen = false;
let unmount: () => void;

beforeEach(() => {
  calls.length = 0;
  const root = createRoot(document.createElement("div"));
  const tabs = ["a", "b", "c", "d"].map((id) => ({
    id,
    saveStatus: "saved" as const,
    isDocumentLoading: false,
    isSaving: false,
  }));
  batchedUpdates.in(() =>
    root.render(
      <GlobalKeyHandler
        getDocTabs={() => ({
          tabs: tabs.slice(0, shownTabs),
          selectedId: tabs[selectedTab]?.id ?? "none",
          isLoaded: true,
        })}
        onSelectTab={(id) => calls.push(id)}
        onCloseTab={(id) => calls.push(`close ${id}`)}
        onSave={() => calls.push("save")}
        onPrint={() => calls.push("print")}
        onShowFindAndReplace={(replace) => calls.push(replace ? "replace" : "find")}
        onCloseFindAndReplace={() => isFindOpen}
        onFullScreenToggle={() => calls.push("full")}
      />,
    ),
  );
  unmount = () => root.unmount();
});

// Unmounting takes the handler off the shared keydownStack, where it would otherwise stay during
// later tests.
afterEach(() => unmount());

const control = { ctrlKey: true };
const back = { ctrlKey: true, shiftKey: true };

// The handler checks for save before it looks for an aria-modal element and returns. Two tabs are
// open so that Ctrl+Tab, Ctrl+2 and Ctrl+W would act if that return were gone.
test("below a dialog only saving works", () => {
  shownTabs = 2;
  const dialog = document.body.appendChild(document.createElement("div"));
  dialog.ariaModal = "true";
  for (const keyCode of [9, 50, 80, 87, 70, 83]) {
    dialog.dispatchEvent(new KeyboardEvent("keydown", { keyCode, bubbles: true, ...control }));
  }
  // Removed before the assertion, because a dialog left behind by a failure would silence the
  // handler in later tests.
  dialog.remove();
  expect(calls).toEqual(["save"]);
});

// [what, open tabs, the selected one, key code, modifiers, what it does, the page gets the key]
test.each([
  ["the next tab after the last", 3, 2, 9, control, ["a"], false],
  ["the tab before the first", 3, 0, 9, back, ["c"], false],
  ["a tab by its number", 4, 0, 50, control, ["b"], false],
  ["the number of no tab", 4, 0, 53, control, [], false],
  ["numbers with one tab", 1, 0, 49, control, [], true],
  ["Ctrl+Tab with one tab", 1, 0, 9, control, [], true],
  ["the end of a tab", 2, 1, 87, control, ["close b"], false],
  ["but not of the only one", 1, 0, 87, control, [], true],
  ["save", 1, 0, 83, control, ["save"], false],
  ["print", 1, 0, 80, control, ["print"], false],
  ["find", 1, 0, 70, control, ["find"], true],
  ["replace", 1, 0, 72, control, ["replace"], true],
  ["the document alone", 1, 0, 69, { altKey: true, shiftKey: true }, ["full"], false],
  [
    "with Ctrl it is another key",
    1,
    0,
    69,
    { altKey: true, shiftKey: true, ctrlKey: true },
    [],
    true,
  ],
] as const)("%s", (_name, tabs, selected, keyCode, modifiers, expected, goesOn) => {
  // With three tabs and index 2 selected, (2 + 1) % 3 gives 0, tab "a"; going back from 0 asks for
  // at(-1), tab "c". Code 53 means index 4, which four tabs don't have, so nothing is selected
  // though the key is consumed.
  shownTabs = tabs;
  selectedTab = selected;
  const onPage = vi.fn();
  document.body.addEventListener("keydown", onPage, { once: true });
  const event = new KeyboardEvent("keydown", {
    keyCode,
    bubbles: true,
    cancelable: true,
    ...modifiers,
  });
  document.body.dispatchEvent(event);
  document.body.removeEventListener("keydown", onPage);
  expect(calls).toEqual(expected);
  // This counts propagation, not the default action: find prevents the default but lets the event
  // go on.
  expect(onPage).toHaveBeenCalledTimes(goesOn ? 1 : 0);
});

test("Escape is used up by the search that it closes", () => {
  const isLeft = [true, false].map((isOpen) => {
    isFindOpen = isOpen;
    // It must be cancelable, since dispatchEvent returns false only when preventDefault took
    // effect.
    const event = new KeyboardEvent("keydown", { keyCode: 27, bubbles: true, cancelable: true });
    return document.body.dispatchEvent(event);
  });
  expect(isLeft).toEqual([false, true]);
});

test("F10 leads from the text to the menu, then on to what is there", () => {
  const page = document.body.appendChild(document.createElement("div"));
  // The rooms stand out of order to prove the sorting by station. Station 3 has only a hidden
  // button and is passed over, so 2 leads to 5, and from 5 the round starts again at 1.
  page.innerHTML = `<div data-key-station="5"><button id="end"></button></div>
    <div data-key-station="1"><button id="menu"></button><button></button></div>
    <div data-key-station="2"><button tabindex="-1"></button><button id="block">x</button><textarea></textarea></div>
    <div data-key-station="3"><button hidden></button></div>`;
  page.querySelector("textarea")?.focus();
  const visited = Array.from({ length: 4 }, () => {
    document.activeElement?.dispatchEvent(
      new KeyboardEvent("keydown", { keyCode: 121, bubbles: true }),
    );
    return document.activeElement?.id;
  });
  page.remove();
  expect(visited).toEqual(["menu", "block", "end", "menu"]);
});
