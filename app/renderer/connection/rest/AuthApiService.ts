import { APP_EVENTS, eventBus } from '../../core/bus';
import {
  httpType,
  LocalStorageIsSingleOrg,
  LocalStorageKeyOrganization,
  LocalStorageKeyUserId,
  responsecodeUnknownError,
  socketInternalError,
} from '../../core/consts';
import type { WebLogger } from '../../core/logging';
import type { LocalStorageManager } from '../../core/storage';
import { timeStamp } from '../logging';
import { asRecord, isSignInAnswer, type LoginUserManager, type SignInAnswer } from '../session';
import { SIGN_OUT_PATH } from './paths';
import { RefreshError } from './RefreshError';
import type { RequestHandle } from './RequestHandle';
import {
  type Envelope,
  type ErrorCallback,
  OUTDATED,
  type RequestFailure,
  type RequestRecord,
  type SuccessCallback,
} from './requests';
import { CLIENT_ERROR, familyOf, HTTP_CODES_FAMILY } from './statuses';

interface RefreshAnswer {
  accessToken: string;
  refreshToken?: string;
  tokenExpiresIn?: number;
}

interface Client {
  request<Body>(record: RequestRecord<Body>): RequestHandle<Body>;
}

type SignInCallback = SuccessCallback<Envelope<Partial<SignInAnswer> | undefined>>;

const TRY_LATER_STATUSES = [408, 429];

/** A server that says one of these has failed, and refused nothing. */
const BREAKDOWNS: unknown[] = [responsecodeUnknownError, socketInternalError];

/** The answers of whatever stands before the server carry no such code, or only their status once more. */
const isOwnCode = (code: unknown) => Number(code) >= responsecodeUnknownError && !BREAKDOWNS.includes(code);

/** Only the messaging server's own "no" ends a session: not silence, not a breakdown, not whatever stands before it. */
export function endsSession(failure: RequestFailure): boolean {
  const { status, code, responseJSON } = failure;
  if (status === undefined) return isOwnCode(asRecord(asRecord(failure).data).code ?? code);
  const given = responseJSON?.errCode ?? responseJSON?.code;
  // Without any code it is the server's: it says so of a dead token.
  if (status === CLIENT_ERROR.UNAUTHORIZED) return given === undefined || isOwnCode(given);
  return (
    familyOf(status) === HTTP_CODES_FAMILY.CLIENT_ERROR && !TRY_LATER_STATUSES.includes(status) && isOwnCode(given)
  );
}

/** Sign-in, sign-out and the one token refresh that both REST layers and the socket share. */
export class AuthApiService {
  private refreshInFlight?: Promise<RefreshAnswer | SignInAnswer>;

  constructor(
    private readonly client: Client,
    private readonly session: LoginUserManager,
    private readonly storage: LocalStorageManager,
    private readonly log: WebLogger,
  ) {}

  signin(
    organizationId: string | null | undefined,
    userid: string,
    password: string,
    success?: SignInCallback,
    error?: ErrorCallback,
  ) {
    const data = { userid, password, organizationid: organizationId || undefined };
    return this.client.request({ type: httpType.POST, url: '/user/signin', data, success, error });
  }

  nerloSignIn(key: string, success?: SignInCallback, error?: ErrorCallback) {
    return this.client.request({
      type: httpType.POST,
      url: '/user/login/nerlo',
      data: { asc_key: key },
      success,
      error,
    });
  }

  signout(success?: SuccessCallback, error?: ErrorCallback) {
    const headers = { UUID: this.session.getUUID() };
    return this.client.request({ type: httpType.POST, url: SIGN_OUT_PATH, headers, success, error });
  }

  /** Fails with a `RefreshError`. */
  refresh(): Promise<RefreshAnswer | SignInAnswer> {
    this.refreshInFlight ??= this.renewToken().finally(() => {
      this.refreshInFlight = undefined;
    });
    return this.refreshInFlight;
  }

  /** Signs in again with the stored key or password. A refusal clears the session; a lost request leaves it. */
  relogin(onSuccess?: (answer: SignInAnswer) => void, onError?: (failure?: RequestFailure) => void): void {
    const ascKey = this.session.getAscKey() ?? undefined;
    const password = this.session.getPassword() ?? undefined;
    const userId = this.storage.get(LocalStorageKeyUserId);
    const isSameSession = this.session.watchSession();

    const fail = (failure: RequestFailure): void => {
      const isOutdated = !isSameSession();
      if (!isOutdated && endsSession(failure)) this.session.clear();
      onError?.(isOutdated ? OUTDATED : failure);
    };
    const finish: SignInCallback = (envelope) => {
      const answer = envelope?.data;
      if (!isSameSession() || !isSignInAnswer(answer)) return fail(asRecord(envelope));
      this.session.acceptSignIn(answer, { ascKey, password });
      if (ascKey) eventBus.trigger(APP_EVENTS.USER_LOGIN);
      onSuccess?.(answer);
      if (!ascKey) eventBus.trigger(APP_EVENTS.USER_LOGIN);
    };

    if (ascKey) this.nerloSignIn(ascKey, finish, fail);
    else if (userId && password) this.signin(this.storedOrganization(), userId, password, finish, fail);
    else onError?.();
  }

  private storedOrganization(): string | null | undefined {
    const isSingleOrganization = this.storage.getRecord(LocalStorageIsSingleOrg)?.enabled;
    return isSingleOrganization ? undefined : this.storage.get(LocalStorageKeyOrganization);
  }

  private async renewToken(): Promise<RefreshAnswer | SignInAnswer> {
    const isSameSession = this.session.watchSession();
    this.log.debug(`Refresh authentication token${timeStamp()}`);
    const { answer, failure } = await this.requestToken();
    if (!isSameSession()) throw new RefreshError(true);

    if (answer) {
      this.log.debug(`Success refresh token${timeStamp()}`);
      this.session.setToken(answer.accessToken);
      // A server that sends no new refresh token keeps the old one alive.
      if (answer.refreshToken) this.session.setRefreshToken(answer.refreshToken);
      this.session.setTokenExpirationDate(answer.tokenExpiresIn);
      return answer;
    }

    this.log.debug(`Error refresh token${timeStamp()}`);
    if (failure && !endsSession(failure)) throw new RefreshError(false, failure);
    if (this.session.getAscKey() || this.session.getPassword()) return this.reloginOrLogOut();
    this.log.debug(`Error refresh token, not data, logout${timeStamp()}`);
    throw this.logOut(failure);
  }

  /** Neither answer nor failure: there is no refresh token that this server may see. */
  private async requestToken(): Promise<{ answer?: RefreshAnswer; failure?: RequestFailure }> {
    const token = this.session.getRefreshToken();
    if (!token) return {};
    const data = { company: this.session.getOrganization()?.organizationId, token };
    try {
      const envelope = await this.client.request<Envelope<RefreshAnswer | undefined>>({
        type: httpType.POST,
        url: '/user/signin/refresh',
        data,
      });
      const accessToken = envelope.data?.accessToken;
      return accessToken && typeof accessToken === 'string' ? { answer: envelope.data } : { failure: envelope };
    } catch (failure) {
      return { failure: failure as RequestFailure };
    }
  }

  private reloginOrLogOut(): Promise<SignInAnswer> {
    return new Promise((resolve, reject) => {
      this.relogin(
        (answer) => {
          this.log.debug(`Success relogin${timeStamp()}`);
          resolve(answer);
        },
        (failure) => {
          this.log.debug(`Error relogin${timeStamp()}`);
          if (!failure || endsSession(failure)) reject(this.logOut(failure));
          else reject(new RefreshError(failure === OUTDATED, failure));
        },
      );
    });
  }

  private logOut(failure?: RequestFailure): RefreshError {
    this.session.setToken(null);
    this.session.setRefreshToken(null);
    this.session.setTokenExpirationDate(null);
    eventBus.trigger(APP_EVENTS.USER_LOGOUT);
    return new RefreshError(true, failure);
  }
}
