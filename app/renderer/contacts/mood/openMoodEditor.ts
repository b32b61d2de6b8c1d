import { changeOwnUser, sendForm, tellRefusal, userApiService } from '../../connection/rest';
import { ask, type Ending, untilEvent } from '../../core/alerts';
import { attention } from '../../core/attention';
import { APP_EVENTS, channel } from '../../core/bus';
import { localizationManager } from '../../core/i18n';
import { UserMoodModalView } from './UserMoodModalView';

/** The dialog stays, with its words, until the server has them. */
export function openMoodEditor(): void {
  const editor = new UserMoodModalView();
  const title = localizationManager.get('settings-user-mood-title');
  // It makes way for a chat that the user has asked for, but with nothing that was entered.
  const untilChatIsWanted: Ending = (close) =>
    untilEvent(attention.events, 'uncover')(() => editor.isUserMoodChanged || close());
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
    const send = () => changeOwnUser(['mood'], (success) => userApiService.updateUserMood(mood ?? null, success));
    const isSaved = mood === undefined || (await sendForm({ el: editor.el, title, send }));
    if (isSaved) {
      editor.trigger('saved');
    } else if (editor.el.isConnected) {
      showSaving(false);
      tellRefusal();
    }
  };
  void ask({
    title,
    message: localizationManager.get('settings-user-mood-desc'),
    answers: [{ title: localizationManager.get('save') }],
    beforeSubmit() {
      void save();
      return false;
    },
    maxWidth: 440,
    subview: { template: editor, alignContent: 'stretch' },
    until: [untilEvent(editor, 'saved'), untilChatIsWanted],
  });
}
