/*
 * Runs the store's upkeep against real stores in test folders and checks what stays: images in
 * use, versions of documents, and the time of the last backup. The image and version tests fill a
 * store, age its rows or shift the clock, call the upkeep methods directly instead of waiting for
 * their intervals, and read the store again. The backup tests let BackupService fail on a damaged
 * file, then replace the writing by a mock and drive its timers with a fake clock.
 */
import { existsSync, readdirSync, readFileSync, writeFileSync } from "node:fs";
import { syncBuiltinESMExports } from "node:module";
import os from "node:os";
import { join } from "node:path";
import { afterEach, describe, expect, it, vi } from "vitest";
import { BackupService } from "./backupService.ts";
import { findOldSnapshots } from "./documentHistory.ts";
import { LocalDb } from "./localDb.ts";
import { MaintainService } from "./maintainService.ts";
import { makeFolder, openTestStore } from "./testStore.ts";

const day = 86_400_000;

describe("images that nothing uses", () => {
  async function openWithImages(ages: Record<string, number>) {
    const { folder, runSql, service } = openTestStore();
    await service.close();
    const db = LocalDb.open(folder, false);
    for (const [id, age] of Object.entries(ages)) {
      db.insertResourceFromInfo(id, null, "image", Buffer.from(id));
      // Both dates are set back because the later of the two decides an image's age.
      const date = Date.now() - age * day;
      runSql("UPDATE UserResource SET createdDate = $date, updatedDate = $date WHERE id = $id", {
        id,
        date,
      });
    }
    const storedIds = () => db.getAllResourceOverviews().map(({ id }) => id);
    return { db, folder, storedIds, maintainService: new MaintainService(db) };
  }

  it("leave the store after a week and are still found", async () => {
    // The limit is seven days: `young` stays at six though nothing uses it, and of the three aged
    // eight only `unused` has neither a document nor a setting that names it.
    const { db, folder, storedIds, maintainService } = await openWithImages({
      young: 6,
      unused: 8,
      shown: 8,
      template: 8,
    });
    db.addDocument({ name: "x", data: '{"url":"data-resources/shown"}' });
    db.updateSetting("mathTemplates", JSON.stringify({ url: "data-resources/template" }));
    await maintainService.removeUnusedResources();
    expect(storedIds().sort()).toEqual(["shown", "template", "young"]);
    expect(existsSync(join(folder, "unusedResourcesBackups", "unused"))).toBe(true);
    expect(await db.getResourceData("unused")).toEqual(Buffer.from("unused"));
  });

  it("stay when the user moves them to a document that was looked at before", async () => {
    const { db, storedIds, maintainService } = await openWithImages({ moved: 8 });
    db.addDocument({ id: "0 is read first", name: "a", data: "{}" });
    db.addDocument({ id: "z is read last", name: "b", data: '{"url":"data-resources/moved"}' });
    // Not awaited: the call runs until its first pause, when one document has been read. The two
    // updates below then move the image behind its back, so the pass finds no use of it, and only
    // the second look inside the deleting transaction keeps it.
    const run = maintainService.removeUnusedResources();
    db.updateDocumentContent("0 is read first", '{"url":"data-resources/moved"}');
    db.updateDocumentContent("z is read last", "{}");
    await run;
    expect(storedIds()).toEqual(["moved"]);
  });
});

it("thins out old versions: all of an hour and the newest 20, then one per ten minutes, day and month", () => {
  const now = 1000 * day;
  const minute = 60_000;
  const newest = Array.from({ length: 20 }, (_, index) => 90 + index / 100);
  const ages = [...newest, 125, 126, 127, 4000, 4010, 4020, 90_000, 90_010];
  // Both documents get the same ages, so the newest 20 must be counted for each document by
  // itself. Of 125, 126 and 127 minutes, for example, only the youngest stays.
  const snapshots = ["a", "b"].flatMap((documentId) =>
    ages.map((age) => ({ id: `${documentId}${age}`, documentId, updatedDate: now - age * minute })),
  );
  expect(findOldSnapshots(snapshots, now).filter((id) => id.startsWith("a"))).toEqual([
    "a126",
    "a127",
    "a4010",
    "a4020",
    "a90010",
  ]);
});

it("keeps old versions while the clock is wrong, and thins them out while time goes by", async () => {
  const db = LocalDb.open(makeFolder(), true);
  const id = db.addDocument({ name: "x", data: "0" });
  const save = (...texts: string[]) => {
    for (const text of texts) db.updateDocumentContent(id, text);
  };
  const countVersions = () => db.getDocumentHistories(id).length;
  save(...Array.from({ length: 30 }, (_, index) => `${index + 1}`));
  vi.useFakeTimers({ toFake: ["Date"], now: Date.now() + 365 * day });
  // Made before the next saves, so its last change still has the right date. Hardly any uptime is
  // added to that, so the 30 versions count as moments old although Date is a year ahead.
  const wrong = new MaintainService(db);
  save("a", "b");
  wrong.removeOldDocumentHistories();
  expect(countVersions()).toBe(32);
  vi.useRealTimers();
  // Even if the saves under the wrong clock put the last change a year ahead, the real clock is
  // the smaller value and wins.
  new MaintainService(db).removeOldDocumentHistories();
  expect(countVersions()).toBe(32);

  // The computer has slept for two days, in which other clocks stood still.
  const days = new MaintainService(db);
  vi.useFakeTimers({ toFake: ["Date"], now: Date.now() + 2 * day });
  vi.spyOn(os, "uptime").mockReturnValue(os.uptime() + (2 * day) / 1000);
  // The service imports `uptime` by name, and a spy on the `os` object reaches that import only
  // after this call. It is needed again after the restore, or the mocked uptime would stay.
  syncBuiltinESMExports();
  days.removeOldDocumentHistories();
  // At two days of age the newest 20 stay, and the other twelve, written within moments, shrink to
  // about one.
  expect(countVersions()).toBeLessThan(25);
  vi.restoreAllMocks();
  syncBuiltinESMExports();
  vi.useRealTimers();
  await db.close();
});

describe("backups", () => {
  afterEach(() => vi.useRealTimers());

  it("hold no damaged store, and say why", async () => {
    const { folder, service } = openTestStore();
    await service.close();
    const filler = LocalDb.open(folder, false);
    filler.addDocument({ name: "long", data: "x".repeat(100_000) });
    await filler.close();
    const path = join(folder, "database.sqlite");
    const file = readFileSync(path);
    // Each page of the text begins with the number of the next one.
    const page = Math.ceil(file.indexOf("x".repeat(4000)) / 4096) * 4096;
    // Rounding up gives the start of the page after the first match: one at 8196 leads to 12288.
    // The number written there names a page far beyond the end of the file.
    file.writeUInt32BE(0x7fffffff, page);
    writeFileSync(path, file);

    const db = LocalDb.open(folder, false);
    const backupFolder = makeFolder();
    const options = { backupFolder, getLastBackupTime: () => undefined, setBackupTimeNow: vi.fn() };
    const backups = new BackupService(options, (target) => db.backup(target));
    // The failure doesn't reject here; it is found in `lastAnalyzeInfo`.
    await backups.handleBackup();
    expect(backups.lastAnalyzeInfo).toMatchObject({
      backupFileCount: 0,
      failure: expect.stringContaining("SQLITE_CORRUPT"),
    });
    expect(options.setBackupTimeNow).not.toHaveBeenCalled();
    // Half a copy would only take space, which a full disk lacks.
    expect(readdirSync(backupFolder)).toEqual([]);
    await db.close();
  });

  it("are written a minute after the start, then once a day", async () => {
    vi.useFakeTimers();
    // Outlives the single services, as the time must over restarts.
    let lastTime: Date | undefined;
    const request = vi.fn(async (_path: string) => {});
    const options = {
      backupFolder: makeFolder(),
      getLastBackupTime: () => lastTime,
      setBackupTimeNow: () => {
        lastTime = new Date();
      },
    };
    const counts = async (...hours: number[]) => {
      const service = new BackupService(options, request);
      service.start();
      const result: number[] = [];
      for (const time of hours) {
        await vi.advanceTimersByTimeAsync(time * 3_600_000);
        result.push(request.mock.calls.length);
      }
      // Otherwise its timers would go on firing during the next run and add to the shared call
      // count.
      service.kill();
      return result;
    };
    // A computer that sleeps over night has few waking hours between two days.
    expect(await counts(0.01, 0.01, 15, 10)).toEqual([0, 1, 1, 2]);
    expect(await counts(1)).toEqual([2]);
    expect(request.mock.calls[0]?.[0]).toMatch(/backup_\d{4}-\d\d-\d\dT\d\d-\d\d-\d\d-\d{3}Z$/);

    request.mockRejectedValueOnce(new Error("disk full"));
    const timeBefore = lastTime;
    vi.setSystemTime(Date.now() + 2 * day);
    expect(await counts(1)).toEqual([3]);
    // Each success would store a new Date, so the same object proves that none was recorded; the
    // next start therefore tries again.
    expect(lastTime).toBe(timeBefore);
    expect(await counts(1)).toEqual([4]);
  });
});
