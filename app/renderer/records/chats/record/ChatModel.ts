/*
 * Keeps the state of one chat and answers the questions that screens ask of it: its type, who may
 * write, its counters, its members and its draft. Server data enters through `parse`, which merges
 * the entry with what only this record knows, such as an unconfirmed last message, and Backbone
 * then sets the result. Changes of users and join approvals arrive through the `handle…Change`
 * methods and go through `set`, so that listeners hear of them. The display functions are handed
 * the model itself and build rows and headings from it. `end` closes the life that `LivingChat`
 * manages and stops the typing timers.
 */
import type Backbone from 'backbone';
import _ from 'underscore';
import { safePath, TypingUsersCollection } from '../../../connection/rest';
import { asRecord, loginUserManager } from '../../../connection/session';
import { attention } from '../../../core/attention';
import { APP_EVENTS, eventBus } from '../../../core/bus';
import { CHAT_TYPES, CONFERENCE_TYPES, MIN_SERVER_VERSION, SERVICE_MESSAGE_ACTION_TYPE } from '../../../core/consts';
import { compareAvailabilityFeatures } from '../../../core/helpers';
import { listOfAnswer } from '../../living';
import {
  checkMention,
  followedPeople,
  isLocalCopy,
  type ServiceMessage,
  shownChange,
  withRenamedUser,
} from '../../messages';
import type { LoadAllOptions, RoleEntry, RoomUsersCollection } from '../../rooms';
import type { UserChangedEvent } from '../../users';
import { type ChatInfo, chatInfo } from '../display/chatInfo';
import { type ChatRow, chatRow } from '../display/chatRow';
import { type ComponentChat, componentChat } from '../display/componentChat';
import { type ServiceMessageLine, serviceMessageLine } from '../display/serviceMessageLine';
import { type TypingText, typingText } from '../display/typingText';
import type { ChatAttributes, ChatMessage, ChatUser, Draft, Flag, SharedChatAttributes } from './attributes';
import { BaseChatModel, type RequestOptions } from './BaseChatModel';
import { parseChatEntry } from './parseChatEntry';
import { roomIDOf } from './roomIds';
import { showDeletionFailure } from './showDeletionFailure';
import { unsentBeyond } from './unsentBeyond';

/**
 * These describe one message together. `unconfirmedBeyond` keeps or drops them as a set, so that a
 * kept message is not shown with the author or seen mark of another.
 */
const LAST_MESSAGE_FIELDS = ['lastMessage', 'lastMessageId', 'lastUpdateUser', 'lastOutgoingMessageSeenBy'];
const RESTRICTIONS = ['readOnly', 'safeChat', 'waitingForJoinApprove'];

/**
 * Only the first record present is asked: with a `user` that has no draft, a draft in `room` is
 * not looked at. An empty draft object counts as none.
 */
function draftOfHistory({ user, room, favorites }: ChatAttributes): Draft | undefined {
  const draft = (user ?? room ?? favorites)?.history_docs?.draftMessage;
  return draft && !_.isEmpty(draft) ? draft : undefined;
}

/** One chat as the server holds it. It is right whether or not any screen shows it: see `following`. */
export class ChatModel extends BaseChatModel<ChatAttributes> {
  /** False for a record that a screen has put together itself: its `_id`, if it has one, is not the server's. */
  declare hasServerEntry?: boolean;
  /** There was an outage since the server's entry was read. Only a message would have brought the chat up again. */
  declare mayBeOutdated?: boolean;
  /**
   * The draft `injectDraftObj` saw last, compared by identity and not by content.
   */
  declare private injectedDraft?: Draft;

  url = (): string => safePath`/user/history/chat/${this.roomID ?? ''}`;

  /**
   * Written straight into `attributes`, so no "change" is fired. Each record gets a collection of
   * its own, replacing any `typingUsers` it was made with.
   */
  initialize(): void {
    super.initialize();
    this.attributes.typingUsers = new TypingUsersCollection();
  }

  /** Who types or sends a file now, by `userID`. Screens follow its "update" and "change". */
  get typingUsers(): TypingUsersCollection {
    return this.attributes.typingUsers as TypingUsersCollection;
  }

  /** Takes an entry, or the answer to `fetch`. An answer without a chat becomes attributes as it is. */
  parse(input: unknown): ChatAttributes {
    // An input with an `_id` is the entry itself; otherwise the first item of the answer's list is
    // taken.
    const given: ChatAttributes = asRecord(input);
    const entry: ChatAttributes | undefined = given._id ? given : listOfAnswer(given)[0];
    if (!entry) return given;
    try {
      const attributes = parseChatEntry(entry);
      // The same object coming back means that nothing was converted, so neither `roomID` nor the
      // flags below are touched.
      if (attributes === entry) return entry;
      // Must come before `unconfirmedBeyond`, which looks up unsent messages by `roomID`. An entry
      // that names no room keeps the id already known.
      this.roomID = roomIDOf(entry) ?? this.roomID;
      this.hasServerEntry = true;
      this.mayBeOutdated = false;
      if (entry.lastMessage) eventBus.trigger(APP_EVENTS.MESSAGES_FETCHED, [entry.lastMessage]);
      // A draft that came from `injectDraftObj` goes only when its source has lost it.
      const draftMessage = entry.draftMessage ?? (this.has('draftMessage') ? draftOfHistory(entry) : undefined);
      // The order matters: fields of an unconfirmed message override those just served.
      // `draftMessage` is written even when undefined, which is how a draft that has gone gets
      // cleared.
      return { ...attributes, ...this.unconfirmedBeyond(entry), draftMessage, isActive: attention.isOpen(this.roomID) };
    } catch (error) {
      // The failure travels on as an attribute, for `validate` to report. A record that fails
      // validation while being constructed starts as not living, and is not filed.
      console.error(`Can't parse chat model: ${entry._id}`);
      return { errorMessage: String(error) };
    }
  }

  validate(attributes: ChatAttributes): string | undefined {
    return attributes.errorMessage;
  }

  /** Deletes the group on the server, for all its members. To drop the record, `release` it. */
  destroy(_ignored?: unknown, options: RequestOptions = {}): JQueryXHR {
    // Calls `sync` itself because the address is the room's, built from `chatId`, and not the one
    // `url` gives. The record stays untouched until the server agrees; a caller's `error` replaces
    // the default notice.
    return this.sync('delete', this, {
      ...options,
      url: safePath`/room/${this.get('chatId') ?? ''}`,
      success: (...answer) => {
        // Backbone collections remove a model when they hear this event from it.
        this.trigger('destroy', this, this.collection, {});
        this.release();
        options.success?.(...answer);
      },
      error: options.error ?? showDeletionFailure,
    });
  }

  /**
   * Gives the display row, not Backbone's copy of the attributes. Code that needs raw values has
   * to read `attributes`.
   */
  toJSON(): ChatRow {
    return chatRow(this);
  }

  toComponentJSON(): ComponentChat {
    return componentChat(this);
  }

  getChatInfo(): ChatInfo {
    return chatInfo(this);
  }

  getCallInfo(): ChatInfo {
    return this.getChatInfo();
  }

  /**
   * Writes into the given `data` and returns that same object.
   */
  getTypingText<Data extends object>(data: Data, entries = this.typingUsers): Data & TypingText {
    return Object.assign(data, typingText(entries, this.isPrivateChat()));
  }

  parseServiceMessage(serviceMessage: ServiceMessage): ServiceMessageLine {
    return serviceMessageLine(serviceMessage, this.isReadOnlyChatWithout());
  }

  /**
   * A read-only room reports CHANNEL whatever its stored type. Methods that read `chatType`
   * directly, such as `checkShowHandRaisedUsersToAll`, still see the stored one.
   */
  getChatType(): number | undefined {
    return this.get('isReadOnly') && this.room.readOnly ? CHAT_TYPES.CHANNEL : this.get('chatType');
  }

  isSystemChat(): boolean {
    return this.get('chatType') === CHAT_TYPES.SYSTEM;
  }

  checkIsSelfChat(): boolean {
    return this.get('chatId') === loginUserManager.getUserId() && !this.isSystemChat();
  }

  isWaitingForJoinApprove(): boolean {
    return Boolean(this.get('waitingForJoinApprove'));
  }

  /** The user cannot write here. */
  checkHasChatRestrictions(): boolean {
    return this.isReadOnlyChat() || this.isSystemChat() || this.isWaitingForJoinApprove();
  }

  canWrite(): boolean {
    return !this.checkHasChatRestrictions() && !this.hasGuestActionsForbidden();
  }

  checkShowHandRaisedUsersToAll(): boolean {
    const isShown = this.getSupportedCallTypes() === CONFERENCE_TYPES.REGULAR || this.room.showHandRaisedUsersToAll;
    return this.get('chatType') === CHAT_TYPES.ROOM && Boolean(isShown);
  }

  checkShowHandRaisedUsersToAllWithAdmin(): boolean {
    // Comes first, so that on a server without this feature even an admin or speaker gets false.
    if (!compareAvailabilityFeatures(MIN_SERVER_VERSION.SHOW_HAND_RAISED_USER_TO_ALL)) return false;
    return this.checkShowHandRaisedUsersToAll() || this.hasAdmin() || this.hasSpeaker();
  }

  getExtNumber(): string | number | null {
    // With `||`, a 0 or an empty string also falls through to the inherited number.
    return this.get('extensionNumber') || super.getExtNumber();
  }

  getAccessByRequest(): Flag {
    // With `??`, the chat's own false wins over the room's true; only null or undefined lets the
    // room decide.
    return this.get('accessByRequest') ?? this.room.accessByRequest ?? null;
  }

  getAllowReactions(): Flag | undefined {
    return this.get('allowReactions') ?? this.room.allowReactions;
  }

  /** Whether an incoming message raises the counter while the chat is closed. */
  countsAsUnread(_message: ChatMessage): boolean {
    return true;
  }

  incUnreadCount(options?: Backbone.Silenceable): this {
    return this.set({ unreadCount: (this.get('unreadCount') ?? 0) + 1 }, options);
  }

  decUnreadCount(options?: Backbone.Silenceable): this {
    const count = this.get('unreadCount') ?? 0;
    // At 0 the record is returned as it is, with no "change", so the counter does not go negative.
    return count > 0 ? this.set({ unreadCount: count - 1 }, options) : this;
  }

  incMentionCount(message: ChatMessage, options?: Backbone.Silenceable): this {
    if (!this.isMentionedIn(message)) return this;
    return this.set({ unreadMentionsCount: (this.get('unreadMentionsCount') ?? 0) + 1 }, options);
  }

  isMentionedIn(message: ChatMessage): boolean {
    return checkMention(message.entities, this.get('chatId'));
  }

  /** Only the first call loads anything. */
  getChatUsers(options?: LoadAllOptions): RoomUsersCollection {
    return this.chatUsers ?? this.createChatUsers(options);
  }

  setChatUserDetails(userId: string | null | undefined): void {
    // The own user is added at once, without a request. Another user is added when the answer
    // arrives, and only if `chatUsers` exists by then.
    if (userId === loginUserManager.getUserId()) this.chatUsers?.add(loginUserManager.getUser());
    else if (userId) void this.requestUser(userId).then((user) => user && this.chatUsers?.add(user));
  }

  /** In place and unannounced. */
  removeUser(entry: RoleEntry): void {
    const { room } = this;
    if (!this.isRoomOrChannel() || !room.users) return;
    // Members are compared by identity: an equal copy of an entry removes nobody.
    room.users = room.users.filter((member) => member !== entry);
    room.usersCount = room.users.length;
  }

  /** Makes this the private chat with a user. The callback also runs when that user could not be fetched. */
  handleNewChatInfo(userId: string, callback?: () => void): void {
    void this.requestUser(userId).then((user) => {
      // One `set` for all three, so that no listener finds the new user beside the old id or type.
      if (user) this.set({ user, chatId: user._id, chatType: CHAT_TYPES.PRIVATE });
      callback?.();
    });
  }

  injectDraftObj(): void {
    const draftMessage = draftOfHistory(this.attributes);
    // Its source stays until the next fetch, and must not bring back a text that has been sent meanwhile.
    if (draftMessage === this.injectedDraft) return;
    // Noted even when the chat has a draft already, so the same source object is tried once. After
    // a fetch the source is a new object and may fill an empty draft again.
    this.injectedDraft = draftMessage;
    if (draftMessage && _.isEmpty(this.get('draftMessage'))) this.set({ draftMessage }, { silent: true });
  }

  handleUserDataChange(change: UserChangedEvent): void {
    super.handleUserDataChange(change);
    const shown = shownChange(change);
    if (!shown) return;
    const author = this.get('lastUpdateUser');
    const { name } = shown.user;
    // A copy is needed: Backbone compares old and new values, and an object changed in place would
    // equal itself and fire no "change".
    if (name && author?._id === change._id) this.set({ lastUpdateUser: { ...author, name } });
    const serviceMessage = this.renamableServiceMessage();
    if (!serviceMessage) return;
    this.set({ lastMessage: { ...this.get('lastMessage'), serviceMessage: withRenamedUser(serviceMessage, shown) } });
  }

  handleChatDataChange({ chatId, waitingForJoinApprove }: ChatAttributes): void {
    // The event's `chatId` is matched with the entry's `_id`, not with this record's `chatId`.
    // Flags are compared as booleans, so going from undefined to 0 or false announces nothing.
    if (chatId !== this.id || Boolean(waitingForJoinApprove) === this.isWaitingForJoinApprove()) return;
    this.set({ waitingForJoinApprove });
    eventBus.trigger(APP_EVENTS.UPDATE_DIALOG_MODEL, this);
  }

  end(): void {
    super.end();
    // Timers go before the reset, because afterwards their entries can no longer be reached
    // through the collection.
    for (const entry of this.typingUsers.models) clearTimeout(entry.get('timeoutID'));
    if (this.typingUsers.length > 0) this.typingUsers.reset();
  }

  protected get restrictions(): readonly string[] {
    return RESTRICTIONS;
  }

  protected get partnerId(): string | undefined {
    return this.isPrivateChat() ? this.get('user')?._id : undefined;
  }

  /**
   * The partner of a private chat takes the place of the last author. Ids in the list may be
   * undefined.
   */
  protected namedUserIds(): unknown[] {
    const notice = this.renamableServiceMessage() ?? {};
    return [this.partnerId ?? this.get('lastUpdateUser')?._id, ...followedPeople(notice).map((user) => user?._id)];
  }

  protected changePartner(fields: ChatUser, names: string[], alongside?: SharedChatAttributes): void {
    // `alongside` is spread last, so a subclass can override the two picked fields; `ContactModel`
    // passes all of them.
    super.changePartner(fields, names, { ..._.pick(fields, 'doNotDisturb', 'showCallStatus'), ...alongside });
  }

  protected createChatUsers(options?: LoadAllOptions): RoomUsersCollection {
    const members = super.createChatUsers(options);
    if (this.isPrivateChat()) {
      // Runs after the inherited method, since `setChatUserDetails` adds to `this.chatUsers` and
      // skips the own user if that is missing.
      this.setChatUserDetails(loginUserManager.getUserId());
      this.setChatUserDetails(this.partnerId);
    }
    return members;
  }

  /** An own message that the server has not confirmed stays the last one, with its mark, until a newer one passes it. */
  private unconfirmedBeyond({ lastMessage: served }: ChatAttributes): ChatAttributes {
    const { lastMessage: own, lastUpdate = 0 } = this.attributes;
    if (!own || !isLocalCopy(own)) return unsentBeyond(this.roomID, served);
    // With `lastUpdate` 100, a served message created at 90 or 100 leaves the own one in place,
    // and one created at 120 replaces it. The same `localID` means the server has confirmed the
    // message, so the served copy wins. No served message counts as created at 0.
    const stays = served?.localID !== own.localID && (served?.created ?? 0) <= lastUpdate;
    return stays ? _.pick(this.attributes, LAST_MESSAGE_FIELDS) : {};
  }

  private renamableServiceMessage(): ServiceMessage | undefined {
    const service = this.get('lastMessage')?.serviceMessage;
    // An undefined `actionType` becomes NaN, fails the comparison and leaves the message out.
    return service?.userFrom && Number(service.actionType) <= SERVICE_MESSAGE_ACTION_TYPE.REMOVE_FROM_GROUP
      ? service
      : undefined;
  }
}
