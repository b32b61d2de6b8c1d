import type Backbone from 'backbone';
import { handleAPIErrors, showAlert } from '../core/alerts';
import { APP_EVENTS, channel } from '../core/bus';
import { openDocumentInOmbra } from '../documents';
import { fetchRoomInfo } from '../records/rooms';
import { ChatModel } from './ChatModel';

interface ChatQuestion {
  roomID: string;
  /** `fetched` is null when the chat list held the chat already. */
  success?(fetched: Backbone.Model | null, chat: Backbone.Model): void;
  error?(chat: Backbone.Model): void;
}

type ChatFinder = (roomID: string) => Backbone.Model | null;

function findLoadedChat(roomID: string): Backbone.Model | null | undefined {
  try {
    return channel('chats-channel').request<ChatFinder>(APP_EVENTS.IS_CHAT_DOWNLOADED)?.(roomID);
  } catch {
    // A list that is being taken down can't answer; the server can.
    return null;
  }
}

function getChatModelById({ roomID, success, error }: ChatQuestion): void {
  const loaded = findLoadedChat(roomID);
  if (loaded) {
    success?.(null, loaded);
    return;
  }
  const chat = new ChatModel({ roomID });
  chat.fetch({ success: () => success?.(chat, chat), error: () => error?.(chat) });
}

function showUnsupportedFileTypeModal(): void {
  showAlert('upload-file-warning-title', 'upload-file-warning-not-supported-type');
}

/** The chat actions that several screens share. Each member lives with its feature. */
export const chatHelpers = {
  handleAPIErrors,
  getChatModelById,
  showUnsupportedFileTypeModal,
  openDocumentInOmbra,
  fetchRoomInfo,
};
