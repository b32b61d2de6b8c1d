import _ from 'underscore';
import { asRecord } from '../../../connection/session';
import type { ChatRow } from '../display/chatRow';
import type { ChatAttributes, ChatMessage, ChatUser, SharedChatAttributes } from './attributes';
import { privateChatWith } from './buildChatModel';
import { ChatModel } from './ChatModel';
import { toLastMessage } from './parseChatEntry';

/** A user of the contacts list, shaped like the private chat with that user, so that it can be opened as one. */
export class ContactModel extends ChatModel {
  /** The list gives a user's record; the contact's own `fetch` gives a chat's answer. */
  parse(input: unknown): ChatAttributes {
    const user: ChatUser = asRecord(input);
    if (!user._id) return super.parse(input);
    const { lastMessage, ...history } = user.history_docs ?? {};
    return {
      ...privateChatWith(user.history_docs ? { ...user, history_docs: history } : user),
      ..._.pick(user, 'onlineStatus', 'lastSeen', 'unreadCount', 'lastReadMessageId'),
      ...(lastMessage && { lastMessage: toLastMessage(lastMessage) }),
      // A contact that a later page lists again stays the one it was.
      ...(this.id && { _id: this.id }),
      isActive: this.get('isActive') ?? false,
      isShow: true,
    } as ChatAttributes;
  }

  /** A contact stands for its user; `ChatModel.prototype.toJSON` still gives the row of its chat. */
  toJSON(): ChatRow & ChatUser {
    return this.get('user') as ChatRow & ChatUser;
  }

  getUserStatus(): number | undefined {
    return this.get('status') as number | undefined;
  }

  setUserStatus(status: number): void {
    this.set({ status });
  }

  isReadOnlyChat(): boolean {
    return false;
  }

  countsAsUnread(message: ChatMessage): boolean {
    return !message.serviceMessage;
  }

  /** The contact's row reads the top level; the heading of its open chat reads `user`. */
  protected changePartner(fields: ChatUser, names: string[], alongside?: SharedChatAttributes): void {
    super.changePartner(fields, names, { ...fields, ...alongside });
  }
}
