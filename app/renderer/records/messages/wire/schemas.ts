/*
 * Checks messages with one schema for each kind. Small schemas for sender, forwarding, reply,
 * reactions and pins are spread into `UserMessageDtoSchema`, which the kinds with a sender extend,
 * each fixing `type` to one value. A service message extends the bare base, so it needs none of
 * these. `MessageDtoSchema` reads `type` first and checks against that one schema.
 */
import * as z from 'zod/mini';
import { NerloDocumentDtoSchema } from '../../documents';
import { MESSAGE_SENDER_TYPE, MESSAGE_TYPE, PIN_STATUS, SILENT_STATUS } from '../kinds';
import {
  EntityDtoSchema,
  FileDtoSchema,
  LocationDtoSchema,
  MessageReactionDtoSchema,
  MessageUserDtoSchema,
  RepliedMessageDtoSchema,
  ServiceMessageDataDtoSchema,
} from './nestedSchemas';

/**
 * `type` is any known kind here, and each schema below narrows it. `mentionedUserId` must be
 * present, with null for nobody.
 */
export const BaseMessageDtoSchema = z.object({
  _id: z.string(),
  roomID: z.string(),
  localID: z.string(),
  created: z.number(),
  lastUpdated: z.optional(z.number()),
  type: z.enum(MESSAGE_TYPE),
  silent: z.enum(SILENT_STATUS),
  seenByCount: z.number(),
  mentionedUserId: z.nullable(z.string()),
});

export const MessageSenderDtoSchema = z.object({
  userID: z.string(),
  user: MessageUserDtoSchema,
  senderType: z.enum(MESSAGE_SENDER_TYPE),
});

export const MessageForwardDtoSchema = z.object({
  forwardFromCreatedAt: z.optional(z.number()),
  forwardFromUserId: z.optional(z.string()),
  forwardFromUser: z.optional(MessageUserDtoSchema),
});

/**
 * An absent id and a null one both pass, and neither field requires the other.
 */
export const MessageReplyDtoSchema = z.object({
  repliedMessageId: z.nullish(z.string()),
  repliedMessage: z.optional(RepliedMessageDtoSchema),
});

export const MessageReactionsDtoSchema = z.object({ reactions: z.optional(z.array(MessageReactionDtoSchema)) });

export const MessagePinDtoSchema = z.object({ pinnedForAll: z.enum(PIN_STATUS), pinnedForSelf: z.enum(PIN_STATUS) });

/**
 * Spreading the shapes makes one flat object; if two parts had a key of the same name, the later
 * one would win.
 */
export const UserMessageDtoSchema = z.extend(BaseMessageDtoSchema, {
  ...MessageSenderDtoSchema.shape,
  ...MessageForwardDtoSchema.shape,
  ...MessageReplyDtoSchema.shape,
  ...MessageReactionsDtoSchema.shape,
  ...MessagePinDtoSchema.shape,
});

/**
 * Shared by the kinds that are nothing without their text: an empty string fails.
 */
const message = z.string().check(z.minLength(1));
const entities = z.array(EntityDtoSchema);
/**
 * A bare shape, to be spread into a schema. The text may be missing or empty, but `entities` must
 * be there, if only as an empty array.
 */
const caption = { message: z.optional(z.string()), entities };

export const TextMessageDtoSchema = z.extend(UserMessageDtoSchema, {
  type: z.literal(MESSAGE_TYPE.TEXT),
  message,
  entities,
});

export const FileMessageDtoSchema = z.extend(UserMessageDtoSchema, {
  type: z.literal(MESSAGE_TYPE.FILE),
  file: FileDtoSchema,
  ...caption,
});

export const LocationMessageDtoSchema = z.extend(UserMessageDtoSchema, {
  type: z.literal(MESSAGE_TYPE.LOCATION),
  location: LocationDtoSchema,
  message: z.optional(z.string()),
});

export const ContactMessageDtoSchema = z.extend(UserMessageDtoSchema, {
  type: z.literal(MESSAGE_TYPE.CONTACT),
  message,
});

export const StickerMessageDtoSchema = z.extend(UserMessageDtoSchema, {
  type: z.literal(MESSAGE_TYPE.STICKER),
  message,
});

export const ServiceMessageDtoSchema = z.extend(BaseMessageDtoSchema, {
  type: z.literal(MESSAGE_TYPE.SERVICE),
  serviceMessage: ServiceMessageDataDtoSchema,
});

export const NerloDocumentMessageDtoSchema = z.extend(UserMessageDtoSchema, {
  type: z.literal(MESSAGE_TYPE.NERLODOCUMENT),
  nerloDocument: NerloDocumentDtoSchema,
  ...caption,
});

/**
 * A new kind has to be added here as well, with a `type` that no other member uses. A type without
 * a member fails with an issue at the path `type`, which is what `isAboutKind` looks for.
 */
export const MessageDtoSchema = z.discriminatedUnion('type', [
  TextMessageDtoSchema,
  FileMessageDtoSchema,
  LocationMessageDtoSchema,
  ContactMessageDtoSchema,
  StickerMessageDtoSchema,
  ServiceMessageDtoSchema,
  NerloDocumentMessageDtoSchema,
]);

/**
 * One message that fails makes the whole list fail.
 */
export const MessagesDtoSchema = z.object({ messages: z.array(MessageDtoSchema) });
