import { loggable } from '../../connection/logging';
import { LocalStorageUnsentMessages } from '../../core/consts';
import { log } from '../../core/logging';
import { localStorageManager } from '../../core/storage';
import type { OutgoingMessage } from '../outgoing/OutgoingMessage';

interface Stored {
  owner: string;
  messages: OutgoingMessage[];
}

function isSound(message: OutgoingMessage | null): boolean {
  return typeof message?.socket?.localID === 'string' && message.local?._id === message.socket.localID;
}

/** The unsent messages of one user on one server, in page storage. */
export const storedMessages = {
  read(owner: string): OutgoingMessage[] {
    const stored = localStorageManager.getRecord<Stored>(LocalStorageUnsentMessages);
    return stored?.owner === owner && Array.isArray(stored.messages) ? stored.messages.filter(isSound) : [];
  },

  write(owner: string, messages: OutgoingMessage[]): void {
    try {
      if (messages.length === 0) this.clear();
      else localStorageManager.setAsJson(LocalStorageUnsentMessages, { owner, messages });
    } catch (error) {
      log.error('Unsent messages are kept in memory only:', loggable(error));
    }
  },

  clear(): void {
    localStorageManager.del(LocalStorageUnsentMessages);
  },
};
