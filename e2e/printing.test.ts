// A document goes to a PDF file through the whole application.
import { mkdirSync, readFileSync, rmSync } from "node:fs";
import { join } from "node:path";
import { afterAll, beforeAll, expect, test, vi } from "vitest";
import type { Application } from "../main/application.ts";
import { editorOf } from "../renderer/model/edit/editorFixture.ts";
import { storePaths } from "../renderer/model/records/storeTypes.ts";
import {
  createUserFolder,
  reloadPage,
  request,
  startBuilt,
  waitUntil,
} from "./builtApplication.ts";
import { pressControl } from "./keyboard.ts";
import { sendMouse } from "./mouse.ts";
import { useStandIns, writeStandIn } from "./standIns.ts";

const user = createUserFolder();
/**
 * A sibling of the user folder with a space in its name, so the chosen path is tried with one,
 * too.
 */
const files = `${user.path} files`;
let application: Application;

beforeAll(async () => {
  mkdirSync(files, { recursive: true });
  useStandIns(files);
  application = await startBuilt();
});

afterAll(async () => {
  await application.stop();
  vi.unstubAllEnvs();
  user.remove();
  rmSync(files, { recursive: true, force: true });
});

const evaluate = (script: string) => application.shell.window.evaluate(script);
const waitFor = (script: string) => waitUntil(application, script);

/** Answers in place of the system's file dialog. */
function chooseFile(name: string) {
  const path = join(files, name);
  // Written under the same program name each time, so the latest choice replaces the one before.
  writeStandIn(files, "fileDialog", `echo "${path}"`);
  return path;
}

/**
 * Waits for the overlay to come before it waits for it to go: right after the press it may not be
 * there yet, and its absence would pass for the end of the printing.
 */
async function saveAsPdf() {
  await pressControl(application, "p");
  await sendMouse(
    application,
    "click",
    `[...document.querySelectorAll("modal-footer button")]
      .find((button) => button.textContent === "Save as PDF")`,
  );
  await waitFor(`!!document.querySelector(".print-process-overlay")`);
  await waitFor(`!document.querySelector(".print-process-overlay")`);
}

test("the pages are saved as PDF, and a file that can't be written is no success", async () => {
  const created = await request(application, storePaths.newDocument, { body: { name: "Book" } });
  const { id } = created.body as { id: string };
  // At 41 lines a page, 100 lines give pages of 41, 41 and 18, hence the three expected below.
  const lines = Array.from({ length: 100 }, (_, index) => `Line ${index}`);
  await request(application, storePaths.documentContent(id), {
    method: "PUT",
    body: JSON.stringify({ ...editorOf(...lines), version: 2 }),
  });
  // The document was made by requests and not in the tree of the page, so the page is loaded again
  // to show it.
  await reloadPage(application);
  const row = `document.querySelector("[role=treeitem][id$='${id}']")`;
  await sendMouse(application, "dblclick", row);
  await waitFor(`document.querySelectorAll("line.root").length >= ${lines.length}`);

  const path = chooseFile("book.pdf");
  await saveAsPdf();
  // Latin-1 turns each byte into one character, so the binary parts of the file don't disturb the
  // search for text.
  const pdf = readFileSync(path, "latin1");
  // 864 pixels between the margins of a letter hold 41 lines of 21.
  expect(pdf.match(/\/Type \/Page\b/g)).toHaveLength(3);
  expect(pdf).toContain("/MediaBox [0 0 612 792]");
  expect(pdf).toContain("/Creator (Tolvane Notebook)");
  await sendMouse(application, "click", `document.querySelector("modal-footer button.cancel")`);

  // This folder isn't made, so writing the file has to fail.
  chooseFile("missing folder/book.pdf");
  await saveAsPdf();
  await waitFor(`!!document.querySelector(".message-box.error-effect")`);
  // After the success a dialog was left to be cancelled; after the error none may stay.
  expect(await evaluate(`!!document.querySelector("modal-dialog")`)).toBe(false);
});
