/*
 * Lists what the organisation holds about the signed-in user, and draws it afresh when the user
 * record changes. render() keeps the manager's id for the click handler, which opens a chat
 * through openManager and hands it a callback that closes the settings.
 */
import { openManager } from '../../chat-info';
import { BaseView, fill, View } from '../../components/view';
import type { RequestHandle } from '../../connection/rest';
import { loginUserManager } from '../../connection/session';
import { APP_EVENTS, channel } from '../../core/bus';
import { Event } from '../../core/mvc';
import { getPersonalUser } from './getPersonalUser';
import template from './SettingsUserAttributeView.hbs';

/** What the organisation holds about the user, and only it can change. */
@View({ tagName: 'section', className: 'settings-list__block settings-list__item--attributes' })
export class SettingsUserAttributeView extends BaseView<undefined> {
  declare private request?: RequestHandle;
  declare private managerId?: string | null;

  initialize(): void {
    this.listenTo(loginUserManager.getUser(), 'change', this.render);
  }

  render(): this {
    const rows = getPersonalUser();
    // The first row with an id counts as the manager. An id of null also ends the search, but then
    // no row is marked and a click opens nothing.
    const manager = rows.find(({ id }) => id !== undefined);
    this.managerId = manager?.id;
    fill(this.el, template({ list: rows.map((row) => ({ ...row, hasManager: row === manager && row.id })) }));
    return this;
  }

  @Event('click .js-manager')
  openManagerChat(): void {
    // One request at a time: a further click drops the earlier one.
    this.request?.abort();
    const closeSettings = () => channel('chats-channel').trigger(APP_EVENTS.SETTINGS_USER_CLOSE);
    if (this.managerId) this.request = openManager(this.managerId, closeSettings);
  }

  remove(options?: unknown): this {
    this.request?.abort();
    return super.remove(options);
  }
}
