const RESERVE_KEY = '_reserve';
const RESERVE_LENGTH = 2 ** 18;
/** What people have just typed and a renewed token need less. What fills the storage, such as unsent logs, needs more. */
const MOST_AT_ONCE = RESERVE_LENGTH / 2;

type Operations = Pick<Storage, 'getItem' | 'setItem'>;

/** Room in a full page storage for whatever is small. It gives way letter by letter, and is made up at the next start. */
export const storageReserve = {
  fill(storage: Operations): void {
    if (storage.getItem(RESERVE_KEY)?.length === RESERVE_LENGTH) return;
    try {
      storage.setItem(RESERVE_KEY, ' '.repeat(RESERVE_LENGTH));
    } catch {
      // It has given way, and the storage is still full.
    }
  },

  /** Answers whether the value has room now. */
  makeRoom(storage: Operations, key: string, value: string): boolean {
    const presentLength = storage.getItem(key)?.length ?? -key.length;
    const missingLength = Math.max(0, value.length - presentLength);
    const reserve = storage.getItem(RESERVE_KEY) ?? '';
    if (missingLength > MOST_AT_ONCE || missingLength > reserve.length) return false;
    storage.setItem(RESERVE_KEY, reserve.slice(missingLength));
    return true;
  },
};
