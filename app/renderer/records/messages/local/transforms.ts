/*
 * Turns message records into the local messages the interface draws. One switch on the record's
 * type picks the builder, and builders throw when a part they need is missing; a wrapper catches
 * that and yields a placeholder row instead. Records that may be faulty pass through a schema
 * check before they reach the wrapper. The two functions at the end apply these steps to a server
 * answer holding one message or a page.
 */
import * as z from 'zod/mini';
import { formatPhoneNumber, parseVcard, validateCityPhone } from '../../../core/helpers';
import { decipher } from '../decipher';
import { addressOnServer } from '../files/addresses';
import { LOCAL_MESSAGE_TYPES, MESSAGE_TYPE } from '../kinds';
import { mapLink } from '../mapLink';
import { required } from '../required';
import type { MessageRecord } from '../wire/MessageRecord';
import { type Answer, isAboutKind, readAnswer } from '../wire/readAnswer';
import { MessageDtoSchema } from '../wire/schemas';
import { hasHeader, readBase, readIdentity, readText, toUnshowable } from './commonFields';
import { applyFormatting } from './intervals';
import type { LocalMessage, LocalUserMessage } from './LocalMessage';
import { toFileMessage } from './toFileMessage';

/**
 * The address is formatted with link detection off, so "example.org, Main Street" stays one plain
 * run. An empty address gives null, yet the footer is kept.
 */
function toLocationMessage(record: MessageRecord): LocalUserMessage<'LOCATION'> {
  const { lat, lng } = required(record.location, 'location');
  const base = readBase(record);
  const address = decipher(record.message);
  return {
    ...base,
    localType: LOCAL_MESSAGE_TYPES.LOCATION,
    location: { googleMapsHref: mapLink({ lat, lng }), lat, lng },
    bubbleOptions: { hasFooter: true, hasHeader: hasHeader(base) },
    formattedMessageText: address ? applyFormatting(address, [], true) : null,
  };
}

/**
 * Only the first number of the card is brought out; the others stay in the vcard. Without a
 * number, phoneNumber is null and isNotCityPhone is false, not true.
 */
function toContactMessage(record: MessageRecord): LocalUserMessage<'CONTACT'> {
  const vcard = parseVcard(required(record.message, 'card'));
  const phoneNumber = vcard.phones[0]?.number ?? null;
  const isNotCityPhone = phoneNumber !== null && phoneNumber !== validateCityPhone(phoneNumber);
  const contact = { vcard, phoneNumber, isNotCityPhone, phoneNumberParse: formatPhoneNumber(phoneNumber) };
  return { ...readBase(record), localType: LOCAL_MESSAGE_TYPES.CONTACT, contact };
}

/**
 * May throw from any branch that requires a part, so call it through the wrapper below.
 */
function build(record: MessageRecord): LocalMessage {
  switch (record.type) {
    case MESSAGE_TYPE.TEXT:
      return { ...readBase(record), ...readText(record), localType: LOCAL_MESSAGE_TYPES.TEXT };
    case MESSAGE_TYPE.FILE:
      return toFileMessage(record);
    case MESSAGE_TYPE.LOCATION:
      return toLocationMessage(record);
    case MESSAGE_TYPE.CONTACT:
      return toContactMessage(record);
    case MESSAGE_TYPE.STICKER: {
      const sticker = { src: addressOnServer(required(record.message, 'sticker')) };
      return { ...readBase(record), localType: LOCAL_MESSAGE_TYPES.STICKER, sticker };
    }
    case MESSAGE_TYPE.SERVICE: {
      // The null userID is set after the spread so that it wins. An event then never joins a
      // sender's run in the list, and it parts the messages around it.
      const serviceMessage = required(record.serviceMessage, 'service record');
      return { ...readIdentity(record), userID: null, localType: LOCAL_MESSAGE_TYPES.SERVICE, serviceMessage };
    }
    case MESSAGE_TYPE.NERLODOCUMENT: {
      const nerloDocument = required(record.nerloDocument, 'document');
      return { ...readBase(record), ...readText(record), localType: LOCAL_MESSAGE_TYPES.NERLODOCUMENT, nerloDocument };
    }
    default:
      return toUnshowable(record, LOCAL_MESSAGE_TYPES.UNSUPPORTED);
  }
}

/** Never throws: what cannot be built becomes a row that says so. */
export function transformMessageToLocalTypes(record: MessageRecord): LocalMessage {
  try {
    return build(record);
  } catch {
    return toUnshowable(record, LOCAL_MESSAGE_TYPES.INVALID);
  }
}

/**
 * A record without issues passes the test below too, since "every" holds for an empty list. Faults
 * inside the quoted message are let through because the quote is validated again when it is read,
 * and then only the quote is marked. Any other fault makes the whole row unsupported or invalid,
 * and a kind issue outweighs the rest.
 */
export function safeParseMessage(record: unknown): LocalMessage {
  const issues = z.safeParse(MessageDtoSchema, record).error?.issues ?? [];
  const isOnlyQuoteFaulty = issues.every(({ path }) => path[0] === 'repliedMessage');
  if (isOnlyQuoteFaulty) return transformMessageToLocalTypes(record as MessageRecord);
  return toUnshowable(record, issues.some(isAboutKind) ? LOCAL_MESSAGE_TYPES.UNSUPPORTED : LOCAL_MESSAGE_TYPES.INVALID);
}

/**
 * Both callbacks are the same, so a record that cannot be built becomes an invalid row whichever
 * of them runs.
 */
export function transformToMessageDto(answer: Answer<MessageRecord>): Promise<LocalMessage> {
  return readAnswer(answer, transformMessageToLocalTypes, transformMessageToLocalTypes);
}

/** One bad record does not cost the page. */
export function transformMessagesDto(
  answer: Answer<{ messages: MessageRecord[] }>,
): Promise<{ messages: LocalMessage[] }> {
  // The first callback builds the records directly; the second checks each one against the schema,
  // so a fault stays with its own row.
  return readAnswer(
    answer,
    ({ messages }) => ({ messages: messages.map(transformMessageToLocalTypes) }),
    ({ messages }) => ({ messages: messages.map(safeParseMessage) }),
  );
}
