// Writing, saving and opening again, as somebody does it at the window.
import { copyFileSync, renameSync } from "node:fs";
import { join } from "node:path";
import Database from "better-sqlite3";
import { afterEach, beforeEach, expect, test } from "vitest";
import type { Application } from "../main/application.ts";
import { storePaths } from "../renderer/model/records/storeTypes.ts";
import {
  createUserFolder,
  request,
  startBuilt,
  stopAsSystem,
  waitForCaret,
  waitForText,
  waitUntil,
} from "./builtApplication.ts";
import { pressControl, typeText } from "./keyboard.ts";
import { click, drag, type Place, sendMouse } from "./mouse.ts";

let user: ReturnType<typeof createUserFolder>;
beforeEach(() => {
  user = createUserFolder();
});
afterEach(() => user.remove());

test("an evening: a directory, a document, text and mathematics, and on with it after a restart", async () => {
  const first = await startBuilt();
  await waitForText(first, "math-type", /Welcome/);
  await click(first, "[title='Create New Directory']");
  // The line break is pressed as Enter and confirms the name.
  await typeText(first, "Physics\n");
  await waitForText(first, "[role=treeitem][aria-selected=true]", /Physics/);
  await click(first, "[title='Create New Document']");
  await typeText(first, "Free fall\n");
  await waitForTitle(first, "Free fall");
  // Waits for the caret in an empty text, since keys sent earlier could still go to the document
  // that was open before.
  await waitForCaret(first, /^\s*$/);

  // "$" begins a formula and "^" a power that takes the 2 alone, as the "+" stands beside it.
  // Enter completes the fraction, "a" goes into its upper part, and Tab leads to the lower one for
  // "b".
  await typeText(first, "Way $x^2+\\frac\na\tb");
  await waitForText(first, ".save-button", /^Save$/);
  await pressControl(first, "s");
  await waitForText(first, ".save-button", /^Saved$/);
  const written = await readText(first, "math-type");
  const formula = lineOf(
    { text: "x" },
    { text: "\\power", elements: { powerValue: lineOf({ text: "2" }) } },
    { text: "+" },
    { text: "\\frac", elements: { value: lineOf({ text: "a" }), sub1: lineOf({ text: "b" }) } },
  );
  // More properties than these may be stored, but the lists have to match in length: one line with
  // two blocks, the text and the formula.
  expect(await readStored(first)).toMatchObject(
    lineOf({ text: "Way " }, { text: "\\inline-math", elements: { mathValue: formula } }),
  );
  // Nothing is unsaved, so nothing is asked.
  await first.shell.window.close();
  expect(await first.finished).toBe("quit");

  const second = await startBuilt();
  await waitForTitle(second, "Free fall");
  await waitForText(second, "math-type", /Way/);
  expect(await readText(second, "math-type")).toBe(written);
  await waitForText(second, "[role=treeitem][aria-selected=true]", /Free fall/);
  // A press beside the page keeps nobody from writing on, nor does a drag from there into the text.
  const places = `[".doc-scroll-container", "math-type line"].map((name) => {
    const { left, top, height } = document.querySelector(name).getBoundingClientRect();
    return { x: left + 4, y: top + height / 2 };
  })`;
  // The first point lies 4 pixels inside the left edge of the scrolling area, the second 4 pixels
  // inside the first line, both at half height.
  const [beside, inside] = (await second.shell.window.evaluate(places)) as [Place, Place];
  await drag(second, beside, inside);
  await waitForCaret(second, /Way/);
  // After the restart the caret is at the start of the text, so "Way " becomes "My Way ". The
  // empty object below stands for the formula, whose content was checked before.
  await typeText(second, "My ");
  await pressControl(second, "s");
  await waitForText(second, ".save-button", /^Saved$/);
  expect(await readStored(second)).toMatchObject({
    lines: [{ blocks: [{ text: "My Way " }, {}] }],
  });
  await second.stop();
});

test("a browser that is killed leaves the last save, and a copy of what could not be saved", async () => {
  const first = await startBuilt();
  await waitForCaret(first, /Welcome/);
  await typeText(first, "Saved. ");
  await pressControl(first, "s");
  await waitForText(first, ".save-button", /^Saved$/);
  const other = new Database(join(user.path, "db-data", "database.sqlite"));
  // Holds the lock of the SQLite file from a second connection, so the next save of the
  // application is refused.
  other.exec("BEGIN EXCLUSIVE");
  await typeText(first, "Refused. ");
  await pressControl(first, "s");
  await waitForText(first, "warning-error-region error", /./);
  // A browser that crashes may not answer the command, so its rejection is swallowed; `finished`
  // tells when it is over.
  first.shell.window.command("Browser.crash").catch(() => {});
  await first.finished;
  // Gives up the lock along with the open transaction, so that the next start can use the store.
  other.close();

  const second = await startBuilt();
  // The page shows the stored text without "Refused."; the unsaved one is found in the copies that
  // the page keeps.
  await waitForText(second, "math-type", /^Saved. Welcome/);
  const copies = await second.shell.window.evaluate(readCopies);
  expect(copies).toEqual([expect.stringContaining("Saved. Refused. Welcome")]);
  await second.stop();
});

test("however the program ends, what was written is stored or offered", async () => {
  const first = await startBuilt();
  await waitForCaret(first, /Welcome/);
  await typeText(first, "Logged out. ");
  // Nothing was saved by hand here. The next start has the text without a question, so this way of
  // ending stored it.
  await stopAsSystem(first);

  const second = await startBuilt();
  await waitForCaret(second, /^Logged out. Welcome/);
  await typeText(second, "Crashed. ");
  // The crash has to wait for the copy, or there would be nothing to offer at the next start.
  await waitUntil(second, `${readCopies}.then((copies) => /Crashed/.test(copies))`);
  second.shell.window.command("Browser.crash").catch(() => {});
  await second.finished;

  const third = await startBuilt();
  await waitForText(third, "confirm-dialog", /Welcome Document" was changed until/);
  // Accepts the copy. The text typed last stands first, because each start puts the caret at the
  // beginning.
  await click(third, "modal-footer .ok");
  await waitForText(third, "math-type", /^Crashed. Logged out. Welcome/);
  await pressControl(third, "s");
  await waitForText(third, ".save-button", /^Saved$/);
  await third.stop();
});

test("what is written in a dialog outlives a crash, unless it was cancelled", async () => {
  // Types a command with Enter and returns once the focus is inside the dialog, so that the keys
  // that follow go there and not to the text.
  const openDialog = async (application: Application, command: string) => {
    await waitForCaret(application, /Welcome/);
    await typeText(application, `${command}\n`);
    await waitUntil(application, "!!document.activeElement.closest('[role=dialog]')");
  };
  const save = async (application: Application) => {
    await pressControl(application, "s");
    await waitForText(application, ".save-button", /^Saved$/);
  };
  // Waits for the end of the application, so that the next start finds no running one.
  const crash = async ({ finished, shell }: Application) => {
    shell.window.command("Browser.crash").catch(() => {});
    await finished;
  };
  const first = await startBuilt();
  await openDialog(first, "\\footnote");
  // Cancel closes the dialog but leaves the footnote in the text; its number is pressed below to
  // edit it.
  await click(first, "modal-footer .cancel");
  await save(first);
  await click(first, ".footnote-number");
  await click(first, "[title='Edit footnote']");
  await waitUntil(first, "!!document.activeElement.closest('[role=dialog]')");
  await typeText(first, "Crashed");
  // The dialog is still open and unconfirmed, yet its text has to be in the copy before the crash.
  await waitUntil(first, `${readCopies}.then((copies) => /Crashed/.test(copies))`);
  await crash(first);

  const second = await startBuilt();
  await waitForText(second, "confirm-dialog", /Welcome Document" was changed until/);
  await click(second, "modal-footer .ok");
  await waitForText(second, ".doc-footnote-container", /Crashed/);
  await openDialog(second, "\\bibliography");
  await click(second, ".bib-commands button:last-child");
  await waitUntil(second, "document.activeElement.matches('.bib-source')");
  await typeText(second, "@book{key, title={Cancelled}}");
  // Two dialogs may lie over each other here, so the one with the source field is picked by its
  // content. The entry is confirmed in it, and the cancel below then drops it with the rest.
  await click(second, "modal-dialog:has(.bib-source) .ok");
  await waitUntil(second, `${readCopies}.then((copies) => /Cancelled/.test(copies))`);
  await click(second, "modal-footer .cancel");
  // Cancelling has to reach the copy too, otherwise the entry would be offered again after the
  // crash.
  await waitUntil(second, `${readCopies}.then((copies) => !/Cancelled/.test(copies))`);
  await save(second);
  await crash(second);

  const third = await startBuilt();
  // A question would have the focus.
  await waitForCaret(third, /Welcome/);
  // The pattern covers the whole container: one footnote with its number and "Crashed", and
  // nothing besides.
  await waitForText(third, ".doc-footnote-container", /^\s*1\s*Crashed\s*$/);
  await third.stop();
});

test("an older backup that is put back loses no newer document, and brings no deleted one", async () => {
  const first = await startBuilt();
  await waitForCaret(first, /Welcome/);
  const store = join(user.path, "db-data", "database.sqlite");
  // The backup is taken before the two documents are made, so it knows neither of them.
  copyFileSync(store, `${store}.old`);
  for (const name of ["Thesis", "Exam"]) {
    await click(first, "[title='Create New Document']");
    await typeText(first, `${name}\n`);
    await waitForTitle(first, name);
    await waitForCaret(first, /^\s*$/);
    await typeText(first, `All of the ${name}`);
    await pressControl(first, "s");
    await waitForText(first, ".save-button", /^Saved$/);
  }
  await click(first, "[role=treeitem][aria-selected=true] button");
  const entry =
    "[...document.querySelectorAll('[role=menuitem]')].find((e) => /Delete/.test(e.innerText))";
  // The menu opens after the press on the button, so its entry is awaited first.
  await waitUntil(first, `!!${entry}`);
  await sendMouse(first, "click", entry);
  await waitForText(first, "confirm-dialog", /Exam/);
  await click(first, "modal-footer .ok");
  // The copies have to forget the deleted document as well, since the next start compares them
  // with an older store.
  await waitUntil(first, `${readCopies}.then((copies) => !/Exam/.test(copies))`);
  await first.stop();
  // Done after the stop, so that the running application can't write to the store that is put
  // back.
  renameSync(`${store}.old`, store);

  const second = await startBuilt();
  // The end of the pattern matters: "Thesis" has to be the last name, so "Exam" can't follow it.
  await waitForText(second, "warning-error-region", /here again.*"Thesis"$/);
  await second.stop();
});

test("a log-out doesn't replace what another computer wrote: both texts are there afterwards", async () => {
  const first = await startBuilt();
  await waitForCaret(first, /Welcome/);
  // The file as a cloud folder brings it.
  const store = join(user.path, "db-data", "database.sqlite");
  copyFileSync(store, `${store}.office`);
  const office = new Database(`${store}.office`);
  // Changes the text and raises the date by one, so the row counts as a later version than the one
  // the page has loaded.
  office.exec(
    "UPDATE Document SET data = replace(data, 'Welcome', 'Office'), updatedDate = updatedDate + 1",
  );
  office.close();
  // Puts another file under the same name in one step, while the application is still running.
  renameSync(`${store}.office`, store);
  await typeText(first, "At home. ");
  await stopAsSystem(first);

  const second = await startBuilt();
  await waitForText(second, "confirm-dialog", /was changed until/);
  // The other computer's text is what the store holds, and it is shown behind the question. OK
  // then brings the text from home, which still begins with "Welcome" after the typed words.
  await waitForText(second, "math-type", /^Office/);
  await click(second, "modal-footer .ok");
  await waitForText(second, "math-type", /^At home. Welcome/);
  await second.stop();
});

test("a save that fails says so above the text, which stays until the store takes it", async () => {
  const application = await startBuilt();
  await waitForCaret(application, /Welcome/);
  const other = new Database(join(user.path, "db-data", "database.sqlite"));
  // The lock makes the save fail for as long as this transaction is open.
  other.exec("BEGIN EXCLUSIVE");
  await typeText(application, "Mine ");
  await pressControl(application, "s");
  await waitForText(application, "warning-error-region error", /./);
  expect(await readText(application, "math-type")).toContain("Mine Welcome");
  // The button offers saving again, so the refused text still counts as unsaved.
  await waitForText(application, ".save-button", /^Save$/);

  // The window asks before it takes unsaved work with it.
  await application.shell.window.close();
  await waitForText(application, "confirm-dialog", /Unsaved Document/);
  // Found by its label. "No" has to keep the window open, as the same page saves below.
  await sendMouse(
    application,
    "click",
    "[...document.querySelectorAll('modal-footer button')].find((b) => b.innerText === 'No')",
  );

  // Frees the lock, and the same text is saved without being typed again.
  other.exec("ROLLBACK");
  other.close();
  await pressControl(application, "s");
  await waitForText(application, ".save-button", /^Saved$/);
  // Null means that the error is gone from the page, not just empty.
  expect(await readText(application, "warning-error-region error")).toBeNull();
  await application.stop();
});

test("a duplicate has what was written since the last save", async () => {
  const application = await startBuilt();
  await waitForCaret(application, /Welcome/);
  // Deliberately not saved, so the copy can't get this word from an earlier save.
  await typeText(application, "Newest ");
  await click(application, "[role=treeitem][aria-selected=true] [title=More]");
  await sendMouse(
    application,
    "click",
    "[...document.querySelectorAll('[role=menuitem]')].find((e) => e.innerText.includes('Duplicate'))",
  );
  await typeText(application, "Copy\n");
  await waitForText(application, "[role=treeitem][aria-selected=true]", /Copy/);
  // The duplicate is selected but not yet open; the press and Enter open it, and the title shows
  // when that is done.
  await click(application, "[role=treeitem][aria-selected=true]");
  await typeText(application, "\n");
  await waitForTitle(application, "Copy");
  await waitForText(application, "math-type", /^Newest Welcome/);
  await application.stop();
});

test("a drawing that is inserted below the window comes into view", async () => {
  const application = await startBuilt();
  await waitForCaret(application, /Welcome/);
  await pressControl(application, "a");
  // Sixty line breaks in place of the whole text push the caret beyond the first window height.
  await typeText(application, "\n".repeat(60));
  // The page is on its way back to the caret when the drawing appears.
  const run = (script: string) => application.shell.window.evaluate(script);
  // Scrolls up by 100 pixels, so the view is no longer where the typing left it.
  await run("document.querySelector('.doc-scroll-container').scrollBy(0, -100)");
  await click(application, ".insert-drawing-plot > button");
  await sendMouse(
    application,
    "mousedown",
    `[...document.querySelectorAll(".insert-drawing-plot-palette button")]
      .find((button) => button.textContent === "Drawing Area")`,
  );
  await waitUntil(application, "!!document.querySelector('math-diagram')");
  // Leaves time for the scrolling to end before the place is measured.
  await run("new Promise((done) => setTimeout(done, 600))");
  const place =
    "document.querySelector('math-diagram').getBoundingClientRect().bottom / innerHeight";
  // A share of the window's height: at 1 the lower edge of the drawing touches the bottom of the
  // window.
  expect(await run(place)).toBeLessThanOrEqual(1);
  await application.stop();
});

/** The texts that the page keeps of each document, also with what is written in an open dialog. */
const readCopies = `new Promise((resolve, reject) => {
  const opening = indexedDB.open("BkDocs");
  opening.onerror = reject;
  opening.onsuccess = () => {
    const reading = opening.result.transaction("docs").objectStore("docs").getAll();
    reading.onsuccess = () => resolve(reading.result.flatMap(({ data }) => data ?? []));
  };
})`;

/**
 * The document arrives as a JSON text inside the JSON answer, which is why `readStored` parses
 * once more.
 */
interface ActiveDocument {
  readonly documentResponse: { readonly data: string };
}

/** The document that is open, as the store has it. */
async function readStored(application: Application): Promise<unknown> {
  const { body } = await request(application, storePaths.activeDocument);
  return JSON.parse((body as ActiveDocument).documentResponse.data);
}

/**
 * Builds one line of blocks in the stored form. The parts of a formula have the same form, so
 * calls are nested: the upper part of a fraction is again a list of lines.
 */
const lineOf = (...blocks: readonly object[]) => ({ lines: [{ blocks }] });

/**
 * The title is quoted as JSON, so that quotation marks in it can't break the script.
 */
const waitForTitle = (application: Application, title: string) =>
  waitUntil(application, `document.title === ${JSON.stringify(title)}`);

/**
 * Gives null where no element fits, which keeps a missing element apart from one with empty text.
 */
const readText = async ({ shell }: Application, selector: string) =>
  shell.window.evaluate(`document.querySelector(${JSON.stringify(selector)})?.innerText ?? null`);
