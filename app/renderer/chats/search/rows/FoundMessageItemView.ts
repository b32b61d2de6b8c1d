import { throttle } from 'underscore';
import { View } from '../../../components/view';
import { chatAvatar, chatFactsOf, chatKindIcon, ROW_DEFAULTS, SearchRowView } from '../../../contacts';
import { APP_EVENTS, channel } from '../../../core/bus';
import { CHAT_TYPES } from '../../../core/consts';
import { getChatTypeFromRoomID } from '../../../core/helpers';
import { FoundMessageChatModel } from '../../../records/chats';
import { excerptOf, stripText } from './excerpt';
import template from './foundMessageTemplate.hbs';

const REFIT_PAUSE_MS = 300;

/** A found message under the name of its chat. */
@View(ROW_DEFAULTS)
export class FoundMessageItemView extends SearchRowView {
  declare private textArea?: Element;
  declare private resizeObserver: ResizeObserver;
  declare private refitSoon: ((width: number) => void) & { cancel(): void };

  initialize(): void {
    super.initialize();
    this.refitSoon = throttle((width: number) => this.fitExcerpt(width), REFIT_PAUSE_MS);
    // Not the window's resize: the row may be drawn while its section is closed, and has no width until that opens.
    this.resizeObserver = new ResizeObserver(
      ([area]) => area?.contentRect.width && this.refitSoon(area.contentRect.width),
    );
  }

  render(): this {
    super.render();
    const textArea = this.el.querySelector('.message-preview__text');
    if (!textArea || textArea === this.textArea) return this;
    this.textArea = textArea;
    this.refitSoon.cancel();
    this.resizeObserver.disconnect();
    this.resizeObserver.observe(textArea);
    return this;
  }

  remove(options?: unknown): this {
    this.resizeObserver.disconnect();
    this.refitSoon.cancel();
    return super.remove(options);
  }

  protected select(): void {
    channel('chats-channel').trigger(APP_EVENTS.CHAT_MESSAGE_SELECT_REQUEST, this.chatModel);
  }

  protected createChat(): FoundMessageChatModel {
    const message = this.model.attributes;
    const { _id: messageId, roomID, localID, userID, user, room, favorites, isMuted } = message;
    const chatType = Number(getChatTypeFromRoomID(roomID));
    const chat = { ...chatFactsOf(this.model), chatType, roomID, message, messageId, localID, isMuted };
    if (chatType === CHAT_TYPES.ROOM) return new FoundMessageChatModel({ ...chat, chatId: room?._id, room });
    if (chatType !== CHAT_TYPES.PERSONAL) return new FoundMessageChatModel({ ...chat, chatId: user?._id, user });
    return new FoundMessageChatModel({ ...chat, chatId: userID, favorites: { ...favorites, _id: userID } });
  }

  protected draw(): string {
    const chat = this.chatModel;
    return template({
      title: chat.toJSON().title,
      avatar: chatAvatar(chat),
      kindIcon: chatKindIcon(chat),
      doNotDisturb: chat.isPrivateChat() && chat.get('user')?.doNotDisturb,
      lastMessageText: this.excerpt,
    });
  }

  private get excerpt(): string {
    return excerptOf(String(this.model.get('message') ?? ''), this.searchStr);
  }

  private fitExcerpt(width: number): void {
    const { textArea } = this;
    if (textArea) textArea.innerHTML = stripText(this.excerpt, this.searchStr, width, getComputedStyle(textArea).font);
  }
}
