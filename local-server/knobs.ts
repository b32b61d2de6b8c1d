import { CODE } from './codes';
import { type Answer, Refusal, refusedInEnvelope } from './http/answers';
import type { RequestMatch } from './http/Mishaps';
import type { Listener } from './Listener';
import type { User } from './organization/records';
import type { Feature, ServerState } from './ServerState';

type Planned = RequestMatch & { times?: number };

const REFRESH_PATH = '/user/signin/refresh';

/** What a test can make the server do. Arguments are plain data, so that a page can turn the knobs too. */
export function createKnobs(state: ServerState, listener: Listener) {
  const unauthorized = new Refusal(401, CODE.unauthorized, 'Invalid token');
  return {
    setVersion(version: string): void {
      state.version = version;
    },
    setFeature(name: Feature, isOn: boolean): void {
      state.features[name] = isOn;
    },
    /** For tokens issued from now on. */
    setTokenLifetime(seconds: number): void {
      state.tokenLifetimeSeconds = seconds;
    },
    /** Every access token dies; refresh tokens and logged-in sockets live on. */
    expireTokens: (): void => state.tokens.expireAll(),
    /** The user's access and refresh tokens die, without a word to the client. */
    revokeTokens: (userId: string): void => state.tokens.revokeAllOf(userId),
    refuseNextRefresh: (by: 'code' | 'status' = 'code'): void =>
      state.mishaps.plan(
        { path: REFRESH_PATH },
        by === 'code' ? refusedInEnvelope(CODE.invalidToken) : unauthorized,
        1,
      ),
    answer401: (path: string, times = 1): void => state.mishaps.plan({ path }, unauthorized, times),
    /** The next request whose path ends in `path` gets this answer instead of its own. */
    answerWith: ({ path, method, times = 1, status = 200, body = {}, contentType }: Planned & Partial<Answer>): void =>
      state.mishaps.plan({ path, method }, { status, body, contentType }, times),
    /** The request arrives, is not carried out and ends without a status. */
    dropRequest: ({ times = 1, ...match }: Planned): void => state.mishaps.plan(match, 'drop', times),
    /** Requests to the path are recorded, then wait for `release`. */
    hold: (path: string): void => state.mishaps.hold(path),
    release: (): void => state.mishaps.release(),
    setDelay(delayMs: number): void {
      state.mishaps.delayMs = delayMs;
    },
    /** Takes back all ordered answers, drops, holds and delays. */
    behave: (): void => state.mishaps.clear(),
    /** The next socket logins get these codes, one each. */
    refuseSocketLogins(...codes: number[]): void {
      state.socketLoginRefusals.push(...codes);
    },
    /** The server closes every socket in good order, after which no client reconnects by itself. */
    dismissSockets: (): void => listener.dismissSockets(),
    cutLine: (): void => listener.setCut(true),
    restoreLine: (): void => listener.setCut(false),
    /** Sends a server event to the user's logged-in sockets. */
    emitTo: (userId: string, event: string, payload?: unknown): void => state.sendTo(userId, event, payload),
    /** Changes a user record and tells everybody. */
    updateUser(userId: string, fields: Partial<User>): void {
      const user = state.directory.user(userId);
      if (!user) throw new Error(`The local server has no user ${userId}`);
      state.updateUser(user, fields);
    },
  };
}

export type Knobs = ReturnType<typeof createKnobs>;
