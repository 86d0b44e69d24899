// Opens and creates the store's database file. A new one is made under another name and renamed
// when its schema and first documents are in it, so that a file of the right name is always a
// whole store: one that is not is damaged, and is never filled anew.
import { lstatSync, renameSync, rmSync } from "node:fs";
import { join } from "node:path";
import Database from "better-sqlite3";
import { type FileLock, lockFile } from "../fileLock.ts";
import { keepPrivate } from "../keepPrivate.ts";
import { log } from "../log.ts";

export const databaseFileName = "database.sqlite";

const busyTimeout = 2000;

export const newerStoreMessage =
  "These documents were last used with a newer version of Tolvane Notebook, which keeps them in another way. Please install that version";

const migrations = Object.entries(
  import.meta.glob<string>("../../migrations/*.sql", {
    query: "?raw",
    import: "default",
    eager: true,
  }),
)
  .map(([path, sql]) => ({ name: path.slice(path.lastIndexOf("/") + 1, -".sql".length), sql }))
  .sort((a, b) => (a.name < b.name ? -1 : 1));

/**
 * Two programs on one folder, perhaps on two computers, would replace each other's texts without a
 * word. Fails while another one has it.
 */
export function lockStore(folder: string): FileLock | undefined {
  let lock: FileLock | undefined;
  try {
    lock = lockFile(join(folder, "in-use.lock"));
  } catch (error) {
    // A folder that can't be written is only read.
    log.warn("The data folder isn't locked: ", error);
    return undefined;
  }
  if (!lock) throw new Error(`SQLITE_BUSY: another program is using the documents in ${folder}`);
  return lock;
}

export function openDatabaseFile(path: string): Database.Database {
  if (!databaseFileExists(path)) throw new Error(`SQLITE_CANTOPEN: the file ${path} is missing`);
  // SQLite gives its journals the same rights.
  keepPrivate(path);
  const database = new Database(path, { fileMustExist: true, timeout: busyTimeout });
  try {
    // The text of a deleted document is overwritten, not only forgotten.
    database.pragma("secure_delete = ON");
    applyMigrations(database);
    probe(database);
  } catch (error) {
    database.close();
    throw error;
  }
  return database;
}

/** Reads all of it: a store with a damaged page opens, and its copy would hold the same damage. */
export function checkDatabaseFile(path: string) {
  const database = openDatabaseFile(path);
  try {
    const problem = database.pragma("quick_check(1)", { simple: true });
    if (problem !== "ok") throw new Error(`SQLITE_CORRUPT: ${problem}`);
  } finally {
    database.close();
  }
}

/** Also true for a link whose target is gone, and fails where the folder can't be read. */
export function databaseFileExists(path: string): boolean {
  return lstatSync(path, { throwIfNoEntry: false }) !== undefined;
}

export function createDatabaseFile(path: string, seed: (database: Database.Database) => void) {
  const unfinished = `${path}.new`;
  removeDatabaseFile(unfinished);
  const database = new Database(unfinished);
  try {
    // Can't be chosen later: lets the file shrink after large deletions.
    database.pragma("auto_vacuum = INCREMENTAL");
    createSchema(database, seed);
  } finally {
    database.close();
  }
  renameSync(unfinished, path);
}

/** With what SQLite keeps beside it: an old journal would be played into a new file. */
export function removeDatabaseFile(path: string) {
  for (const suffix of ["", "-journal", "-wal", "-shm"]) rmSync(path + suffix, { force: true });
}

function createSchema(database: Database.Database, seed: (database: Database.Database) => void) {
  database.transaction(() => {
    database.exec("CREATE TABLE Migration (name TEXT PRIMARY KEY NOT NULL, date INTEGER NOT NULL)");
    applyMigrations(database);
    seed(database);
  })();
}

// Writes nothing when all are applied: the file may be read-only.
function applyMigrations(database: Database.Database) {
  const applied = database.prepare("SELECT name FROM Migration").pluck().all();
  if (!applied.every((name) => migrations.some((migration) => migration.name === name))) {
    throw new Error(newerStoreMessage);
  }
  const missing = migrations.filter((migration) => !applied.includes(migration.name));
  if (missing.length === 0) return;
  const record = database.prepare("INSERT INTO Migration (name, date) VALUES ($name, $date)");
  database.transaction(() => {
    for (const { name, sql } of missing) {
      database.exec(sql);
      record.run({ name, date: Date.now() });
    }
  })();
}

function probe(database: Database.Database) {
  database.prepare("SELECT id FROM Document LIMIT 1").get();
  if (!database.prepare("SELECT id FROM DocumentTree").get()) {
    throw new Error("SQLITE_CORRUPT: the database holds no document tree");
  }
}
