import { userApiService } from '../../connection/rest';
import { loginUserManager } from '../../connection/session';
import { ask, tell } from '../../core/alerts';
import { localizationManager } from '../../core/i18n';
import { noteChanges } from '../../core/mvc';
import { UserMoodModalView } from './UserMoodModalView';

export async function openMoodEditor(): Promise<void> {
  const isSameSession = loginUserManager.watchSession();
  const editor = new UserMoodModalView();
  let mood: ReturnType<typeof editor.submit>;
  await ask({
    title: localizationManager.get('settings-user-mood-title'),
    message: localizationManager.get('settings-user-mood-desc'),
    answers: [{ title: localizationManager.get('save') }],
    beforeSubmit() {
      mood = editor.submit();
    },
    maxWidth: 440,
    subview: { template: editor, alignContent: 'stretch' },
  });
  if (mood === undefined || !isSameSession()) return;
  const news = noteChanges(loginUserManager.getUser());
  userApiService
    .updateUserMood(mood, ({ user }) => user && isSameSession() && loginUserManager.setUser(news.over(user)))
    .catch(() => isSameSession() && tell('API-error', 'edit-user-profile-saving-error'))
    .finally(news.stop);
}
