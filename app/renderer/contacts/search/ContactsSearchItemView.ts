/*
 * Shows a person whom a search has found as a contact row. createChat() wraps the found user in a
 * private chat, while draw() and select() work on chatModel, so the row and the request to open it
 * share one record.
 */
import { View } from '../../components/view';
import { APP_EVENTS, channel } from '../../core/bus';
import { CHAT_TYPES } from '../../core/consts';
import { ChatModel } from '../../records/chats';
import { privateRoomIdWith } from '../../records/users';
import { contactRow } from '../rows/contactRow';
import { getOverlapBlock, lastSeenLine } from './hitLines';
import { chatFactsOf, ROW_DEFAULTS, SearchRowView } from './SearchRowView';

@View(ROW_DEFAULTS)
export class ContactsSearchItemView extends SearchRowView {
  protected select(): void {
    channel('chats-channel').trigger(APP_EVENTS.CHAT_SELECT_REQUEST, this.chatModel);
  }

  protected createChat(): ChatModel {
    const user = this.model.attributes;
    // An empty roomID, too, gives way to the derived one.
    const roomID = user.roomID || privateRoomIdWith(user);
    const facts = this.model.pick('unreadCount', 'isMuted', 'onlineStatus', 'lastSeen');
    const chat = { _id: roomID, roomID, chatId: user._id, chatType: CHAT_TYPES.PRIVATE, user };
    // Later parts win, so a value from chatFactsOf() replaces one of the same name before it.
    return new ChatModel({ ...chat, ...facts, ...chatFactsOf(this.model) });
  }

  protected draw(): string {
    const { chatModel, searchStr } = this;
    const user = chatModel.get('user') ?? {};
    const preview = getOverlapBlock({ title: user.name, isPrivate: true, fields: user }, searchStr);
    return contactRow(chatModel, { searchStr, preview, description: lastSeenLine(user) });
  }
}
