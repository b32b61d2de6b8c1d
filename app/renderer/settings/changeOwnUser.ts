import { pick } from 'underscore';
import type { DataCallback, RequestHandle } from '../connection/rest';
import { loginUserManager, type UserRecord } from '../connection/session';
import { tell } from '../core/alerts';
import { pageReload } from '../core/connectivity';
import { localizationManager } from '../core/i18n';

type Send = (success: DataCallback<{ user?: UserRecord }>) => RequestHandle;

/**
 * Sends a change of the signed-in user, whether or not the dialog stays open. Of the answer only the changed fields
 * are taken: it may come after that of a later request, and holds the others as they were before.
 */
export function changeOwnUser(fields: (keyof UserRecord)[], send: Send, onFailure = () => {}): void {
  const isSameSession = loginUserManager.watchSession();
  const letPageReload = pageReload.hold();
  const request = send(({ user }) => isSameSession() && loginUserManager.updateUser(pick(user ?? {}, ...fields)));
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
  request.catch(tellFailure).finally(letPageReload);
}
