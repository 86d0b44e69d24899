// Whatever was opened and closed, the next letter arrives where the caret was.
import { afterAll, beforeAll, expect, test, vi } from "vitest";
import type { Application } from "../main/application.ts";
import { createUserFolder, startBuilt, waitForCaret } from "./builtApplication.ts";
import { pressKey, pressControl as pressShortcut, typeText } from "./keyboard.ts";
import { click, clickAt } from "./mouse.ts";

// Five minutes, since some tests go through dozens of controls with a pause after each key and
// press.
vi.setConfig({ testTimeout: 300_000 });

const user = createUserFolder();
let application: Application;

beforeAll(async () => {
  application = await startBuilt();
  await waitForCaret(application, /Welcome/);
});

afterAll(async () => {
  await application.stop();
  user.remove();
});

const evaluate = (script: string) => application.shell.window.evaluate(script);
/**
 * Enter carries a carriage return as its text and goes out as "keyDown"; a key without text goes
 * out as "rawKeyDown", which types no character.
 */
const press = (key: string) => pressKey(application, key, 0, key === "Enter" ? "\r" : undefined);

/** Until the page did what a press asked for, by its own clock: a busy machine slows both. */
const settle = () => evaluate("new Promise((done) => setTimeout(done, 50))");

/** What can be pressed around the text, by its name. */
const controls = `[...document.querySelectorAll("button, [role=combobox]")].flatMap((control) => {
  if (control.closest("math-type, [role=tree]") || control.matches(":disabled, .disabled")) return [];
  const { left, top, width, height } = control.getBoundingClientRect();
  const place = { x: left + width / 2, y: top + height / 2 };
  if (!width || !control.contains(document.elementFromPoint(place.x, place.y))) return [];
  return [{ control, place, name: control.title || control.ariaLabel || control.innerText }];
})`;
/**
 * The script runs anew at each call, so the list holds what can be pressed at that moment.
 */
const findNames = () => evaluate(`${controls}.map(({ name }) => name)`) as Promise<string[]>;

/**
 * Presses a control of the page by its name, unlike the function of the same name in keyboard.ts,
 * which is imported here as `pressShortcut`. The place is looked up just before the press, since
 * controls move; where no control has the name, it just waits.
 */
async function pressControl(name: string) {
  const place = await evaluate(
    `${controls}.find((c) => c.name === ${JSON.stringify(name)})?.place`,
  );
  if (place) await clickAt(application, place as { x: number; y: number });
  await settle();
}

/** Also the way back from a bar, where nothing is open. */
async function leaveWithEscape() {
  for (let i = 0; i < 5; i++) {
    await settle();
    if (await evaluate("!!document.activeElement.closest('.primary hidden-input-wrapper')")) return;
    await press("Escape");
  }
}

/**
 * Replaces the whole text by "ab cd" and leaves the caret before "cd", two steps from the end. A
 * "q" that arrives there makes "ab qcd", which the tests below look for.
 */
async function writeText() {
  await click(application, "math-type.primary line");
  await pressShortcut(application, "a");
  await typeText(application, "ab cd");
  await press("ArrowLeft");
  await press("ArrowLeft");
}

const readText = () =>
  evaluate("document.querySelector('math-type.primary').innerText.trim()") as Promise<string>;
/** Long enough for a busy machine; only a fault takes all of it. */
const waitUntilReads = (text: RegExp) =>
  vi.waitUntil(async () => text.test(await readText()), { timeout: 10_000 });

test("in the list of documents letters lead to a name, and leave the text alone", async () => {
  await writeText();
  await click(application, "[role=treeitem]");
  await typeText(application, "w");
  // The "w" went to the list. After the two Escapes the "q" has to land where `writeText` left the
  // caret.
  expect(await readText()).toBe("ab cd");
  await press("Escape");
  await press("Escape");
  await typeText(application, "q");
  await waitUntilReads(/^ab qcd$/);
});

test.each([
  ["abc", /^abc$/],
  ["a $x^2", /^a\s+x\s*2$/],
  ["\\frac\n1", /^1\s*$/],
])("typed right behind the name of a new document %j is its first text", async (typed, text) => {
  // From there the new page has to get the keyboard, too.
  await click(application, "[role=treeitem]");
  await pressControl("Create New Document");
  await typeText(application, "New");
  await press("Enter");
  // Follows the Enter without a wait, so the first keys may come before the page of the new
  // document is ready.
  await typeText(application, typed);
  await waitUntilReads(text);
  // The focus is read after a pause, so that a late change of it would show as well.
  await settle();
  expect(await evaluate("document.activeElement.ariaLabel")).toBe("Document text");
});

test("F10 leads through the rooms around the text, and Escape back", async () => {
  await writeText();
  const visited: unknown[] = [];
  // Three places, and a fourth press to show that the round closes at the menu.
  for (let i = 0; i < 4; i++) {
    await press("F10");
    visited.push(
      await evaluate("document.activeElement.innerText || document.activeElement.title"),
    );
  }
  // A button without text is reported by its title, which includes the shortcut.
  const fullView = "Content View Only (Alt+Shift+E)";
  expect(visited).toEqual(["Menu", "Show Suggestion Box", fullView, "Menu"]);
  await leaveWithEscape();
  await typeText(application, "q");
  await waitUntilReads(/^ab qcd$/);
});

test("behind Replace All typing stays in the search, and undo takes back what was replaced", async () => {
  await writeText();
  await pressShortcut(application, "h");
  await typeText(application, "ab");
  // The replacement was left empty, so "ab cd" keeps " cd", which `readText` trims to "cd".
  await pressControl("Replace All");
  await waitUntilReads(/^cd$/);
  await pressShortcut(application, "z");
  await waitUntilReads(/^ab cd$/);
  // Select and type again: with the focus in the search field its value becomes "xy", otherwise
  // the text would be overwritten.
  await pressShortcut(application, "a");
  await typeText(application, "xy");
  await settle();
  expect(await readText()).toBe("ab cd");
  expect(await evaluate("document.activeElement.value")).toBe("xy");
  await leaveWithEscape();
});

test("an open list has the letters for itself", async () => {
  await writeText();
  await pressControl("Font Sizes");
  await typeText(application, "hu");
  // Takes the entry that "hu" led to, so the control reads "huge" afterwards while the text is
  // unchanged.
  await press("Enter");
  expect(await readText()).toBe("ab cd");
  const size = "document.querySelector('[title=\"Font Sizes\"]').innerText";
  await vi.waitUntil(async () => /^huge/.test((await evaluate(size)) as string));
});

test("the entries of the menu, by keys alone", async () => {
  // Gathered and compared at the end, so that one failing entry doesn't hide those after it.
  const faults: string[] = [];
  const openMenu = async () => {
    await press("F10");
    await press("Enter");
    await settle();
  };
  await writeText();
  await openMenu();
  const entries = (await evaluate(
    "[...document.querySelectorAll('[role=menuitem]')].map((entry) => entry.innerText)",
  )) as readonly string[];
  // The menu was opened just to read its names; the loop opens it again for each entry it tries.
  await press("Escape");
  for (const [index, name] of entries.entries()) {
    // These ask the host for a file.
    if (name.includes(".tolvane")) continue;
    await openMenu();
    // The first entry needs no arrow and the one at index 3 needs three. Skipped entries count
    // too, since they are still in the menu.
    for (let i = 0; i < index; i++) await press("ArrowDown");
    await press("Enter");
    // An Escape that came before the dialog or the search had opened would close nothing.
    await vi.waitUntil(() => evaluate("!!document.querySelector('[aria-modal=true], search')"));
    await leaveWithEscape();
    await typeText(application, "q");
    await waitUntilReads(/^ab qcd$/).catch(async () => {
      faults.push(`${name}: ${await readText()}`);
      await writeText();
    });
    await press("Backspace");
  }
  // With an empty list the loop would pass without having tried anything.
  expect(entries.length).toBeGreaterThan(10);
  expect(faults).toEqual([]);
});

test("a footnote outlives Escape, and a press on it leaves every key with the text", async () => {
  await writeText();
  await typeText(application, "\\footnote\n");
  await vi.waitUntil(() => evaluate("!!document.activeElement.closest('[aria-modal=true]')"));
  await typeText(application, "note");
  await press("Escape");
  // This button can be pressed only if the dialog outlived the Escape before.
  await click(application, "[aria-modal=true] button.ok");
  await waitUntilReads(/note/);
  await typeText(application, "xy");
  await click(application, ".footnote-mt-container");
  await settle();
  // Takes the "y" of "xy" if the key still goes to the text: "ab ", the number 1, "x" and "cd"
  // remain, with the note below.
  await press("Backspace");
  await waitUntilReads(/^ab 1xcd\s+1note$/);
});

/**
 * Ways to open a control and leave it again, after which the caret should be back in the text.
 * Their order counts: the last one also gets the controls that hide others.
 */
const ways: Readonly<Record<string, (name: string) => Promise<void>>> = {
  "two presses": async (name) => {
    await pressControl(name);
    // What opened may lie over the control, or be a field that is typed into.
    const isInWay = await evaluate(
      "!!document.querySelector('[aria-modal=true]') || document.activeElement.matches('input')",
    );
    await (isInWay ? leaveWithEscape() : pressControl(name));
  },
  "Enter, then Escape": async (name) => {
    // Focused by script, so that Enter opens the control without a press of the mouse.
    await evaluate(`${controls}.find((c) => c.name === ${JSON.stringify(name)})?.control.focus()`);
    await press("Enter");
    await leaveWithEscape();
  },
  "a press, then Escape": async (name) => {
    await pressControl(name);
    await leaveWithEscape();
  },
};

/** They take others off the screen, so they come last. */
const hiding = /^(Hide|Content View)/;

test.each(Object.keys(ways))("after %s the next letter arrives at the caret", async (way) => {
  await writeText();
  const faults: string[] = [];
  // Undo and Redo change the text by themselves, so the "q" couldn't be expected before "cd".
  const names = (await findNames()).filter((name) => !/^(Undo|Redo)/.test(name));
  const isLast = way === Object.keys(ways).at(-1);
  // Empty for the first two ways, which leave the hiding controls out altogether.
  const last = isLast ? names.filter((name) => hiding.test(name)) : [];
  for (const name of [...names.filter((other) => !hiding.test(other)), ...last]) {
    await ways[way]?.(name);
    await typeText(application, "q");
    // Looser than "ab qcd", because a control may rightly insert something; what counts is that
    // the "q" stands directly before "cd".
    const arrives = await waitUntilReads(/qcd/).catch(() => false);
    const text = await readText();
    if (!arrives) faults.push(`${name}: ${text}`);
    // If nothing but the "q" was added, one Backspace restores the text; otherwise it is written
    // anew for the next control.
    if (text === "ab qcd") await press("Backspace");
    else await writeText();
  }
  expect(names.length).toBeGreaterThan(30);
  expect(faults).toEqual([]);
});

test("while Enter is held, its line stays in the window", async () => {
  await writeText();
  // The largest lower edge of the caret as a share of the window's height, where 1 is the bottom
  // of the window.
  let lowest = 0;
  for (let i = 0; i < 60; i++) {
    await press("Enter");
    const place =
      "document.querySelector('.text-cursor').getBoundingClientRect().bottom / innerHeight";
    lowest = Math.max(lowest, (await evaluate(place)) as number);
  }
  // Shows that the lines did reach the bottom; without that the upper limit would prove nothing.
  expect(lowest).toBeGreaterThan(0.9);
  expect(lowest).toBeLessThanOrEqual(1);
});
