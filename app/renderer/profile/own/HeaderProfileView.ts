/*
 * Draws the signed-in user in the top bar and runs the menu behind the picture. The frame comes
 * from render; showUser fills the parts that depend on the user, again at each change of the
 * record or the call state. Whether the menu is open is told by stopWatchingOutside alone:
 * openMenu sets it to a function that undoes its listeners and focus trap, and closeMenu calls and
 * clears it. Entries that lead elsewhere close the menu before they act.
 */
import $ from 'jquery';
import { keepFocus, moveFocusByKey, trapFocus } from '../../components/focus';
import { INFO_TOOLTIP_POSITION, TooltipComponent, TooltipModel } from '../../components/tooltip';
import { BaseView, claimKey, fill, View } from '../../components/view';
import { mayLeaveUnsent } from '../../composer';
import { webApiHolder } from '../../connection/rest';
import { loginUserManager } from '../../connection/session';
import { openMoodEditor, pictureAvatar, presenceOfUser } from '../../contacts';
import { APP_EVENTS, channel, eventBus } from '../../core/bus';
import { MIN_SERVER_VERSION, USER_TYPES } from '../../core/consts';
import { compareAvailabilityFeatures, copyToClipBoard, createMailForm } from '../../core/helpers';
import { createI18nModule, localizationManager } from '../../core/i18n';
import { Event } from '../../core/mvc';
import type { InCallEvent } from '../../records/users';
import { goToChat } from '../goToChat';
import { DoNotDisturbView } from './DoNotDisturbView';
import headerProfileTemplate from './headerProfileTemplate.hbs';
import profileCard from './profileCard.hbs';
import profileLink from './profileLink.hbs';
import { profileRows } from './profileRows';
import './HeaderProfileView.css';

const profileTexts = createI18nModule({ profile: { ru: 'Профиль', en: 'Profile' } });

const isGuest = () => loginUserManager.getUserType() === USER_TYPES.EXTERNAL;

interface Options {
  /** Given by the top bar, which may know the settings. */
  SettingsMainView: new (
    options: object,
  ) => { el: Element; render(): unknown; remove(): unknown };
}

/** The user's own picture in the top bar, and the menu behind it. A change of the user redraws only what differs. */
@View()
export class HeaderProfileView extends BaseView<undefined, Options> {
  /**
   * Kept beside the record, because the socket event reports a call without touching the record.
   * In showUser it overrides the record's own value.
   */
  declare private inCall?: number;
  /** Exists while the menu is open. */
  declare private stopWatchingOutside?: () => void;

  initialize(): void {
    const user = loginUserManager.getUser();
    this.inCall = user.get('inCall');
    this.listenTo(user, { change: this.showUser, 'change:inCall': () => this.showInCall(user.get('inCall')) });
    // An event without data is read as an empty object instead of failing.
    this.listenTo(channel('socket-channel'), APP_EVENTS.IN_CALL_STATUS, ({ userId, inCall }: InCallEvent = {}) => {
      if (userId === loginUserManager.getUserId()) this.showInCall(inCall);
    });
  }

  render(): this {
    // The menu's elements are about to be replaced, so its listeners and focus trap are released
    // while those elements are still there.
    this.closeMenu();
    this.removeSubview('do-not-disturb');
    this.$el.html(headerProfileTemplate({ label: profileTexts().t('profile'), isGuest: isGuest() }));
    this.setSubview('do-not-disturb', new DoNotDisturbView({ el: this.$('.do-not-disturb') }).render());
    this.showUser();
    return this;
  }

  @Event('click .js-user-profile')
  toggleMenu(): void {
    if (this.stopWatchingOutside) this.closeMenu();
    else this.openMenu();
  }

  @Event('keydown')
  handleKey(event: JQuery.KeyDownEvent): void {
    const items = this.$('.js-profile-menu').find('button, input, a').toArray();
    // Only an open menu takes the arrow keys.
    if (this.stopWatchingOutside) moveFocusByKey(event, items, 'vertical');
  }

  @Event('click .js-copy')
  copyValue({ currentTarget }: JQuery.ClickEvent): void {
    // The button carries its row's title, and the rows are computed anew: what is copied is the
    // value of this moment, and nothing if it has gone since the drawing.
    const row = profileRows().find(({ title }) => title === currentTarget.dataset.row);
    if (!row?.value) return;
    let note = row.copiedNote;
    try {
      // A row's longer form wins, such as '+100, 1042' for the extension 1042. A refused copy
      // throws, and the note then tells of the failure.
      copyToClipBoard(row.copied ?? row.value);
    } catch {
      note = 'message-tools-not-copied';
    }
    const model = new TooltipModel({
      text: localizationManager.get(note),
      className: 'user-profile__tooltip',
      $targetEl: $(currentTarget),
      position: INFO_TOOLTIP_POSITION.RIGHT,
    });
    // Held under a name so that closeMenu can take it away together with the menu.
    this.setSubview('tooltip', new TooltipComponent({ model }).open());
  }

  @Event('click .js-mood')
  editMood(): void {
    this.closeMenu();
    openMoodEditor();
  }

  @Event('click .js-favorites')
  goToFavorites(): void {
    this.closeMenu();
    goToChat(loginUserManager.getUserJSON());
  }

  @Event('click .js-settings')
  openSettings(): void {
    const { SettingsMainView } = this.options;
    this.closeMenu();
    // Not a child: a new format, chosen there, draws the top bar anew.
    const settings = new SettingsMainView({});
    settings.render();
    $('#main-modal').append(settings.el);
  }

  @Event('click .js-logout')
  async logout(): Promise<void> {
    this.closeMenu();
    // When the user would rather keep unsent text, the logout ends here with the session
    // untouched; only the menu has closed.
    if (!(await mayLeaveUnsent())) return;
    // Not waited for: the logout event below goes out without the server's answer.
    webApiHolder.requireClient().authApiService.signout();
    eventBus.trigger(APP_EVENTS.USER_LOGOUT);
  }

  remove(options?: unknown): this {
    this.closeMenu();
    return super.remove(options);
  }

  private openMenu(): void {
    // One signal, so that a single abort ends all three document listeners.
    const watch = new AbortController();
    const escapeKey = claimKey('escape', 'userProfile', () => this.closeMenu());
    // Events from inside the view are left alone. Otherwise a click on the picture would close the
    // menu here, and toggleMenu, finding it closed, would open it again. Capturing on the document
    // comes before the handlers further down, so one that stops the event cannot hide a click
    // outside.
    const closeIfOutside = (event: UIEvent) => event.composedPath().includes(this.el) || this.closeMenu();
    for (const type of ['click', 'mouseup', 'contextmenu'] as const) {
      document.addEventListener(type, closeIfOutside, { capture: true, signal: watch.signal });
    }
    const giveKeyboardBack = trapFocus(this.$('.js-profile-menu')[0] ?? null);
    this.stopWatchingOutside = () => {
      watch.abort();
      escapeKey.release();
      giveKeyboardBack();
    };
    this.$('.js-support').attr('href', createMailForm());
    // The server's version and mode may have come since the last drawing.
    this.showUser();
    this.showOpen(true);
  }

  private closeMenu(): void {
    // Also reached with no menu open, from render and remove; the optional call then does nothing.
    this.stopWatchingOutside?.();
    this.stopWatchingOutside = undefined;
    this.removeSubview('tooltip');
    this.showOpen(false);
  }

  private showOpen(isOpen: boolean): void {
    this.$('.js-user-profile').attr('aria-expanded', String(isOpen));
    this.$('.js-profile-menu').toggleClass('user-profile-wrapper--active', isOpen);
  }

  private showInCall(inCall: number | undefined): void {
    this.inCall = inCall;
    this.showUser();
  }

  private showUser(): void {
    const user = loginUserManager.getUserJSON();
    // The folder is put only before an existing name, so a user without a picture does not ask for
    // 'user/undefined'.
    const picture = user.avatar?.picture?.nameOnServer;
    const person = {
      name: user.name,
      avatar: pictureAvatar(picture && `user/${picture}`, false),
      status: presenceOfUser({ ...user, inCall: this.inCall }),
    };
    // A guest has no mood on any server; for others the server's version decides, which may become
    // known only after the first drawing.
    const hasMood = !isGuest() && compareAvailabilityFeatures(MIN_SERVER_VERSION.SUPPORT_USER_MOOD);
    keepFocus(this.el, () => {
      fill(this.el.querySelector('.js-user-profile'), profileLink(person));
      fill(this.el.querySelector('.js-profile-card'), profileCard({ ...person, hasMood, rows: profileRows() }));
    });
  }
}
