import { createDatabase } from '../../core/storage';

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
const inTransaction = createDatabase(PICTURE_DATABASE, 'pictures', { keyPath: 'key', autoIncrement: true });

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
