/*
 * Shows a single switch and, when asked to save, sends its choice if that differs from the stored
 * status.
 */
import { BaseView, View } from '../../components/view';
import { changeOwnUser, userApiService } from '../../connection/rest';
import { loginUserManager } from '../../connection/session';
import { InCallStatusSwitchView } from '../../contacts';
import template from './SettingsPrivacyView.hbs';
import './SettingsPrivacyView.css';

/** Whether others see that the user is in a call. */
@View({ className: 'settings-section' })
export class SettingsPrivacyView extends BaseView<undefined> {
  declare private inCallStatus: InCallStatusSwitchView;

  render(): this {
    this.inCallStatus = new InCallStatusSwitchView();
    this.$el.html(template({}));
    this.setSubview('in-call-status', this.inCallStatus);
    this.renderSubview('in-call-status');
    return this;
  }

  /**
   * Needs an earlier `render`, which creates the switch. Undefined means that nothing changed and
   * no request was made; otherwise the promise tells the outcome.
   */
  save(): Promise<boolean> | undefined {
    const choice = this.inCallStatus.save();
    if (choice === Number(loginUserManager.getUserInCallStatus())) return undefined;
    return changeOwnUser(['showCallStatus'], (success) => userApiService.updateUserInCallStatus(choice, success));
  }
}
