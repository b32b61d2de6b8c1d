import { API_HEADERS } from '../../core/consts';
import type { LoginUserManager } from '../session';
import type { Interceptor, OutgoingRequest, RequestHandler } from './chain';
import { needsToken, SIGN_OUT_PATH } from './paths';
import type { RefreshError } from './RefreshError';
import type { RequestFailure } from './requests';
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
    if (!needsToken(request)) next.handle(request);
    // A sign-out cannot wait for a refresh: its caller clears the session in the same breath.
    else if (request.url === SIGN_OUT_PATH || !this.session.isAuthorized()) next.handle(this.withToken(request));
    else this.sendInSession(request, next);
  }

  private sendInSession(request: OutgoingRequest, next: RequestHandler): void {
    const isSameSession = this.session.watchSession();
    // No callback runs once the session is over: the logout answers the request, and the next user sees none of it.
    const abandon = () => request.handle.reject(SESSION_OVER);
    const inSession =
      <Values extends unknown[]>(work: (...values: Values) => void) =>
      (...values: Values) =>
        isSameSession() ? work(...values) : abandon();
    const success = inSession(request.success);
    const error = inSession(request.error);

    const send = (mayRepeat: boolean): void => {
      const token = this.session.getToken();
      // A late 401 may be for a token that another request has had renewed already.
      const repeat = inSession(() => (this.session.getToken() === token ? sendAfterRefresh(false) : send(false)));
      next.handle({ ...this.withToken(request), success, error, unauthorized: mayRepeat ? repeat : undefined });
    };

    const sendAfterRefresh = (mayRepeat: boolean): void => {
      this.refresh().then(
        inSession(() => send(mayRepeat)),
        ({ isSessionOver, status = 0 }: RefreshError) =>
          isSessionOver ? abandon() : error({ status, statusText: 'error' }, 'error'),
      );
    };

    if (this.session.hasTokenExpired()) sendAfterRefresh(true);
    else send(true);
  }

  private withToken(request: OutgoingRequest): OutgoingRequest {
    return { ...request, headers: { ...request.headers, ...tokenHeaders(this.session.getTokenFor(request.address)) } };
  }
}
