import { config } from '../config';

const VALID_FOR_MS = 10 * 60_000;

/** Outlives a reload of the page: the window of the corporate sign-in stays open meanwhile. */
const KEY = 'pending-corporate-sign-in';

/** Any web site can open a link of the application's scheme. A sign-in result counts only if this page asked for one. */
export const pendingCorporateSignIn = {
  begin(): void {
    sessionStorage.setItem(KEY, `${Date.now() + VALID_FOR_MS} ${config.APIHost}`);
  },

  /** Whether a result is awaited, from the current server. One request admits one result. */
  finish(): boolean {
    const [until, server] = sessionStorage.getItem(KEY)?.split(' ') ?? [];
    sessionStorage.removeItem(KEY);
    return server === config.APIHost && Date.now() <= Number(until);
  },
};
