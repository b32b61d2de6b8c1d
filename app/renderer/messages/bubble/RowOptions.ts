/*
 * Describes what a row is built from: its record, its chat, optionally the history, and the
 * selection it follows.
 */
import type Backbone from 'backbone';
import type { ChatModel } from '../../records/chats';
import type { MessageModel, MessagesCollection } from '../../records/messages';

export type MessageSelection = Backbone.Collection<MessageModel>;

export interface RowOptions {
  model: MessageModel;
  chatModel: ChatModel;
  /** The chat's history. */
  collection?: MessagesCollection;
  selectedMessagesCollection: MessageSelection;
}
