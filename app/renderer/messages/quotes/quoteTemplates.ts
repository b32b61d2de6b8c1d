/*
 * Renders the quote of the replied message as markup, with one function for each kind of message.
 * All of them feed the same template and differ in `kind`, icon and the source of the text. They
 * touch no page: the caller inserts the returned string.
 */
import type { SafeMarkup } from '../../../ui/icon';
import { localizationManager } from '../../core/i18n';
import { addressOnServer } from '../../records/messages';
import quote from './quote.hbs';
import './quotes.css';

export interface QuoteData {
  repliedUserName?: string | null;
  repliedUserColor?: string | null;
  /** Plain text is escaped. Of a sticker, its path. */
  repliedMessage?: string | SafeMarkup;
  replied?: { vcard?: { fullName?: string } };
  /**
   * Read by the document quote alone, as a fallback for a missing sender name or text.
   */
  repliedMessageData?: { user?: { name?: string }; nerloDocument?: { name?: string } };
}

const words = (key: string) => localizationManager.get(key);

/**
 * `look` is for icons whose style is named differently from the file: `mediaIcon('stickers',
 * 'sticker')` has the name `stickers` but classes with `svg-icon__sticker`.
 */
const mediaIcon = (name: string, look = name) => ({
  name,
  namespace: 'media',
  class: `svg-icon__${look}--unread svg-icon__${look}--mini`,
});

export function repliedTextTemplate(data: QuoteData): string {
  // `data` is spread first, so the function's own `kind` and `text` win over fields of the same
  // name.
  return quote({ ...data, kind: 'text', text: data.repliedMessage });
}

export function repliedLocationTemplate(data: QuoteData): string {
  return quote({ ...data, kind: 'location', icon: mediaIcon('location'), text: words('location') });
}

export function repliedContactTemplate(data: QuoteData): string {
  return quote({ ...data, kind: 'contact', icon: mediaIcon('contact'), text: data.replied?.vcard?.fullName });
}

/** Call `showStickerFallback` once it is in the page. */
export function repliedStickerTemplate(data: QuoteData): string {
  // A missing path becomes an empty string here; `String` alone would turn it into the word
  // "undefined".
  const stickerAddress = addressOnServer(String(data.repliedMessage ?? ''));
  const icon = mediaIcon('stickers', 'sticker');
  return quote({ ...data, kind: 'sticker', stickerAddress, icon, text: words('sticker') });
}

export function repliedDocumentTemplate(data: QuoteData): string {
  const { user, nerloDocument } = data.repliedMessageData ?? {};
  // The text goes through `String` for the test because a markup object is truthy even when its
  // content is empty. An empty text gives way to the document's name, whereas the sender's name is
  // replaced only when null or undefined.
  return quote({
    ...data,
    kind: 'document',
    repliedUserName: data.repliedUserName ?? user?.name,
    icon: { name: 'nerlo-document-extension', namespace: 'documents' },
    text: String(data.repliedMessage ?? '') ? data.repliedMessage : nerloDocument?.name,
  });
}

/** `repliedMessage` is the event's sentence. */
export function repliedServiceTemplate({ repliedMessage }: QuoteData): string {
  // Only the sentence is passed on, so a sender name or colour in the data does not reach the
  // template.
  return quote({ kind: 'service', text: repliedMessage });
}

export function repliedDeletedTemplate({ repliedMessage }: QuoteData): string {
  return quote({ kind: 'deleted', text: repliedMessage });
}
