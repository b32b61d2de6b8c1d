/*
 * Turns room operations into HTTP calls, with `safePath` building the paths from the ids. Reads
 * have their answers checked by `responseContract`; writes use another client, have their input
 * checked by `requestContract` and return the answer as it comes.
 */
import type { AxiosRequestConfig } from 'axios';
import {
  privateV2ApiClient,
  privateV2ApiClientDefault,
  requestContract,
  responseContract,
} from '../../connection/http';
import { safePath } from '../../connection/rest';
import type { RoleEntry } from './records';
import {
  RoomAddUserDtoBodySchema,
  RoomDeleteUserDtoBodySchema,
  RoomDtoSchema,
  RoomUseRoleDtoSchema,
  RoomUsersDtoSchema,
  RoomUsersSetRoleDtoBodySchema,
} from './schemas';

export interface RoleChange {
  statusUpdates: RoleEntry[];
}

/** Only sends and validates: keys, caching and client forms belong to the query objects. */
export const roomApi = {
  roomQuery: (roomId: string, request?: AxiosRequestConfig) =>
    privateV2ApiClient.get(safePath`room/${roomId}`, request).then(responseContract(RoomDtoSchema)),

  // `request` is handed to the client unchanged; the member queries use it for `params` and the
  // abort `signal`.
  roomUsersQuery: (roomId: string, request?: AxiosRequestConfig) =>
    privateV2ApiClient.get(safePath`room/${roomId}/users`, request).then(responseContract(RoomUsersDtoSchema)),

  roomUserInfoInChatQuery: (roomId: string, userId: string, request?: AxiosRequestConfig) =>
    privateV2ApiClient
      .get(safePath`room/${roomId}/user/${userId}`, request)
      .then(responseContract(RoomUseRoleDtoSchema)),

  // Being `async`, it turns an error thrown while checking the body into a rejected promise, so
  // callers handle it like a failed request.
  roomUsersSetRoleMutation: async (roomId: string, change: RoleChange) =>
    privateV2ApiClientDefault.post(
      safePath`room/${roomId}/users/setRoles`,
      requestContract(RoomUsersSetRoleDtoBodySchema, change),
    ),

  roomAddUserMutation: async (roomId: string, body: { users: RoleEntry[] }) =>
    privateV2ApiClientDefault.post(safePath`room/${roomId}/users`, requestContract(RoomAddUserDtoBodySchema, body)),

  // The ids go out as query parameters, not as a body, and are checked as a bare array.
  roomDeleteUserMutation: async (roomId: string, ids: string[]) =>
    privateV2ApiClientDefault.delete(safePath`room/${roomId}/users`, {
      params: { ids: requestContract(RoomDeleteUserDtoBodySchema, ids) },
    }),
};
