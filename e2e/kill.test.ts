/*
 * Kills a process in the middle of saving documents and checks that a new start still finds what
 * was saved. The child prints its phases and, for each answered save, an id and a version. A phase
 * word sets the timer for SIGKILL, and the pairs fill a map with the last version per document.
 * That map is then compared with what the restarted application returns. Both folders last for one
 * test, so its rounds share them.
 */
import { spawn } from "node:child_process";
import { mkdirSync, mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { createInterface } from "node:readline";
import { fileURLToPath } from "node:url";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { builtFile, createUserFolder, request, startBuilt } from "./builtApplication.ts";
import { useStandIns, writeStandIn } from "./standIns.ts";

let user: ReturnType<typeof createUserFolder>;
let desktop: string;
beforeEach(() => {
  user = createUserFolder();
  desktop = mkdtempSync(join(tmpdir(), "desktop-"));
  useStandIns(desktop);
});
afterEach(() => {
  user.remove();
  rmSync(desktop, { recursive: true });
  vi.unstubAllEnvs();
});

// What the application reported as saved has to be there after the next start. The version found
// may be the next one, when the kill came between the write and its answer.
test.each([
  { during: "saves", from: "saving", delays: [100, 130] },
  { during: "a move of the data folder", from: "moving", delays: [20, 60] },
  { during: "the restart after a move", from: "moved", delays: [0] },
])("killed during $during, it has lost nothing", async ({ during, from, delays }) => {
  for (const delay of delays) {
    const saved = await saveUntilKilled(from, delay, during !== "saves");
    // The child prints its first phase after three documents were saved once, so a smaller map
    // means that it ended too early.
    expect(saved.size).toBe(3);
    const application = await startBuilt();
    for (const [id, version] of saved) {
      const { body } = await request(application, `/api/documents/${id}`);
      const found = JSON.parse((body as { data: string }).data).version;
      // With 7 printed last, 7 and 8 pass; 9 can't be there, as the child sends it after printing
      // 8.
      expect([version, version + 1]).toContain(found);
    }
    await application.stop();
  }
});

/** The last version of each document that was reported as saved. */
async function saveUntilKilled(from: string, delay: number, isMoving: boolean) {
  const newFolder = join(desktop, String(delay));
  mkdirSync(newFolder);
  writeStandIn(desktop, "fileDialog", `echo "${newFolder}"`);
  const script = fileURLToPath(new URL("savingProcess.mjs", import.meta.url));
  const child = spawn(
    process.execPath,
    [script, builtFile.href, ...(isMoving ? [newFolder] : [])],
    { stdio: ["ignore", "pipe", "inherit"] },
  );
  const saved = new Map<string, number>();
  // Ends when the child's output closes, which the kill brings about.
  for await (const line of createInterface(child.stdout)) {
    if (line === from) setTimeout(() => child.kill("SIGKILL"), delay);
    const [id, version] = line.split(" ");
    // A phase line such as "moving" has no second word and is left out here.
    if (id && version) saved.set(id, Number(version));
  }
  return saved;
}
