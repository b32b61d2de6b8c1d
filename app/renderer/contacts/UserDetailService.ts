/*
 * Fetches the details of one user by id and hands the record, or the failure, to the callbacks
 * that were given.
 */
import { BaseApiService, type DataCallback, type ErrorCallback, safePath } from '../connection/rest';
import type { UserRecord } from '../connection/session';

class UserDetailApiService extends BaseApiService {
  getUserDetail(userId: string, success?: DataCallback<UserRecord>, error?: ErrorCallback) {
    return this.getRequest(safePath`/user/detail/${userId}`, success, error);
  }
}

export const UserDetailService = new UserDetailApiService();
