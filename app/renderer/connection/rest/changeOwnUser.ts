import { pick } from 'underscore';
import { noteChanges } from '../../core/mvc';
import { loginUserManager, type UserRecord } from '../session';
import type { DataCallback } from './BaseApiService';

type Send = (success: DataCallback<{ user?: UserRecord }>) => PromiseLike<unknown>;

/**
 * Sends a change of the signed-in user, and answers whether the server took it. Of the answer only the changed fields are
 * taken: it may come after that of a later request, and holds the others as they were before. Another device's change of
 * the same fields may overtake it, too.
 */
export async function changeOwnUser(fields: (keyof UserRecord)[], send: Send, onFailure = () => {}): Promise<boolean> {
  const isSameSession = loginUserManager.watchSession();
  const news = noteChanges(loginUserManager.getUser());
  const take = (user: UserRecord) => loginUserManager.updateUser(news.over(pick(user, ...fields)));
  try {
    await send(({ user }) => isSameSession() && take(user ?? {}));
    return true;
  } catch {
    onFailure();
    return false;
  } finally {
    news.stop();
  }
}
