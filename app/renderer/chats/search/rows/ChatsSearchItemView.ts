/*
 * Turns a found person, group or the saved messages into a chat model and draws a row from it.
 * `createChat` reshapes the hit, `draw` reads that model together with the original hit, and
 * `select` sends the model over the chats channel.
 */
import { View } from '../../../components/view';
import { loginUserManager } from '../../../connection/session';
import {
  chatAvatar,
  chatFactsOf,
  chatKindIcon,
  getOverlapBlock,
  lastSeenLine,
  presenceOf,
  ROW_DEFAULTS,
  SearchRowView,
} from '../../../contacts';
import { APP_EVENTS, channel } from '../../../core/bus';
import { CHAT_TYPES } from '../../../core/consts';
import { ChatModel, roomIDOf } from '../../../records/chats';
import { workplaceOf } from '../../../records/users';
import template from './chatsSearchItemTemplate.hbs';

interface Options {
  /** Where a chat of this kind keeps the hit. */
  target: 'favorites' | 'user' | 'room';
  chatType: number;
}

/** A found person or group, or the saved messages. */
@View(ROW_DEFAULTS)
export class ChatsSearchItemView extends SearchRowView<Options> {
  protected select(): void {
    channel('chats-channel').trigger(APP_EVENTS.CHAT_SELECT_REQUEST, this.chatModel);
  }

  protected createChat(): ChatModel {
    const { target, chatType } = this.options;
    // A found group lists its members' names where a room keeps their roles.
    const { users: _names, ...hit } = this.model.attributes;
    const { _id: chatId, unreadCount, safeChat, isMuted } = hit;
    // The hit itself goes under the key named by `target`: for "user", a hit with `_id` "7"
    // becomes a chat with `chatId` "7" and the hit as `user`.
    const chat = { chatId, chatType, unreadCount, safeChat, isMuted, [target]: hit };
    // The hit's own room comes first, then the user's personal room for saved messages; otherwise
    // the id is worked out from `chat`, which must therefore be complete by now.
    const roomID =
      hit.roomID || (chatType === CHAT_TYPES.PERSONAL ? loginUserManager.getPersonalChatRoomID() : roomIDOf(chat));
    // `_id` comes last so that the chat is identified by its room and not by the id of the person
    // or group.
    return new ChatModel({ ...chat, ...chatFactsOf(this.model), _id: roomID, roomID });
  }

  protected draw(): string {
    const { chatModel: chat, searchStr } = this;
    const { title } = chat.toJSON();
    const isPrivate = chat.isPrivateChat();
    const fields = chat.get('user') ?? chat.get('room') ?? {};
    // Read from the hit, because `createChat` has left the names out of the chat.
    const memberNames: unknown = this.model.get('users');
    return template({
      title,
      searchStr,
      place: workplaceOf(chat.get('user') ?? {}),
      avatar: chatAvatar(chat),
      kindIcon: chatKindIcon(chat),
      status: presenceOf(chat),
      preview: getOverlapBlock({ title, isPrivate, fields, memberNames }, searchStr),
      lastSeen: isPrivate && lastSeenLine(chat.get('user') ?? {}),
    });
  }
}
