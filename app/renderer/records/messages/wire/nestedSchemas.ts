/*
 * Holds schemas for the parts inside a message, from which the schemas of whole messages are put
 * together. They stand in the order of their use, since a constant must exist before another
 * schema takes it in: the user of a service message, then the sender built on it, then the quoted
 * message that contains a sender.
 */
import * as z from 'zod/mini';
import { NerloDocumentDtoSchema } from '../../documents';
import { AvatarSchema } from '../../users';
import { ENTITY_TYPE, MESSAGE_TYPE, REACTION_TYPE, SERVICE_MESSAGE_ACTION_TYPE, USER_DELETE } from '../kinds';

export const AbstractAvatarDtoSchema = AvatarSchema;

/**
 * Lets the field be absent; null still fails.
 */
const optionalText = z.optional(z.string());
const optionalNumber = z.optional(z.number());

export const ServiceMessageUserDtoSchema = z.object({
  _id: z.string(),
  name: z.string(),
  isDeleted: z.enum(USER_DELETE),
});

/**
 * Unlike the people listed in a service message, a sender must also have a color and an avatar.
 */
export const MessageUserDtoSchema = z.extend(ServiceMessageUserDtoSchema, {
  color: z.string(),
  avatar: AbstractAvatarDtoSchema,
});

/**
 * The last three are optional for every type: the schema does not tie a link to its `url` or a
 * mention to its `userId`.
 */
export const EntityDtoSchema = z.object({
  offset: z.number(),
  length: z.number(),
  type: z.enum(ENTITY_TYPE),
  userId: optionalText,
  userName: optionalText,
  url: optionalText,
});

export const LocationDtoSchema = z.object({ lat: z.number(), lng: z.number() });

/**
 * A reaction that nobody has any more must be left out, as a count of 0 fails. `path` has to be
 * present, if only as null.
 */
export const MessageReactionDtoSchema = z.object({
  id: z.string(),
  type: z.enum(REACTION_TYPE),
  count: z.number().check(z.gte(1)),
  myReaction: z.boolean(),
  emoji: optionalText,
  path: z.nullable(z.string()),
});

/**
 * Covers only some fields of `ServiceMessage`. Others, such as `userCount`, do not fail the check,
 * but zod leaves them out of its parsed output.
 */
export const ServiceMessageDataDtoSchema = z.object({
  actionType: z.enum(SERVICE_MESSAGE_ACTION_TYPE),
  text: optionalText,
  userFrom: z.optional(MessageUserDtoSchema),
  users: z.optional(z.array(ServiceMessageUserDtoSchema)),
});

export const FileFrameDtoSchema = z.object({ width: z.number(), height: z.number() });

export const FileObjectDtoSchema = z.object({
  id: z.string(),
  frame: z.optional(FileFrameDtoSchema),
  mimeType: optionalText,
  name: optionalText,
  originalName: optionalText,
  size: optionalNumber,
});

export const FileMetadataDtoSchema = z.object({
  duration: optionalText,
  frame: z.optional(FileFrameDtoSchema),
  hours: optionalNumber,
  minutes: optionalNumber,
  seconds: optionalNumber,
  totalSeconds: optionalNumber,
  mimeType: optionalText,
  /** Null where the sender's client could not make a still. */
  videoPreviewUri: z.nullish(z.string()),
});

export const FileDtoSchema = z.object({
  file: FileObjectDtoSchema,
  thumb: z.optional(FileObjectDtoSchema),
  metaData: z.optional(FileMetadataDtoSchema),
});

/**
 * Has no quoted message of its own, so quotes go one level deep. The content fields are all
 * optional and not tied to `type`, but the sender is required.
 */
export const RepliedMessageDtoSchema = z.object({
  _id: z.string(),
  type: z.enum(MESSAGE_TYPE),
  roomID: z.string(),
  message: optionalText,
  userID: z.string(),
  user: MessageUserDtoSchema,
  file: z.optional(FileDtoSchema),
  location: z.optional(LocationDtoSchema),
  nerloDocument: z.optional(NerloDocumentDtoSchema),
});
