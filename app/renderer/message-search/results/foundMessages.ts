/*
 * Turns the server's answer to a message search into results for the list. A page that fits its
 * schema is converted as a whole; otherwise its records are checked one by one, and each bad one
 * becomes a placeholder with an id, a kind of error and the original data. The rows later read
 * from that data whatever sender and date are still usable.
 */
import _ from 'underscore';
import * as z from 'zod/mini';
import { asRecord } from '../../connection/session';
import { decryptText } from '../../core/cipher';
import { log } from '../../core/logging';
import { type Answer, FoundMessageDtoSchema, isAboutKind, type Page, readAnswer } from '../../records/messages';

export const MESSAGE_VALIDATION_ERROR_TYPE = {
  UNKNOWN_MESSAGE_TYPE: 'unknown-message-type',
  SCHEMA_VALIDATION_FAILED: 'schema-validation-failed',
} as const;

type FoundMessageDto = z.output<typeof FoundMessageDtoSchema>;

export type FoundChatMessage = ReturnType<typeof transformFoundMessageDtoToFoundMessage>;

/** Stands for a record that fails its schema. */
interface InvalidFoundMessage {
  _validationType: 'INVALID';
  _id: string;
  errorType: (typeof MESSAGE_VALIDATION_ERROR_TYPE)[keyof typeof MESSAGE_VALIDATION_ERROR_TYPE];
  originalData: unknown;
  error: z.core.$ZodError;
}

export type SearchResult = FoundChatMessage | InvalidFoundMessage;

/**
 * Decrypts the text, leaves an empty or missing one alone, and lifts the nested file and thumbnail
 * name to where the rows read them.
 */
function transformFoundMessageDtoToFoundMessage(found: FoundMessageDto) {
  const { _id, created, type, message, file, nerloDocument, user } = found;
  return {
    ...{ _id, created, type, nerloDocument },
    message: message && decryptText(message),
    file: file?.file,
    user: { name: user.name, avatar: user.avatar.thumbnail.nameOnServer },
  };
}

function transformFoundMessagesDtoToFoundMessages({ list, page, size, totalCount }: Page<FoundMessageDto>) {
  const messages: SearchResult[] = list.map(transformFoundMessageDtoToFoundMessage);
  return { page, size, totalCount, messages, messagesCount: totalCount };
}

/**
 * The id serves as the row's key, so a record without a usable one gets an id from time and
 * chance. Such an id is new each time the answer is read. One issue about the kind is enough for
 * 'unknown-message-type', whatever else is wrong.
 */
function toPlaceholder(originalData: unknown, error: z.core.$ZodError): InvalidFoundMessage {
  const { UNKNOWN_MESSAGE_TYPE, SCHEMA_VALIDATION_FAILED } = MESSAGE_VALIDATION_ERROR_TYPE;
  const { _id } = asRecord(originalData);
  return {
    _validationType: 'INVALID',
    _id: typeof _id === 'string' ? _id : `invalid-${Date.now()}-${Math.random()}`,
    errorType: error.issues.some(isAboutKind) ? UNKNOWN_MESSAGE_TYPE : SCHEMA_VALIDATION_FAILED,
    originalData,
    error,
  };
}

/** Throws for a page that has no list. */
function readEachOnItsOwn(page: Page<unknown>) {
  log.warn('Schema validation error, proceeding to manual message processing:', `page ${page.page}`);
  // Each check yields either `data` or `error`, and the two `flatMap` calls sort the records by
  // that. A list of bad x, bad y and a good one comes out as good, x, y. `totalCount` stays as the
  // server sent it, so placeholders are counted too.
  const checked = page.list.map((record) => ({ record, ...z.safeParse(FoundMessageDtoSchema, record) }));
  const found = transformFoundMessagesDtoToFoundMessages({ ...page, list: checked.flatMap(({ data }) => data ?? []) });
  const placeholders = checked.flatMap(({ record, error }) => (error ? toPlaceholder(record, error) : []));
  return { ...found, messages: [...found.messages, ...placeholders] };
}

/** A bad record costs only itself. */
export function transformSearchResponse(answer: Answer<Page<FoundMessageDto>>) {
  return readAnswer(answer, transformFoundMessagesDtoToFoundMessages, readEachOnItsOwn);
}

export function transformInvalidMessageDataToSimpleMessageData({ originalData }: InvalidFoundMessage) {
  // Walks down the path and gives the value at its end if that is a string, otherwise undefined.
  // With `user` null, both name and avatar are undefined, and the row supplies its own substitute
  // for the name.
  const textAt = (...path: string[]) =>
    [path.reduce((part, name) => asRecord(part)[name], originalData)].find(_.isString);
  const { created } = asRecord(originalData);
  return {
    created: typeof created === 'number' ? created : undefined,
    user: { name: textAt('user', 'name'), avatar: textAt('user', 'avatar', 'thumbnail', 'nameOnServer') },
  };
}
