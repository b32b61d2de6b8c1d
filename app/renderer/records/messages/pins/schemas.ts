/*
 * Describes the pinned messages that the server sends, in a short form for the bar and as whole
 * messages. The short form is one loose object for all kinds, whereas the whole form is a union
 * that picks its schema by type. Each has a page schema built around it.
 */
import * as z from 'zod/mini';
import { NerloDocumentDtoSchema } from '../../documents';
import { MESSAGE_TYPE } from '../kinds';
import { EntityDtoSchema, FileDtoSchema, LocationDtoSchema } from '../wire/nestedSchemas';
import { pageParamsSchema, pageSchema } from '../wire/paging';
import {
  ContactMessageDtoSchema,
  FileMessageDtoSchema,
  LocationMessageDtoSchema,
  MessagePinDtoSchema,
  NerloDocumentMessageDtoSchema,
  StickerMessageDtoSchema,
  TextMessageDtoSchema,
} from '../wire/schemas';

/**
 * A whole number from 0 up; fractions and negative times fail.
 */
const Time = z.int().check(z.gte(0));

/**
 * The fields of a kind are optional whatever the type, so a file entry without its file still
 * passes, and describeFile gives it an empty line. The entities are required, and leaving them out
 * is an error.
 */
export const MessagePinnedShortDtoSchema = z.extend(MessagePinDtoSchema, {
  _id: z.string(),
  created: Time,
  roomID: z.string(),
  type: z.enum(MESSAGE_TYPE),
  message: z.optional(z.string()),
  location: z.optional(LocationDtoSchema),
  entities: z.array(EntityDtoSchema),
  pinnedAt: z.optional(Time),
  file: z.optional(FileDtoSchema),
  /** From 1 at the oldest pinned message of the chat. */
  serial: z.number(),
  nerloDocument: z.optional(NerloDocumentDtoSchema),
});

export const MessagePinnedShortListDtoSchema = pageSchema(MessagePinnedShortDtoSchema);

/**
 * The first page is 0 here, while cutIntoPages numbers its pages from 1.
 */
export const PinnedMessageParamsDtoSchema = pageParamsSchema({ firstPage: 0 });

export const PinnedTextMessageDtoSchema = TextMessageDtoSchema;
export const PinnedFileMessageDtoSchema = FileMessageDtoSchema;
export const PinnedLocationMessageDtoSchema = LocationMessageDtoSchema;
export const PinnedContactMessageDtoSchema = ContactMessageDtoSchema;
export const PinnedStickerMessageDtoSchema = StickerMessageDtoSchema;
export const PinnedNerloDocumentMessageDtoSchema = NerloDocumentMessageDtoSchema;

/**
 * The type alone selects the member to check against, and a type that no member has fails the
 * whole message.
 */
export const PinnedMessageDtoSchema = z.discriminatedUnion('type', [
  PinnedTextMessageDtoSchema,
  PinnedFileMessageDtoSchema,
  PinnedLocationMessageDtoSchema,
  PinnedContactMessageDtoSchema,
  PinnedStickerMessageDtoSchema,
  PinnedNerloDocumentMessageDtoSchema,
]);

export const PinnedMessagesListDtoSchema = pageSchema(PinnedMessageDtoSchema);
