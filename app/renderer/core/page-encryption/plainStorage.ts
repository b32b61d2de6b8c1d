import { storageReserve } from './storageReserve';

type Operations = Pick<Storage, 'getItem' | 'setItem' | 'removeItem'>;

const { getItem, setItem, removeItem } = Storage.prototype;

const stored: Operations = {
  getItem: (key) => getItem.call(localStorage, key),
  setItem: (key, value) => setItem.call(localStorage, key, value),
  removeItem: (key) => removeItem.call(localStorage, key),
};

/** Page storage as it lies on the disk, past any routing. */
export const plainStorage: Operations & { fillReserve(): void } = {
  ...stored,
  setItem(key, value) {
    try {
      stored.setItem(key, value);
    } catch (error) {
      if (!storageReserve.makeRoom(stored, key, value)) throw error;
      stored.setItem(key, value);
    }
  },
  fillReserve: () => storageReserve.fill(stored),
};

/** On the prototype, because assigning to the store itself would save an item of that name. */
export function routePageStorage(target: Operations): void {
  const routed: Operations & ThisType<Storage> = {
    getItem(key) {
      return this === localStorage ? target.getItem(key) : getItem.call(this, key);
    },
    setItem(key, value) {
      return this === localStorage ? target.setItem(key, value) : setItem.call(this, key, value);
    },
    removeItem(key) {
      return this === localStorage ? target.removeItem(key) : removeItem.call(this, key);
    },
  };
  Object.assign(Storage.prototype, routed);
}
