import { BaseView, View } from '../components/view';
import { webApiHolder } from '../connection/rest';
import { loginUserManager, type UserRecord } from '../connection/session';
import { APP_EVENTS, eventBus } from '../core/bus';
import { config, ENDPOINT_CONFIG } from '../core/config';
import { getLetters, getUserColor, parseUserColor } from '../core/helpers';
import { createI18nModule } from '../core/i18n';
import { Event } from '../core/mvc';
import template from './HeaderProfileView.hbs';
import './HeaderProfileView.css';

const profileTexts = createI18nModule({ profile: { ru: 'Профиль', en: 'Profile' } });

/** The user's own name and picture, and behind them the way to sign out. */
@View()
export class HeaderProfileView extends BaseView<undefined> {
  initialize(): void {
    this.listenTo(loginUserManager.getUser(), 'change', this.showUser);
  }

  render(): this {
    this.$el.html(template({ label: profileTexts().t('profile') }));
    this.showUser();
    return this;
  }

  @Event('click .js-logout')
  logout(): void {
    webApiHolder.requireClient().authApiService.signout();
    eventBus.trigger(APP_EVENTS.USER_LOGOUT);
  }

  /** Not a render: an open menu stays open when the record changes. */
  private showUser(): void {
    const user = loginUserManager.getUserJSON();
    this.$('.js-name').text(user.name ?? '');
    this.$('.js-login').text(user.userid ?? '');
    for (const avatar of this.$('.js-avatar')) drawAvatar(avatar, user);
  }
}

/** The initials lie under the picture, and show while it loads or when it never does. */
function drawAvatar(element: HTMLElement, { name, color, avatar }: UserRecord): void {
  const picture = avatar?.thumbnail?.nameOnServer;
  const address = picture && `${config.APIEndpoint}${ENDPOINT_CONFIG.USER_AVATAR}${picture}`;
  element.dataset.initials = getLetters(name).slice(0, 2);
  element.style.backgroundColor = parseUserColor(color) ?? getUserColor(name);
  element.style.setProperty('--picture', address ? `url("${CSS.escape(address)}")` : 'none');
}
