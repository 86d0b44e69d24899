import Database from "better-sqlite3";
import { diskFullMessage, RequestError } from "../protocolResponse.ts";

/** What the user can do about it, by the code of the failure. The page adds what is safe. */
const storeFailures: readonly (readonly [code: RegExp, message: string])[] = [
  [
    /SQLITE_READONLY/,
    [
      "Error: Document database (SQLite Database) is in readonly mode. You many need to check your database file permission",
      "or database file is read by other applications (for example is in sync to cloud storage).",
      "Please fix this problem and try again",
    ].join(`\n${" ".repeat(28)}`),
  ],
  [/SQLITE_FULL|ENOSPC/, diskFullMessage],
  [
    /SQLITE_(BUSY|LOCKED)/,
    "Another program is using your documents. Please close it and try again",
  ],
  [
    /SQLITE_(CANTOPEN|IOERR)/,
    "The folder of your documents can't be reached. Please check that its disk is connected and try again",
  ],
  [
    /SQLITE_(CORRUPT|NOTADB)/,
    [
      "A part of the store is damaged and can't be read. The documents that still open are safe.",
      "Please save them as Tolvane files first. Then close the app and use an older copy of the store, from the backup folder",
    ].join("\n"),
  ],
];

/** SQLite's messages don't name their code, by which a damaged or read-only file is told. */
export function toStoreError(error: unknown): Error {
  if (error instanceof Database.SqliteError) {
    return new Error(`${error.code}: ${error.message}`, { cause: error });
  }
  return error instanceof Error ? error : new Error(String(error));
}

/** The failure in words for the user. */
export function toRequestError(thrown: unknown): RequestError {
  const error = toStoreError(thrown);
  if (error instanceof RequestError) return error;
  const known = storeFailures.find(([code]) => code.test(error.message));
  return new RequestError(known?.[1] ?? String(error));
}
