import { loggable } from '../../connection/logging';
import { asRecord } from '../../connection/session';
import { currentOwner } from '../../connection/socket';
import { LocalStorageKeptTexts } from '../../core/consts';
import { log } from '../../core/logging';
import { localStorageManager } from '../../core/storage';

/** As read from storage: the entities are unchecked. */
interface KeptText {
  message: string;
  entities?: unknown;
}

function readAll(): Record<string, unknown> {
  const stored = localStorageManager.getRecord(LocalStorageKeptTexts);
  return stored && stored.owner === currentOwner() ? asRecord(stored.texts) : {};
}

function writeAll(texts: Record<string, unknown>): void {
  const owner = currentOwner();
  try {
    if (!owner || Object.keys(texts).length === 0) localStorageManager.del(LocalStorageKeptTexts);
    else localStorageManager.setAsJson(LocalStorageKeptTexts, { owner, texts });
  } catch (error) {
    log.error('The typed text is not kept in page storage:', loggable(error));
  }
}

/** Texts that the server has not handed back as drafts yet, by room, for one user on one server. A logout drops them. */
export const keptTexts = {
  get(roomID: string): KeptText | undefined {
    const { message, entities } = asRecord(readAll()[roomID]);
    return typeof message === 'string' ? { message, entities } : undefined;
  },

  set(roomID: string, text: KeptText): void {
    writeAll({ ...readAll(), [roomID]: text });
  },

  drop(roomID: string): void {
    const { [roomID]: kept, ...others } = readAll();
    if (kept) writeAll(others);
  },
};
