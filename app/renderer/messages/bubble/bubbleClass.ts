import { MESSAGE_TYPE, type MessageData, type MessageModel } from '../../records/messages';

const TYPE_CLASSES = new Map<unknown, string>([
  [MESSAGE_TYPE.TEXT, 'text'],
  [MESSAGE_TYPE.STICKER, 'sticker'],
  [MESSAGE_TYPE.CONTACT, 'contact'],
  [MESSAGE_TYPE.LOCATION, 'location'],
  [MESSAGE_TYPE.NERLODOCUMENT, 'nerlodocument'],
]);

/** The classes that tell the style sheets what a bubble holds. */
export function bubbleClass(model: MessageModel, data: MessageData): string {
  if (data.isMessageNotSupported) return 'message--not-supported';
  if (data.isMessageNotValid) return 'message--not-valid';
  if (data.type !== MESSAGE_TYPE.FILE)
    return `message--${data.isReply ? 'replied-' : ''}${TYPE_CLASSES.get(data.type)}`;

  const kind = model.getMimeType(data.mimeType);
  const classes = new Set([`message--${data.isReply ? 'replied' : 'file'}-${kind}`]);
  if (data.message) classes.add('message--text');
  if (kind === 'video-not-metadata') classes.add('message--file-video-not-metadata');
  return [...classes].join(' ');
}

/** From what has been drawn, because an attachment decides by itself whether it has a picture to show. */
export function markLayout(bubble: HTMLElement): void {
  const holds = (selector: string) => bubble.querySelector(`.message-forward__item :is(${selector})`);
  const isFramed = Boolean(holds('.media-frame, .message-location'));
  bubble.classList.toggle('message__babble--framed', isFramed);
  bubble.classList.toggle('message__babble--tile', !isFramed && !holds('.message__message-text, .message-sticker'));
}
