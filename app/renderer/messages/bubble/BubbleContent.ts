import { SafeMarkup } from '../../../ui/icon';
import { fill } from '../../components/view';
import { CHAT_MEDIA_TYPES } from '../../core/consts';
import { escapeHtml } from '../../core/helpers';
import { MediaMessageView, messageNotSupportedTemplate } from '../../media';
import { MESSAGE_TYPE, MessageModel, type MessageRecord, ServiceMessageModel } from '../../records/messages';
import {
  contactMessageTemplate,
  documentMessageTemplate,
  locationMessageTemplate,
  stickerMessageTemplate,
  textMessageTemplate,
} from '../bodies/bodyTemplates';
import * as quotes from '../quotes/quoteTemplates';
import { formattedQuote, formattedText } from './formattedTexts';
import type { BubbleData } from './prepareData';
import type { RowOptions } from './RowOptions';
import senderTemplate from './sender.hbs';

const MEDIA_CLASSES = new Map<unknown, string>([
  [CHAT_MEDIA_TYPES.PHOTO, 'message__media-photo'],
  [CHAT_MEDIA_TYPES.FILE, 'message__media-file'],
  [CHAT_MEDIA_TYPES.AUDIO, 'message__media-audio'],
  [CHAT_MEDIA_TYPES.VIDEO, 'message__media-video'],
]);

const QUOTE_TEMPLATES = new Map<unknown, (data: quotes.QuoteData) => string>([
  [MESSAGE_TYPE.STICKER, quotes.repliedStickerTemplate],
  [MESSAGE_TYPE.LOCATION, quotes.repliedLocationTemplate],
  [MESSAGE_TYPE.CONTACT, quotes.repliedContactTemplate],
  [MESSAGE_TYPE.NERLODOCUMENT, quotes.repliedDocumentTemplate],
  [MESSAGE_TYPE.DELETED, quotes.repliedDeletedTemplate],
]);

/** Another kind of attachment gets another place, and with it another view. */
const placeOf = (mediaType: number = CHAT_MEDIA_TYPES.FILE) =>
  `<div class="${MEDIA_CLASSES.get(mediaType) ?? ''}" data-attachment="${mediaType}"></div>`;

function sentenceOf(record: MessageRecord): SafeMarkup {
  const event = new ServiceMessageModel(record);
  const { user, message } = event.toJSON();
  event.release();
  return new SafeMarkup(`${escapeHtml(user)} ${message}`.trim());
}

/** What a bubble holds: its sender, body and quote, with the views of the attachments in them. */
export class BubbleContent {
  private readonly attachments = new Map<Element, MediaMessageView>();

  constructor(private readonly row: RowOptions) {}

  draw(item: HTMLElement, data: BubbleData): void {
    fill(item.querySelector('.message__header'), data.showsSender ? senderTemplate(data) : '');
    fill(item.querySelector('.message-forward__item'), this.bodyOf(data));
    fill(item.querySelector('.message-replied__message-text'), this.quoteOf(data));
    for (const [place, view] of this.attachments) if (!item.contains(place)) this.end(place, view);
    for (const place of item.querySelectorAll<HTMLElement>('[data-attachment]')) this.showAttachment(place, data);
  }

  clear(): void {
    for (const [place, view] of this.attachments) this.end(place, view);
  }

  private bodyOf(data: BubbleData): string {
    const text = () => (data.message ? textMessageTemplate(formattedText(this.row.model), data.metadata) : '');
    switch (data.isShowable && data.type) {
      case MESSAGE_TYPE.TEXT:
        return text();
      case MESSAGE_TYPE.FILE:
        return placeOf(data.messageMediaType) + text();
      case MESSAGE_TYPE.LOCATION:
        return locationMessageTemplate(data) + text();
      case MESSAGE_TYPE.STICKER:
        return stickerMessageTemplate(data);
      case MESSAGE_TYPE.CONTACT:
        return contactMessageTemplate(data);
      case MESSAGE_TYPE.NERLODOCUMENT:
        return documentMessageTemplate(data);
      default:
        return messageNotSupportedTemplate({ ...data, isReply: false });
    }
  }

  private quoteOf(data: BubbleData): string {
    const { repliedMessageData: quoted = {}, repliedType, repliedMessage = '' } = data;
    if (!data.showsQuote) return '';
    if (repliedType === MESSAGE_TYPE.SERVICE && quoted.serviceMessage) {
      return quotes.repliedServiceTemplate({ repliedMessage: sentenceOf(quoted) });
    }
    if (quoted.isMessageNotValid || quoted.isMessageNotSupported) {
      return messageNotSupportedTemplate({ ...quoted, isReply: true });
    }
    if (repliedType === MESSAGE_TYPE.FILE) return placeOf(data.replied?.messageMediaType);
    const template = QUOTE_TEMPLATES.get(repliedType);
    if (template) return template(data);
    return quotes.repliedTextTemplate({ ...data, repliedMessage: formattedQuote(this.row.model, repliedMessage) });
  }

  private showAttachment(place: HTMLElement, { repliedMessageData: quoted }: BubbleData): void {
    const isReplied = Boolean(place.closest('.message-replied'));
    const known = this.attachments.get(place);
    if (known && isReplied) known.model.set(quoted ?? {});
    if (known) return void known.render();

    const model = isReplied ? new MessageModel(quoted) : this.row.model;
    // The quote's record changes with the reply, never by itself.
    if (isReplied) model.release();
    const mediaType = Number(place.dataset.attachment);
    const view = new MediaMessageView({ ...this.row, el: place, model, mediaType, isReplied, isLocal: false });
    this.attachments.set(place, view.render());
  }

  private end(place: Element, view: MediaMessageView): void {
    this.attachments.delete(place);
    view.remove();
  }
}
