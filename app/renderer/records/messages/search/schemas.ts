/*
 * Describes what a message search sends and what it gets back: the paging and filters of a
 * request, and a page of found messages.
 */
import * as z from 'zod/mini';
import { NerloDocumentDtoSchema } from '../../documents';
import { MESSAGE_SENDER_TYPE, MESSAGE_TYPE } from '../kinds';
import { EntityDtoSchema, FileDtoSchema, MessageUserDtoSchema } from '../wire/nestedSchemas';
import { pageParamsSchema, pageSchema } from '../wire/paging';

/**
 * Only the room is mandatory among the filters; a search by sender or dates needs no keyword.
 */
export const SearchMessageParamsDtoSchema = z.extend(pageParamsSchema({ firstPage: 0 }), {
  roomID: z.string(),
  keyword: z.optional(z.string()),
  senderId: z.optional(z.string()),
  minDate: z.optional(z.number()),
  maxDate: z.optional(z.number()),
});

/**
 * Without isDeleted, so a found message is accepted when its author lacks that flag.
 */
export const FoundMessageSimpleUserDtoSchema = z.omit(MessageUserDtoSchema, { isDeleted: true });

/**
 * Unlike in the short pinned entry, the entities may be absent. An unknown type or sender type
 * fails the entry.
 */
export const FoundMessageDtoSchema = z.object({
  _id: z.string(),
  created: z.int().check(z.gte(0)),
  localID: z.string(),
  userID: z.string(),
  roomID: z.string(),
  message: z.optional(z.string()),
  entities: z.optional(z.array(EntityDtoSchema)),
  senderType: z.enum(MESSAGE_SENDER_TYPE),
  type: z.enum(MESSAGE_TYPE),
  file: z.optional(FileDtoSchema),
  nerloDocument: z.optional(NerloDocumentDtoSchema),
  user: FoundMessageSimpleUserDtoSchema,
});

export const FoundMessagesDtoSchema = pageSchema(FoundMessageDtoSchema);
