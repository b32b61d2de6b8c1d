/*
 * Answers questions about a chat from the attributes it already holds: its kind, rights, member
 * count, avatar, link and number. The answers read through `fields` and `room` and build on one
 * another, as from role to admin to read-only. Some also consult the signed-in user, the server's
 * version or the server's clock.
 */
import { loginUserManager } from '../../../connection/session';
import { serverTime } from '../../../core/app-state';
import { CHAT_TYPES, CONFERENCE_TYPES, chatTypeReadOnly, MIN_SERVER_VERSION, USER_TYPES } from '../../../core/consts';
import { checkStatusAdmin, checkStatusSpeaker, compareAvailabilityFeatures } from '../../../core/helpers';
import type { RoomLink } from '../../rooms';
import type { ChatRoom, Flag, SharedChatAttributes } from './attributes';
import { LivingChat } from './LivingChat';

const MINUTE_MS = 60_000;

/** The questions that a chat of the list and a chat of the call history answer alike. None of them changes anything. */
export abstract class ChatFacts<Attributes extends SharedChatAttributes> extends LivingChat<Attributes> {
  protected get fields(): SharedChatAttributes {
    return this.attributes;
  }

  protected get room(): ChatRoom {
    // Empty for a chat without a room, so that the questions below get undefined instead of
    // failing.
    return this.fields.room ?? {};
  }

  isPrivateChat(): boolean {
    return this.fields.chatType === CHAT_TYPES.PRIVATE;
  }

  isRoomOrChannel(): boolean {
    return this.fields.chatType === CHAT_TYPES.ROOM || this.fields.chatType === CHAT_TYPES.CHANNEL;
  }

  hasPersonalChat(): boolean {
    return this.fields.chatType === CHAT_TYPES.PERSONAL;
  }

  /** Read-only whatever the user's rights. */
  isReadOnlyChatWithout(): boolean {
    const { chatType, isReadOnly } = this.fields;
    if (chatType === CHAT_TYPES.CHANNEL || isReadOnly === chatTypeReadOnly.read) return true;
    // The chat's own flag outranks the room's: `isReadOnly: 0` stays writable even where the room
    // says `readOnly: 1`.
    if (chatType !== CHAT_TYPES.ROOM || isReadOnly !== undefined) return false;
    return [this.room.isReadOnly, this.room.readOnly].includes(chatTypeReadOnly.read);
  }

  isReadOnlyChat(): boolean {
    return this.isReadOnlyChatWithout() && !this.hasAdmin();
  }

  hasAdmin(): boolean {
    return this.isRoomOrChannel() && checkStatusAdmin(this.getOwnRole());
  }

  hasSpeaker(): boolean {
    // A room without a call type of its own falls back to the regular one and so has no speakers.
    const hasRoles =
      this.fields.chatType === CHAT_TYPES.ROOM && this.getSupportedCallTypes() !== CONFERENCE_TYPES.REGULAR;
    return hasRoles && checkStatusSpeaker(this.getOwnRole());
  }

  /** The signed-in user's role bits in the room. */
  getOwnRole(): number | undefined {
    // `??` lets a status of 0 stand; the member list is searched only where the room names none.
    return this.room.userStatus ?? this.room.users?.find(({ id }) => id === loginUserManager.getUserId())?.status;
  }

  getUserStatus(): number | undefined {
    // Looks among the chat's own users for the chat's `userId`, not for the signed-in user.
    const { users, userId } = this.fields;
    return this.room.userStatus ?? users?.find(({ id }) => id === userId)?.status;
  }

  getSupportedCallTypes(): string {
    // An empty or missing list also means regular calls.
    return (this.isRoomOrChannel() && this.room.supportedCallTypes?.[0]) || CONFERENCE_TYPES.REGULAR;
  }

  getUsersCount(): number | undefined {
    if (this.isPrivateChat()) return 2;
    return this.isRoomOrChannel() ? this.room.usersCount : 0;
  }

  getManagerId(): string | undefined {
    return this.fields.userDetail?.manager?._id;
  }

  checkSafeChat(): Flag | undefined {
    return this.room.safeChat;
  }

  /** The messages are hidden from this user. */
  hasGuestActionsForbidden(): boolean {
    const isGuest = loginUserManager.getUserType() !== USER_TYPES.DEFAULT;
    // The first flag binds guests only, the second everybody.
    return Boolean((isGuest && this.room.guestMessageAccessForbidden) || this.room.mobileOnlyMessageAccess);
  }

  hasPhoneCallModel(): boolean {
    const type = this.fields.user?.type;
    return type === USER_TYPES.PHONE || type === USER_TYPES.EXTERNAL_PHONE;
  }

  /** Guests choose their own names, so whatever shows one tells that it is a guest's. */
  isWithGuest(): boolean {
    const { user, userDetail } = this.fields;
    return this.isPrivateChat() && [user?.type, userDetail?.type].includes(USER_TYPES.EXTERNAL);
  }

  /** The path below "/avatar/". */
  getChatAvatar(): string | null {
    if (!this.isPrivateChat() && !this.isRoomOrChannel()) return null;
    const [folder, avatar] = this.isPrivateChat() ? ['user', this.fields.user?.avatar] : ['room', this.room.avatar];
    // A string is already the whole path, as `room/path`; a thumbnail named `t` becomes `room/t`.
    // An empty string is no avatar.
    if (typeof avatar === 'string') return avatar || null;
    return avatar?.thumbnail?.nameOnServer ? `${folder}/${avatar.thumbnail.nameOnServer}` : null;
  }

  getLink(): RoomLink | null {
    return this.fields.link ?? this.room.link ?? null;
  }

  getExternalLink(): string | null {
    const link = this.getLink();
    return link && `${loginUserManager.getServer()}/#join/${link.url}`;
  }

  /** When the link ends; never, for one without a limit. */
  getLinkEnd(): number | undefined {
    const link = this.getLink();
    // `createdAt` is in milliseconds and `duration` in minutes: with 90, a link made an hour ago
    // has 30 minutes left. Zero means no limit.
    return link?.duration ? Number(link.createdAt) + link.duration * MINUTE_MS : undefined;
  }

  isLinkExpired(): boolean {
    // No link counts as expired. One without a limit is measured against infinity and never is.
    return !this.getLink() || serverTime.now() > (this.getLinkEnd() ?? Number.POSITIVE_INFINITY);
  }

  isWaitingRoomAvailable(): boolean {
    const isOffered = compareAvailabilityFeatures(MIN_SERVER_VERSION.ACCESS_BY_REQUEST);
    return isOffered && Boolean(this.getLink()?.byApproveAccess) && this.hasAdmin();
  }

  getExtNumber(): string | number | null {
    if (this.isPrivateChat()) return this.fields.userDetail?.extensionNumber ?? null;
    // A channel answers null, whatever number its room holds.
    return this.fields.chatType === CHAT_TYPES.ROOM ? (this.room.extensionNumber ?? null) : null;
  }
}
