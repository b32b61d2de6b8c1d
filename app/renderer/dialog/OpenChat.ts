import type Backbone from 'backbone';
import type { ChatModel } from '../records/chats';
import type { MessageModel, MessagesCollection } from '../records/messages';

export type SelectedMessages = Backbone.Collection<MessageModel>;

/** What every piece of one dialog works on, under the names by which the rows' views take it. */
export interface OpenChat {
  chatModel: ChatModel;
  collection: MessagesCollection;
  selectedMessagesCollection: SelectedMessages;
}
