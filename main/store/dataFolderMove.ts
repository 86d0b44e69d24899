import { cp } from "node:fs/promises";
import { join, resolve } from "node:path";
import { log } from "../log.ts";
import { RequestError } from "../protocolResponse.ts";
import {
  checkDatabaseFile,
  databaseFileExists,
  databaseFileName,
  lockStore,
  removeDatabaseFile,
} from "./databaseFile.ts";
import { LocalDb, unfinishedCopyName, unusedImagesFolderName } from "./localDb.ts";
import { toRequestError, toStoreError } from "./storeError.ts";

const moveTargetKey = "moveTarget";

/**
 * Makes another folder hold the store: one that is there already is taken if it is sound, else the
 * open one is copied. The old files stay. Writes are refused from the start on, because what came
 * after the copy would be missing in it; after a failure, which says what to do, they are taken again.
 */
export async function moveDataFolder(db: LocalDb, currentFolder: string, newFolder: string) {
  if (resolve(currentFolder) === resolve(newFolder)) return;
  const path = join(newFolder, databaseFileName);
  noteMoveTo(db, newFolder);
  db.isFrozen = true;
  try {
    if (databaseFileExists(path)) {
      lockStore(newFolder)?.release();
      checkDatabase(path);
    } else {
      log.info("request moving file using backup");
      await copyUnusedImages(db.unusedImagesFolder, join(newFolder, unusedImagesFolderName));
      await db.backup(path);
      await keepIdentity(db, newFolder);
    }
    log.info("Moving successfully");
  } catch (error) {
    db.isFrozen = false;
    log.error("Error on Moving data", error);
    throw toRequestError(error);
  }
}

/** What a move that was cut off has left: half a copy of all documents. */
export function clearUnfinishedMove(db: LocalDb) {
  const folder = db.getSettings().get(moveTargetKey);
  if (!folder) return;
  try {
    removeDatabaseFile(join(folder, unfinishedCopyName));
  } catch (error) {
    log.warn("Half a copy of the documents may be left: ", error);
  }
  noteMoveTo(db, "");
}

function noteMoveTo(db: LocalDb, folder: string) {
  try {
    db.updateSetting(moveTargetKey, folder);
  } catch (error) {
    // A store that can only be read can be moved all the same.
    log.warn("The move isn't noted: ", error);
  }
}

/** What the page still has of the store's texts belongs to the copy from now on. */
async function keepIdentity(db: LocalDb, newFolder: string) {
  try {
    const moved = LocalDb.open(newFolder, false);
    moved.takeIdentity(db.getIdentity());
    await moved.close();
  } catch (error) {
    // The copy is whole all the same.
    log.warn("The copy counts as another store: ", error);
  }
}

function checkDatabase(path: string) {
  try {
    checkDatabaseFile(path);
  } catch (cause) {
    throw new RequestError(
      `The file ${path} can not be used as the store (${toStoreError(cause).message}). ` +
        "Please choose another folder, or move that file away",
    );
  }
}

async function copyUnusedImages(from: string, to: string) {
  await cp(from, to, { recursive: true }).catch((error: NodeJS.ErrnoException) => {
    if (error.code !== "ENOENT") throw error;
  });
}
