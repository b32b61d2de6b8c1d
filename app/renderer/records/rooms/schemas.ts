/*
 * Describes the shapes of rooms, their members and the bodies of member requests, so that data can
 * be checked when the app runs. The types at the end are inferred from the schemas, so a changed
 * schema changes them too. Small shared pieces keep page limits and role entries alike wherever
 * they occur.
 */
import * as z from 'zod/mini';
import { AvatarSchema, UserBaseDtoSchema, UserStatusSchema } from '../users';
import { CALL_TYPE, READ_ONLY } from './enumerations';

/**
 * Page numbers start at 0, while a page size below 1 is refused.
 */
const PageNumber = z.number().check(z.gte(0));
const PageSize = z.number().check(z.gte(1));

export const RoomDtoSchema = z.object({
  _id: z.string(),
  name: z.string(),
  description: z.nullish(z.string()),
  created: z.number(),
  color: z.string(),
  avatar: AvatarSchema,
  readOnly: z.enum(READ_ONLY),
  supportedCallTypes: z.array(z.enum(CALL_TYPE)),
  linkId: z.nullish(z.string()),
  extensionNumber: z.nullish(z.string()),
  userCount: z.number(),
  organizationId: z.string(),
});

export const RoomUserDtoSchema = z.extend(UserBaseDtoSchema, {
  deletedAt: z.optional(z.number()),
  companyName: z.nullish(z.string()),
  position: z.nullish(z.string()),
});

export const RoomUsersDtoSchema = z.object({
  list: z.array(RoomUserDtoSchema),
  page: PageNumber,
  size: PageSize,
  total: z.number().check(z.gte(0)),
});

/**
 * Each parameter may be left out, but one that is present must still keep its limits.
 */
export const RoomUsersParamsDtoSchema = z.partial(z.object({ page: PageNumber, size: PageSize, text: z.string() }));

/**
 * The isAdmin flag may come as a boolean or as 0 or 1 and is passed on as it came, so compare it
 * by truthiness.
 */
export const RoomUseRoleDtoSchema = z.object({
  role: UserStatusSchema,
  isAdmin: z.optional(z.union([z.boolean(), z.literal([0, 1])])),
  adminCount: z.optional(z.number()),
  internalUsersCount: z.optional(z.number()),
});

export const RoomUserDtoBodySchema = z.object({ id: z.string(), status: z.number() });

const RoleEntries = z.array(RoomUserDtoBodySchema);

export const RoomUsersSetRoleDtoBodySchema = z.object({ statusUpdates: RoleEntries });

export const RoomAddUserDtoBodySchema = z.object({ users: RoleEntries });

export const RoomDeleteUserDtoBodySchema = z.array(z.string());

/**
 * Turns an object of entries into a plain list and drops its keys: { a: { id: 'ben', status: 2 } }
 * becomes [{ id: 'ben', status: 2 }]. Either form of changedUsers thus ends as an array.
 */
const RoleEntriesByKey = z.pipe(
  z.record(z.string(), RoomUserDtoBodySchema),
  z.transform((entries) => Object.values(entries)),
);

export const RoomUsersUpdatedDtoSchema = z.object({
  _id: z.string(),
  roomID: z.string(),
  usersCount: z.int(),
  newUsers: z.optional(RoleEntries),
  changedUsers: z.optional(z.union([RoleEntries, RoleEntriesByKey])),
  deletedUserIds: z.optional(z.array(z.string())),
});

export type RoomDto = z.infer<typeof RoomDtoSchema>;
export type RoomUserDto = z.infer<typeof RoomUserDtoSchema>;
export type RoomUsersDto = z.infer<typeof RoomUsersDtoSchema>;
