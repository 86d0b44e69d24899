// What typing and opening cost in long documents, as ratios to short ones of the same run.
import { setTimeout as delay } from "node:timers/promises";
import { expect, test, vi } from "vitest";
import type { Application } from "../../main/application.ts";
import { EditorContainerController } from "../../renderer/editor-input/editorContainerController.ts";
import {
  ContainerModel,
  type ContainerModelInput,
} from "../../renderer/editor-view/editor/ContainerModel.ts";
import type { KeyHandledResult } from "../../renderer/editor-view/types.ts";
import { storePaths } from "../../renderer/model/records/storeTypes.ts";
import type { CursorRoute } from "../../renderer/model/records/types.ts";
import { createUserFolder, request, startBuilt } from "../builtApplication.ts";
import { pressKey } from "../keyboard.ts";
import { createLongDocument, getTableLine } from "./longDocument.ts";

/**
 * The first size is the base of every printed ratio. Each size must be even, because half of it
 * serves as a line index.
 */
const [short, long, book] = [20, 2000, 10_000];
const sizes = [short, long, book];

test("editing in the window", async () => {
  const user = createUserFolder();
  // The page reads its tree of documents when it starts.
  const first = await startBuilt();
  // A map keeps the order of insertion, so openings and edits later follow the order of the
  // printed columns.
  const ids = new Map<number, string>();
  for (const count of sizes) ids.set(count, await storeDocument(first, count));
  await first.stop();
  const application = await startBuilt();
  try {
    // Has to precede the first reading of the metrics: with thread ticks the durations count the
    // time that the thread runs, and leave out the time that it is suspended.
    await application.shell.window.command("Performance.enable", { timeDomain: "threadTicks" });
    const openings = new Map<number, Opening>();
    const edits: Record<string, Edit>[] = [];
    for (const [count, id] of ids) {
      openings.set(count, await openDocument(application, id, count));
      // Relies on openDocument having left this document in the visible tab, where the selectors
      // look for its lines.
      edits.push(await measureEdits(application, count));
    }
    printEdits(edits);
    printOpenings(openings);
  } finally {
    await application.stop();
    user.remove();
  }
});

test("the model's part of an edit", () => {
  const controller = new EditorContainerController();
  // Gives the median time of one insertion in milliseconds. Each insertion starts from the model
  // and the cursor that the one before it returned, so the snapshot is always built from a changed
  // document, as in real typing.
  const measure = (lineCount: number, selected: CursorRoute) => {
    let state = { mainModel: createLongDocument(lineCount), mainSelected: selected };
    const type = () => {
      const snapshot = new ContainerModel({
        ...state,
        selectOnly: false,
        isOneLineOnly: false,
        isPlainTextOnly: false,
      } as ContainerModelInput);
      const { editorChangeInfo } = controller.insertText("x", snapshot) as KeyHandledResult;
      // A key that changes nothing would be quick, and would pass for a good result.
      if (!editorChangeInfo?.selected) throw new Error("Nothing was typed");
      state = { mainModel: editorChangeInfo.model, mainSelected: editorChangeInfo.selected };
    };
    const times = Array.from({ length: 3000 }, () => {
      const start = performance.now();
      type();
      return performance.now() - start;
    });
    // The first 1000 runs warm up the engine's compiled code; the median is that of the other
    // 2000.
    return median(times.slice(1000));
  };
  // The middle line is a plain sentence at all three sizes: 10, 1000 and 5000 leave 2, 0 and 0
  // when divided by 4, and a fraction needs 1.
  const textRoute = (count: number) => ({ lineIndex: count / 2, charIndex: 3 });
  // The outer part of the route names the table's line, the key its first cell, and the inner part
  // the place after the first letter in that cell.
  const cellRoute = (count: number): CursorRoute => ({
    lineIndex: getTableLine(count),
    charIndex: 0,
    key: "0_0",
    selected: { lineIndex: 0, charIndex: 1 },
  });
  const rows = { "typed letter": textRoute, "letter in a table": cellRoute };
  printSizes("Model alone, microseconds");
  for (const [name, routeOf] of Object.entries(rows)) {
    printRow(
      name,
      sizes.map((count) => 1000 * measure(count, routeOf(count))),
    );
  }
});

// Measuring

/** Milliseconds that the page's one thread computed: what else the machine does counts little. */
interface Work {
  readonly total: number;
  readonly script: number;
  readonly style: number;
  readonly layout: number;
  /**
   * Unlike the other fields this is time by the clock. Metrics leave it at zero, and openDocument
   * fills it in.
   */
  readonly elapsed: number;
}

interface Opening extends Work {
  /** Until somebody can read and write. */
  readonly usable: number;
  /** From a key to its letter on the page, while the rest of the lines comes. */
  readonly letters: readonly number[];
}

interface Edit {
  /** From the key event until the changed page is painted, without the wait for the next frame. */
  readonly paint: number;
  /**
   * Thread time for one key, averaged over the measured ones. It includes what the page does after
   * the paint.
   */
  readonly work: number;
}

async function storeDocument(application: Application, lineCount: number): Promise<string> {
  const created = await request(application, storePaths.newDocument, {
    body: { name: `${lineCount} lines` },
  });
  const { id } = created.body as { id: string };
  // The content goes as a finished string, which request passes on without encoding it a second
  // time.
  const stored = await request(application, storePaths.documentContent(id), {
    method: "PUT",
    body: JSON.stringify(createLongDocument(lineCount)),
  });
  expect(stored.status).toBe(200);
  return id;
}

/**
 * Tabs in the background stay in the page and are hidden by their inline style, so a plain class
 * selector could find the wrong document.
 */
const visibleTab = ".document-tab:not([style*=none])";

async function openDocument(
  application: Application,
  id: string,
  lineCount: number,
): Promise<Opening> {
  const { shell } = application;
  const node = `document.querySelector("[role=treeitem][id$='${id}']")`;
  await vi.waitUntil(() => shell.window.evaluate(`!!${node}`), 20_000);
  // Lets the work of the start, or of the document before, die down, so that it isn't counted as
  // part of this opening.
  await delay(1000);
  await shell.window.evaluate(`${recorder}; window.benchTimes.length = 0`);
  const before = await readMetrics(shell);
  // Builds a promise for the page that looks once a frame until the condition holds, then waits
  // for one more frame and a task after it, so that the change has been painted. While the tab
  // from before the double click is still visible it counts zero lines, or the old document would
  // satisfy the condition at once.
  const open = (isReached: string) => `new Promise((resolve) => {
    const look = () => {
      const tab = document.querySelector("${visibleTab}");
      const lines = tab === benchStart.tab ? 0 : tab?.querySelectorAll("line.root").length;
      if (!(${isReached})) requestAnimationFrame(look);
      else requestAnimationFrame(() => setTimeout(() => resolve(performance.now() - benchStart.time)));
    };
    look();
  })`;
  // The clock starts just before the double click. The short document has to show all of its 20
  // lines, the longer ones 40, and the caret must stand in the focused text area. The line count
  // is tested first, which also rules out a missing tab before its contents are read.
  const usable = await shell.window.evaluate(`window.benchStart = {
      tab: document.querySelector("${visibleTab}"),
      time: performance.now(),
    };
    ${node}.dispatchEvent(new MouseEvent("dblclick", { bubbles: true }));
    ${open(`lines >= ${Math.min(lineCount, 40)} && tab.contains(document.activeElement) &&
      document.activeElement.localName === "textarea" && tab.querySelector(".text-cursor")`)}`);
  // Not awaited here, because the keys below have to arrive while lines are still being added. Its
  // time counts from the same double click.
  const complete = shell.window.evaluate(open(`lines >= ${lineCount}`));
  for (let count = 0; count < 10; count++) {
    await pressKey(application, "e", 0, "e");
    await delay(30);
  }
  const elapsed = Number(await complete);
  // Gives work that follows the last line, and the last letters, time to end before both are read.
  await delay(1500);
  const letters = (await shell.window.evaluate("window.benchTimes")) as number[];
  const work = subtract(await readMetrics(shell), before);
  // The clock time has to come after the spread, since it replaces the zero from the metrics.
  return { ...work, elapsed, usable: Number(usable), letters };
}

async function measureEdits(
  application: Application,
  lineCount: number,
): Promise<Record<string, Edit>> {
  const lines = `document.querySelectorAll("${visibleTab} line.root")`;
  await clickInto(application, `${lines}[${lineCount / 2}].querySelector("block")`);
  const letter = await measureKeys(application, "e", "e");
  // Follows the letters on purpose: 20 and 30 of them were typed, so the same number of steps to
  // the left has text to pass through.
  const caret = await measureKeys(application, "ArrowLeft");
  const enter = await measureKeys(application, "Enter");
  // Enter has added lines by now, but from the middle line on. The table stands one line before it
  // and keeps its index.
  await clickInto(
    application,
    `${lines}[${getTableLine(lineCount)}].querySelector("editarea block")`,
  );
  const table = await measureKeys(application, "e", "e");
  return {
    "typed letter": letter,
    "caret key": caret,
    Enter: enter,
    "letter in a table": table,
  };
}

async function clickInto({ shell }: Application, element: string): Promise<void> {
  // What is far away isn't laid out exactly, and the browser scrolls to nothing there.
  for (let step = 0; step < 2; step++) {
    // Brings the element's top to the middle of the window: with a top at 5000 and a height of 800
    // it scrolls by 4600. The second round corrects what estimated heights made the first one
    // miss.
    await shell.window.evaluate(`document.querySelector("${visibleTab} .doc-scroll-container")
      .scrollBy(0, ${element}.getBoundingClientRect().top - innerHeight / 2)`);
    await delay(200);
  }
  await delay(300);
  // Read after the scrolling has settled, because the mouse events take coordinates of the window.
  const { x, y } = (await shell.window.evaluate(`(() => {
    const { left, top, height } = ${element}.getBoundingClientRect();
    return { x: left + 20, y: top + height / 2 };
  })()`)) as { x: number; y: number };
  for (const type of ["mousePressed", "mouseReleased"]) {
    const event = { type, x, y, button: "left", clickCount: 1 };
    await shell.window.command("Input.dispatchMouseEvent", event);
  }
  await delay(500);
}

/** Leaves out the time in which the page only waits for the screen's next frame. */
const recorder = `window.benchTimes ??= (() => {
  const times = [];
  const afterTask = (run) => {
    const { port1, port2 } = new MessageChannel();
    port1.onmessage = () => run(performance.now());
    port2.postMessage(0);
  };
  addEventListener("keydown", ({ timeStamp }) => {
    let handled;
    afterTask((now) => { handled = now; });
    requestAnimationFrame(() => {
      const frame = performance.now();
      afterTask((painted) => times.push(painted - frame + (handled ?? frame) - timeStamp));
    });
  }, { capture: true });
  return times;
})()`;

/**
 * Presses the key 20 times unmeasured and 30 times measured. The keys really edit the document, so
 * the order of calls decides what later ones find.
 */
async function measureKeys(application: Application, key: string, text?: string): Promise<Edit> {
  const { window } = application.shell;
  await window.evaluate(recorder);
  for (let warmUp = 0; warmUp < 20; warmUp++) await pressKey(application, key, 0, text);
  await delay(500);
  // Empties the array in place. The listener holds this very array, and a new one would stay
  // empty.
  await window.evaluate("window.benchTimes.length = 0");
  const before = await readMetrics(application.shell);
  const count = 30;
  for (let run = 0; run < count; run++) {
    await pressKey(application, key, 0, text);
    await delay(30);
  }
  // The last key's time is recorded after its frame, so reading at once could miss it.
  await delay(200);
  const work = subtract(await readMetrics(application.shell), before);
  const times = (await window.evaluate("window.benchTimes")) as number[];
  // The median keeps a single slow frame out of the result, while the work is a mean: 90 ms for 30
  // keys gives 3.
  return { paint: median(times), work: work.total / count };
}

async function readMetrics({ window }: Application["shell"]): Promise<Work> {
  const { metrics } = await window.command("Performance.getMetrics");
  // The browser reports seconds, and these become milliseconds. A metric that it doesn't list
  // counts as zero.
  const read = (name: string) =>
    1000 *
    ((metrics as { name: string; value: number }[]).find((m) => m.name === name)?.value ?? 0);
  return {
    total: read("TaskDuration"),
    script: read("ScriptDuration"),
    style: read("RecalcStyleDuration"),
    layout: read("LayoutDuration"),
    elapsed: 0,
  };
}

/**
 * The counters add up from the start of the measuring, so one reading says nothing without an
 * earlier one.
 */
function subtract(after: Work, before: Work): Work {
  return {
    total: after.total - before.total,
    script: after.script - before.script,
    style: after.style - before.style,
    layout: after.layout - before.layout,
    elapsed: after.elapsed - before.elapsed,
  };
}

/**
 * For an even count this is the upper of the two middle values: of 30 it takes the sixteenth.
 * Without values the result is NaN.
 */
const median = (values: readonly number[]): number =>
  values.toSorted((a, b) => a - b)[Math.floor(values.length / 2)] ?? Number.NaN;

// The tables

const print = (text: string): unknown => process.stdout.write(`${text}\n`);
/**
 * The base comes first: 4 and 6 give 1.50, so a higher number means that the longer document is
 * slower.
 */
const ratio = (a = 0, b = 0): string => (b / a).toFixed(2);
const row = (name: string, ...cells: readonly (number | string | undefined)[]): string =>
  name.padEnd(28) +
  cells
    .map((cell) => (typeof cell === "number" ? cell.toFixed(1) : `${cell}`).padStart(11))
    .join("");

function printSizes(title: string): void {
  // One ratio heading for each size after the first; another size needs another heading.
  print(`\n${row(title, ...sizes.map((count) => `${count} lines`), "ratio", "ratio")}`);
}

function printRow(name: string, [first, ...others]: readonly number[]): void {
  // The values 2, 3 and 4 become the cells 2.0, 3.0, 4.0, 1.50 and 2.00.
  print(row(name, first, ...others, ...others.map((other) => ratio(first, other))));
}

function printEdits(edits: readonly Record<string, Edit>[]): void {
  // Rows take their names and order from the first document, so each document must be measured
  // under the same names.
  const names = Object.keys(edits[0] ?? {});
  const values = (name: string, kind: keyof Edit) =>
    edits.map((edit) => edit[name]?.[kind] ?? Number.NaN);
  printSizes("Key to painted change, ms");
  for (const name of names) printRow(name, values(name, "paint"));
  printSizes("All work of a key, ms");
  for (const name of names) printRow(name, values(name, "work"));
}

function printOpenings(openings: ReadonlyMap<number, Opening>): void {
  print(`\n${row("Opening, ms", "usable", "all lines", "all work", "script", "style", "layout")}`);
  for (const [count, { elapsed, layout, script, style, total, usable }] of openings) {
    // The order of these cells has to match the heading above, as nothing else ties them together.
    print(row(`${count} lines`, usable, elapsed, total, script, style, layout));
  }
  print(`\n${row("Letters typed at once, ms", "median", "slowest")}`);
  for (const [count, { letters }] of openings) {
    print(row(`${count} lines`, median(letters), Math.max(...letters)));
  }
}
