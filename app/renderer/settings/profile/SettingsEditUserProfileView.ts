/*
 * Joins the picture with description and mood, the password and the organisation's data into one
 * profile page, and their saves into one outcome. initialize() registers the parts by name, and
 * render() draws them under those names into the fresh markup. At Save the parts send requests of
 * their own, so one can succeed while another is refused; the joint result is then false.
 */
import { BaseView, View } from '../../components/view';
import { APP_EVENTS, channel } from '../../core/bus';
import { APP_TYPE } from '../../core/consts';
import template from './SettingsEditUserProfileView.hbs';
import { SettingsPasswordView } from './SettingsPasswordView';
import { SettingsUserAttributeView } from './SettingsUserAttributeView';
import { SettingsUserView } from './SettingsUserView';
import './profile.css';

/** Who the user is: what is changed here, and below it what the organisation holds. */
@View({ className: 'settings-section' })
export class SettingsEditUserProfileView extends BaseView<undefined> {
  declare private user: SettingsUserView;
  declare private password: SettingsPasswordView;

  initialize(): void {
    this.user = new SettingsUserView();
    this.password = new SettingsPasswordView();
    this.registerSubview('edit-user', this.user);
    this.registerSubview('change-password', this.password);
    this.registerSubview('show-attributes', new SettingsUserAttributeView());
  }

  render(): this {
    const nerloType = channel('app-channel').request(APP_EVENTS.APP_TYPE_GET) === APP_TYPE.NERLO;
    this.$el.html(template({ nerloType }));
    this.renderSubview('edit-user');
    // Left undrawn, the password form cannot be opened, so its save() gives undefined.
    if (!nerloType) this.renderSubview('change-password');
    this.renderSubview('show-attributes');
    return this;
  }

  save(): Promise<boolean> | undefined {
    // An undefined part had nothing to send. With none left the result is undefined and no
    // promise, so there is nothing to wait for.
    const parts = [...this.user.save(), this.password.save()].filter((part) => part !== undefined);
    return parts.length > 0 ? Promise.all(parts).then((outcomes) => outcomes.every(Boolean)) : undefined;
  }
}
