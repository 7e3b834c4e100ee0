// What the page keeps of each universe between two starts, so that it opens as it was left: too much
// for the page's small storage, and only a convenience. After a power cut any of it may be gone: what
// cannot be read was never kept, and nothing here throws.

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

/**
 * The text of a `Blob` in a kept value: its bytes stay on the disk until somebody wants them. Undefined
 * when they are lost.
 */
export async function readKeptText(text: Blob): Promise<Uint8Array<ArrayBuffer> | undefined> {
  try {
    const bytes = new Uint8Array(await text.arrayBuffer());
    return bytes.at(-1) === 0 ? undefined : bytes; // what never reached the disk reads as zeros
  } catch (error) {
    console.warn('[universe] lost:', error);
    return undefined;
  }
}

/** Of all universes. */
export async function forgetKept(): Promise<void> {
  await settled(indexedDB.deleteDatabase(DATABASE)).catch(() => {});
}

function keyOf(name: string): string {
  return `${getActiveUniverseId()}:${name}`;
}

async function withStore<Result>(
  mode: IDBTransactionMode,
  act: (store: IDBObjectStore) => IDBRequest<Result>,
): Promise<Result> {
  const database = await openDatabase().catch(async () => {
    await forgetKept(); // damaged: without a new one, nothing would ever be kept again
    return openDatabase();
  });
  try {
    // Strict: else an entry may outlive a power cut, and the file of its `Blob` may not.
    const transaction = database.transaction(STORE, mode, { durability: 'strict' });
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

async function openDatabase(): Promise<IDBDatabase> {
  const opening = indexedDB.open(DATABASE, 1);
  opening.onupgradeneeded = () => opening.result.createObjectStore(STORE);
  const database = await settled(opening);
  if (database.objectStoreNames.contains(STORE)) return database;
  database.close();
  throw new Error('No store');
}

function settled<Result>(request: IDBRequest<Result>): Promise<Result> {
  return new Promise((resolve, reject) => {
    request.onsuccess = () => resolve(request.result);
    request.onerror = () => reject(request.error);
  });
}
