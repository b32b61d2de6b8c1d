import type { AxiosRequestConfig } from 'axios';
import { privateV2ApiClient, privateV2ApiClientDefault, responseContract } from '../../connection/http';
import { safePath } from '../../connection/rest';
import { RoomDtoSchema, RoomUseRoleDtoSchema, RoomUsersDtoSchema } from './schemas';

export interface RoleChange {
  statusUpdates: { id: string; status: number }[];
}

/** Only sends and validates: keys, caching and client forms belong to the screens' query objects. */
export const roomApi = {
  roomQuery: (roomId: string, request?: AxiosRequestConfig) =>
    privateV2ApiClient.get(safePath`room/${roomId}`, request).then(responseContract(RoomDtoSchema)),

  roomUsersQuery: (roomId: string, request?: AxiosRequestConfig) =>
    privateV2ApiClient.get(safePath`room/${roomId}/users`, request).then(responseContract(RoomUsersDtoSchema)),

  roomUserInfoInChatQuery: (roomId: string, userId: string, request?: AxiosRequestConfig) =>
    privateV2ApiClient
      .get(safePath`room/${roomId}/user/${userId}`, request)
      .then(responseContract(RoomUseRoleDtoSchema)),

  roomUsersSetRoleMutation: (roomId: string, change: RoleChange) =>
    privateV2ApiClientDefault.post(safePath`room/${roomId}/users/setRoles`, change),

  roomDeleteUserMutation: (roomId: string, ids: string[]) =>
    privateV2ApiClientDefault.delete(safePath`room/${roomId}/users`, { params: { ids } }),
};
