/*
 * Stores one snapshot of the panel in IndexedDB and reads it back. Both load() and save() go
 * through withStore(), which opens the database, runs a single request on the store, closes the
 * connection and turns a failure into a warning and undefined. settle() makes promises of the
 * event-based requests, for opening as well as for reading and writing.
 */
import type { CasFieldModels } from "./casFieldModels.ts";

export interface CasPoint {
  readonly x: number;
  readonly y: number;
}

/** How the panel stands and what its fields hold. */
export interface CasPanelLayout {
  readonly dockMode: "right" | "floating";
  readonly dockSize: number;
  readonly terminalVisible: boolean;
  readonly assumingVisible: boolean;
  readonly terminalHeight: number;
  readonly size: CasPoint;
  readonly pos: CasPoint;
  readonly fieldModels: CasFieldModels;
}

export interface CasDialogSnapshot extends CasPanelLayout {
  readonly version: 3;
  /** The panel was open. */
  readonly show: boolean;
  readonly updatedAt: number;
}

/** What the database may hold: any field can be missing. */
export type StoredCasDialogSnapshot = Partial<Omit<CasDialogSnapshot, "dockMode">> & {
  /**
   * Wider than the two modes of the layout, so whoever reads a snapshot has to check the value
   * first.
   */
  readonly dockMode?: string;
  /** The fields as texts. */
  readonly fields?: Readonly<Record<string, string>>;
};

interface SnapshotRecord {
  readonly id: "default";
  readonly data: StoredCasDialogSnapshot;
  readonly updatedAt: number;
}

const storeName = "CasDialogSnapshots";

/** Keeps the panel over restarts, once for all documents. It never fails: without a database the
 * panel starts with its defaults. */
export const casDialogSnapshotStore = {
  async load(): Promise<StoredCasDialogSnapshot | undefined> {
    const record = await withStore<SnapshotRecord | undefined>("readonly", (store) =>
      store.get("default"),
    );
    // Undefined stands both for nothing saved yet and for a failed read.
    return record?.data;
  },

  async save(snapshot: CasDialogSnapshot): Promise<void> {
    const { updatedAt } = snapshot;
    // The fixed id makes put() replace the previous record instead of adding another.
    const record: SnapshotRecord = { id: "default", data: snapshot, updatedAt };
    await withStore("readwrite", (store) => store.put(record));
  },
};

async function withStore<Result>(
  mode: IDBTransactionMode,
  work: (store: IDBObjectStore) => IDBRequest<Result>,
): Promise<Result | undefined> {
  try {
    const database = await openDatabase();
    try {
      const store = database.transaction(storeName, mode).objectStore(storeName);
      // The await matters: returned bare, a rejected request would slip past the catch below, and
      // the connection would be closed before the request has settled.
      return await settle(work(store), "IndexedDB request failed");
    } finally {
      database.close();
    }
  } catch (error) {
    console.warn("CAS dialog IndexedDB unavailable", error);
    return undefined;
  }
}

async function openDatabase(): Promise<IDBDatabase> {
  if (!globalThis.indexedDB) throw new Error("IndexedDB is not supported");
  const request = indexedDB.open("TolvaneCasDialog", 1);
  // Runs before onsuccess, and only if the database is new or has a lower version. Object stores
  // can be created nowhere else, so another store needs a higher version number in open().
  request.onupgradeneeded = () => {
    const { result: database } = request;
    if (!database.objectStoreNames.contains(storeName)) {
      database.createObjectStore(storeName, { keyPath: "id" });
    }
  };
  return settle(request, "Could not open CAS dialog IndexedDB");
}

function settle<Result>(request: IDBRequest<Result>, failure: string): Promise<Result> {
  return new Promise((resolve, reject) => {
    request.onsuccess = () => resolve(request.result);
    request.onerror = () => reject(request.error ?? new Error(failure));
  });
}
