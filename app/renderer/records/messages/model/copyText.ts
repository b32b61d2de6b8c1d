/*
 * Builds the plain text that goes to the clipboard for one message. `buildCopyText` picks a label
 * for files and documents, `readBody` turns the rest of the record into text according to its
 * type, and the two are joined by a line break. Only a document with a read link needs a request,
 * which is why the result is a promise.
 */
import { NERLODOCUMENT_ACCESS_TYPES, NERLODOCUMENT_TYPES } from '../../../core/consts';
import {
  getDocFormatForNerloDocument,
  getDocumentLocalizationKeyByType,
  getEntityHref,
  parseVcard,
  withTrueAddresses,
} from '../../../core/helpers';
import { localizationManager } from '../../../core/i18n';
import { DocumentService } from '../../documents';
import { decipher } from '../decipher';
import { ENTITY_TYPE, MESSAGE_TYPE } from '../kinds';
import { mapLink } from '../mapLink';
import { required } from '../required';
import type { MessageDocument, MessageRecord } from '../wire/MessageRecord';

/** The text as it is read, with each hidden address in brackets behind its words. */
function spellOutLinks({ message, entities }: MessageRecord): string {
  // The offsets of `links` fit the returned `text` and not the raw message, because replacing a
  // shown address can change its length.
  const { text, entities: links } = withTrueAddresses(decipher(message), entities ?? []);
  let spelled = '';
  let position = 0;
  for (const link of links) {
    const href = link.type === ENTITY_TYPE.TEXT_URL && getEntityHref(text, link);
    // `position` stays where it is, so the words of a skipped entity are copied with the next
    // piece.
    if (!href) continue;
    // For links that overlap, the end never falls behind what is already copied. At position 10, a
    // link over 4 to 8 adds its address but repeats no text.
    const end = Math.max(position, link.offset + link.length);
    spelled += `${text.slice(position, end)} ( ${href} )`;
    position = end;
  }
  return spelled + text.slice(position);
}

async function askForAddress({ links }: MessageDocument): Promise<string | undefined> {
  const readLink = links?.find(({ accessType }) => accessType === NERLODOCUMENT_ACCESS_TYPES.READ);
  if (!readLink) return undefined;
  // A failed request counts as no address, so the copy still succeeds with the label of the
  // document's kind.
  const answer = await DocumentService.getDocumentUrl({ uid: readLink.id }).catch(() => undefined);
  return answer?.url;
}

async function labelDocument(record: MessageDocument | undefined): Promise<string> {
  const kind = getDocFormatForNerloDocument(record?.mimeType) ?? NERLODOCUMENT_TYPES.TEXT;
  const kindLabel = `[${getDocumentLocalizationKeyByType(kind).nominative}]`;
  return record ? `\n${(await askForAddress(record)) || kindLabel}` : kindLabel;
}

function readBody(record: MessageRecord): string {
  const { type, message, location } = record;
  switch (type) {
    case MESSAGE_TYPE.TEXT:
    case MESSAGE_TYPE.FILE:
    case MESSAGE_TYPE.NERLODOCUMENT:
      return spellOutLinks(record);
    case MESSAGE_TYPE.LOCATION:
      // A place without a text gives the map link alone, with no empty line after it.
      return [mapLink(required(location, 'location')), decipher(message)].filter(Boolean).join('\n');
    case MESSAGE_TYPE.CONTACT: {
      const numbers = parseVcard(message ?? '').phones.map(({ number }) => number);
      return numbers.join(', ') || `[${localizationManager.get('contact')}]`;
    }
    case MESSAGE_TYPE.STICKER:
      return `[${localizationManager.get('sticker')}]`;
    default:
      return '';
  }
}

/** Begins with a line break, because a copied selection writes sender and date before it. */
export async function buildCopyText(record: MessageRecord, fileKindName: string): Promise<string> {
  let label = '';
  if (record.type === MESSAGE_TYPE.FILE) label = `\n[${fileKindName}]`;
  if (record.type === MESSAGE_TYPE.NERLODOCUMENT) label = await labelDocument(record.nerloDocument);
  // Without a body the label stands in for it, and the comparison below keeps it from appearing
  // twice. A video labelled `[File]` with the text `Look` gives both, each on its own line.
  const body = readBody(record) || label;
  return body === label ? body : `${label}\n${body}`;
}
