import { SwitchComponent, SwitchInputModel } from '../../components/controls/switch';
import { BaseView, View } from '../../components/view';
import { loginUserManager } from '../../connection/session';
import { SHOW_CALL_STATUS } from '../../core/consts';
import { localizationManager } from '../../core/i18n';

/** Whether others see that the user is in a call. It only holds the choice; its owner sends it. */
@View()
export class InCallStatusSwitchView extends BaseView<undefined> {
  declare private choice: SwitchInputModel;

  initialize(): void {
    const checked = Boolean(loginUserManager.getUserInCallStatus());
    this.choice = new SwitchInputModel({ title: localizationManager.get('in-call'), checked });
    // Or leaving it alone would take back what another device has chosen meanwhile.
    this.listenTo(loginUserManager.getUser(), 'change:showCallStatus', () => {
      this.choice.checked = Boolean(loginUserManager.getUserInCallStatus());
    });
  }

  render(): this {
    this.removeSubviews();
    const control = new SwitchComponent({ model: this.choice });
    this.setSubview('switch', control);
    this.$el.append(control.render().el);
    return this;
  }

  save(): number {
    return this.choice.checked ? SHOW_CALL_STATUS.ENABLED : SHOW_CALL_STATUS.DISABLED;
  }
}
