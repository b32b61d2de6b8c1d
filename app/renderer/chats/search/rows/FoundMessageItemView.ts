/*
 * Turns a found message into a chat model that also carries the message, and draws it as a row.
 * The type of chat, taken from `roomID`, decides in `createChat` where name and id come from;
 * `sender` then decides whether the author takes up a line, and so how much text `draw` lets
 * through.
 */
import { View } from '../../../components/view';
import { loginUserManager } from '../../../connection/session';
import { chatAvatar, chatFactsOf, chatKindIcon, ROW_DEFAULTS, SearchRowView } from '../../../contacts';
import { APP_EVENTS, channel } from '../../../core/bus';
import { CHAT_TYPES } from '../../../core/consts';
import { getChatTypeFromRoomID, SHORT_LINE, stripText, textWithHit } from '../../../core/helpers';
import { localizationManager } from '../../../core/i18n';
import { FoundMessageChatModel } from '../../../records/chats';
import template from './foundMessageTemplate.hbs';

/** A found message under the name of its chat: who wrote it and when, and the part that was searched for. */
@View(ROW_DEFAULTS)
export class FoundMessageItemView extends SearchRowView {
  protected select(): void {
    channel('chats-channel').trigger(APP_EVENTS.CHAT_MESSAGE_SELECT_REQUEST, this.chatModel);
  }

  protected createChat(): FoundMessageChatModel {
    const message = this.model.attributes;
    const { _id: messageId, roomID, localID, userID, user, room, favorites, isMuted } = message;
    // Converted because the checks below compare strictly with `CHAT_TYPES`.
    const chatType = Number(getChatTypeFromRoomID(roomID));
    const chat = { ...chatFactsOf(this.model), chatType, roomID, message, messageId, localID, isMuted };
    if (chatType === CHAT_TYPES.ROOM) return new FoundMessageChatModel({ ...chat, chatId: room?._id, room });
    if (chatType !== CHAT_TYPES.PERSONAL) return new FoundMessageChatModel({ ...chat, chatId: user?._id, user });
    // Saved messages belong to their author, so `userID` stands for the chat. Spreading a missing
    // `favorites` adds nothing, and `_id` is still set.
    return new FoundMessageChatModel({ ...chat, chatId: userID, favorites: { ...favorites, _id: userID } });
  }

  protected draw(): string {
    const { chatModel: chat, searchStr, sender } = this;
    const { message, file, nerloDocument, created } = this.model.attributes;
    // The hit may lie in the text, in the name of a file or in that of a document, so all three
    // are handed over.
    const said = textWithHit([message, file?.file?.originalName, nerloDocument?.name], searchStr);
    return template({
      title: chat.toJSON().title,
      avatar: chatAvatar(chat),
      kindIcon: chatKindIcon(chat),
      doNotDisturb: chat.isPrivateChat() && chat.get('user')?.doNotDisturb,
      created,
      sender,
      searchStr,
      // The sender takes one of the two lines.
      text: stripText(said, searchStr, sender ? SHORT_LINE : 2 * SHORT_LINE),
    });
  }

  /** Nobody where the chat's name says it. */
  private get sender(): string | undefined {
    const { userID, user } = this.model.attributes;
    // Checked before the author, since the user's own id would otherwise put "me" on saved
    // messages.
    if (this.chatModel.hasPersonalChat()) return undefined;
    // Also applies in a private chat, where the title names the other person and would not tell
    // who wrote this.
    if (userID === loginUserManager.getUserId()) return localizationManager.get('chat-model-me');
    return this.chatModel.isPrivateChat() ? undefined : user?.name;
  }
}
