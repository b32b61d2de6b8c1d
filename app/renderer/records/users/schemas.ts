import * as z from 'zod/mini';
import { IN_CALL, ONLINE_STATUS, SHOW_CALL_STATUS, USER_MOOD_TYPE, USER_STATUS_MASK, USER_TYPE } from './enumerations';

const StoredPicture = z.object({ nameOnServer: z.string() });

export const AvatarSchema = z.object({ thumbnail: StoredPicture, picture: z.optional(StoredPicture) });

export const MoodSchema = z.object({ type: z.enum(USER_MOOD_TYPE), text: z.nullish(z.string()) });

export const UserStatusSchema = z.int().check(z.gte(0), z.lte(USER_STATUS_MASK));

export const OrganizationSchema = z.object({ _id: z.number(), name: z.string(), organizationId: z.string() });

/** What a user's detail and a room's member have in common. */
export const UserBaseDtoSchema = z.object({
  _id: z.string(),
  name: z.string(),
  color: z.string(),
  avatar: AvatarSchema,
  type: z.enum(USER_TYPE),
  mood: MoodSchema,
  onlineStatus: z.enum(ONLINE_STATUS),
  created: z.number(),
  sip: z.array(z.object({ shortPhone: z.nullish(z.string()) })),
  doNotDisturb: z.optional(z.boolean()),
  userid: z.optional(z.string()),
  lastSeen: z.nullish(z.number()),
  inCall: z.optional(z.enum(IN_CALL)),
  showCallStatus: z.optional(z.enum(SHOW_CALL_STATUS)),
  status: z.optional(UserStatusSchema),
});

export const UserDetailDtoSchema = z.extend(UserBaseDtoSchema, {
  attributes: z.array(z.unknown()),
  companyName: z.string(),
  organization: OrganizationSchema,
  organizationId: z.string(),
  departmentId: z.optional(z.string()),
  description: z.optional(z.string()),
  extensionNumber: z.nullish(z.string()),
  externalId: z.nullish(z.string()),
  position: z.nullish(z.string()),
  provider: z.optional(z.unknown()),
});

export const UserOnlineStatusDtoSchema = z.object({
  userId: z.string(),
  status: z.enum(ONLINE_STATUS),
  inCall: z.optional(z.enum(IN_CALL)),
  lastSeen: z.nullish(z.number()),
});

export const UserUpdatedDtoSchema = z.object({ _id: z.string(), user: z.partial(UserDetailDtoSchema) });

export type UserDetailDto = z.infer<typeof UserDetailDtoSchema>;
