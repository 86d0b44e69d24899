import { join } from "node:path";
import { toFileName } from "../../renderer/model/environment/toFileName.ts";
import type { TreeNodeRef } from "../../renderer/model/records/storeTypes.ts";
import { keepPrivate } from "../keepPrivate.ts";
import { log } from "../log.ts";
import { writeArchive } from "./archiveWriter.ts";
import type { LocalDb } from "./localDb.ts";
import { treeStructureUtils } from "./treeStructureUtils.ts";

const longestName = 60;

/**
 * The program can't take single documents out of a backup, which is a copy of the whole store. What is
 * deleted goes into the backup folder first, as a file that gives the same again when it is imported.
 */
export async function keepDeletedDocuments(
  db: LocalDb,
  nodes: readonly TreeNodeRef[],
  backupFolder: string,
) {
  const tree = db.getTree();
  // A document that is chosen beside its directory would stand for all that the directory has.
  const chosen = treeStructureUtils.standardize(tree, nodes);
  const documentIds = chosen.flatMap(({ id, type }) => {
    if (type === "document") return id;
    const directory = treeStructureUtils.findDirectory(tree, id);
    return directory ? treeStructureUtils.getAllDocumentIds(directory) : [];
  });
  if (documentIds.length === 0) return;
  const time = new Date().toISOString().replace(/[:.]/g, "-");
  const name = findName(db, chosen) ?? `${documentIds.length} documents`;
  const fileName = toFileName(`deleted_${time}_${name.slice(0, longestName)}`);
  const path = join(backupFolder, `${fileName}.tolvane`);
  try {
    await writeArchive(db, chosen, path);
    keepPrivate(path);
  } catch (error) {
    // Perhaps the user makes space on a full disk, and was told that there is no way back.
    log.warn("Deleted without a copy: ", error);
  }
}

/** Of a node that is deleted alone. */
function findName(db: LocalDb, [node, ...others]: readonly TreeNodeRef[]): string | undefined {
  if (!node || others.length > 0) return undefined;
  const all = node.type === "document" ? db.getAllDocumentOverviews() : db.getAllDirectories();
  return all.find(({ id }) => id === node.id)?.name;
}
