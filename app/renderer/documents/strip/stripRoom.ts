import { currentOwner } from '../../connection/socket';
import { LocalStorageServiceStrip } from '../../core/consts';
import { localStorageManager as storage } from '../../core/storage';

/**
 * Whether this user had a strip when the server last told. At the start it tells late, and the strip would push the whole
 * page aside.
 */
export const stripRoom = {
  get isExpected(): boolean {
    const owner = currentOwner();
    return owner !== undefined && storage.get(LocalStorageServiceStrip) === owner;
  },

  remember(hasStrip: boolean): void {
    if (hasStrip) storage.set(LocalStorageServiceStrip, currentOwner());
    else if (stripRoom.isExpected) storage.del(LocalStorageServiceStrip);
  },
};
