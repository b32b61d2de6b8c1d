/*
 * Fetches the server info and the feature list, and checks each body against its schema, so a
 * misshapen answer rejects instead of reaching the caller.
 */
import type { AxiosRequestConfig } from 'axios';
import { publicApiClient, responseContract } from '../http';
import { FeaturesDtoSchema, ServerInfoDtoSchema } from './schemas';

export const systemApi = {
  serverInfoQuery: (request?: AxiosRequestConfig) =>
    publicApiClient.get('system/serverinfo', request).then(responseContract(ServerInfoDtoSchema)),

  featuresQuery: (request?: AxiosRequestConfig) =>
    publicApiClient.get('system/feature', request).then(responseContract(FeaturesDtoSchema)),
};
