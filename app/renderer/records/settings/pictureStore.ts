export interface NewPicture {
  map: string;
  id: string;
  /** A data URL. */
  source: string;
}

export interface StoredPicture extends NewPicture {
  /** Counts up, which keeps the order of uploading. */
  key: IDBValidKey;
}

export const PICTURE_DATABASE = 'resources';
const STORE = 'pictures';

function openDatabase(): Promise<IDBDatabase> {
  return new Promise((resolve, reject) => {
    const opening = indexedDB.open(PICTURE_DATABASE, 1);
    opening.onupgradeneeded = () => opening.result.createObjectStore(STORE, { keyPath: 'key', autoIncrement: true });
    opening.onsuccess = () => resolve(opening.result);
    opening.onerror = () => reject(opening.error);
  });
}

/** All of the work is done, or none. The database is not held open: that would hold up a reset of the application. */
async function inTransaction<Result>(mode: IDBTransactionMode, work: (store: IDBObjectStore) => Result) {
  const database = await openDatabase();
  const transaction = database.transaction(STORE, mode);
  database.close();
  return new Promise<Result>((resolve, reject) => {
    transaction.onabort = () => reject(transaction.error);
    try {
      const result = work(transaction.objectStore(STORE));
      transaction.oncomplete = () => resolve(result);
    } catch (error) {
      reject(error);
      transaction.abort();
    }
  });
}

/** Measured: page storage refuses 4 million characters, blocks the page for each million, and holds the tokens too. */
export const pictureStore = {
  async readAll(): Promise<StoredPicture[]> {
    return (await inTransaction('readonly', (store) => store.getAll())).result;
  },

  /** Answers the added pictures as they are stored. */
  async change(added: NewPicture[], removed: StoredPicture[]): Promise<StoredPicture[]> {
    const additions = await inTransaction('readwrite', (store) => {
      for (const { key } of removed) store.delete(key);
      return added.map((picture) => ({ picture, request: store.add(picture) }));
    });
    return additions.map(({ picture, request }) => ({ ...picture, key: request.result }));
  },
};
