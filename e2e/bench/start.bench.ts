// From the start of the process to the caret in the last document, and where the time goes.
import { setTimeout as delay } from "node:timers/promises";
import { test } from "vitest";
import type { Application } from "../../main/application.ts";
import {
  type DocumentNode,
  type InitAnswer,
  storePaths,
} from "../../renderer/model/records/storeTypes.ts";
import { createUserFolder, request, startBuilt } from "../builtApplication.ts";

const starts = 5;

/** Runs in the page. All times are those of the system's clock. */
const readMarks = `(() => {
  const requests = performance.getEntriesByType("resource");
  const at = (time) => performance.timeOrigin + time;
  const data = requests.find(({ name }) => name.includes("/api/init2"));
  return {
    page: at(performance.getEntriesByType("navigation")[0].responseStart),
    workspace: at(data.startTime),
  };
})()`;

test("starting", async () => {
  const user = createUserFolder();
  const first = await startBuilt(); // Makes the store and the browser's profile.
  const { body } = await request(first, storePaths.init);
  const { id } = (body as InitAnswer).tree.documents[0] as DocumentNode;
  const stop = async (application: Application) => {
    // As if somebody had written in it; otherwise the next start leaves it closed.
    await request(application, storePaths.documentEditing(id), { method: "PUT" });
    await application.stop();
  };
  await stop(first);
  const times: number[][] = [];
  for (let run = 0; run < starts; run++) {
    const begin = Date.now();
    const application = await startBuilt();
    const { window } = application.shell;
    while (!(await window.evaluate("!!document.querySelector('math-type .text-cursor')"))) {
      await delay(5);
    }
    const caret = Date.now();
    const marks = (await window.evaluate(readMarks)) as Record<string, number>;
    const { page = 0, workspace = 0 } = marks;
    times.push([page - begin, workspace - page, caret - workspace, caret - begin]);
    await stop(application);
  }
  user.remove();
  const names = ["browser opens", "scripts and fonts", "workspace and document", "until the caret"];
  process.stdout.write(`\nStart, ms (median of ${starts})\n`);
  for (const [index, name] of names.entries()) {
    const sorted = times.map((run) => run[index] ?? 0).toSorted((a, b) => a - b);
    const median = sorted[Math.floor(starts / 2)] ?? 0;
    process.stdout.write(`${name.padEnd(28)}${median.toFixed(0).padStart(11)}\n`);
  }
});
