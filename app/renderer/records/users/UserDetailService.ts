import { BaseApiService, type DataCallback, type ErrorCallback, safePath } from '../../connection/rest';
import type { UserFields } from './records';

class UserDetailApiService extends BaseApiService {
  getUserDetail(userId: string, success?: DataCallback<UserFields>, error?: ErrorCallback) {
    return this.getRequest(safePath`/user/detail/${userId}`, success, error);
  }
}

export const UserDetailService = new UserDetailApiService();
