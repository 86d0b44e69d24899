// The built application from outside: what somebody sees who starts it.
import { execFile } from "node:child_process";
import { mkdirSync, readFileSync, writeFileSync } from "node:fs";
import { delimiter, join } from "node:path";
import { fileURLToPath } from "node:url";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import {
  type DocumentNode,
  type InitAnswer,
  storePaths,
} from "../renderer/model/records/storeTypes.ts";
import {
  builtFile,
  createUserFolder,
  request,
  startBuilt,
  waitForText,
  waitUntil,
} from "./builtApplication.ts";

let user: ReturnType<typeof createUserFolder>;
beforeEach(() => {
  user = createUserFolder();
});
afterEach(() => user.remove());

test("a new store holds the welcome document, and everything is there after a restart", async () => {
  const first = await startBuilt();
  const { window } = first.shell;
  await waitForText(first, "body", /Welcome Doc/);
  const { body } = await request(first, "/api/init2");
  expect(body).toMatchObject({ tree: { documents: [{ name: "Welcome Document" }] } });
  const { id } = (body as InitAnswer).tree.documents[0] as DocumentNode;
  // The new name and the dark theme go to the host by request. After the restart they can come
  // from nowhere but the disk.
  await request(first, `/api/documents/${id}/rename`, { method: "PUT", body: { name: "Mine" } });
  const complexObject = JSON.stringify({ uiTheme: "dark" });
  await request(first, storePaths.generalSettings, { method: "PUT", body: { complexObject } });

  // A second start finds the first.
  const second = await runHost();
  // The second process ends by itself with 0 and a message, while the first keeps running and is
  // closed below.
  expect(second).toMatchObject({ exitCode: 0, output: expect.stringContaining("open already") });

  await window.close();
  expect(await first.finished).toBe("quit");

  const again = await startBuilt();
  // The same id under the new name shows that the old store was opened, and not a fresh one filled
  // with a new welcome document.
  expect((await request(again, "/api/init2")).body).toMatchObject({
    tree: { documents: [{ id, name: "Mine" }] },
  });
  await waitUntil(again, "document.documentElement.dataset.uiTheme === 'dark'");
  await again.stop();
});

test("the page keeps its data in any folder, whatever the locale", async () => {
  vi.stubEnv("LC_ALL", "C");
  const { shell, stop } = await startBuilt();
  // Taken back right after the start, so that a failing expectation below can't leave the locale
  // to the next test.
  vi.unstubAllEnvs();
  // IndexedDB answers by events. The promise makes a value of them, and on failure the browser's
  // own message takes the place of "open", where the failed comparison shows it.
  const opening = `new Promise((resolve) => {
    const request = indexedDB.open("trial");
    request.onsuccess = () => resolve("open");
    request.onerror = () => resolve(request.error.message);
  })`;
  expect(await shell.window.evaluate(opening)).toBe("open");
  await stop();
});

test("a lost store is told, and no empty one takes its place", async () => {
  // The first start writes config.json. Its two folders are then pointed at a place that doesn't
  // exist, while the other settings stay as they were.
  await (await startBuilt()).stop();
  const config = join(user.path, "config.json");
  const disk = { "db-data-dir": "/nowhere/db-data", "backups-dir": "/nowhere/backups" };
  writeFileSync(config, JSON.stringify({ ...JSON.parse(readFileSync(config, "utf8")), ...disk }));
  const application = await startBuilt();
  const { status, body } = await request(application, "/api/init2");
  expect(status).toBe(422);
  expect(body).toMatchObject({ isCritical: true, message: expect.stringContaining("db-data") });
  // A request that needs no document is still answered, so the host itself is up.
  expect((await request(application, "/api/commands/about-info")).status).toBe(200);
  await application.stop();
});

test("without a browser it says what to install", async () => {
  const { exitCode, output } = await runHost({ TOLVANE_BROWSER: "/nowhere/browser" });
  expect(exitCode).toBe(1);
  expect(output).toContain("Please install Chromium");
  // Lines of a stack trace begin with four spaces and "at".
  expect(output).not.toContain("    at ");
});

test("a browser that ends at once makes way for the next one", async () => {
  const originalPath = process.env.PATH;
  mkdirSync(user.path);
  for (const name of ["chromium", "chromium-browser"]) {
    writeFileSync(join(user.path, name), "#!/bin/sh\nexit 1", { mode: 0o755 });
  }
  // The two failing scripts come first, and the original path stays behind them so that a working
  // browser can still be found.
  process.env.PATH = user.path + delimiter + originalPath;
  try {
    const application = await startBuilt();
    await waitForText(application, "math-type", /Welcome/);
    await application.stop();
  } finally {
    // Set by hand and not by `vi.stubEnv`, so it has to be put back here, also after a failure.
    process.env.PATH = originalPath;
  }
});

test("a place that can't be written is named, without a stack", async () => {
  // Nobody can make a folder below a plain file, not even root, whom missing permissions wouldn't
  // stop.
  writeFileSync(join(user.path, "../file"), "");
  const place = join(user.path, "../file/settings");
  const { exitCode, output } = await runHost({ XDG_CONFIG_HOME: place });
  expect(exitCode).toBe(1);
  expect(output).toContain(place);
  expect(output).not.toContain("    at ");
});

test("damaged settings stop the start, since they say where the documents lie", async () => {
  mkdirSync(user.path);
  // Cut off inside a string, so it can't be parsed as JSON.
  writeFileSync(join(user.path, "config.json"), '{"db-data-dir": "/else');
  const { exitCode, output } = await runHost();
  expect(exitCode).toBe(1);
  expect(output).toContain("config.json is damaged");
});

/**
 * Runs the built application as a process of its own. It resolves for a failed run as well, so
 * that a test can look at the exit code together with both outputs. The code is unknown by type
 * because a program that can't be started gives a string such as "ENOENT" instead of a number.
 */
function runHost(environment = {}): Promise<{ exitCode: unknown; output: string }> {
  // The caller's entries come last and win over the inherited ones and the empty displays.
  const env = { ...process.env, DISPLAY: "", WAYLAND_DISPLAY: "", ...environment };
  return new Promise((resolve) => {
    execFile(process.execPath, [fileURLToPath(builtFile)], { env }, (error, output, errors) =>
      resolve({ exitCode: error?.code ?? 0, output: output + errors }),
    );
  });
}
