import {
  BaseApiService,
  type DataCallback,
  type ErrorCallback,
  type RequestRecord,
  safePath,
} from '../../connection/rest';
import type { UserFields } from './records';

class UserDetailApiService extends BaseApiService {
  getUserDetail(
    userId: string,
    success?: DataCallback<UserFields>,
    error?: ErrorCallback,
    waiting?: Pick<RequestRecord, 'onLost'>,
  ) {
    return this.send({ ...waiting, url: safePath`/user/detail/${userId}`, error }, success);
  }
}

export const UserDetailService = new UserDetailApiService();
