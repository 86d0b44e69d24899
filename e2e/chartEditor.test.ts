// A chart is edited by the page in its frame, and comes back into the document.
import { afterAll, beforeAll, expect, test } from "vitest";
import type { Application } from "../main/application.ts";
import { createUserFolder, startBuilt, waitUntil } from "./builtApplication.ts";
import { pressKey, typeText } from "./keyboard.ts";
import { click, clickAt, sendMouse } from "./mouse.ts";

/**
 * Sets the environment that the application reads, so it has to run before the start below. Both
 * tests share this folder and one application.
 */
const user = createUserFolder();
let application: Application;

beforeAll(async () => {
  application = await startBuilt();
});

// The folder goes last, because the application may write to it until it has stopped.
afterAll(async () => {
  await application.stop();
  user.remove();
});

const evaluate = (script: string) => application.shell.window.evaluate(script);
const waitFor = (script: string) => waitUntil(application, script);

/**
 * A point in pixels from the top left corner, of the frame at first and of the whole window once
 * findInFrame returns it.
 */
interface Place {
  readonly x: number;
  readonly y: number;
}

/** The page's own scripts can't look into the frame. */
async function findInFrame(selector: string): Promise<Place> {
  const { window } = application.shell;
  // Takes the first child frame, so the chart editor has to be the first frame in the page when
  // this is called.
  const { frameTree } = (await window.command("Page.getFrameTree", {})) as {
    frameTree: { childFrames: readonly { frame: { id: string } }[] };
  };
  // An isolated world is a script context inside the frame that sees its elements, which the
  // evaluation below needs as its target.
  const { executionContextId: contextId } = (await window.command("Page.createIsolatedWorld", {
    frameId: frameTree.childFrames[0]?.frame.id,
  })) as { executionContextId: number };
  const expression = `(() => {
    const { x, y } = document.querySelector(${JSON.stringify(selector)}).getBoundingClientRect();
    return { x, y };
  })()`;
  const { result } = (await window.command("Runtime.evaluate", {
    expression,
    contextId,
    returnByValue: true,
  })) as { result: { value: Place } };
  const frame = (await evaluate(`(() => {
    const { x, y } = document.querySelector("iframe").getBoundingClientRect();
    return { x, y };
  })()`)) as Place;
  // The frame measures from its own corner, the mouse from the window's. A frame at 100, 80 with a
  // cell at 30, 50 gives 130, 130.
  return { x: frame.x + result.value.x, y: frame.y + result.value.y };
}

async function writeFirstCell(text: string) {
  const cell = await findInFrame(".sheet-row .sheet-cell");
  // The place found is the cell's corner, so the click goes ten pixels inside it.
  await clickAt(application, { x: cell.x + 10, y: cell.y + 10 });
  // The frame has a process of its own, and a key that comes too early stays in the page.
  await waitFor(`document.activeElement?.localName === "iframe"`);
  await typeText(application, text);
  await pressKey(application, "Enter", 0, "\r");
}

test("what is changed in the chart editor is in the document's chart", async () => {
  await waitFor(`!!document.querySelector(".insert-drawing-plot > button:not(.disabled)")`);
  await click(application, ".insert-drawing-plot > button");
  await sendMouse(
    application,
    "mousedown",
    `[...document.querySelectorAll(".insert-drawing-plot-palette button")]
      .find((button) => button.textContent === "Bar Plot")`,
  );

  // A new chart opens its settings.
  await waitFor(`!!document.querySelector(".chart-settings-dialog button.ok:enabled")`);
  // The formula shows that the sheet computes: the 200 expected below is ten times the 20 in B1.
  await writeFirstCell("=B1*10");
  await click(application, ".chart-settings-dialog button.ok");
  await waitFor(`!document.querySelector(".chart-settings-dialog")`);
  // In place of the name "Spring".
  const picture = `document.querySelector(".plotly-render-container > img").src`;
  // The picture is an SVG in an encoded address, so its text can be searched once decoded. Until
  // the picture exists the expression throws, which waitUntil takes as not yet.
  await waitFor(`decodeURIComponent(${picture}).includes(">200</text>")`);
  // Closing the dialog must update the chart in its place and not insert a second one.
  expect(await evaluate(`document.querySelectorAll(".plotly-render-container").length`)).toBe(1);
});

// Goes on with the chart that the test above has inserted, and can't run without it.
test("data that were typed into a chart survive a crash, their names in its legend", async () => {
  await click(application, "[title='Chart settings']");
  await waitFor(`!!document.querySelector(".chart-settings-dialog button.ok:enabled")`);
  await writeFirstCell("Year\tCats\tDogs");
  // An earlier copy may lack the last words.
  await waitFor(`backupDocStore.listUnsaved().then(async (ids) => {
    const id = ids.find((name) => name.startsWith("dialog/"));
    return !!id && (await backupDocStore.findUnsaved(id))?.data.includes("Dogs");
  })`);
  // Its answer never comes.
  application.shell.window.command("Page.crash").catch(() => {});
  // Comes from the page that is loaded after the crash; while there is none, the failing
  // evaluation merely prolongs the wait.
  await waitFor(`document.querySelector("[role=dialog]")?.innerText.includes("Use changed text")`);
  await click(application, "[role=dialog] button.ok");
  const picture = `document.querySelector(".plotly-render-container > img")?.src ?? ""`;
  await waitFor(`decodeURIComponent(${picture}).includes(">Dogs</text>")`);
});
