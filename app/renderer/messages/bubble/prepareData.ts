/*
 * Turns a message record and its chat into one plain object for the templates and the drawing
 * code. `prepareData` starts from the record's JSON, or from data the caller passes instead, and
 * lays derived flags over it, so a derived value wins over a field of the same name. A contact
 * also gets the card and call details from `readCard`.
 */
import { mayCallContacts } from '../../contacts';
import { CHAT_MEDIA_TYPES } from '../../core/consts';
import { getCssPropertyValue, type PagePreview, validateCityPhone } from '../../core/helpers';
import { canOpenDocument } from '../../documents';
import { getCallManager } from '../../records/calls';
import type { ChatModel } from '../../records/chats';
import { MESSAGE_DIRECTION, MESSAGE_TYPE, type MessageData, type MessageModel } from '../../records/messages';
import { textDirection } from './textDirection';

const MAX_NUMBER_LENGTH = 25;

export type BubbleData = ReturnType<typeof prepareData>;

const isFullNumber = (phone: string) => typeof validateCityPhone(phone) !== 'string';

function readCard({ vcard }: MessageData) {
  // Only the first number counts. With an empty `phones` it is undefined and `isCityPhone` is
  // false; a missing card stays missing.
  const phoneNumber = vcard?.phones[0]?.number;
  return {
    vcard: vcard && { ...vcard, phoneNumber, isCityPhone: Boolean(phoneNumber && isFullNumber(phoneNumber)) },
    activeCall: getCallManager().isCalling,
    mayCall: mayCallContacts(),
    maxNumberLength: MAX_NUMBER_LENGTH,
  };
}

/** All that a row's templates read. */
export function prepareData(model: MessageModel, chat: ChatModel, data = model.toJSON()) {
  // Taken from the record, not from `data`, so an incoming message that could not be drawn still
  // stands on the incoming side.
  const { direction, forwardRoomID, user, metadata } = model.attributes;
  const isShowable = !data.isMessageNotValid && !data.isMessageNotSupported;
  // This also decides the side: one's own message with a `forwardRoomID` in a personal chat has
  // `isIncoming` true, yet `showsSender` stays false.
  const canGoToChat = chat.hasPersonalChat() && Boolean(forwardRoomID);
  const isFromOther = direction === MESSAGE_DIRECTION.INCOMING;
  // A video without a preview is drawn as a file's row, which the time must not cover.
  const isPicture = Boolean(data.isCompressedMedia) && data.messageMediaType !== CHAT_MEDIA_TYPES.FILE;
  const isLocation = data.type === MESSAGE_TYPE.LOCATION;
  return {
    ...data,
    ...(data.type === MESSAGE_TYPE.CONTACT && readCard(data)),
    isShowable,
    canGoToChat,
    isIncoming: isFromOther || canGoToChat,
    showsSender: isFromOther && chat.isRoomOrChannel() && Boolean(data.name),
    isSenderDeleted: Boolean(user?.isDeleted),
    showsForward: isShowable && data.isForward,
    showsQuote: isShowable && data.isReply,
    textDirection: textDirection(String(data.message)),
    metadata: metadata as PagePreview | undefined,
    isAbsoluteReaction: isShowable && isPicture && !data.message,
    canOpenDocument: Boolean(data.nerloDocument) && !data.isFailed && canOpenDocument(data.nerloDocument),
    // Reading a style costs a recalculation, so only where there is a marker.
    markerColor: isLocation ? getCssPropertyValue('--color-link-hovered').replace('#', '').trim() : undefined,
  };
}
