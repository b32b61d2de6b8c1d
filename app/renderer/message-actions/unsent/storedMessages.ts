import { omit } from 'underscore';
import { loggable } from '../../connection/logging';
import { pageReload } from '../../core/connectivity';
import { LocalStorageConfirmedMessages, LocalStorageUnsentMessages } from '../../core/consts';
import { attempt, log } from '../../core/logging';
import { plainStorage } from '../../core/page-encryption';
import { OwnedRecord } from '../../core/storage';
import type { MessageAttributes } from '../../records/messages';
import type { Payload } from './leavingEvent';

interface Stored {
  socket: Payload;
  local: MessageAttributes;
}

const stored = new OwnedRecord<{ messages: Stored[] }>(LocalStorageUnsentMessages);
/** What is kept in memory only would be lost with the page. */
const holdReload = pageReload.createHold();

function isSound(message: Stored | null): boolean {
  return typeof message?.socket?.localID === 'string' && message.local?._id === message.socket.localID;
}

const struckOut = () => plainStorage.getItem(LocalStorageConfirmedMessages)?.split('\n') ?? [];

/** The text lies there once: of long ones, page storage holds but a few. */
function withoutCopiedText({ socket, local }: Stored): Stored {
  const isCopied = 'message' in socket && socket.message === local.message;
  return { socket, local: isCopied ? omit(local, 'message') : local };
}

function withCopiedText({ socket, local }: Stored): Stored {
  return { socket, local: 'message' in socket ? { message: socket.message, ...local } : local };
}

/** The unsent messages of one user on one server, in page storage. */
export const storedMessages = {
  read(owner: string): Stored[] {
    const { messages } = stored.read(owner) ?? {};
    if (!Array.isArray(messages)) return [];
    const confirmed = struckOut();
    const isLeft = (message: Stored) => isSound(message) && !confirmed.includes(message.socket.localID);
    return messages.filter(isLeft).map(withCopiedText);
  },

  readAll(): MessageAttributes[] {
    return stored.owners.flatMap((owner) => this.read(owner).map(({ local }) => local));
  },

  /** Until the next write, past the cipher: a quit before it would bring them back as failed. */
  strikeOut(localIds: string[]): void {
    const confirmed = [...struckOut(), ...localIds].join('\n');
    attempt('Confirmed messages wait for the next write', () =>
      plainStorage.setItem(LocalStorageConfirmedMessages, confirmed),
    );
  },

  write(owner: string, messages: Stored[]): void {
    try {
      if (messages.length === 0) stored.remove(owner);
      else stored.write(owner, { messages: messages.map(withoutCopiedText) });
      plainStorage.removeItem(LocalStorageConfirmedMessages);
      holdReload(false);
    } catch (error) {
      holdReload(true);
      log.error('Unsent messages are kept in memory only:', loggable(error));
    }
  },
};
