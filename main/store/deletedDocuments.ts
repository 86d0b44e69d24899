import { join } from "node:path";
import { toFileName } from "../../renderer/model/environment/toFileName.ts";
import type { TreeNodeRef } from "../../renderer/model/records/storeTypes.ts";
import { keepPrivate } from "../keepPrivate.ts";
import { log } from "../log.ts";
import { writeArchive } from "./archiveWriter.ts";
import type { BackupOptions } from "./backupService.ts";
import type { LocalDb } from "./localDb.ts";
import { treeStructureUtils } from "./treeStructureUtils.ts";

const longestName = 60;

/**
 * Nothing brings a deleted document back but a backup, and the last copy of the store lacks what was
 * written since. Such documents go into the backup folder first, as a file that can be imported.
 */
export async function keepYoungDocuments(
  db: LocalDb,
  nodes: readonly TreeNodeRef[],
  { backupFolder, getLastBackupTime }: BackupOptions,
) {
  const lastBackup = getLastBackupTime()?.getTime() ?? 0;
  const deleted = new Set(findDocumentIds(db, nodes));
  const young = db
    .getAllDocumentOverviews()
    .filter(({ id, updatedDate }) => deleted.has(id) && updatedDate > lastBackup);
  const [first] = young;
  if (!first) return;
  const time = new Date().toISOString().replace(/[:.]/g, "-");
  const name = young.length === 1 ? first.name : `${young.length} documents`;
  const fileName = toFileName(`deleted_${time}_${name.slice(0, longestName)}`);
  const path = join(backupFolder, `${fileName}.tolvane`);
  try {
    await writeArchive(
      db,
      young.map(({ id }) => ({ id, type: "document" })),
      path,
    );
    keepPrivate(path);
  } catch (error) {
    // Perhaps the user makes space on a full disk, and was told that there is no way back.
    log.warn("Deleted without a copy: ", error);
  }
}

function findDocumentIds(db: LocalDb, nodes: readonly TreeNodeRef[]): string[] {
  const tree = db.getTree();
  return nodes.flatMap(({ id, type }) => {
    if (type === "document") return id;
    const directory = treeStructureUtils.findDirectory(tree, id);
    return directory ? treeStructureUtils.getAllDocumentIds(directory) : [];
  });
}
