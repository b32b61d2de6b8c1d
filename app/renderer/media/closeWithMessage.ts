import type { Ending } from '../core/alerts';
import { untilChatCloses, untilMessagesGo } from '../records/chats';
import type { MediaChat } from './MediaChat';

/** The ways to close what is open. */
const closings = new Set<() => void>();

/**
 * A viewer or a question belongs to its message, not to the row that opened it, which may be drawn anew at any time.
 * It goes with the message, with the right to read the chat, and with the chat's screen.
 */
export function untilMessageCloses(chat: MediaChat | undefined, shownMessageId: () => unknown): Ending {
  return (close) => {
    const stops = [untilChatCloses(chat), untilMessagesGo(() => [shownMessageId()])].map((follow) => follow(close));
    closings.add(close);
    return () => {
      for (const stop of stops) stop();
      closings.delete(close);
    };
  };
}

interface Popup {
  on(event: 'remove', listener: () => void): unknown;
  remove(): unknown;
}

export function closeWithMessage(popup: Popup, chat: MediaChat | undefined, shownMessageId: () => unknown): void {
  popup.on(
    'remove',
    untilMessageCloses(chat, shownMessageId)(() => popup.remove()),
  );
}

export function closeMediaPopups(): void {
  for (const close of [...closings]) close();
}
