// What the page keeps of each universe between two starts, so that it opens as it was left: too much
// for the page's small storage, and only a convenience. A database that fails costs time, no more.

import { getActiveUniverseId } from '#base/page/storage/index.ts';

const DATABASE = 'orvane-universe';
const STORE = 'kept';

/** Undefined when nothing was kept, or it cannot be read. */
export async function readKept<Value>(name: string): Promise<Value | undefined> {
  try {
    return await withStore('readonly', (store) => store.get(keyOf(name)));
  } catch {
    return undefined;
  }
}

/** False when it could not be kept. */
export async function writeKept(name: string, value: unknown): Promise<boolean> {
  try {
    await withStore('readwrite', (store) => store.put(value, keyOf(name)));
    return true;
  } catch (error) {
    console.warn('[universe] not kept:', error);
    return false;
  }
}

function keyOf(name: string): string {
  return `${getActiveUniverseId()}:${name}`;
}

async function withStore<Result>(
  mode: IDBTransactionMode,
  act: (store: IDBObjectStore) => IDBRequest<Result>,
): Promise<Result> {
  const opening = indexedDB.open(DATABASE, 1);
  opening.onupgradeneeded = () => opening.result.createObjectStore(STORE);
  const database = await settled(opening);
  try {
    const transaction = database.transaction(STORE, mode);
    const isOver = new Promise<void>((resolve, reject) => {
      transaction.oncomplete = () => resolve();
      transaction.onabort = () => reject(transaction.error);
    });
    const [result] = await Promise.all([settled(act(transaction.objectStore(STORE))), isOver]);
    return result; // only now is it written: a worker may end with its last call
  } finally {
    database.close();
  }
}

function settled<Result>(request: IDBRequest<Result>): Promise<Result> {
  return new Promise((resolve, reject) => {
    request.onsuccess = () => resolve(request.result);
    request.onerror = () => reject(request.error);
  });
}
