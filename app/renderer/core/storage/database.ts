type InTransaction = <Result>(mode: IDBTransactionMode, work: (store: IDBObjectStore) => Result) => Promise<Result>;

function open(name: string, store: string, keys: IDBObjectStoreParameters): Promise<IDBDatabase> {
  return new Promise((resolve, reject) => {
    const opening = indexedDB.open(name, 1);
    opening.onupgradeneeded = () => opening.result.createObjectStore(store, keys);
    opening.onsuccess = () => resolve(opening.result);
    opening.onerror = () => reject(opening.error);
  });
}

/**
 * A database with one store, for what is too large for page storage. Of each transaction's work all is done, or none.
 * The database is not held open: that would hold up a reset of the application.
 */
export function createDatabase(name: string, storeName: string, keys: IDBObjectStoreParameters): InTransaction {
  return async (mode, work) => {
    const database = await open(name, storeName, keys);
    const transaction = database.transaction(storeName, mode);
    database.close();
    return new Promise((resolve, reject) => {
      transaction.onabort = () => reject(transaction.error);
      try {
        const result = work(transaction.objectStore(storeName));
        transaction.oncomplete = () => resolve(result);
      } catch (error) {
        reject(error);
        transaction.abort();
      }
    });
  };
}
