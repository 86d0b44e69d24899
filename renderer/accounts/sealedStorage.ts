// For a secret that must outlive a reload, but must not stand readable in the browser's files or in
// what a page script reads of its storage. Each text has a key of its own, which can be used from
// the page's database but not read.

interface SealedText {
  readonly key: CryptoKey;
  readonly iv: Uint8Array<ArrayBuffer>;
  readonly data: ArrayBuffer;
}

const storeName = "sealed";
const cipher = "AES-GCM";

export const sealedStorage = {
  async write(name: string, text: string): Promise<void> {
    const key = await crypto.subtle.generateKey({ name: cipher, length: 256 }, false, [
      "encrypt",
      "decrypt",
    ]);
    const iv = crypto.getRandomValues(new Uint8Array(12));
    const plain = new TextEncoder().encode(text);
    const data = await crypto.subtle.encrypt({ name: cipher, iv }, key, plain);
    await run((store) => store.put({ key, iv, data } satisfies SealedText, name));
  },

  async read(name: string): Promise<string | undefined> {
    const sealed = await run<SealedText | undefined>((store) => store.get(name));
    if (!sealed) return undefined;
    const { key, iv, data } = sealed;
    return new TextDecoder().decode(await crypto.subtle.decrypt({ name: cipher, iv }, key, data));
  },

  async remove(name: string): Promise<void> {
    await run((store) => store.delete(name));
  },
};

async function run<Result>(operation: (store: IDBObjectStore) => IDBRequest<Result>) {
  const opening = indexedDB.open("TolvaneSealed", 1);
  opening.onupgradeneeded = () => opening.result.createObjectStore(storeName);
  const database = await settle(opening);
  try {
    const transaction = database.transaction(storeName, "readwrite");
    const result = await settle(operation(transaction.objectStore(storeName)));
    await new Promise<void>((resolve, reject) => {
      transaction.oncomplete = () => resolve();
      transaction.onabort = () => reject(transaction.error);
    });
    return result;
  } finally {
    database.close();
  }
}

function settle<Result>(request: IDBRequest<Result>): Promise<Result> {
  return new Promise((resolve, reject) => {
    request.onsuccess = () => resolve(request.result);
    request.onerror = () => reject(request.error);
  });
}
