import { type RequestHandle, safePath } from '../../connection/rest';
import { asRecord, loginUserManager } from '../../connection/session';
import { attention } from '../../core/attention';
import { CHAT_TYPES } from '../../core/consts';
import { isAdmin } from '../../core/helpers';
import {
  BaseChatModel,
  ChatModel,
  type ChatRoom,
  type HeadingInfo,
  headingInfo,
  roomIDOf,
  type SharedChatAttributes,
  showDeletionFailure,
} from '../chats';
import { listOfAnswer } from '../living';
import { type LoadAllOptions, RoomService, type RoomUsersCollection } from '../rooms';

export interface LastConference {
  status?: number;
  typeDirection?: number;
  started?: number;
  ended?: number;
}

export interface CallHistoryChatAttributes extends SharedChatAttributes {
  lastConference?: LastConference | null;
  missedCount?: number;
  lastUpdateMissedCount?: number;
  /** Only the chat list has pins. */
  pinned?: number;
}

interface CallInfo extends HeadingInfo {
  isPhone: boolean;
  canOutgoingCall: boolean;
  companyName?: string;
  position?: string;
}

const RESTRICTIONS = [
  'readOnly',
  'safeChat',
  'mobileOnlyMessageAccess',
  'guestMessageAccessForbidden',
  'waitingForJoinApprove',
];

/** A chat as the calls page sees it, with its last call. The info panel and the header take it in place of a chat. */
export class CallHistoryChatModel extends BaseChatModel<CallHistoryChatAttributes> {
  url = (): string => safePath`/user/callHistory/chat/${this.roomID ?? ''}`;

  /** Takes a row of the list, or the answer to `fetch`. */
  parse(input: unknown): CallHistoryChatAttributes {
    const given = asRecord(input);
    const record = given._id ? given : listOfAnswer(given)[0];
    if (!record) return given;
    this.roomID = roomIDOf(record) ?? this.roomID;
    // An update also puts the room's link beside the room, where it would outlast a deletion that was not heard.
    const { link }: ChatRoom = asRecord(record.room);
    return { link, ...record, ...(record === given && { isActive: attention.isOpen(this.roomID) }) };
  }

  /** Only takes the record out of its collections: the server has deleted it already. */
  destroy(): false {
    this.trigger('destroy', this, this.collection, {});
    this.release();
    return false;
  }

  /** Deletes the group on the server, for all its members. */
  deleteChatModel(): RequestHandle {
    return RoomService.deleteRoom(this.get('chatId') ?? '', () => this.destroy(), showDeletionFailure);
  }

  getChatType(): number | undefined {
    return this.isReadOnlyChatWithout() ? CHAT_TYPES.CHANNEL : this.get('chatType');
  }

  /** The call history may give 0 for a role that it does not know. */
  hasAdmin(): boolean {
    if (this.room.userStatus) return super.hasAdmin();
    return this.isRoomOrChannel() && isAdmin(this.room.users, loginUserManager.getUserId() ?? '');
  }

  canOutgoingCall(): boolean {
    return this.isRoomOrChannel() ? !this.isReadOnlyChatWithout() : this.isPrivateChat() || this.hasPersonalChat();
  }

  /** Only the first call loads anything. The promise resolves also when a page fails. */
  getChatUsers(options?: LoadAllOptions): RoomUsersCollection;
  getChatUsers(options: LoadAllOptions, asPromise: true): RoomUsersCollection | Promise<RoomUsersCollection>;
  getChatUsers(options?: LoadAllOptions, asPromise = false): RoomUsersCollection | Promise<RoomUsersCollection> {
    if (this.chatUsers || !asPromise || !this.isRoomOrChannel()) return this.chatUsers ?? this.createChatUsers(options);
    return new Promise((resolve) => {
      const members = this.createChatUsers({
        ...options,
        success(...outcome) {
          resolve(members);
          options?.success?.(...outcome);
        },
        error() {
          resolve(members);
          options?.error?.();
        },
      });
    });
  }

  getCallInfo(): CallInfo {
    const { user, room } = this.attributes;
    return {
      ...headingInfo(this),
      isPhone: this.hasPhoneCallModel(),
      canOutgoingCall: this.canOutgoingCall(),
      ...(this.isPrivateChat() && { companyName: user?.companyName, position: user?.position }),
      ...(this.isRoomOrChannel() && { companyName: room?.companyName }),
    };
  }

  getChatInfo(): CallInfo {
    return this.getCallInfo();
  }

  /** What a row of the calls list shows. */
  toJSON() {
    const { user = {}, room = {}, isMuted, chatType, missedCount, lastUpdate, lastConference } = this.attributes;
    const named = (name?: string) => ({ name, title: name });
    return {
      avatar: this.getChatAvatar(),
      muted: Boolean(isMuted),
      chatType,
      missedCount,
      lastUpdate,
      lastConference,
      ...(this.isPrivateChat() && { ...named(user.name), sip: user.sip, lastSeen: user.lastSeen }),
      ...(this.isRoomOrChannel() && {
        ...named(room.name),
        usersCount: room.usersCount,
        users: room.users,
        isReadOnly: room.isReadOnly,
      }),
    };
  }

  /** A record of its own, for the caller to release. */
  toChatModel(): ChatModel {
    const { lastConference, missedCount, lastUpdateMissedCount, ...attributes } = this.attributes;
    return new ChatModel({ ...attributes, roomID: this.roomID ?? undefined });
  }

  protected get restrictions(): readonly string[] {
    return RESTRICTIONS;
  }

  protected get partnerId(): string | undefined {
    return this.get('chatId');
  }
}
