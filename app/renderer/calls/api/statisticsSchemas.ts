import * as z from 'zod/mini';
import { pageSchema } from '../../records/messages';
import { CALL_TYPE } from '../../records/rooms';
import { AvatarSchema, USER_TYPE } from '../../records/users';

/** Times in milliseconds since the epoch, durations in milliseconds. */
export const ConferenceStatisticsDtoSchema = z.object({
  _id: z.string(),
  userInitiate: z.string(),
  typeUnion: z.int(),
  created: z.number(),
  ended: z.number(),
  callType: z.enum(CALL_TYPE),
  targetId: z.string(),
  duration: z.int(),
  usersCount: z.int(),
  roomID: z.string(),
  connectedUsersCount: z.int(),
  notConnectedUsersCount: z.int(),
});

export const ConferenceParticipantStatisticsDtoSchema = z.object({
  _id: z.string(),
  avatar: AvatarSchema,
  name: z.string(),
  type: z.enum(USER_TYPE),
  startedAt: z.int(),
  endedAt: z.nullish(z.int()),
  duration: z.nullish(z.int()),
});

export const ConferenceParticipantsStatisticsDtoSchema = pageSchema(ConferenceParticipantStatisticsDtoSchema);

export const ConferenceParticipantsStatisticsParamsDtoSchema = z.object({
  page: z.number().check(z.gte(0)),
  size: z.number().check(z.gte(1)),
});

export type ConferenceStatistics = z.output<typeof ConferenceStatisticsDtoSchema>;
export type ConferenceParticipantStatistics = z.output<typeof ConferenceParticipantStatisticsDtoSchema>;
