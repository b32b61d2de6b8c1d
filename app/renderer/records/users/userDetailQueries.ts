import { queryOptions, useQuery } from '@tanstack/react-query';
import { CHANGES_ON_SERVER, type QueryReports, useQueryReports } from '../../connection/query';
import type { UserDetailDto } from './schemas';
import { userApi } from './userApi';

/** `avatar` is the thumbnail's name on the server. */
type UserDetail = Omit<UserDetailDto, 'avatar'> & { avatar: string };

export function transformUserDetailDtoToUserDetail(user: UserDetailDto): UserDetail {
  return { ...user, avatar: user.avatar.thumbnail.nameOnServer };
}

const baseKey = 'user-detail';

export const userDetailQueries = {
  baseKey,
  userDetailQuery: (userId: string) =>
    queryOptions({
      queryKey: [baseKey, userId],
      queryFn: async ({ signal }) =>
        transformUserDetailDtoToUserDetail((await userApi.userDetailQuery(userId, { signal })).data),
      meta: CHANGES_ON_SERVER,
    }),
};

export function useUserDetail({ _id, ...reports }: { _id: string | undefined } & QueryReports) {
  const query = useQuery({ ...userDetailQueries.userDetailQuery(_id ?? ''), enabled: Boolean(_id) });
  useQueryReports(query, reports);
  return { userDetail: query.data, isLoading: query.isLoading, isError: query.isError };
}
