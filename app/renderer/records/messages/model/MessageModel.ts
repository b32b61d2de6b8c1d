/*
 * Holds one message record as a Backbone model and derives from it the chat, the media kind, the
 * copy text and the template data. Server answers enter through `parse`; `initialize` then files
 * the model in the shared indexes `livingMessages` and `recordsByPerson`, and each "change" files
 * it anew under its current keys. The handlers for events about one message compare room and
 * message id themselves before they write. `release`, which `destroy` also calls, stops the filing
 * and drops the model from the indexes.
 */
import type Backbone from 'backbone';
import _ from 'underscore';
import { BaseModel, type RequestHandle, safePath } from '../../../connection/rest';
import { asRecord, loginUserManager } from '../../../connection/session';
import { APP_EVENTS, eventBus } from '../../../core/bus';
import { CHAT_MEDIA_TYPES, CHAT_TYPES, httpType } from '../../../core/consts';
import {
  deepCopy,
  getChatIdFromRoomID,
  getChatTypeFromRoomID,
  getMessageMediaType,
  isFirstMessageIdNewer,
} from '../../../core/helpers';
import { localizationManager } from '../../../core/i18n';
import { LivingRecords } from '../../living';
import { decipher } from '../decipher';
import { fieldsAfterQuotedEdit, fieldsAfterUserChange } from '../dependentFields';
import { getAttachmentType } from '../files/attachmentTypes';
import { ATTACHMENT_TYPE, MESSAGE_DIRECTION, MESSAGE_TYPE, PIN_STATUS } from '../kinds';
import { recordsByPerson, type ShownChange } from '../userChange';
import { isLocalCopy, type MessageEntity, type MessageRecord } from '../wire/MessageRecord';
import { buildCopyText } from './copyText';
import type { MessageAttributes } from './MessageAttributes';
import { mergeReactions, type ReactionChange } from './mergeReactions';
import { getMimeKind } from './mimeKinds';
import { type ReadingDetails, readDetails } from './readingDetails';
import { type MessageData, readTemplateData } from './templateData';
import { templateOfKind } from './templateOfKind';

export interface ReactionsChange {
  roomId: string;
  messageId: string;
  reactions: ReactionChange[];
}

export interface PinChange {
  /** The room id. */
  chatId: string;
  /**
   * `handleUnpinnedAll` doesn't read it; the handlers for a single message compare it with the
   * model's id.
   */
  messageId?: string;
  /**
   * A truthy value means a pin for everybody; zero or a missing value makes it the user's own pin.
   */
  pinnedForAll?: number;
}

/** An event about a whole chat finds only the messages that it can change, however many are loaded. */
export const livingMessages = {
  byId: new LivingRecords<MessageModel>(),
  /** Those that answer a message, by its id. */
  byQuotedId: new LivingRecords<MessageModel>(),
  unseenByRoom: new LivingRecords<MessageModel>(),
  pinnedByRoom: new LivingRecords<MessageModel>(),
};

const FILE_KIND_KEYS = new Map<number, string>([
  [CHAT_MEDIA_TYPES.AUDIO, 'audio-file'],
  [CHAT_MEDIA_TYPES.VIDEO, 'video-file'],
  [CHAT_MEDIA_TYPES.PHOTO, 'picture'],
]);
/**
 * Both fields are reset together, because `isPinned` is true if either of them is set.
 */
const UNPINNED = { pinnedForAll: PIN_STATUS.UNPINNED, pinnedForSelf: PIN_STATUS.UNPINNED };
/**
 * Spread by `merge` when the server's copy takes the place of a local one. `error` is listed as
 * `undefined` so that `set` overwrites an earlier error; leaving the key out would keep it.
 */
const CONFIRMED = {
  isSending: false,
  isFailed: false,
  isFileUploading: false,
  fileUploadProgress: 100,
  error: undefined,
};

/**
 * `parse` stores the result as an attribute, so it is judged once, against whoever is signed in
 * then. `getIsMine` asks again at each call, and looks at `user._id` instead of `userID`.
 */
export function directionOf(userID: string | undefined): number {
  return userID === loginUserManager.getUserId() ? MESSAGE_DIRECTION.OUTGOING : MESSAGE_DIRECTION.INCOMING;
}

/** One message as the server sent it, unchecked. It follows the server until whoever made it calls `release`. */
export class MessageModel extends BaseModel<MessageAttributes> {
  static {
    // It sits on the prototype because Backbone reads `idAttribute` while its constructor sets the
    // first attributes, which is before a field of this class would get its value.
    MessageModel.prototype.idAttribute = '_id';
  }

  /**
   * Only declared, as a real field could be reset to `undefined` after the base constructor has
   * already filled it.
   */
  declare id: string;
  /** The attributes that it was made with. */
  declare options: MessageAttributes;
  /**
   * The last deciphered text together with the raw value it came from. `getMessage` compares that
   * value with the current one, so a changed `message` is deciphered anew without any event having
   * to clear this.
   */
  private deciphered?: { field: string | undefined; text: string };

  updateUrl(): string {
    return safePath`/message/update/${String(this.id)}`;
  }

  /** A subclass with an `initialize` of its own hears no events. */
  override initialize(attributes: MessageAttributes = {}): void {
    // A deep copy, so that later changes to nested objects of the record don't reach it.
    this.options = deepCopy(attributes);
    // The attributes were set before the listener below existed, so the first filing has to be
    // called directly.
    this.file();
    // `file` reads its keys from the attributes, so an attribute that it uses must not be written
    // with `setQuietly`, which fires neither of these events and would leave the model under an
    // old key.
    this.on('changeId change', this.file, this);
  }

  handleUserDataChange(change: ShownChange): void {
    this.set(fieldsAfterUserChange(this.attributes, change));
  }

  handleQuotedEdit(edited: MessageRecord): void {
    this.set(fieldsAfterQuotedEdit(this.attributes, edited));
  }

  handleReactionsChanged({ roomId, messageId, reactions }: ReactionsChange): void {
    if (this.isNamed(roomId, messageId)) this.setQuietly('reactions', mergeReactions(this.get('reactions'), reactions));
  }

  handlePinned({ chatId, messageId, pinnedForAll = PIN_STATUS.UNPINNED }: PinChange): void {
    if (!this.isNamed(chatId, messageId)) return;
    // The two pins exclude each other. With `pinnedForAll` 1 the message is pinned for all and the
    // user's own pin is cleared; with the value left out it becomes the user's own pin.
    this.set({ pinnedForAll, pinnedForSelf: pinnedForAll ? PIN_STATUS.UNPINNED : PIN_STATUS.PINNED });
  }

  handleUnpinned({ chatId, messageId }: PinChange): void {
    if (this.isNamed(chatId, messageId)) this.set(UNPINNED);
  }

  handleUnpinnedAll({ chatId }: PinChange): void {
    // Messages without a pin are passed over, so that missing pin fields aren't filled in and no
    // needless "change" redraws them.
    if (chatId === this.get('roomID') && this.isPinned()) this.set(UNPINNED);
  }

  /** The user's own reading says nothing of whether anybody else has seen what they wrote. */
  handleRead(newest: { _id: string; created?: number }, isOwnReading: boolean): void {
    // A message that has been seen needs no second mark, and a local copy isn't yet on the server
    // for anybody to read.
    if (this.get('seenByCount') || isLocalCopy(this.attributes) || (isOwnReading && this.getIsMine())) return;
    const id = String(this.id);
    // Ids tell only the second, and a forward of many messages falls into one.
    const isOfItsSecond =
      !isFirstMessageIdNewer(id, newest._id) && Number(this.get('created')) <= Number(newest.created);
    // Reading the newest message covers what came before it: the message itself, those with an
    // older id, and those of the same second that weren't created later. If `newest` was created
    // at 1005, one of that second from 1000 is marked and one from 1010 is not; a missing
    // `created` becomes NaN and fails the comparison. The count 1 only says that somebody has seen
    // it.
    if (id === newest._id || isFirstMessageIdNewer(newest._id, id) || isOfItsSecond) this.set({ seenByCount: 1 });
  }

  handleUploadProgress(percent: number): void {
    this.setQuietly('fileUploadProgress', percent);
  }

  /** Takes another copy of the same message. The server's copy ends whatever state the local one was in. */
  merge(record: MessageRecord): this {
    if (isLocalCopy(record)) return this.set(record);
    // The order of the spreads matters. `reactions` is cleared first, so a record without any
    // removes the old ones; `CONFIRMED` joins in only if this model is still a local copy; the
    // record comes last and wins over both.
    return this.set({ reactions: undefined, ...(isLocalCopy(this.attributes) && CONFIRMED), ...record });
  }

  getIsMine(): boolean {
    return this.get('user')?._id === loginUserManager.getUserId();
  }

  getMessage(): string {
    const field = this.get('message');
    if (!this.deciphered || this.deciphered.field !== field) this.deciphered = { field, text: decipher(field) };
    return this.deciphered.text;
  }

  getTypeTemplate(): string | undefined {
    return templateOfKind(this.get('type'));
  }

  /** Sends the text as it is given. The model keeps the old one until the server has answered. */
  update(message: string, entities: MessageEntity[] = [], options: Backbone.ModelSaveOptions = {}): RequestHandle {
    // Backbone's sync sends `attrs` in place of `toJSON()`, which here yields template data and
    // not a record. The keys after `options` win, so a caller can add callbacks but can't change
    // the address or the body.
    const request = {
      ...options,
      url: this.updateUrl(),
      type: httpType.POST,
      contentType: 'application/json',
      attrs: { message, entities },
    };
    // The `null` means that no attribute is set before the request; new values arrive with the
    // answer, by way of `parse`.
    return this.save(null, request) as unknown as RequestHandle;
  }

  getMimeType(mimeType?: string): string {
    return getMimeKind(mimeType, this.get('file'));
  }

  getMimeTypeReplied(mimeType?: string): string {
    return getMimeKind(mimeType, this.get('repliedMessage')?.file);
  }

  getMediaType(mimeType?: string): number {
    return getMessageMediaType(this.getMimeType(mimeType));
  }

  getMediaTypeReplied(mimeType?: string): number {
    return getMessageMediaType(this.getMimeTypeReplied(mimeType));
  }

  getTypeFileName(): string {
    const attachment = this.get('file');
    if (!attachment) return '';
    // A kind without an entry is called a file. That includes a video whose `videoPreviewUri` is
    // null, since `getMimeKind` gives it a kind of its own.
    return localizationManager.get(FILE_KIND_KEYS.get(this.getMediaType(attachment.file?.mimeType)) ?? 'file');
  }

  getInfoForCopyMessage(): Promise<string> {
    return buildCopyText(this.attributes, this.getTypeFileName());
  }

  getChatId(): string | null | undefined {
    const { user, favorites, room, roomID } = this.attributes;
    switch (this.getChatType()) {
      case CHAT_TYPES.PRIVATE:
        return user?._id;
      case CHAT_TYPES.PERSONAL:
        return favorites?._id;
      case CHAT_TYPES.CHANNEL:
      case CHAT_TYPES.ROOM:
        // The loaded room comes first; otherwise the id is cut from the room id, so `3-weekly`
        // gives `weekly`.
        return room?._id ?? getChatIdFromRoomID(roomID);
      default:
        return null;
    }
  }

  getChatType(): number {
    // A type that isn't numeric becomes NaN, which equals no chat type, and `getChatId` then
    // answers `null`.
    return Number(getChatTypeFromRoomID(this.get('roomID')));
  }

  getMessageDetails(usersCount: number, chatType: number): ReadingDetails {
    return readDetails(this.attributes, usersCount, chatType);
  }

  isVideoNotMetaData(): boolean {
    const { type, file } = this.attributes;
    const isVideo = type === MESSAGE_TYPE.FILE && getAttachmentType(file?.file) === ATTACHMENT_TYPE.VIDEO;
    // Only an explicit `null` counts here. A video with no `metaData` at all gives `undefined` and
    // so false, although `getMimeKind` treats it as one without a preview.
    return isVideo && file?.metaData?.videoPreviewUri === null;
  }

  isIncoming(): boolean {
    const { direction, type } = this.attributes;
    // Service messages can carry the incoming direction as well, but nobody wrote them to the
    // user.
    const isFromSomebody = direction === MESSAGE_DIRECTION.INCOMING && type !== MESSAGE_TYPE.SERVICE;
    return isFromSomebody && this.getChatType() !== CHAT_TYPES.PERSONAL;
  }

  override toJSON(): MessageData {
    return readTemplateData(this);
  }

  /** Announces that the message is gone. Deleting it on the server is the socket's business. */
  override destroy(model: unknown = this, collection: unknown = this.collection): false {
    // Backbone collections remove a model on this event. It fires before `release`, so listeners
    // meet the model while it is still filed.
    this.trigger('destroy', model, collection);
    this.release();
    eventBus.trigger(APP_EVENTS.DELETE_SHARED_MESSAGE, this);
    return false;
  }

  override parse(answer: unknown): MessageAttributes | undefined {
    const record: MessageAttributes & { data?: unknown } = asRecord(answer);
    if (record._id) return { ...record, direction: directionOf(record.userID), selected: false };
    // An answer without an `_id` of its own may carry the fields in `data`. `user` is left out so
    // that the model keeps the one it has; with no `data` either, `undefined` leaves the
    // attributes as they are.
    return record.data ? _.omit(asRecord(record.data), 'user') : undefined;
  }

  /** An edit that is on its way goes on: leaving the chat must not lose it. */
  release(): void {
    // The listener has to go before the indexes are cleared, or a later change, such as the answer
    // to an edit, would file the model again.
    this.off('changeId change', this.file, this).stopListening();
    for (const index of Object.values(livingMessages)) index.drop(this);
    recordsByPerson.drop(this);
    this.trigger('release', this);
  }

  private file(): void {
    const { _id, roomID, seenByCount, userID, repliedMessageId, repliedMessage, forwardFromUserId } = this.attributes;
    livingMessages.byId.file(this, _id);
    livingMessages.byQuotedId.file(this, repliedMessageId);
    // The key is the room id as long as nobody has seen the message, and `false` afterwards, so a
    // "change" moves it out of the unseen ones. The pinned index below works the same way.
    livingMessages.unseenByRoom.file(this, !seenByCount && roomID);
    livingMessages.pinnedByRoom.file(this, this.isPinned() && roomID);
    recordsByPerson.file(this, userID, repliedMessage?.userID, forwardFromUserId);
  }

  private isNamed(roomID: string, messageId: string | undefined): boolean {
    return roomID === this.get('roomID') && messageId === this.id;
  }

  private isPinned(): boolean {
    return Boolean(this.get('pinnedForAll') || this.get('pinnedForSelf'));
  }

  /** Tells those who follow this one attribute, and spares the bubble the redraw of a "change". */
  private setQuietly<Name extends keyof MessageAttributes>(name: Name, value: MessageAttributes[Name]): void {
    // `silent` suppresses the event of the single attribute too, so that one is triggered by hand.
    // It fires even if the value is the same as before.
    this.set(name, value, { silent: true }).trigger(`change:${name}`, this, value);
  }
}
