// The window in a real browser: it has to behave as an application's, whatever its page holds.
import { existsSync, mkdtempSync, readdirSync, readFileSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { basename, join } from "node:path";
import { afterAll, beforeAll, expect, test, vi } from "vitest";
import { controlModifier } from "../../e2e/keyboard.ts";
import { useStandIns, writeStandIn } from "../../e2e/standIns.ts";
import { openShell } from "./openShell.ts";
import type { AnswerRequest } from "./privateScheme.ts";
import type { Shell } from "./types.ts";

/**
 * Both links are blocks 50 pixels high with no margin, so a click at y = 20 hits the web link and
 * one at y = 70 the file link.
 */
const page = `<!doctype html><title>Test</title><script src="/page.js"></script>
  <body style="margin: 0">
  <a style="display: block; height: 50px" target="_blank" href="https://example.com/link">link</a>
  <a style="display: block; height: 50px" href="file:///etc/passwd">file</a>`;
/**
 * Undeclared names become globals, which the tests read through `evaluate`. Each load empties
 * `messages`, while `loads` goes on counting in the session storage, so a reload shows as a higher
 * number.
 */
const script = `
  fetch("/api/start", { headers: { "content-type": "text/plain" } });
  messages = [];
  loads = sessionStorage.loads = Number(sessionStorage.loads ?? 0) + 1;
  addEventListener("host-message", (event) => messages.push(event.detail));`;

const files: Readonly<Record<string, readonly [type: string, data: string]>> = {
  "index.html": ["text/html", page],
  "page.js": ["text/javascript", script],
  "image.svg": [
    "image/svg+xml",
    `<svg xmlns="http://www.w3.org/2000/svg" width="30" height="10"></svg>`,
  ],
};

const answer: AnswerRequest = async ({ path }) => {
  // A path outside the table, such as that of the script's fetch, still gets status 200 with an
  // empty text.
  const [type, data] = files[path] ?? ["text/plain", ""];
  return { statusCode: 200, headers: { "content-type": type }, data };
};

let folder: string;
let shell: Shell;

beforeAll(async () => {
  folder = mkdtempSync(join(tmpdir(), "shell-"));
  // Appends its first argument as a line of its own, which `openedAddresses` reads back.
  writeStandIn(folder, "opener", `echo "$1" >> "${folder}/opened"`);
  useStandIns(folder);
  // A folder among the user's settings, as the application's own is.
  vi.stubEnv("XDG_CONFIG_HOME", folder);
  // Lies inside the searched folder, so a cache put in the shared place would be found too and
  // betray itself by its path.
  vi.stubEnv("XDG_CACHE_HOME", join(folder, "common"));
  const opened = await openShell({ headless: true, folder, answer, page: { services: {} } });
  shell = opened.shell;
  opened.loadPage();
  // The tests share this one window and run in order: zoom, load count and messages carry over
  // from one to the next.
  await waitForPage();
});

afterAll(async () => {
  vi.unstubAllEnvs();
  await shell.window.destroy();
  rmSync(folder, { recursive: true, force: true, maxRetries: 5 });
});

test("its cache is its own, so that windows with other data can't cut off its files", async () => {
  const findCaches = () =>
    readdirSync(folder, { encoding: "utf8", recursive: true }).filter(
      (path) => basename(path) === "Cache_Data",
    );
  await vi.waitFor(() => expect(findCaches()).toHaveLength(1), 60_000);
  expect(findCaches()[0]).not.toMatch(/^common/);
});

test("addresses open outside, and the page stays", async () => {
  await click(20);
  // `void` leaves no result to hand back, which matters for a window object that has no JSON form.
  await shell.window.evaluate("void (location.href = 'https://example.com/script')");
  await shell.window.evaluate("void window.open('https://example.com/window')");
  await vi.waitFor(() => expect(openedAddresses()).toHaveLength(3), 60_000);
  // Sorted, because the opener runs as a separate process for each address and their lines may
  // land in any order.
  expect(openedAddresses().sort()).toEqual([
    "https://example.com/link",
    "https://example.com/script",
    "https://example.com/window",
  ]);

  await click(70);
  await shell.window.evaluate("void (location.href = 'file:///etc/passwd')");
  await expect(shell.openExternal("file:///etc/passwd")).rejects.toThrow("not opened");
  await vi.waitFor(async () => expect(await openPages()).toBe(1), 60_000);
  // Still the three from before: neither the click, the script nor the direct call got a file
  // address to the opener.
  expect(openedAddresses()).toHaveLength(3);
  expect(await shell.window.evaluate("[location.pathname, loads]")).toEqual(["/index.html", 1]);
});

test("zoom keys zoom by exact steps and tell the page", async () => {
  for (const key of ["=", "=", "=", "-", "0"]) await press(key);
  // Three steps up, one down, then the reset: 0+1+1+1-1 gives 3 and then 2, and "0" goes straight
  // to 0.
  const levels = [1, 2, 3, 2, 0];
  await vi.waitFor(async () => {
    const messages = await shell.window.evaluate("messages");
    expect(messages).toEqual(levels.map((data) => ({ name: "zoomLevel", data })));
  }, 60_000);
  await shell.window.setZoomLevel(2);
  // Two steps of 1.2 make 1.2 × 1.2 = 1.44, on a screen whose own ratio is 1.
  expect(await shell.window.evaluate("devicePixelRatio")).toBeCloseTo(1.44);
  await shell.window.setZoomLevel(0);
});

test("the browser's own keys do nothing", async () => {
  for (const key of ["r", "w", "n", "t"]) await press(key);
  await press("F5", 0);
  // A reload by "r" or F5 would have made this 2; the page count below covers the keys for closing
  // and opening.
  expect(await shell.window.evaluate("loads")).toBe(1);
  expect(await openPages()).toBe(1);
});

test("keyboards of other languages have the same keys", async () => {
  // Starts a fresh list that takes both kinds of entry: `true` for a key press whose default was
  // already prevented, and the host's messages.
  await shell.window.evaluate(`void (messages = [], addEventListener("keydown", (event) =>
    messages.push(event.defaultPrevented)))`);
  // W, R and T of a Russian one, and the key of the first tab in Czech.
  const keys = Object.entries({ ц: "W", к: "R", е: "T", "+": "1" });
  // The character is the foreign one but the key code is that of the Latin name, so "ц" comes with
  // 87, the code of "W".
  for (const [key, name] of keys) await press(key, controlModifier, name.charCodeAt(0));
  // In Switzerland the "+" is behind Shift.
  await press("+", controlModifier + 8, 49);
  const zoomed = { name: "zoomLevel", data: 1 };
  const readMessages = () => shell.window.evaluate("messages");
  await vi.waitFor(
    async () => expect(await readMessages()).toEqual([true, true, true, true, zoomed]),
    60_000,
  );
  await shell.window.setZoomLevel(0);
});

test("an image reaches the clipboard as PNG", async () => {
  await shell.window.copyImage("image.svg");
  const size = await shell.window.evaluate(`navigator.clipboard.read()
    .then(([item]) => item.getType("image/png"))
    .then(createImageBitmap)
    .then(({ width, height }) => [width, height])`);
  // The size of the SVG itself, so the picture was drawn at its natural size on its way to PNG.
  expect(size).toEqual([30, 10]);
});

test("a crashed page comes back", async () => {
  // Not awaited, since the page that should answer is gone; the empty catch keeps a rejection from
  // failing the run.
  shell.window.command("Page.crash").catch(() => {});
  // `waitFor` also retries when `evaluate` throws while there is no page. The session storage
  // outlives the crash, hence 2 rather than 1.
  await vi.waitFor(async () => expect(await shell.window.evaluate("loads")).toBe(2), 60_000);
});

test("the page may refuse to close", async () => {
  // 200 lies below both links, which end at 100, so this counts as a touch without opening
  // anything.
  await click(200); // A page that nobody has touched may not refuse.
  await shell.window.evaluate(`void (onbeforeunload = (event) => {
    event.preventDefault();
    messages = ["asked"];
  })`);
  await shell.window.close();
  await vi.waitUntil(() => shell.window.evaluate("messages[0] === 'asked'"), 60_000);
  // Still the page that came back after the crash: it was neither closed nor loaded anew.
  expect(await shell.window.evaluate("loads")).toBe(2);
  await shell.window.evaluate("void (onbeforeunload = null)");
  await shell.window.close();
  await shell.window.closed;
});

/** Its script runs before there is a link to press. */
async function waitForPage() {
  // A document can be complete before the test page has come, so the script's own global is asked
  // for as well.
  const isComplete = "!!globalThis.messages && document.readyState === 'complete'";
  await vi.waitUntil(() => shell.window.evaluate(isComplete), 60_000);
}

async function click(y: number) {
  for (const type of ["mousePressed", "mouseReleased"]) {
    const event = { type, x: 20, y, button: "left", clickCount: 1 };
    await shell.window.command("Input.dispatchMouseEvent", event);
  }
}

/**
 * The default code is that of the upper-case character, 82 for "r". F5 needs its own, as its first
 * letter would give 70.
 */
async function press(
  key: string,
  modifiers = controlModifier,
  windowsVirtualKeyCode = key === "F5" ? 116 : key.toUpperCase().charCodeAt(0),
) {
  for (const type of ["rawKeyDown", "keyUp"]) {
    const event = { type, key, modifiers, windowsVirtualKeyCode };
    await shell.window.command("Input.dispatchKeyEvent", event);
  }
}

function openedAddresses(): string[] {
  const file = join(folder, "opened");
  // There is no file before the first address. Trimming drops the last line break, which would
  // otherwise add an empty entry.
  return existsSync(file) ? readFileSync(file, "utf8").trim().split("\n") : [];
}

async function openPages(): Promise<number> {
  const { targetInfos } = await shell.window.command("Target.getTargets");
  // Workers and other targets are listed too, so only those of type "page" count.
  return (targetInfos as { type: string }[]).filter(({ type }) => type === "page").length;
}
