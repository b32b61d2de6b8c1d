/*
 * Shows a closed password block that a click opens into a form, and sends the change when save()
 * is called. The input passes a local check first and then goes to the server; a mistake or a
 * refusal is announced on the event bus. The outcome is undefined for a closed form, false for a
 * mistake or refusal, and true once the server has accepted. Removing the view does not abort the
 * request, so its callbacks may run afterwards and look at isRemoved.
 */
import { pressPasswordEye } from '../../components/controls/pressPasswordEye';
import { takeFocus } from '../../components/focus';
import { BaseView, View } from '../../components/view';
import { type RequestFailure, userApiService } from '../../connection/rest';
import { loginUserManager } from '../../connection/session';
import { tell } from '../../core/alerts';
import { APP_EVENTS, channel, eventBus } from '../../core/bus';
import { localizationManager } from '../../core/i18n';
import { Event } from '../../core/mvc';
import { settingsTexts } from '../settingsTexts';
import template from './SettingsPasswordView.hbs';

/** By what the server says. Anything else may be over the next time. */
const REFUSALS = new Map<unknown, string>([
  ['Wrong password', 'current-password-wrong-hint'],
  ['Invalid new password', 'password-not-meet-security-requirements-hint'],
  ['Same password', 'passwords-match-hint'],
]);

const EYES = '.js-show-password, .js-hide-password';
const NEW_EYES = '.js-show-new-password, .js-hide-new-password';

/** Changes the password at Save. Whether a new one is good enough is for the server to say. */
@View({ tagName: 'section', className: 'settings-list__block settings-list__item--password' })
export class SettingsPasswordView extends BaseView<undefined> {
  /** The form is open, and stays so. */
  declare isEdit: boolean;
  declare private isRemoved?: boolean;

  initialize(): void {
    this.isEdit = false;
  }

  render(): this {
    const { t } = settingsTexts();
    this.$el.html(
      template({
        showLabel: t('showPassword'),
        hideLabel: t('hidePassword'),
        showNewLabel: t('showNewPassword'),
        hideNewLabel: t('hideNewPassword'),
      }),
    );
    return this;
  }

  @Event('click .js-edit-password')
  onToggleEditPassword(): void {
    this.isEdit = true;
    this.$('.js-password-heading').text(localizationManager.get('change-password'));
    this.$('.js-edit-password').prop('hidden', true);
    // Comes before the focus is moved, since a hidden field cannot take it.
    this.$('#edit-password').prop('hidden', false);
    takeFocus(this.$('#current-password')[0]);
  }

  @Event(`mousedown ${EYES}`)
  @Event(`click ${EYES}`)
  togglePassword(event: JQuery.TriggeredEvent): void {
    const [$show, $hide] = [this.$('.js-show-password'), this.$('.js-hide-password')];
    pressPasswordEye(event, { $show, $hide, $fields: this.$('#current-password') });
  }

  @Event(`mousedown ${NEW_EYES}`)
  @Event(`click ${NEW_EYES}`)
  toggleNewPassword(event: JQuery.TriggeredEvent): void {
    const [$show, $hide] = [this.$('.js-show-new-password'), this.$('.js-hide-new-password')];
    pressPasswordEye(event, { $show, $hide, $fields: this.$('#new-password, #repeat-password') });
  }

  save(): Promise<boolean> | undefined {
    if (!this.isEdit) return undefined;
    // Read untrimmed, so blanks at either end count as part of a password.
    const [current = '', next = '', repeated = ''] = ['#current-password', '#new-password', '#repeat-password'].map(
      (field) => String(this.$(field).val()),
    );
    const mistake = findMistake(current, next, repeated);
    // Runs without a mistake too: the empty text then goes out in place of an earlier message.
    this.showError(mistake);
    if (mistake) return Promise.resolve(false);
    // Taken before the request, so that a late answer does not put this password into a session
    // begun since.
    const isSameSession = loginUserManager.watchSession();
    this.setUpdating(true);
    return new Promise((resolve) =>
      userApiService.changePassword(
        current,
        next,
        () => {
          if (isSameSession()) this.finish(next);
          resolve(true);
        },
        (failure) => {
          this.refuse(failure);
          resolve(false);
        },
      ),
    );
  }

  remove(options?: unknown): this {
    this.isRemoved = true;
    return super.remove(options);
  }

  /** Also after the dialog was closed: the old password is gone, and the user must know. */
  private finish(password: string): void {
    loginUserManager.replacePassword(password);
    // A removed view must not close settings that the user has opened anew.
    if (!this.isRemoved) channel('chats-channel').trigger(APP_EVENTS.SETTINGS_USER_CLOSE);
    void tell({
      title: localizationManager.get('change-password-success-title'),
      message: localizationManager.get('change-password-success-message'),
      cancelBtn: localizationManager.get('ok'),
    });
  }

  private refuse({ responseJSON }: RequestFailure): void {
    this.setUpdating(false);
    // The text has to match exactly. Another message, or a failure without a JSON body, gets the
    // general saving error.
    const key = REFUSALS.get(responseJSON?.message) ?? 'edit-user-profile-saving-error';
    this.showError(localizationManager.get(key));
  }

  private setUpdating(isUpdating: boolean): void {
    this.$('#edit-password').attr('aria-busy', String(isUpdating));
  }

  private showError(text: string): void {
    // After removal the text could land in a dialog opened since.
    if (!this.isRemoved) eventBus.trigger(APP_EVENTS.APP_SETTINGS_ERROR, text);
  }
}

/**
 * The order decides which hint is given: with 'a' and 'b' as the new entries and no current
 * password, the mismatch is named. Two empty new fields count as equal, so beside a current
 * password they go to the server.
 */
function findMistake(current: string, next: string, repeated: string): string {
  if (next !== repeated) return localizationManager.get('passwords-do-not-match-hint');
  return current ? '' : settingsTexts().t('noCurrentPassword');
}
