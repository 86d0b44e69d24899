import { logService } from "../model/environment/logService.ts";

/** The text of a document. */
interface Copy {
  readonly id: string;
  readonly data: string;
  /** As the page's locale writes it. */
  readonly updatedAt: string;
  /** The same in milliseconds since 1970; none once the user has given the text up. */
  readonly writtenAt?: number | undefined;
}

/** Which document a copy is of, so that it is one again when the store has lost it. */
export interface CopiedDocument {
  readonly documentId: string;
  readonly name: string;
  readonly storeId: string;
  readonly writtenAt: number;
}

type DocumentOrigin = Pick<CopiedDocument, "name" | "storeId">;

/** The stores of the database, with the field of their records that has the document's id. */
const keyPaths = {
  copies: "id",
  /** Copies that also hold what is written in an open dialog. */
  dialogs: "id",
  /** A `CopiedDocument` for each copy. */
  documents: "documentId",
  /** Until the document store has answered that it holds the copy, or the user has given it up. Only
   * ids: the copies are long, and there is one of every document. */
  unsaved: "id",
} as const;

type StoreName = keyof typeof keyPaths;
type Stores = Readonly<Record<StoreName, IDBObjectStore>>;
const storeNames = Object.keys(keyPaths) as readonly StoreName[];

/** Nothing for what isn't the user's own. */
let findOrigin: (id: string) => DocumentOrigin | undefined = () => undefined;

/**
 * A copy of the newest text of every document, kept in the page's database while somebody writes and
 * before a save is sent. What the store never got is offered when the document opens again. No
 * failure of it reaches a save.
 */
export const backupDocStore = {
  async save(id: string, data: string): Promise<void> {
    await run((stores) => {
      stores.unsaved.put({ id });
      return putCopy(stores, "copies", id, data);
    }, `bk put successfully: ${id}`);
  },

  async saveWithDialog(id: string, data: string): Promise<void> {
    await run((stores) => putCopy(stores, "dialogs", id, data));
  },

  async removeWithDialog(id: string): Promise<void> {
    await run(({ dialogs }) => dialogs.delete(id));
  },

  /** The program ended while a dialog was open: what it held is the newest text. */
  async takeOverDialogs(): Promise<void> {
    await run(({ copies, dialogs, unsaved }) => {
      const reading: IDBRequest<Copy[]> = dialogs.getAll();
      reading.onsuccess = () => {
        for (const copy of reading.result) {
          copies.put(copy);
          unsaved.put({ id: copy.id });
        }
        dialogs.clear();
      };
      return reading;
    });
  },

  /** The workspace knows it. */
  setOrigins(find: typeof findOrigin) {
    findOrigin = find;
  },

  async listDocuments(storeId: string): Promise<readonly CopiedDocument[]> {
    const copied = await run<CopiedDocument[]>(({ documents }) => documents.getAll());
    return copied?.filter((document) => isOfStore(document, storeId)) ?? [];
  },

  /** Nobody who deletes a document expects its text to stay. */
  async remove(ids: readonly string[]): Promise<void> {
    if (ids.length === 0) return;
    await run((stores) => inAll(stores, (store) => ids.map((id) => store.delete(id))));
  },

  async listUnsaved(): Promise<readonly string[]> {
    return ((await run(({ unsaved }) => unsaved.getAllKeys())) ?? []).map(String);
  },

  /** Nothing when the store has the newest text. It had it once, but has an older one again, where
   * somebody put back a backup of it. What was written in another copy of the store, perhaps another
   * person's, stays out of this one. */
  async findUnsaved(id: string, storedAt = Number.POSITIVE_INFINITY, storeId?: string) {
    const found = await run(({ copies, documents, unsaved }) => {
      const copy: IDBRequest<Copy | undefined> = copies.get(id);
      const document: IDBRequest<CopiedDocument | undefined> = documents.get(id);
      const mark = unsaved.getKey(id);
      return {
        get result() {
          return { copy: copy.result, document: document.result, isUnsaved: !!mark.result };
        },
      };
    });
    if (!found?.copy) return undefined;
    const { copy, document, isUnsaved } = found;
    const isNewer = isUnsaved || (copy.writtenAt ?? 0) > storedAt;
    return isNewer && (!storeId || !document || isOfStore(document, storeId)) ? copy : undefined;
  },

  /** The copy needn't be offered any more. Where texts are given, only if it is one of them: a newer one
   * may have come. */
  async settle(id: string, ...texts: readonly string[]): Promise<void> {
    await run(({ copies, unsaved }) => {
      const reading: IDBRequest<Copy | undefined> = copies.get(id);
      // In the same transaction, or a text that came meanwhile would count as saved.
      reading.onsuccess = () => {
        const copy = reading.result;
        const isGivenUp = texts.length === 0;
        if (!copy || !(isGivenUp || texts.includes(copy.data))) return;
        if (isGivenUp) copies.put({ ...copy, writtenAt: undefined });
        unsaved.delete(id);
      };
      return reading;
    });
  },

  async clearAll(): Promise<void> {
    await run((stores) => inAll(stores, (store) => store.clear()), "bk Clear ALL");
  },

  async dataOf(id: string): Promise<void> {
    console.log(JSON.stringify(await run(({ copies }) => copies.get(id))));
  },

  async listDocOverviews(): Promise<void> {
    const copies = await run<Copy[]>((stores) => stores.copies.getAll());
    for (const { id, updatedAt } of copies ?? []) {
      console.log(`id: ${id}, last updated: ${updatedAt}`);
    }
  },
};

function putCopy(stores: Stores, name: "copies" | "dialogs", id: string, data: string) {
  const now = new Date();
  const writtenAt = now.getTime();
  const origin = findOrigin(id);
  if (origin) stores.documents.put({ ...origin, documentId: id, writtenAt });
  const copy: Copy = { id, data, updatedAt: now.toLocaleString(), writtenAt };
  return stores[name].put(copy);
}

/** Older copies name the store without its folder. */
const isOfStore = (copy: DocumentOrigin, storeId: string) => storeId.startsWith(copy.storeId);

function inAll(stores: Stores, change: (store: IDBObjectStore) => void) {
  for (const name of storeNames) change(stores[name]);
  return { result: undefined };
}

// The console of the page finds it by this name.
Object.assign(globalThis, { backupDocStore });

/** What is there once the transaction is over: a request, or several. */
type Operation<Result> = (stores: Stores) => { readonly result: Result };

/** One after another: a newer text is never replaced by an older one. */
let last: Promise<unknown> = Promise.resolve();

function run<Result>(operation: Operation<Result>, message?: string): Promise<Result | undefined> {
  const result = last.then(() => runNow(operation, message));
  last = result;
  return result;
}

async function runNow<Result>(
  operation: Operation<Result>,
  message?: string,
): Promise<Result | undefined> {
  try {
    const database = await open();
    try {
      // On the disk, not only on its way: the power may fail as well.
      const transaction = database.transaction(storeNames, "readwrite", { durability: "strict" });
      const stores = storeNames.map((name) => [name, transaction.objectStore(name)]);
      const outcome = operation(Object.fromEntries(stores));
      await new Promise<void>((resolve, reject) => {
        transaction.oncomplete = () => resolve();
        transaction.onabort = () => reject(transaction.error);
      });
      logService.info(message);
      return outcome.result;
    } finally {
      database.close();
    }
  } catch (error) {
    logService.error(error);
    return undefined;
  }
}

function open(): Promise<IDBDatabase> {
  return new Promise((resolve, reject) => {
    const request = indexedDB.open("BkDocs", 2);
    request.onupgradeneeded = ({ oldVersion }) => {
      const { result: database, transaction } = request;
      const old = oldVersion === 1 ? transaction?.objectStore("docs") : undefined;
      // The texts stay where they are.
      if (old) old.name = "copies";
      for (const name of storeNames) {
        if (old?.name !== name) database.createObjectStore(name, { keyPath: keyPaths[name] });
      }
      if (old) sortOut(old);
    };
    request.onsuccess = () => {
      logService.info("Object database is available");
      resolve(request.result);
    };
    request.onerror = () => reject(request.error);
  });
}

/** Version 1 had all records in one store, and told them apart by how their ids begin. */
function sortOut(copies: IDBObjectStore): void {
  const { transaction } = copies;
  const reading = copies.openCursor();
  reading.onsuccess = () => {
    const cursor = reading.result;
    if (!cursor) return;
    const { id, isUnsaved, ...record } = cursor.value;
    const [kind, ownId] = id.split("/");
    if (kind === "dialog") transaction.objectStore("dialogs").put({ ...record, id: ownId });
    if (kind === "document") {
      transaction.objectStore("documents").put({ ...record, documentId: ownId });
    }
    if (isUnsaved && !ownId) transaction.objectStore("unsaved").put({ id });
    if (ownId) cursor.delete();
    cursor.continue();
  };
}
