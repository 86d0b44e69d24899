import { logService } from "../model/environment/logService.ts";

interface BackupRecord {
  readonly id: string;
  readonly data: string;
  /** As the page's locale writes it. */
  readonly updatedAt: string;
  /** The same in milliseconds since 1970; none once the user has given the text up. */
  readonly writtenAt?: number | undefined;
  /** Until the store has answered that it holds this text, or the user has given it up. */
  readonly isUnsaved?: boolean | undefined;
}

const storeName = "docs";

/** Which document a copy is of, so that it is one again when the store has lost it. */
export interface CopiedDocument {
  readonly documentId: string;
  readonly name: string;
  readonly storeId: string;
  readonly writtenAt: number;
}

type DocumentOrigin = Pick<CopiedDocument, "name" | "storeId">;

/** Begins the key of an empty record beside each copy that is unsaved: the copies themselves are long,
 * and there is one of every document. No id has a slash. */
const mark = "unsaved/";
/** The same for the `CopiedDocument` beside each copy. */
const label = "document/";
/** Begins the id of a copy that also holds what is written in an open dialog. */
const withDialog = "dialog/";

/** Nothing for what isn't the user's own. */
let findOrigin: (id: string) => DocumentOrigin | undefined = () => undefined;

/**
 * A copy of the newest text of every document, kept in the page's database while somebody writes and
 * before a save is sent. What the store never got is offered when the document opens again. No
 * failure of it reaches a save.
 */
export const backupDocStore = {
  async save(id: string, data: string): Promise<void> {
    const now = new Date();
    const updatedAt = now.toLocaleString();
    const writtenAt = now.getTime();
    const record: BackupRecord = { id, data, updatedAt, writtenAt, isUnsaved: true };
    const documentId = id.startsWith(withDialog) ? id.slice(withDialog.length) : id;
    await run((store) => {
      store.put({ id: mark + id });
      const origin = findOrigin(documentId);
      if (origin) store.put({ ...origin, id: label + documentId, documentId, writtenAt });
      return store.put(record);
    }, `bk put successfully: ${id}`);
  },

  saveWithDialog: (id: string, data: string): Promise<void> =>
    backupDocStore.save(withDialog + id, data),
  removeWithDialog: (id: string): Promise<void> => backupDocStore.remove([withDialog + id]),

  /** The program ended while a dialog was open: what it held is the newest text. */
  async takeOverDialogs(): Promise<void> {
    await run((store) => {
      const reading: IDBRequest<BackupRecord[]> = store.getAll(keysWith(withDialog));
      reading.onsuccess = () => {
        for (const record of reading.result) {
          const id = record.id.slice(withDialog.length);
          store.put({ ...record, id });
          store.put({ id: mark + id });
          store.delete(record.id);
          store.delete(mark + record.id);
        }
      };
      return reading;
    });
  },

  /** The workspace knows it. */
  setOrigins(find: typeof findOrigin) {
    findOrigin = find;
  },

  async listDocuments(storeId: string): Promise<readonly CopiedDocument[]> {
    const copies = await run<CopiedDocument[]>((store) => store.getAll(keysWith(label)));
    return copies?.filter((copy) => isOfStore(copy, storeId)) ?? [];
  },

  /** Nobody who deletes a document expects its text to stay. */
  async remove(ids: readonly string[]): Promise<void> {
    if (ids.length === 0) return;
    await run((store) => {
      const keys = ids.flatMap((id) => [id, mark + id, label + id]);
      return keys.map((key) => store.delete(key))[0] as IDBRequest<undefined>;
    });
  },

  async listUnsaved(): Promise<readonly string[]> {
    const keys = await run((store) => store.getAllKeys(keysWith(mark)));
    return keys?.map((key) => String(key).slice(mark.length)) ?? [];
  },

  /** Nothing when the store has the newest text. It had it once, but has an older one again, where
   * somebody put back a backup of it. What was written in another copy of the store, perhaps another
   * person's, stays out of this one. */
  async findUnsaved(id: string, storedAt = Number.POSITIVE_INFINITY, storeId?: string) {
    const record = await run<BackupRecord | undefined>((store) => store.get(id));
    if (!record?.isUnsaved && (record?.writtenAt ?? 0) <= storedAt) return undefined;
    const origin = await run<CopiedDocument | undefined>((store) => store.get(label + id));
    return !storeId || !origin || isOfStore(origin, storeId) ? record : undefined;
  },

  /** The copy needn't be offered any more. Where texts are given, only if it is one of them: a newer one
   * may have come. */
  async settle(id: string, ...texts: readonly string[]): Promise<void> {
    await run((store) => {
      const reading: IDBRequest<BackupRecord | undefined> = store.get(id);
      // In the same transaction, or it could put back a text that was replaced meanwhile.
      reading.onsuccess = () => {
        const { result } = reading;
        const isGivenUp = texts.length === 0;
        if (!result || !(isGivenUp || texts.includes(result.data))) return;
        const writtenAt = isGivenUp ? undefined : result.writtenAt;
        store.put({ ...result, writtenAt, isUnsaved: false });
        store.delete(mark + id);
      };
      return reading;
    });
  },

  async clearAll(): Promise<void> {
    await run((store) => store.clear(), "bk Clear ALL");
  },

  async dataOf(id: string): Promise<void> {
    console.log(JSON.stringify(await run((store) => store.get(id))));
  },

  async listDocOverviews(): Promise<void> {
    const records = await run<BackupRecord[]>((store) => store.getAll());
    for (const { id, updatedAt } of records ?? []) {
      if (!id.includes("/")) console.log(`id: ${id}, last updated: ${updatedAt}`);
    }
  },
};

/** Older copies name the store without its folder. */
const isOfStore = (copy: DocumentOrigin, storeId: string) => storeId.startsWith(copy.storeId);

const keysWith = (start: string) => IDBKeyRange.bound(start, `${start}\uffff`);

// The console of the page finds it by this name.
Object.assign(globalThis, { backupDocStore });

/** One after another: a newer text is never replaced by an older one. */
let last: Promise<unknown> = Promise.resolve();

function run<Result>(
  operation: (store: IDBObjectStore) => IDBRequest<Result>,
  message?: string,
): Promise<Result | undefined> {
  const result = last.then(() => runNow(operation, message));
  last = result;
  return result;
}

async function runNow<Result>(
  operation: (store: IDBObjectStore) => IDBRequest<Result>,
  message?: string,
): Promise<Result | undefined> {
  try {
    const database = await open();
    try {
      // On the disk, not only on its way: the power may fail as well.
      const transaction = database.transaction(storeName, "readwrite", { durability: "strict" });
      const request = operation(transaction.objectStore(storeName));
      await new Promise<void>((resolve, reject) => {
        transaction.oncomplete = () => resolve();
        transaction.onabort = () => reject(transaction.error);
      });
      logService.info(message);
      return request.result;
    } finally {
      database.close();
    }
  } catch (error) {
    logService.error(error);
    return undefined;
  }
}

/**
 * Builds of all ages share the database, so it stays as the first one made it: a build that can't open
 * it would keep no copies and say nothing. Some have it in several stores, from a version that did
 * otherwise.
 */
function open(version?: number): Promise<IDBDatabase> {
  return new Promise((resolve, reject) => {
    const request = indexedDB.open("BkDocs", version);
    request.onupgradeneeded = () => {
      const { result: database, transaction } = request;
      const hasSeveral = database.objectStoreNames.contains("copies");
      if (hasSeveral && transaction) joinStores(transaction);
      else database.createObjectStore(storeName, { keyPath: "id" });
    };
    request.onsuccess = () => {
      const database = request.result;
      if (!database.objectStoreNames.contains(storeName)) {
        database.close();
        resolve(open(database.version + 1));
        return;
      }
      logService.info("Object database is available");
      resolve(database);
    };
    request.onerror = () => reject(request.error);
  });
}

function joinStores(transaction: IDBTransaction): void {
  const copies = transaction.objectStore("copies");
  // The texts stay where they are.
  copies.name = storeName;
  const take = (name: string, put: (record: BackupRecord & CopiedDocument) => void) => {
    const reading = transaction.objectStore(name).getAll();
    reading.onsuccess = () => {
      reading.result.forEach(put);
      transaction.db.deleteObjectStore(name);
    };
  };
  take("documents", (record) => copies.put({ ...record, id: label + record.documentId }));
  take("dialogs", (record) =>
    copies.put({ ...record, id: withDialog + record.id, isUnsaved: true }),
  );
  take("unsaved", ({ id }) => {
    copies.put({ id: mark + id });
    const reading: IDBRequest<BackupRecord | undefined> = copies.get(id);
    reading.onsuccess = () => {
      if (reading.result) copies.put({ ...reading.result, isUnsaved: true });
    };
  });
}
