import { randomUUID } from "node:crypto";
import { existsSync, mkdirSync, renameSync, writeFileSync } from "node:fs";
import { mkdir, readFile } from "node:fs/promises";
import { dirname, join } from "node:path";
import { gunzipSync, gzipSync } from "node:zlib";
import type { Database, Statement } from "better-sqlite3";
import type { CollapsedToggle } from "../../renderer/model/records/storeTypes.ts";
import {
  createWelcomeDocument,
  welcomeDocumentName,
} from "../../renderer/model/records/welcomeDocument.ts";
import type { FileLock } from "../fileLock.ts";
import { RequestError } from "../protocolResponse.ts";
import {
  checkDatabaseFile,
  createDatabaseFile,
  databaseFileExists,
  databaseFileName,
  lockStore,
  openDatabaseFile,
  removeDatabaseFile,
} from "./databaseFile.ts";
import { findOldSnapshots, type SnapshotDate } from "./documentHistory.ts";
import { toStoreError } from "./storeError.ts";
import { readTree } from "./treeCompletion.ts";
import type { EditableTree } from "./treeStructureUtils.ts";

export interface DocumentOverview {
  readonly id: string;
  readonly name: string;
  readonly settings: string | null;
  readonly createdDate: number;
  readonly updatedDate: number;
}

export interface DocumentRow extends DocumentOverview {
  readonly data: string;
}

export interface SnapshotRow extends Pick<DocumentRow, "id" | "name" | "settings" | "data"> {
  readonly documentId: string;
}

export interface DirectoryRow {
  readonly id: string;
  readonly name: string;
  readonly collapsed: boolean;
}

export interface StoreIdentity {
  readonly id: string;
  /** When the tree was. */
  readonly changedAt: number;
}

export interface ResourceOverview {
  readonly id: string;
  /** The address or path that the image came from. */
  readonly originalLink: string | null;
  readonly createdDate: number | null;
  readonly updatedDate: number | null;
}

export const unusedImagesFolderName = "unusedResourcesBackups";
export const unfinishedCopyName = "unfinished-copy.sqlite";

const movedStoreKey = "movedStore";

// Requests are answered between the steps.
const backupPagesPerStep = 1000;
const pagesFreedAtOnce = 2000;

const changedElsewhereMessage =
  "This document was changed meanwhile, perhaps on another computer. If you save again, your text takes the place of that one, which stays in the history";

/**
 * The host's one connection to the store. SQLite answers at once, so statements that belong
 * together run in one `transaction` without anything in between.
 */
export class LocalDb {
  private readonly statements = new Map<string, Statement>();
  /** When the texts were stored that the page has, by document. A cloud folder brings others unasked. */
  private readonly shownDates = new Map<string, number>();
  private backups: Promise<unknown> = Promise.resolve();
  private isClosing = false;
  private database: Database;
  private readonly folder: string;
  private lock: FileLock | undefined;
  /** Set from the copy to another data folder until the exit: later writes would be lost. */
  isFrozen = false;
  /** Images that no document used any more lie here, under their ids. */
  readonly unusedImagesFolder: string;

  /** Opens the store of a folder; where there is none yet, a new one is made if that is allowed. */
  static open(folder: string, mayCreate: boolean): LocalDb {
    if (mayCreate) mkdirSync(folder, { recursive: true });
    const lock = lockStore(folder);
    try {
      const path = join(folder, databaseFileName);
      if (mayCreate && !databaseFileExists(path)) {
        createDatabaseFile(path, (database) =>
          insertInitData(database, new LocalDb(database, folder)),
        );
      }
      return new LocalDb(openDatabaseFile(path), folder, lock);
    } catch (error) {
      lock?.release();
      throw error;
    }
  }

  private constructor(database: Database, folder: string, lock?: FileLock) {
    this.database = database;
    this.folder = folder;
    this.lock = lock;
    this.unusedImagesFolder = join(folder, unusedImagesFolderName);
  }

  /** All of it is stored, or nothing. */
  transaction<T>(work: () => T): T {
    return this.database.transaction(work).immediate();
  }

  /**
   * For a file that was replaced, moved away or made read-only meanwhile: the old connection would
   * never write again. Fails, and keeps it, while the file can't be opened.
   */
  reopen() {
    const database = openDatabaseFile(join(this.folder, databaseFileName));
    try {
      // Gone with a disk that was away; another program may have the folder now.
      this.lock?.release();
      this.lock = lockStore(this.folder);
    } catch (error) {
      database.close();
      throw error;
    }
    this.database.close();
    this.database = database;
    this.statements.clear();
  }

  // Documents

  addDocument(document: {
    id?: string;
    name: string;
    data: string;
    settings?: string | null;
  }): string {
    const id = document.id ?? randomUUID();
    this.run(
      `INSERT INTO Document (id, name, data, settings, createdDate, updatedDate)
       VALUES ($id, $name, $data, $settings, $now, $now)`,
      { settings: null, ...document, id, now: Date.now() },
    );
    return id;
  }

  getDocument(id: string): DocumentRow | undefined {
    return this.get("SELECT * FROM Document WHERE id = $id", { id });
  }

  /** For the page, where somebody may write on in it. */
  showDocument(id: string): DocumentRow | undefined {
    const document = this.getDocument(id);
    if (document) this.shownDates.set(id, document.updatedDate);
    return document;
  }

  getAllDocumentIds(): { id: string }[] {
    return this.all("SELECT id FROM Document");
  }

  getDocumentIdsChangedSince(date: number): { id: string }[] {
    return this.all("SELECT id FROM Document WHERE updatedDate >= $date", { date });
  }

  getAllDocumentOverviews(): DocumentOverview[] {
    return this.all("SELECT id, name, settings, createdDate, updatedDate FROM Document");
  }

  getLastChange(): number {
    const row = this.get<{ date: number | null }>("SELECT max(updatedDate) AS date FROM Document");
    return row?.date ?? 0;
  }

  /**
   * Puts the text that it replaces into the document's history, packed: it grows with each save. Fails
   * once where that text is none that the page has seen.
   */
  updateDocumentContent(id: string, data: string) {
    const now = Date.now();
    this.transaction(() => {
      const replaced = this.getDocument(id);
      if (replaced && replaced.data !== data) {
        const shownDate = this.shownDates.get(id) ?? replaced.updatedDate;
        if (shownDate !== replaced.updatedDate) {
          this.shownDates.set(id, replaced.updatedDate);
          throw new RequestError(changedElsewhereMessage);
        }
        this.run(
          `INSERT INTO DocumentHistory (id, documentId, data, createdDate, updatedDate)
           VALUES ($snapshotId, $id, $packed, $now, $updatedDate)`,
          {
            snapshotId: randomUUID(),
            id,
            packed: gzipSync(replaced.data, { level: 1 }),
            now,
            updatedDate: replaced.updatedDate,
          },
        );
      }
      this.changeOne(
        "UPDATE Document SET data = $data, updatedDate = $now WHERE id = $id",
        { id, data, now },
        "The document is no longer in the store",
      );
    });
    this.shownDates.set(id, now);
  }

  renameDocument(id: string, name: string) {
    const now = Date.now();
    const isShown = this.getDocument(id)?.updatedDate === this.shownDates.get(id);
    this.changeOne(
      "UPDATE Document SET name = $name, updatedDate = $now WHERE id = $id",
      { id, name, now },
      "The document is no longer in the store",
    );
    if (isShown) this.shownDates.set(id, now);
  }

  deleteDocuments(ids: readonly string[]) {
    this.run("DELETE FROM Document WHERE id IN (SELECT value FROM json_each($ids))", {
      ids: JSON.stringify(ids),
    });
  }

  // The tree and its directories

  getTree(): EditableTree {
    // Its one row was seen when the store was opened.
    const { data } = this.get("SELECT data FROM DocumentTree") as { data: string };
    const idsOf = (rows: readonly { readonly id: string }[]) => rows.map(({ id }) => id);
    const directories = this.all<{ id: string }>("SELECT id FROM Directory");
    return readTree(data, idsOf(this.getAllDocumentIds()), idsOf(directories));
  }

  /** A backup that is put back is the same store; a copy in another folder, for another person, is not,
   * unless the user has moved the store there. */
  getIdentity(): StoreIdentity {
    const { id, changedAt } = this.get(
      "SELECT id, updatedDate AS changedAt FROM DocumentTree",
    ) as StoreIdentity;
    const [folder, movedId] = this.getSettings().get(movedStoreKey)?.split("\n") ?? [];
    const isMoved = movedId !== undefined && folder === this.folder;
    return { id: isMoved ? movedId : `${id} (${this.folder})`, changedAt };
  }

  /** In the copy that takes the place of a store. */
  takeIdentity({ id }: StoreIdentity) {
    this.updateSetting(movedStoreKey, `${this.folder}\n${id}`);
  }

  saveTree(tree: EditableTree) {
    this.run("UPDATE DocumentTree SET data = $data, updatedDate = $now", {
      data: JSON.stringify(tree),
      now: Date.now(),
    });
  }

  addDirectory(name: string): string {
    const id = randomUUID();
    this.run(
      `INSERT INTO Directory (id, name, createdDate, updatedDate)
       VALUES ($id, $name, $now, $now)`,
      { id, name, now: Date.now() },
    );
    return id;
  }

  getAllDirectories(): DirectoryRow[] {
    return this.all<{ id: string; name: string; collapsed: number }>(
      "SELECT id, name, collapsed FROM Directory",
    ).map((row) => ({ ...row, collapsed: row.collapsed === 1 }));
  }

  renameDirectory(id: string, name: string) {
    this.changeOne(
      "UPDATE Directory SET name = $name, updatedDate = $now WHERE id = $id",
      { id, name, now: Date.now() },
      "The directory is no longer in the store",
    );
  }

  setCollapsed(toggles: readonly CollapsedToggle[]) {
    this.transaction(() => {
      for (const { id, collapsed } of toggles) {
        this.run("UPDATE Directory SET collapsed = $collapsed WHERE id = $id", {
          id,
          collapsed: collapsed ? 1 : 0,
        });
      }
    });
  }

  deleteDirectories(ids: readonly string[]) {
    this.run("DELETE FROM Directory WHERE id IN (SELECT value FROM json_each($ids))", {
      ids: JSON.stringify(ids),
    });
  }

  // Document histories

  getDocumentHistories(documentId: string): SnapshotDate[] {
    return this.all(
      `SELECT id, documentId, updatedDate FROM DocumentHistory
       WHERE documentId = $documentId ORDER BY updatedDate DESC`,
      { documentId },
    );
  }

  /** An earlier version of a document, under the name that the document has now. */
  getSnapshot(id: string): SnapshotRow | undefined {
    const row = this.get<Omit<SnapshotRow, "data"> & { readonly data: string | Uint8Array }>(
      `SELECT DocumentHistory.id, documentId, name, settings, DocumentHistory.data
       FROM DocumentHistory JOIN Document ON Document.id = documentId
       WHERE DocumentHistory.id = $id`,
      { id },
    );
    if (!row) return undefined;
    // Older ones were stored as they were.
    const data = typeof row.data === "string" ? row.data : gunzipSync(row.data).toString();
    return { ...row, data };
  }

  removeOldDocumentHistories(now: number) {
    const snapshots = this.all<SnapshotDate>(
      "SELECT id, documentId, updatedDate FROM DocumentHistory ORDER BY updatedDate DESC",
    );
    this.run("DELETE FROM DocumentHistory WHERE id IN (SELECT value FROM json_each($ids))", {
      ids: JSON.stringify(findOldSnapshots(snapshots, now)),
    });
    this.database.pragma(`incremental_vacuum(${pagesFreedAtOnce})`);
  }

  // Settings

  getSettings(): Map<string, string> {
    const rows = this.all<{ key: string; value: string }>("SELECT key, value FROM UserSetting");
    return new Map(rows.map(({ key, value }) => [key, value]));
  }

  updateSetting(key: string, value: string) {
    this.run(
      `INSERT INTO UserSetting (id, key, value, createdDate, updatedDate)
       VALUES ($id, $key, $value, $now, $now)
       ON CONFLICT (key) DO UPDATE SET value = $value, updatedDate = $now`,
      { id: randomUUID(), key, value, now: Date.now() },
    );
  }

  // Stored images

  insertResourceFromInfo(id: string, originalLink: string | null, type: string, data: Uint8Array) {
    this.run(
      `INSERT INTO UserResource (id, originalLink, "type", data, createdDate, updatedDate)
       VALUES ($id, $originalLink, $type, $data, $now, $now)`,
      { id, originalLink, type, data, now: Date.now() },
    );
  }

  async insertResource(filePath: string, type: string): Promise<string> {
    const data = await readFile(filePath);
    const id = randomUUID();
    this.insertResourceFromInfo(id, filePath, type, data);
    return id;
  }

  insertResourceFromBase64(dataUrl: string, type: string): string {
    const comma = dataUrl.indexOf(",");
    if (!/^data:[^,]*;base64$/.test(dataUrl.slice(0, comma))) {
      throw new Error("The image has no data that can be stored");
    }
    const id = randomUUID();
    this.insertResourceFromInfo(id, null, type, Buffer.from(dataUrl.slice(comma + 1), "base64"));
    return id;
  }

  /**
   * Also finds an image that left the store while nothing used it: an older version of a document
   * or an undone deletion may show it again.
   */
  async getResourceData(id: string): Promise<Uint8Array | undefined> {
    const data = this.getStoredResource(id);
    if (data) return data;
    if (!isSafeResourceId(id)) return undefined;
    return readFile(join(this.unusedImagesFolder, id)).catch((error: NodeJS.ErrnoException) => {
      if (error.code === "ENOENT") return undefined;
      throw error;
    });
  }

  getStoredResource(id: string): Uint8Array | undefined {
    return this.get<{ data: Buffer }>("SELECT data FROM UserResource WHERE id = $id", { id })?.data;
  }

  getAllResourceOverviews(): ResourceOverview[] {
    return this.all("SELECT id, originalLink, createdDate, updatedDate FROM UserResource");
  }

  batchResourceDelete(ids: readonly string[]) {
    this.run("DELETE FROM UserResource WHERE id IN (SELECT value FROM json_each($ids))", {
      ids: JSON.stringify(ids),
    });
  }

  // The whole store

  /**
   * Writes a complete copy while the store stays in use. The path holds nothing until the copy is
   * complete; what a killed run left is cleared away by the next one.
   */
  backup(path: string): Promise<void> {
    const run = this.backups.then(async () => {
      const unfinished = join(dirname(path), unfinishedCopyName);
      await mkdir(dirname(path), { recursive: true });
      removeDatabaseFile(unfinished);
      try {
        await this.copyTo(unfinished);
        if (existsSync(path)) throw new Error(`There is a file already at ${path}`);
        renameSync(unfinished, path);
      } catch (error) {
        // On a full disk it would hold the space that the next save needs.
        removeDatabaseFile(unfinished);
        throw error;
      }
    });
    this.backups = run.catch(() => {});
    return run.catch((error) => {
      throw toStoreError(error);
    });
  }

  private async copyTo(path: string) {
    // Nobody else may read it while it grows.
    writeFileSync(path, "", { mode: 0o600 });
    await this.database.backup(path, {
      progress: () => {
        if (this.isClosing) throw new Error("The application was closed during the copy");
        return backupPagesPerStep;
      },
    });
    checkDatabaseFile(path);
  }

  /** Doesn't wait for a copy to end: the next start makes another one. */
  async close() {
    this.isClosing = true;
    await this.backups;
    this.database.close();
    this.lock?.release();
  }

  // Statements

  private run(sql: string, parameters: object) {
    if (this.isFrozen) {
      throw new Error("The data folder is being changed. Please save again after the restart");
    }
    return this.statement(sql).run(parameters);
  }

  private changeOne(sql: string, parameters: object, missing: string) {
    if (this.run(sql, parameters).changes === 0) throw new Error(missing);
  }

  private get<Row>(sql: string, parameters: object = {}): Row | undefined {
    return this.statement(sql).get(parameters) as Row | undefined;
  }

  private all<Row>(sql: string, parameters: object = {}): Row[] {
    return this.statement(sql).all(parameters) as Row[];
  }

  private statement(sql: string): Statement {
    let statement = this.statements.get(sql);
    if (!statement) {
      statement = this.database.prepare(sql);
      this.statements.set(sql, statement);
    }
    return statement;
  }
}

/** Ids become file names. */
export function isSafeResourceId(id: string): boolean {
  return /^\w[\w.-]{0,199}$/.test(id);
}

function insertInitData(database: Database, db: LocalDb) {
  const id = db.addDocument({
    name: welcomeDocumentName,
    data: JSON.stringify(createWelcomeDocument()),
  });
  const now = Date.now();
  database
    .prepare(
      `INSERT INTO DocumentTree (id, data, createdDate, updatedDate)
       VALUES ($id, $data, $now, $now)`,
    )
    .run({
      id: randomUUID(),
      data: JSON.stringify({ id: null, documentIds: [id], directories: [] }),
      now,
    });
  db.updateSetting("lastEditingDocumentId", id);
  // A new user has the theme of the system; a page without the setting is light.
  const complexObject = JSON.stringify({ uiTheme: "system" });
  db.updateSetting("generalSettings", JSON.stringify({ complexObject }));
}
