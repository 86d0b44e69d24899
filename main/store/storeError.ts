import Database from "better-sqlite3";

/** SQLite's messages don't name their code, by which a damaged or read-only file is told. */
export function toStoreError(error: unknown): Error {
  if (error instanceof Database.SqliteError) {
    return new Error(`${error.code}: ${error.message}`, { cause: error });
  }
  return error instanceof Error ? error : new Error(String(error));
}
