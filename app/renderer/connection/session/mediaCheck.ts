import { loginUserManager } from './loginUserManager';

/**
 * The first sign-in of an installation leads to camera, microphone and speakers, once. No screen may be there yet, or
 * another dialog goes first: so it is owed until somebody takes it.
 */
export const mediaCheck = {
  get isDue(): boolean {
    return loginUserManager.isMediaCheckDue();
  },

  /** At a sign-in. */
  noteSignIn(): void {
    if (!loginUserManager.getLoginState().isNotFirstLogin) this.putOff();
  },

  putOff(): void {
    loginUserManager.setLoginState({ isNotFirstLogin: true, isMediaCheckDue: true });
  },

  /** Whoever gets true shows it, or puts it off. */
  take(): boolean {
    const { isDue } = this;
    loginUserManager.setLoginState({ isNotFirstLogin: true });
    return isDue;
  },
};
