import {
  type Answer,
  type Area,
  CODE,
  type Listener,
  Refusal,
  type RequestMatch,
  refusedInEnvelope,
  type ServerState,
} from '../core';

type Planned = RequestMatch & { times?: number };

const REFRESH_PATH = '/user/signin/refresh';

/** What can go wrong between a client and the server. */
export const network = { knobs } satisfies Area;

function knobs(state: ServerState, listener: Listener) {
  const unauthorized = new Refusal(401, CODE.unauthorized, 'Invalid token');
  return {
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
    /** The request is carried out, and ends without a status. */
    loseAnswer: ({ times = 1, ...match }: Planned): void => state.mishaps.plan(match, 'lose', times),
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
      state.mishaps.socketLoginRefusals.push(...codes);
    },
    /** The server closes every socket in good order, after which no client reconnects by itself. */
    dismissSockets: (): void => listener.dismissSockets(),
    cutLine: (): void => listener.setCut(true),
    restoreLine: (): void => listener.setCut(false),
    /** Sends a server event to the user's logged-in sockets. */
    emitTo: (userId: string, event: string, payload?: unknown): void => state.sendTo(userId, event, payload),
    /** The next client event of this name is recorded and then lost. */
    swallowNext: (event: string): void => state.mishaps.swallow(event),
    /** The next server event of this name, to this user if one is named, is never sent. */
    withholdNext: (event: string, userId?: string): void => state.mishaps.withhold(event, userId),
  };
}
