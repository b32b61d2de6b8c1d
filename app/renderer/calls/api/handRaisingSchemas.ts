/*
 * Describes the list of people with raised hands as the server sends it, and the parameters with
 * which a page of it is asked for. The participant schema is the base: the page schema wraps it,
 * and the exported type is derived from it, so a changed field reaches all three.
 */
import * as z from 'zod/mini';
import { pageSchema } from '../../records/messages';
import {
  AvatarSchema,
  IN_CALL,
  MoodSchema,
  ONLINE_STATUS,
  SHOW_CALL_STATUS,
  TEMP_SPEAKER,
  USER_TYPE,
  UserStatusSchema,
} from '../../records/users';

/** 1 for a track that is sent, 0 for one that is not. */
export const AbstractParticipantMediaDtoSchema = z.object({ audio: z.int(), video: z.int() });

/**
 * `optional` fields may be missing but not null; the `nullish` ones, `lastSeen` and
 * `docSharingId`, may be either. A null `companyName` would therefore fail the check.
 */
export const ConferenceParticipantHandRaisingDtoSchema = z.object({
  _id: z.string(),
  veskoUserId: z.string(),
  name: z.string(),
  type: z.enum(USER_TYPE),
  avatar: AvatarSchema,
  color: z.string(),
  mood: MoodSchema,
  doNotDisturb: z.boolean(),
  handRaisedAt: z.int(),
  media: z.optional(AbstractParticipantMediaDtoSchema),
  secondaryMedia: z.optional(AbstractParticipantMediaDtoSchema),
  onlineStatus: z.enum(ONLINE_STATUS),
  isTempSpeaker: z.enum(TEMP_SPEAKER),
  inCall: z.optional(z.enum(IN_CALL)),
  userStatus: UserStatusSchema,
  companyName: z.optional(z.string()),
  created: z.optional(z.int().check(z.gte(0))),
  organizationId: z.optional(z.string()),
  userid: z.optional(z.string()),
  lastSeen: z.nullish(z.number()),
  showCallStatus: z.optional(z.enum(SHOW_CALL_STATUS)),
  docSharingId: z.nullish(z.string()),
});

export const ConferenceParticipantsHandRaisingDtoSchema = pageSchema(ConferenceParticipantHandRaisingDtoSchema);

/**
 * Page 0 passes, though the list query starts at 1; a size of 0 doesn't. `ids` is one string, not
 * an array.
 */
export const ConferenceParticipantsHandRaisingParamsDtoSchema = z.object({
  page: z.number().check(z.gte(0)),
  size: z.number().check(z.gte(1)),
  keyword: z.optional(z.string()),
  ids: z.optional(z.string()),
});

export type ConferenceParticipantHandRaisingDto = z.output<typeof ConferenceParticipantHandRaisingDtoSchema>;
