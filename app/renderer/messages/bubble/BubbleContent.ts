import { SafeMarkup } from '../../../ui/icon';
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
import { mendBrokenPictures } from '../bodies/brokenPictures';
import * as quotes from '../quotes/quoteTemplates';
import { formattedQuote, formattedText } from './formattedTexts';
import type { BubbleData } from './prepareData';
import type { RowOptions } from './RowOptions';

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

function sentenceOf(record: MessageRecord): SafeMarkup {
  const event = new ServiceMessageModel(record);
  const { user, message } = event.toJSON();
  event.release();
  return new SafeMarkup(`${escapeHtml(user)} ${message}`.trim());
}

/** What one drawing of a bubble holds: its body and its quote, with the attachments' views that they need. */
export class BubbleContent {
  private readonly ends: (() => unknown)[] = [];

  constructor(private readonly row: RowOptions) {}

  draw(item: HTMLElement, data: BubbleData): void {
    const body = item.querySelector<HTMLElement>('.message-forward__item');
    const quote = item.querySelector<HTMLElement>('.message-replied__message-text');
    if (body) this.drawBody(body, data);
    if (quote) this.drawQuote(quote, data);
    mendBrokenPictures(item);
  }

  clear(): void {
    for (const end of this.ends.splice(0)) end();
  }

  private drawBody(holder: HTMLElement, data: BubbleData): void {
    const { model } = this.row;
    const text = () => (data.message ? textMessageTemplate(formattedText(model), data.metadata) : '');
    switch (data.isShowable && data.type) {
      case MESSAGE_TYPE.TEXT:
        holder.innerHTML = text();
        break;
      case MESSAGE_TYPE.FILE:
        holder.innerHTML = text();
        holder.prepend(this.attachment(model, data.messageMediaType, false));
        break;
      case MESSAGE_TYPE.LOCATION:
        holder.innerHTML = locationMessageTemplate(data) + text();
        break;
      case MESSAGE_TYPE.STICKER:
        holder.innerHTML = stickerMessageTemplate(data);
        break;
      case MESSAGE_TYPE.CONTACT:
        holder.innerHTML = contactMessageTemplate(data);
        break;
      case MESSAGE_TYPE.NERLODOCUMENT:
        holder.innerHTML = documentMessageTemplate(data);
        holder.classList.add('message__media-nerlodocument');
        break;
      default:
        holder.innerHTML = messageNotSupportedTemplate({ ...data, isReply: false });
    }
  }

  private drawQuote(holder: HTMLElement, data: BubbleData): void {
    const { repliedMessageData: quoted = {}, repliedType, repliedMessage = '' } = data;
    if (repliedType === MESSAGE_TYPE.SERVICE && quoted.serviceMessage) {
      holder.innerHTML = quotes.repliedServiceTemplate({ repliedMessage: sentenceOf(quoted) });
    } else if (quoted.isMessageNotValid || quoted.isMessageNotSupported) {
      holder.innerHTML = messageNotSupportedTemplate({ ...quoted, isReply: true });
    } else if (repliedType === MESSAGE_TYPE.FILE) {
      // Only a picture of the record: the quote changes with the reply, never by itself.
      const model = new MessageModel(quoted);
      model.release();
      holder.append(this.attachment(model, data.replied?.messageMediaType, true));
    } else {
      const template = QUOTE_TEMPLATES.get(repliedType);
      holder.innerHTML = template
        ? template(data)
        : quotes.repliedTextTemplate({ ...data, repliedMessage: formattedQuote(this.row.model, repliedMessage) });
    }
  }

  private attachment(model: MessageModel, mediaType: number = CHAT_MEDIA_TYPES.FILE, isReplied = false): HTMLElement {
    const view = new MediaMessageView({ ...this.row, model, mediaType, isReplied, isLocal: false });
    this.ends.push(() => view.remove());
    view.render().$el.addClass(MEDIA_CLASSES.get(mediaType) ?? '');
    return view.el;
  }
}
