import {
  AxiosError,
  type AxiosInstance,
  type AxiosResponse,
  type InternalAxiosRequestConfig,
  isAxiosError,
} from 'axios';
import * as z from 'zod/mini';
import { config } from '../../core/config';
import { connectivityChecker } from '../../core/connectivity';
import { API_HEADERS } from '../../core/consts';
import { log } from '../../core/logging';
import { loggable } from '../logging';
import { CLIENT_ERROR, RefreshError, tokenHeaders } from '../rest';
import { loginUserManager } from '../session';
import { takeInAnswer } from '../takeIn';
import { ForbiddenError } from './errors';
import { refreshToken } from './refreshToken';
import { sessionRepository } from './sessionRepository';

declare module 'axios' {
  interface AxiosRequestConfig {
    /** Set when the request is taken for its one replay after a 401. */
    _retry?: boolean;
    /** Whether the session that first sent the request still lasts. */
    _isSameSession?: () => boolean;
  }
}

const FORBIDDEN = 403;

const EnvelopeSchema = z.object({ code: z.number(), data: z.record(z.string(), z.unknown()), time: z.number() });

export function apiHostRequestInterceptor(request: InternalAxiosRequestConfig): InternalAxiosRequestConfig {
  // A replayed request has its server in front already.
  if (!request._retry) request.baseURL = `${config.APIHost}/${request.baseURL ?? ''}`;
  return request;
}

export async function privateRequestInterceptor(
  request: InternalAxiosRequestConfig,
): Promise<InternalAxiosRequestConfig> {
  request._isSameSession ??= loginUserManager.watchSession();
  const expiry = sessionRepository.getTokenExpirationDate();
  if (!request._retry && expiry !== null && Date.now() >= expiry) await refreshToken();
  // What one user asked of one server never goes out in the name of another.
  if (!request._isSameSession()) throw new RefreshError(true);
  request.headers.set(tokenHeaders(sessionRepository.getAccessToken()));
  return request;
}

/** For a client that fetches from any address: only the session's own server gets the token. */
export function ownServerRequestInterceptor(
  request: InternalAxiosRequestConfig,
): InternalAxiosRequestConfig | Promise<InternalAxiosRequestConfig> {
  const target = URL.parse(request.url ?? '', config.APIHost);
  const isOwnServer = target !== null && loginUserManager.getTokenFor(target.href) !== null;
  // A replay carries the headers of its first attempt, so it must pass the check of its session again.
  return isOwnServer || request._retry ? privateRequestInterceptor(request) : request;
}

/** An answer that outlasted its session must not reach a cache or a screen of the next user. */
export function sameSessionResponseInterceptor(response: AxiosResponse): AxiosResponse {
  if (response.config._isSameSession?.() === false) throw new RefreshError(true);
  return response;
}

export async function unauthorizedResponseInterceptor(client: AxiosInstance, error: unknown): Promise<AxiosResponse> {
  const request = isAxiosError(error) && error.response?.status === CLIENT_ERROR.UNAUTHORIZED && error.config;
  if (!request || request._retry || !request._isSameSession?.() || !loginUserManager.isAuthorized()) throw error;
  request._retry = true;
  // A late 401 may be for a token that another request has had renewed already.
  const sentToken = request.headers.get(API_HEADERS.ACCESS_TOKEN) ?? null;
  if (sentToken === sessionRepository.getAccessToken()) await refreshToken();
  return client.request(request);
}

export function errorResponseInterceptor(error: unknown): never {
  if (!isAxiosError(error)) {
    log.error(loggable(error));
    throw error;
  }
  // Never the error itself: it holds the request's headers and body.
  const { name, code, response, config: request } = error;
  if (code !== AxiosError.ERR_CANCELED) {
    log.error(
      loggable({ name, code, status: response?.status, method: request?.method, path: request?.url?.split('?')[0] }),
    );
    if (!response) void connectivityChecker.check();
  }
  throw response?.status === FORBIDDEN ? new ForbiddenError() : error;
}

export function takeInResponseInterceptor(response: AxiosResponse): AxiosResponse {
  const { data, config: request, request: sent } = response;
  if (takeInAnswer(data, request.url)) return response;
  throw new AxiosError('The answer has a wrong id', AxiosError.ERR_BAD_RESPONSE, request, sent, response);
}

export function v2DataResponseInterceptor(response: AxiosResponse): AxiosResponse {
  const envelope = EnvelopeSchema.safeParse(response.data);
  if (!envelope.success) throw new Error(`Unable to parse api/v2 response: ${envelope.error.message}`);
  response.data = envelope.data.data;
  return response;
}
