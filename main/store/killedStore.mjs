// The process that the kill test ends: it saves without a pause, and copies the store meanwhile.
// Every save is reported only after the store has answered.
import { writeSync } from "node:fs";
import { join } from "node:path";
import { runnerImport } from "vite";

const [folder = "", work = "", documentId = ""] = process.argv.slice(2);

/** @type {{ module: typeof import("./localService.ts") }} */
const { module } = await runnerImport(join(import.meta.dirname, "localService.ts"), {
  configFile: false,
});
const service = module.startLocalService({
  dataFolder: join(folder, "data"),
  backupFolder: join(folder, "backups"),
  mayCreateStore: false,
  supportAddress: "",
  appLogFolder: "",
  serviceLogFolder: "",
  getLastBackupTime: () => undefined,
  setBackupTimeNow: () => {},
});

/** @param {number} count */
async function save(count) {
  const text = "x".repeat(50_000);
  const body = JSON.stringify({ id: "root", lines: [], count, text });
  const url = `/api/documents/${documentId}/content`;
  await service.send({ method: "put", url, body }).then(
    () => writeSync(1, `saved ${count}\n`),
    // A store that is being moved refuses to save.
    () => {},
  );
}

await save(1);
if (work === "backup") {
  const body = join(folder, "backups", "backup_1");
  void service.send({ method: "db-backup", body });
}
if (work === "move") void service.moveDataFolder(join(folder, "moved"));
writeSync(1, "begun\n");
for (let count = 2; ; count++) {
  await save(count);
  await new Promise(setImmediate);
}
