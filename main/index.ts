// What the user starts. Tests take both functions from here, too: from the built file.
import { spawn } from "node:child_process";
import { realpathSync } from "node:fs";
import { setTimeout as delay } from "node:timers/promises";
import { fileURLToPath } from "node:url";
import { type Application, startApplication } from "./application.ts";
import { log } from "./log.ts";
import { showErrorBox } from "./shell/dialogs.ts";
import { describeStartFailure } from "./startFailure.ts";

export { saveAndStop, startApplication };

const longestSave = 5000;

const startedFile = process.argv[1];
if (startedFile && realpathSync(startedFile) === fileURLToPath(import.meta.url)) {
  process.exit(await run());
}

async function run(): Promise<number> {
  try {
    const application = await startApplication();
    if (!application) {
      console.log("Tolvane Notebook is open already; its window comes to the front.");
      return 0;
    }
    // Without the host the window closes, and unsaved work with it: no fault is worth that.
    process.on("uncaughtException", (error) => log.error("Unexpected: ", error));
    // A log-out may send several: a second one must not end the first save.
    let isEnding = false;
    for (const signal of ["SIGINT", "SIGTERM", "SIGHUP"] as const) {
      process.on(signal, () => {
        if (!isEnding) void saveAndStop(application);
        isEnding = true;
      });
    }
    if ((await application.finished) === "relaunch") {
      const options = { detached: true, stdio: "ignore", windowsHide: true } as const;
      spawn(process.execPath, process.argv.slice(1), options).unref();
    }
    return 0;
  } catch (error) {
    await showErrorBox(
      "Error on launching the Tolvane Notebook!",
      describeStartFailure(error as Error),
    );
    return 1;
  }
}

/** A log-out leaves no time for questions, so everything that is written is saved first. */
async function saveAndStop({ shell, stop }: Application) {
  const saving = shell.window.evaluate("globalThis.mathapp?.saveAll()");
  await Promise.race([saving, delay(longestSave)]).catch(log.warn);
  await stop();
}
