import { loginUserManager } from './loginUserManager';

interface Removable {
  remove(): unknown;
  once(event: 'remove', listener: () => void): unknown;
}

/** For a view that outlives the screen which opened it. A sign-in that is renewed unseen leaves it alone. */
export function endWithSession(view: Removable): void {
  const stopFollowing = loginUserManager.onSessionEnd(() => view.remove());
  view.once('remove', stopFollowing);
}
