/*
 * Lets a second process save one document over and over, kills it in the middle of plain saving, a
 * backup or a move, and then reads the store back. The child's output is the record of what was
 * promised: the last count reported there must be in the store, and in the moved copy if there is
 * one. The parent closes its own store before the child opens the same folder.
 */
import { spawn } from "node:child_process";
import { once } from "node:events";
import { existsSync } from "node:fs";
import { join } from "node:path";
import { expect, it } from "vitest";
import type { DocumentRecord } from "../../renderer/model/records/storeTypes.ts";
import { LocalDb } from "./localDb.ts";
import { makeFolder, openTestStore } from "./testStore.ts";

const largeImage = Buffer.alloc(30_000_000, "image");

/** The copies that exist afterwards have to be whole, each with every save before the copy. */
it.each([
  ["saves", 40],
  ["backup", 40],
  ["backup", 700],
  ["move", 40],
  ["move", 700],
])(
  "keeps every reported save when it is killed in the middle of %s, after %d ms",
  async (work, delay) => {
    const folder = makeFolder();
    const dataFolder = join(folder, "data");
    const db = LocalDb.open(dataFolder, true);
    const id = db.addDocument({ name: "x", data: "{}" });
    if (work !== "saves") db.insertResourceFromInfo("large", null, "image", largeImage);
    await db.close();

    const child = spawn(process.execPath, [
      join(import.meta.dirname, "killedStore.mjs"),
      folder,
      work,
      id,
    ]);
    let output = "";
    for await (const chunk of child.stdout) {
      output += chunk;
      if (output.includes("begun") && !child.killed) setTimeout(() => child.kill("SIGKILL"), delay);
    }
    // The exit may have come before the output ended; waiting for that event then would never end.
    if (child.exitCode === null && child.signalCode === null) await once(child, "exit");
    expect(child.signalCode).toBe("SIGKILL");

    // The greedy start runs to the last complete report: "saved 1\nbegun\nsaved 2\nsav" gives 2.
    // Without a report it is NaN, which fails the next check.
    const lastSave = Number(/.*saved (\d+)\n/s.exec(output)?.[1]);
    expect(lastSave).toBeGreaterThan(0);
    const countIn = async (dataFolder: string) => {
      const { ask, service } = openTestStore(dataFolder, { mayCreateStore: false });
      const { data } = await ask<DocumentRecord>("get", `/api/documents/${id}`);
      await service.close();
      return JSON.parse(data).count;
    };
    // The store may be ahead by a save that was written but not yet reported.
    expect(await countIn(dataFolder)).toBeGreaterThanOrEqual(lastSave);
    const moved = join(folder, "moved");
    if (existsSync(join(moved, "database.sqlite"))) {
      expect(await countIn(moved)).toBeGreaterThanOrEqual(lastSave);
    }
    // A next copy isn't hindered by what this one left.
    const again = LocalDb.open(dataFolder, false);
    await again.backup(join(folder, "backups", "backup_2"));
    await again.close();
    expect(existsSync(join(moved, "unfinished-copy.sqlite"))).toBe(false);
  },
  60_000,
);
