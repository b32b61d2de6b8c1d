import type Backbone from 'backbone';
import { APP_EVENTS, channel, eventBus } from '../core/bus';
import { deletedId } from '../records/messages';
import { ACCESS_CHANGES, type MediaChat } from './MediaChat';

interface Popup {
  listenTo(source: unknown, events: string, listener: Backbone.EventHandler): unknown;
  on(event: 'remove', listener: () => void): unknown;
  remove(): unknown;
}

const openPopups = new Set<Popup>();

/**
 * A viewer or a question belongs to its message, not to the row that opened it, which may be drawn anew at any time.
 * It goes with the message, with the right to read the chat, and with the chat's screen.
 */
export function closeWithMessage(popup: Popup, chat: MediaChat | undefined, shownMessageId: () => unknown): void {
  const close = () => popup.remove();
  const appState = channel('app-channel').request(APP_EVENTS.APP_STATE_REQUEST);
  popup.listenTo(appState, 'change:chatID', close);
  popup.listenTo(chat, `${ACCESS_CHANGES} destroy`, close);
  popup.listenTo(eventBus, APP_EVENTS.DELETE_MESSAGE, (deletion) => {
    if (deletedId(deletion) === shownMessageId()) close();
  });
  openPopups.add(popup);
  popup.on('remove', () => openPopups.delete(popup));
}

export function closeMediaPopups(): void {
  for (const popup of [...openPopups]) popup.remove();
}
