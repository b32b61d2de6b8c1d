import { config } from '../config';

const VALID_FOR_MS = 10 * 60_000;

let pending: { server: string; until: number } | undefined;

/** Any web site can open a link of the application's scheme. A sign-in result counts only if this page asked for one. */
export const pendingCorporateSignIn = {
  begin(): void {
    pending = { server: config.APIHost, until: Date.now() + VALID_FOR_MS };
  },

  /** Whether a result is awaited, from the current server. One request admits one result. */
  finish(): boolean {
    const isAwaited = pending?.server === config.APIHost && Date.now() <= pending.until;
    pending = undefined;
    return isAwaited;
  },
};
