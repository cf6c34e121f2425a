/**
 * Stores files and secrets in the browser's database, since a browser has no file system or secure
 * store for them.
 */
const STORES = ['documents', 'cache', 'secrets'] as const;
type Store = (typeof STORES)[number];

let opened: Promise<IDBDatabase> | undefined;

const open = () =>
  (opened ??= new Promise<IDBDatabase>((resolve, reject) => {
    const request = indexedDB.open('wrenfold', 1);
    request.onupgradeneeded = () =>
      STORES.forEach((name) => request.result.createObjectStore(name));
    request.onsuccess = () => resolve(request.result);
    request.onerror = () => {
      opened = undefined;
      reject(request.error);
    };
  }));

/** Safari may close the database of a page that has rested for long. It is then opened again. */
async function begin(store: Store, mode: IDBTransactionMode): Promise<IDBTransaction> {
  const db = await open();
  try {
    return db.transaction(store, mode);
  } catch {
    opened = undefined;
    return (await open()).transaction(store, mode);
  }
}

async function run<T>(
  store: Store,
  mode: IDBTransactionMode,
  act: (of: IDBObjectStore) => IDBRequest<T>,
): Promise<T> {
  const transaction = await begin(store, mode);
  return new Promise((resolve, reject) => {
    const request = act(transaction.objectStore(store));
    transaction.oncomplete = () => resolve(request.result);
    // A failed request aborts its transaction, which only then knows the error.
    transaction.onabort = () => reject(transaction.error);
  });
}

export const browserGet = <T>(store: Store, key: string) =>
  run(store, 'readonly', (of) => of.get(key) as IDBRequest<T | undefined>);

export const browserPut = (store: Store, key: string, value: unknown) =>
  run(store, 'readwrite', (of) => of.put(value, key));

/** Deletes the key and all below it (`photos` also takes `photos/a.jpg`). */
export async function browserDelete(store: Store, key: string): Promise<void> {
  await run(store, 'readwrite', (of) => of.delete(key));
  await run(store, 'readwrite', (of) => of.delete(IDBKeyRange.bound(`${key}/`, `${key}/\uffff`)));
}
