import { API_HEADERS } from '../../core/consts';
import type { LoginUserManager } from '../session';
import { needsToken, SIGN_OUT_PATH } from './paths';
import type { RefreshError } from './RefreshError';
import type { Interceptor, OutgoingRequest, RequestFailure, RequestHandler } from './requests';
import { CLIENT_ERROR } from './statuses';

const SESSION_OVER: RequestFailure = { status: CLIENT_ERROR.UNAUTHORIZED, statusText: 'Unauthorized' };

export function tokenHeaders(token: string | null): Record<string, string> {
  return token ? { [API_HEADERS.ACCESS_TOKEN]: token, [API_HEADERS.AUTHORIZATION]: `Bearer ${token}` } : {};
}

/** Puts a living token on a request: it waits for a due refresh, and answers one 401 with a refresh and a repeat. */
export class TokenInterceptor implements Interceptor {
  constructor(
    private readonly session: LoginUserManager,
    private readonly refresh: () => Promise<unknown>,
  ) {}

  handle(request: OutgoingRequest, next: RequestHandler): void {
    if (!needsToken(request)) {
      next.handle(request);
      return;
    }
    const isSameSession = this.session.watchSession();

    const send = (mayRepeat: boolean): void => {
      const token = this.session.getTokenFor(request.address);
      const unauthorized = (): void => {
        if (!isSameSession()) request.handle.reject(SESSION_OVER);
        // A late 401 for a token that another request has had renewed already.
        else if (this.session.getTokenFor(request.address) !== token) send(false);
        else sendAfterRefresh(false);
      };
      const headers = { ...request.headers, ...tokenHeaders(token) };
      next.handle({ ...request, headers, unauthorized: mayRepeat ? unauthorized : undefined });
    };

    const sendAfterRefresh = (mayRepeat: boolean): void => {
      this.refresh().then(
        () => (isSameSession() ? send(mayRepeat) : request.handle.reject(SESSION_OVER)),
        // A session that is over needs no callback: the logout answers the request.
        ({ isSessionOver, status = 0 }: RefreshError) =>
          isSessionOver ? request.handle.reject(SESSION_OVER) : request.error({ status, statusText: 'error' }, 'error'),
      );
    };

    // A sign-out cannot wait: its caller clears the session in the same breath.
    if (request.url === SIGN_OUT_PATH || !this.session.isAuthorized()) send(false);
    else if (this.session.hasTokenExpired()) sendAfterRefresh(true);
    else send(true);
  }
}
