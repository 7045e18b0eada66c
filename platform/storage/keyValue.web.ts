/*
 * Keeps the app's entries in one IndexedDB object store, which also holds the blobs of kept files
 * under a prefix of their own. Each operation gets a store from `openStore`, makes its requests,
 * and awaits them through `completed`. The connection is opened on first use and then shared.
 */
import type { ListableStore } from './keyValue.types';

const storeName = 'entries';
let opened: Promise<IDBDatabase> | undefined;

export const keyValue: ListableStore = {
  get: async (key) => {
    const store = await openStore('readonly');
    return (await completed<string | undefined>(store.get(key))) ?? null;
  },
  set: async (key, value) => {
    const store = await openStore('readwrite');
    await completed(store.put(value, key));
  },
  remove: async (key) => {
    const store = await openStore('readwrite');
    await completed(store.delete(key));
  },
  move: async (from, to) => {
    const store = await openStore('readwrite');
    const value = await completed(store.get(from));
    if (value === undefined) return;
    // Put and delete belong to one transaction and run in this order, so waiting for the delete
    // covers both.
    store.put(value, to);
    await completed(store.delete(from));
  },
  keys: async (prefix) => {
    const store = await openStore('readonly');
    // The last character that a text can hold ends the range of those with the prefix.
    const range = IDBKeyRange.bound(prefix, `${prefix}\uffff`);
    return (await completed(store.getAllKeys(range))) as string[];
  },
};

export async function openStore(mode: IDBTransactionMode): Promise<IDBObjectStore> {
  // Callers that come at the same time share one attempt. A failed one is forgotten, so that the
  // next call tries again.
  opened ??= openDatabase().catch((error) => {
    opened = undefined;
    throw error;
  });
  // A transaction ends by itself once it has no requests left, so callers must use the store
  // before awaiting anything else.
  return (await opened).transaction(storeName, mode).objectStore(storeName);
}

function openDatabase(): Promise<IDBDatabase> {
  const request = indexedDB.open('orvanta');
  // Runs only when the browser creates the database, before the request succeeds.
  request.onupgradeneeded = () => request.result.createObjectStore(storeName);
  return completed(request);
}

export function completed<Result>(request: IDBRequest<Result>): Promise<Result> {
  return new Promise((resolve, reject) => {
    request.onsuccess = () => resolve(request.result);
    request.onerror = () => reject(request.error);
  });
}
