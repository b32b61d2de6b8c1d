import { pick } from 'underscore';
import type { DataCallback, RequestHandle } from '../connection/rest';
import { loginUserManager, type UserRecord } from '../connection/session';
import { tell } from '../core/alerts';
import { pageReload } from '../core/connectivity';
import { localizationManager } from '../core/i18n';
import { noteChanges } from '../core/mvc';

type Send = (success: DataCallback<{ user?: UserRecord }>) => RequestHandle;

/**
 * Sends a change of the signed-in user, whether or not the dialog stays open, and answers whether the server took it. Of the answer only the changed fields
 * are taken: it may come after that of a later request, and holds the others as they were before. Another device's change
 * of the same fields may overtake it, too.
 */
export function changeOwnUser(fields: (keyof UserRecord)[], send: Send, onFailure = () => {}): Promise<boolean> {
  const isSameSession = loginUserManager.watchSession();
  const letPageReload = pageReload.hold();
  const news = noteChanges(loginUserManager.getUser());
  const take = (user: UserRecord) => loginUserManager.updateUser(news.over(pick(user, ...fields)));
  const request = send(({ user }) => isSameSession() && take(user ?? {}));
  const tellFailure = () => {
    if (!isSameSession()) return;
    onFailure();
    void tell({
      title: localizationManager.get('API-error'),
      message: localizationManager.get('edit-user-profile-saving-error'),
      cancelBtn: localizationManager.get('close'),
      isAlert: true,
    });
  };
  return request
    .then(
      () => true,
      () => {
        tellFailure();
        return false;
      },
    )
    .finally(() => {
      letPageReload();
      news.stop();
    });
}
