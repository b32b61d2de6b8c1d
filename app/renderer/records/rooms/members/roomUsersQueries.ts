/*
 * Pages through a room's members: each page is asked for with checked parameters, then reshaped so
 * that a row carries a plain avatar name and the total is called `usersCount`. `useRoomUsers`
 * flattens the pages into one list.
 */
import { infiniteQueryOptions } from '@tanstack/react-query';
import { requestContract } from '../../../connection/http';
import {
  CHANGES_ON_SERVER,
  cleanupQueryParams,
  getNextPageParamLegacy,
  retryUntilAnswered,
} from '../../../connection/query';
import { roomApi } from '../roomApi';
import { type RoomUserDto, type RoomUsersDto, RoomUsersParamsDtoSchema } from '../schemas';

const PAGE_SIZE = 10;

/** `avatar` is the thumbnail's name on the server. */
export type RoomUser = Omit<RoomUserDto, 'avatar'> & { avatar: string };

type RoomUsers = RoomUsersDto & { users: RoomUser[]; usersCount: number };

export function transformRoomUserDtoToRoomUser(member: RoomUserDto): RoomUser {
  return { ...member, avatar: member.avatar.thumbnail.nameOnServer };
}

export function transformRoomUsersDtoToRoomUsers(page: RoomUsersDto): RoomUsers {
  // The spread keeps the server's paging fields, because `getNextPageParam` receives this reshaped
  // page and not the raw answer.
  return { ...page, users: page.list.map(transformRoomUserDtoToRoomUser), usersCount: page.total };
}

const baseKey = 'room-users';

export const roomUsersQueries = {
  baseKey,
  roomUsersIntinityQuery: (roomId: string, text?: string | null) =>
    infiniteQueryOptions({
      queryKey: [baseKey, roomId, text],
      queryFn: async ({ pageParam: page, signal }) => {
        const params = requestContract(RoomUsersParamsDtoSchema, cleanupQueryParams({ size: PAGE_SIZE, page, text }));
        return transformRoomUsersDtoToRoomUsers((await roomApi.roomUsersQuery(roomId, { params, signal })).data);
      },
      initialPageParam: 1,
      getNextPageParam: getNextPageParamLegacy,
      retry: retryUntilAnswered,
      meta: CHANGES_ON_SERVER,
      staleTime: 0,
      gcTime: 0,
    }),
};
