import * as z from 'zod/mini';
import { USER_TYPES } from '../../core/consts';

const Switch = z.literal([0, 1]);
const StoredPicture = z.object({ nameOnServer: z.string() });
const AvatarSchema = z.object({ thumbnail: StoredPicture, picture: StoredPicture });

/** Role bits: creator 1, administrator 2, speaker 4. */
export const UserStatusSchema = z.int().check(z.gte(0), z.lte(7));

export const RoomDtoSchema = z.object({
  _id: z.string(),
  name: z.string(),
  description: z.nullish(z.string()),
  created: z.number(),
  color: z.string(),
  avatar: AvatarSchema,
  readOnly: Switch,
  supportedCallTypes: z.array(z.enum(['regular_call', 'conference'])),
  linkId: z.nullish(z.string()),
  extensionNumber: z.nullish(z.string()),
  userCount: z.number(),
  organizationId: z.string(),
});

export const RoomUserDtoSchema = z.object({
  _id: z.string(),
  name: z.string(),
  color: z.string(),
  avatar: AvatarSchema,
  type: z.enum(USER_TYPES),
  mood: z.object({ type: z.number(), text: z.nullish(z.string()) }),
  onlineStatus: Switch,
  created: z.number(),
  sip: z.array(z.object({ shortPhone: z.nullish(z.string()) })),
  doNotDisturb: z.optional(z.boolean()),
  userid: z.optional(z.string()),
  lastSeen: z.nullish(z.number()),
  inCall: z.optional(Switch),
  showCallStatus: z.optional(Switch),
  status: z.optional(UserStatusSchema),
  deletedAt: z.optional(z.number()),
});

export const RoomUsersDtoSchema = z.object({
  list: z.array(RoomUserDtoSchema),
  page: z.number().check(z.gte(0)),
  size: z.number().check(z.gte(1)),
  total: z.number().check(z.gte(0)),
});

export const RoomUseRoleDtoSchema = z.object({
  role: UserStatusSchema,
  isAdmin: z.optional(z.union([z.boolean(), Switch])),
  adminCount: z.optional(z.number()),
  internalUsersCount: z.optional(z.number()),
});
