import { withoutRepeats } from '../../core/helpers';
import { buildMessage, type SendOptions, unsentMessages } from '../../message-actions';
import { MESSAGE_TYPE, type MessageModel } from '../../records/messages';
import type { WrittenText } from '../editor/WrittenText';

/** A forward leaves by itself when the network is back, so what goes along with it does too. */
export function sendAlong(...[recipe, data, options]: [...Parameters<typeof buildMessage>, SendOptions?]): void {
  const message = buildMessage(recipe, data);
  if (message) unsentMessages.send(message, { ...options, evenOffline: true });
}

/** Sent again as the user's own, it takes the comment along: before it, or as its caption. */
export function takesComment({ attributes: { type } }: MessageModel, isHiddenLabel?: boolean): boolean {
  if (type === MESSAGE_TYPE.LOCATION) return !isHiddenLabel;
  return type !== MESSAGE_TYPE.STICKER && type !== MESSAGE_TYPE.CONTACT;
}

interface Resending {
  roomID: string;
  comment: WrittenText;
  isHiddenLabel?: boolean;
  options?: SendOptions;
}

/** Sends a message again as the user's own, without any mark of a forward. A stored file is not uploaded again. */
export function resendAsOwn(forwarded: MessageModel, { roomID, comment, isHiddenLabel, options }: Resending): void {
  const { type, file, location, nerloDocument, entities } = forwarded.attributes;
  const own = { roomID, message: forwarded.getMessage(), entities: withoutRepeats(entities ?? []) };
  const keepsCaption = Boolean(own.message) && !isHiddenLabel;
  const takesCaption = type === MESSAGE_TYPE.FILE || type === MESSAGE_TYPE.NERLODOCUMENT;
  if (type === MESSAGE_TYPE.STICKER || type === MESSAGE_TYPE.CONTACT) {
    sendAlong(type === MESSAGE_TYPE.STICKER ? 'sticker' : 'contactMobilePhone', own, options);
    return;
  }

  // A file without a caption takes the comment as that.
  const isBeside = takesComment(forwarded, isHiddenLabel) && (keepsCaption || !takesCaption);
  if (comment.message && isBeside) sendAlong('text', { roomID, ...comment }, options);
  const captioned = keepsCaption ? own : { roomID, ...comment };
  if (type === MESSAGE_TYPE.LOCATION) sendAlong('location', { ...own, location }, options);
  else if (type === MESSAGE_TYPE.FILE) sendAlong('file', { ...captioned, file }, options);
  else if (type === MESSAGE_TYPE.NERLODOCUMENT) sendAlong('nerloDocument', { ...captioned, nerloDocument }, options);
  else if (own.message) sendAlong('text', own, options);
}
