/*
 * Supplies React Query with the options for reading one room and for changing its members and
 * their roles, plus a hook that reads a room whose id may not be known yet. The fetched record
 * passes through one transform before it is cached, while the mutations only hand their request to
 * roomApi and touch no cached room themselves.
 */
import { mutationOptions, queryOptions, useQuery } from '@tanstack/react-query';
import { CHANGES_ON_SERVER, type QueryReports, useQueryReports } from '../../connection/query';
import type { RoleEntry } from './records';
import { type RoleChange, roomApi } from './roomApi';
import type { RoomDto } from './schemas';

/** The checked record under the names that every other form of a room has. */
type Room = RoomDto & { usersCount: number };

export function transformRoomDtoToRoom(room: RoomDto): Room {
  return { ...room, usersCount: room.userCount };
}

const baseKey = 'room';

export const roomQueries = {
  baseKey,

  roomQuery: (roomId: string) =>
    queryOptions({
      queryKey: [baseKey, roomId],
      queryFn: async ({ signal }) => transformRoomDtoToRoom((await roomApi.roomQuery(roomId, { signal })).data),
      meta: CHANGES_ON_SERVER,
    }),

  roomUsersSetRole: (keyId: string) =>
    mutationOptions({
      mutationKey: [baseKey, 'set-user-role', keyId],
      mutationFn: ({ roomId, statusUpdates }: { roomId: string } & RoleChange) =>
        roomApi.roomUsersSetRoleMutation(roomId, { statusUpdates }),
    }),

  roomDeleteUserQuery: (keyId: string) =>
    mutationOptions({
      mutationKey: [baseKey, 'remove-user', keyId],
      mutationFn: ({ roomId, ids }: { roomId: string; ids: string[] }) => roomApi.roomDeleteUserMutation(roomId, ids),
    }),

  // Room and body are fixed when the options are built, so mutate takes no variables. The two
  // mutations above get theirs at the call and use keyId for the key alone.
  roomAddUserQuery: (roomId: string, body: { users: RoleEntry[] }) =>
    mutationOptions({
      mutationKey: [baseKey, 'add-user', roomId],
      mutationFn: () => roomApi.roomAddUserMutation(roomId, body),
    }),
};

export function useRoom({ roomId, ...reports }: { roomId: string | null | undefined } & QueryReports, enabled = true) {
  // A hook can't be skipped, so a missing id still gets a key, but the query is disabled and
  // starts no request by itself.
  const query = useQuery({ ...roomQueries.roomQuery(roomId ?? ''), enabled: enabled && Boolean(roomId) });
  useQueryReports(query, reports);
  const { data: room, isLoading, isSuccess, isError, error } = query;
  return { room, isLoading, isSuccess, isError, error };
}
