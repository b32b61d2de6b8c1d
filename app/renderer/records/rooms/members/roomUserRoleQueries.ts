/*
 * Reads one user's standing in one room through `roomApi`, under a key of room and user, so that
 * components asking for the same pair share one cached answer.
 */
import { queryOptions, useQuery } from '@tanstack/react-query';
import { CHANGES_ON_SERVER } from '../../../connection/query';
import { roomApi } from '../roomApi';

const baseKey = 'room-user-role';

export const roomUserRoleQueries = {
  baseKey,
  roomUserRoleQuery: (roomId: string, userId: string) =>
    queryOptions({
      queryKey: [baseKey, roomId, userId],
      queryFn: async ({ signal }) => (await roomApi.roomUserInfoInChatQuery(roomId, userId, { signal })).data,
      meta: CHANGES_ON_SERVER,
    }),
};

/** Follows the room's updates: whoever loses a role loses its controls at once. */
export function useRoomUserRole({ roomId, userId }: { roomId?: string | null; userId?: string | null }) {
  // The empty strings only fill the key while an id is missing; `enabled` is false then, so no
  // request goes out by itself.
  const { data, isLoading, isError } = useQuery({
    ...roomUserRoleQueries.roomUserRoleQuery(roomId ?? '', userId ?? ''),
    enabled: Boolean(roomId && userId),
  });
  return { userInfoInChat: data, isLoading, isError };
}
