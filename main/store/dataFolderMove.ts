import { cp } from "node:fs/promises";
import { join, resolve } from "node:path";
import { log } from "../log.ts";
import { RequestError } from "../protocolResponse.ts";
import {
  checkDatabaseFile,
  databaseFileExists,
  databaseFileName,
  lockStore,
} from "./databaseFile.ts";
import { LocalDb, unusedImagesFolderName } from "./localDb.ts";
import { toRequestError, toStoreError } from "./storeError.ts";

/**
 * Makes another folder hold the store: one that is there already is taken if it is sound, else the
 * open one is copied. The old files stay. Writes are refused from the start on, because what came
 * after the copy would be missing in it; after a failure, which says what to do, they are taken again.
 */
export async function moveDataFolder(db: LocalDb, currentFolder: string, newFolder: string) {
  if (resolve(currentFolder) === resolve(newFolder)) return;
  const path = join(newFolder, databaseFileName);
  db.noteMoveTo(newFolder);
  db.isFrozen = true;
  try {
    if (databaseFileExists(path)) {
      lockStore(newFolder)?.release();
      checkDatabase(path);
    } else {
      log.info("request moving file using backup");
      await copyUnusedImages(db.unusedImagesFolder, join(newFolder, unusedImagesFolderName));
      await db.backup(path);
      const moved = LocalDb.open(newFolder, false);
      moved.takeIdentity(db.getIdentity());
      await moved.close();
    }
    log.info("Moving successfully");
  } catch (error) {
    db.isFrozen = false;
    log.error("Error on Moving data", error);
    throw toRequestError(error);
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
