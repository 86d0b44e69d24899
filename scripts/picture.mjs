// Takes the picture of the window that stands in the README, from what `npm run build` made.
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { setTimeout as delay } from "node:timers/promises";
import { pathToFileURL } from "node:url";
import { projectFolder } from "./setup.mjs";

/** @import { Application } from "../main/application.ts" */

const [width, height] = [1120, 840];

// A new user, whose window shows the welcome document.
const userFolder = mkdtempSync(join(tmpdir(), "picture-"));
process.env.XDG_CONFIG_HOME = userFolder;
const builtFile = pathToFileURL(join(projectFolder, "dist/main/index.js"));
const { startApplication } = await import(builtFile.href);
/** @type {Application} */
const application = await startApplication({ headless: true });
const { window } = application.shell;
try {
  const size = { width, height, deviceScaleFactor: 1, mobile: false };
  await window.command("Emulation.setDeviceMetricsOverride", size);
  while (!(await window.evaluate("!!document.querySelector('math-type')"))) {
    await delay(100);
  }
  // The editor's last passes, and the caret in its dark half.
  await delay(2000);
  const { data } = await window.command("Page.captureScreenshot", { format: "png" });
  mkdirSync(join(projectFolder, "docs"), { recursive: true });
  writeFileSync(join(projectFolder, "docs/window.png"), Buffer.from(String(data), "base64"));
} finally {
  await application.stop();
  rmSync(userFolder, { recursive: true, force: true, maxRetries: 10 });
}
