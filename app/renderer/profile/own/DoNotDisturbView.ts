/*
 * Draws the do-not-disturb switch and keeps it and the tray's menu in step with the user record. A
 * click on the switch goes out over REST and its answer is written to the record; a click in the
 * tray goes out over the socket. From the record, followUser carries the value to both.
 */
import { IpcTrayMenuEvent } from '../../../shared/channels/names';
import { SwitchComponent, SwitchInputModel } from '../../components/controls/switch';
import { BaseView, View } from '../../components/view';
import { userApiService } from '../../connection/rest';
import { loginUserManager } from '../../connection/session';
import { socketIOManager } from '../../connection/socket';
import { hostIpc, listenToHost } from '../../core/host';
import { localizationManager } from '../../core/i18n';
import { noteChanges } from '../../core/mvc';

/** The switch, and the mark in the tray's menu. Either only asks; both end up showing what the server holds. */
@View()
export class DoNotDisturbView extends BaseView<undefined> {
  declare private position: SwitchInputModel;
  declare private isOn?: boolean;
  declare private stopHearingTray: () => void;

  initialize(): void {
    this.position = new SwitchInputModel({
      title: localizationManager.get('do-not-disturb'),
      classEl: 'slide--red',
      classTitle: 'user-profile-status__text',
      onToggle: (isOn: boolean) => this.request(isOn),
    });
    this.stopHearingTray = listenToHost(IpcTrayMenuEvent.toggleDoNotDisturb, (state) =>
      socketIOManager.emit('set_donotdisturb', { state }),
    );
    // Not the field's own event: a new record that lacks the field raises none.
    this.listenTo(loginUserManager.getUser(), 'change', this.followUser);
    this.followUser();
  }

  render(): this {
    this.removeSubviews();
    const control = new SwitchComponent({ model: this.position });
    this.setSubview('switch', control);
    this.$el.append(control.render().el);
    return this;
  }

  remove(options?: unknown): this {
    // The host's listener is not bound through listenTo, so it has to be ended by hand.
    this.stopHearingTray();
    return super.remove(options);
  }

  private followUser(): void {
    const isOn = Boolean(loginUserManager.getUser().get('doNotDisturb'));
    // Any change of the user arrives here, so an equal value stops. On the first call isOn is
    // still undefined, so even false passes and the tray gets its starting state.
    if (isOn === this.isOn) return;
    this.isOn = isOn;
    this.position.checked = isOn;
    hostIpc.send(IpcTrayMenuEvent.setDoNotDisturb, isOn);
  }

  private request(isOn: boolean): void {
    // Taken before the request leaves, so that the answer is checked against the session that
    // asked.
    const isSameSession = loginUserManager.watchSession();
    const news = noteChanges(loginUserManager.getUser());
    userApiService
      .doNotDisturb(isOn, (user) => user?._id && isSameSession() && loginUserManager.setUser(news.over(user)))
      .catch(() => {})
      .finally(() => {
        news.stop();
        // Runs after success and failure alike. When refused, isOn has not moved, so a switch just
        // flipped on goes back to off.
        this.position.set({ checked: this.isOn });
      });
  }
}
