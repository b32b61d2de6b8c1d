import { loginUserManager } from '../session';

/** The session as the typed layer reads it. */
export const sessionRepository = {
  getAccessToken: (): string | null => loginUserManager.getToken(),

  getTokenExpirationDate(): number | null {
    const expiry = loginUserManager.getTokenExpirationDate();
    return expiry === null ? null : Number(expiry);
  },
};
