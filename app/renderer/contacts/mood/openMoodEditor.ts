import { userApiService } from '../../connection/rest';
import { loginUserManager } from '../../connection/session';
import { ask, tell, untilEvent } from '../../core/alerts';
import { APP_EVENTS, channel } from '../../core/bus';
import { localizationManager } from '../../core/i18n';
import { noteChanges } from '../../core/mvc';
import { UserMoodModalView } from './UserMoodModalView';

type Mood = Exclude<ReturnType<UserMoodModalView['submit']>, undefined>;

/** Whether the server has taken it. */
async function send(mood: Mood): Promise<boolean> {
  const isSameSession = loginUserManager.watchSession();
  const news = noteChanges(loginUserManager.getUser());
  try {
    await userApiService.updateUserMood(
      mood,
      ({ user }) => user && isSameSession() && loginUserManager.setUser(news.over(user)),
    );
    return true;
  } catch {
    if (isSameSession()) void tell('API-error', 'edit-user-profile-saving-error');
    return false;
  } finally {
    news.stop();
  }
}

/** The dialog stays, with its words, until the server has them. */
export function openMoodEditor(): void {
  const editor = new UserMoodModalView();
  const showSaving = (isSaving: boolean) => {
    editor.trigger('ready', !isSaving);
    editor.el.inert = isSaving;
    // What is on its way can't be taken back.
    const cancelBtn = localizationManager.get(isSaving ? 'close' : 'cancel');
    channel('app-channel').trigger(APP_EVENTS.APP_CONFIRM_MODAL_CHANGE, { cancelBtn });
  };
  const save = async () => {
    const mood = editor.submit();
    showSaving(true);
    if (mood === undefined || (await send(mood))) editor.trigger('saved');
    else if (editor.el.isConnected) showSaving(false);
  };
  void ask({
    title: localizationManager.get('settings-user-mood-title'),
    message: localizationManager.get('settings-user-mood-desc'),
    answers: [{ title: localizationManager.get('save') }],
    beforeSubmit() {
      void save();
      return false;
    },
    maxWidth: 440,
    subview: { template: editor, alignContent: 'stretch' },
    until: [untilEvent(editor, 'saved')],
  });
}
