import { logService } from "../model/logService.ts";

interface BackupRecord {
  readonly id: string;
  readonly data: string;
  /** As the page's locale writes it. */
  readonly updatedAt: string;
}

const storeName = "docs";

/**
 * A copy of the text of every save, kept in the page's database before it is sent. Nothing reads it
 * but the developer's console, and no failure of it reaches a save.
 */
export const backupDocStore = {
  async save(id: string, data: string): Promise<void> {
    const record: BackupRecord = { id, data, updatedAt: new Date().toLocaleString() };
    await run((store) => store.put(record), `bk put successfully: ${id}`);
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
      console.log(`id: ${id}, last updated: ${updatedAt}`);
    }
  },
};

// The console of the page finds it by this name.
Object.assign(globalThis, { backupDocStore });

async function run<Result>(
  operation: (store: IDBObjectStore) => IDBRequest<Result>,
  message?: string,
): Promise<Result | undefined> {
  try {
    const database = await open();
    try {
      const transaction = database.transaction(storeName, "readwrite");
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

function open(): Promise<IDBDatabase> {
  return new Promise((resolve, reject) => {
    const request = indexedDB.open("BkDocs", 1);
    request.onupgradeneeded = () => {
      request.result.createObjectStore(storeName, { keyPath: "id" });
    };
    request.onsuccess = () => {
      logService.info("Object database is available");
      resolve(request.result);
    };
    request.onerror = () => reject(request.error);
  });
}
