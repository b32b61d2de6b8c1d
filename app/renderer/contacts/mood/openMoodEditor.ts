import { userApiService } from '../../connection/rest';
import { loginUserManager } from '../../connection/session';
import { tell } from '../../core/alerts';
import { APP_EVENTS, channel } from '../../core/bus';
import { localizationManager } from '../../core/i18n';
import { UserMoodModalView } from './UserMoodModalView';

export function openMoodEditor(): void {
  const isSameSession = loginUserManager.watchSession();
  const editor = new UserMoodModalView();
  const save = () => {
    const mood = editor.submit();
    if (mood === undefined) return;
    userApiService
      .updateUserMood(mood, ({ user }) => user && isSameSession() && loginUserManager.setUser(user))
      .catch(() => isSameSession() && tell('API-error', 'edit-user-profile-saving-error'));
  };
  channel('app-channel').trigger(APP_EVENTS.APP_OPEN_CONFIRM_MODAL, {
    title: localizationManager.get('settings-user-mood-title'),
    message: localizationManager.get('settings-user-mood-desc'),
    submits: [{ title: localizationManager.get('save'), action: save }],
    cancelBtn: localizationManager.get('cancel'),
    maxWidth: 440,
    subview: { template: editor, alignContent: 'stretch' },
  });
}
