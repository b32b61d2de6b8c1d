/*
 * Checks the answers and the parameters for two lists about a message: who has read it and who has
 * reacted to it. Both build on `Person` and count their pages from 1.
 */
import * as z from 'zod/mini';
import { AbstractAvatarDtoSchema } from './nestedSchemas';
import { pageParamsSchema, pageSchema } from './paging';

const Person = z.object({ _id: z.string(), name: z.string(), avatar: AbstractAvatarDtoSchema });

export const MessageDetailsSeenByDtoSchema = z.extend(Person, { created: z.number(), messageReadAt: z.number() });

/**
 * Carries the message's id and no `page` or `size`, which is why it does not use `pageSchema`.
 */
export const MessageDetailsSeenByListDtoSchema = z.object({
  list: z.array(MessageDetailsSeenByDtoSchema),
  messageId: z.string(),
  totalCount: z.number(),
});

export const MessageDetailsSeenByParamsDtoSchema = pageParamsSchema({ firstPage: 1 });

/**
 * `emoji` may be absent but not null; `path` may be null but not absent.
 */
export const MessageDetailsReactionDtoSchema = z.object({
  _id: z.string(),
  type: z.string(),
  emoji: z.optional(z.string()),
  path: z.nullable(z.string()),
});

export const MessageDetailsReactionsDtoSchema = z.object({
  user: Person,
  reaction: MessageDetailsReactionDtoSchema,
  datetime: z.number(),
});

export const MessageDetailsReactionsListDtoSchema = pageSchema(MessageDetailsReactionsDtoSchema);

export const MessageDetailsReactionsParamsDtoSchema = z.extend(pageParamsSchema({ firstPage: 1 }), {
  reactionId: z.optional(z.string()),
});
