import type { AxiosRequestConfig } from 'axios';
import { privateV2ApiClient, responseContract } from '../../connection/http';
import { safePath } from '../../connection/rest';
import { UserDetailDtoSchema } from './schemas';

export const userApi = {
  userDetailQuery: (userId: string, request?: AxiosRequestConfig) =>
    privateV2ApiClient.get(safePath`user/detail/${userId}`, request).then(responseContract(UserDetailDtoSchema)),
};
