import type { AxiosInstance } from 'axios';
import { REQUEST_TIMEOUT_MS } from '../rest';
import { HttpInstanceFactory } from './HttpInstanceFactory';
import {
  apiHostRequestInterceptor,
  errorResponseInterceptor,
  ownServerRequestInterceptor,
  privateRequestInterceptor,
  sameSessionResponseInterceptor,
  takeInResponseInterceptor,
  unauthorizedResponseInterceptor,
  v2DataResponseInterceptor,
} from './interceptors';

/** A path that looks like a whole address stays a path: the token goes to the session's server only. */
const options = { timeout: REQUEST_TIMEOUT_MS, allowAbsoluteUrls: false };

export const apiClientFactory = new HttpInstanceFactory();
apiClientFactory.addRequestInterceptor({ onFulfilled: apiHostRequestInterceptor });
apiClientFactory.addResponseInterceptor({ onFulfilled: sameSessionResponseInterceptor });

/** Fetches pictures and files, from any address. */
const resourceClient = apiClientFactory.baseInstance;
resourceClient.interceptors.request.use(ownServerRequestInterceptor);
resourceClient.interceptors.response.use(undefined, (error) => unauthorizedResponseInterceptor(resourceClient, error));

declare module '../../core/injector' {
  interface PageServices {
    'api.client.factory': HttpInstanceFactory;
  }
}

function createPrivateClient(baseURL: string, { unwrapsEnvelope = false } = {}): AxiosInstance {
  const client = apiClientFactory.createInstance({ ...options, baseURL });
  const { request, response } = client.interceptors;
  request.use(privateRequestInterceptor);
  response.use(takeInResponseInterceptor);
  if (unwrapsEnvelope) response.use(v2DataResponseInterceptor);
  response.use(undefined, errorResponseInterceptor);
  response.use(undefined, (error) => unauthorizedResponseInterceptor(client, error));
  return client;
}

export const publicApiClient = apiClientFactory.createInstance({ ...options, baseURL: 'api' });
publicApiClient.interceptors.response.use(takeInResponseInterceptor);
publicApiClient.interceptors.response.use(undefined, errorResponseInterceptor);

export const privateApiClient = createPrivateClient('api');
export const privateV2ApiClientDefault = createPrivateClient('api/v2');
export const privateV2ApiClient = createPrivateClient('api/v2', { unwrapsEnvelope: true });
