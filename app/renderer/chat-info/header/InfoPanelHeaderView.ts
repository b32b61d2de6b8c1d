/*
 * Shows who a chat is with: picture, name, description, the user's role, mood, guests and the
 * state of the call button. The template is drawn once by render, and showChat then fills in what
 * can change, so later updates touch texts and classes and leave the elements in place. Changes of
 * the record, a new day and the list of conferences lead back into these methods.
 */
import { BaseView, redrawEachDay, View } from '../../components/view';
import { loginUserManager } from '../../connection/session';
import { showChatAvatar } from '../../contacts';
import { MIN_SERVER_VERSION, USER_MOOD_COLORS, USER_MOOD_TYPES, USER_TYPES } from '../../core/consts';
import { compareAvailabilityFeatures, getUserMood } from '../../core/helpers';
import { createI18nModule, localizationManager } from '../../core/i18n';
import { getCallManager } from '../../records/calls';
import type { AnyChat } from '../../records/chats';
import { describeRole } from './describeRole';
import infoPanelHeaderTemplate from './infoPanelHeaderTemplate.hbs';
import './InfoPanelHeaderView.css';

const headerTexts = createI18nModule({ 'go-to-chat': { ru: 'Написать', en: 'Message' } });

const isInternalUser = () => loginUserManager.getUserType() === USER_TYPES.DEFAULT;

/** Picture, name and the lines that say how a person is, or what the user is to a room. */
@View({ className: 'info-panel-header' })
export class InfoPanelHeaderView extends BaseView<AnyChat, { isUserProfile?: boolean }> {
  initialize(): void {
    this.listenTo(this.model, 'change:user change:userDetail change:room', this.showChat);
    // Some of the lines depend on the date and would go stale without any change of the record.
    redrawEachDay(this, () => this.showChat());
    const conferences = getCallManager().conferenceCollection;
    // The call manager may hear of a change after us.
    this.listenTo(conferences, 'update change', () => queueMicrotask(() => this.showCallControl()));
  }

  render(): this {
    // These values are read once per render; showChat does not bring them up to date.
    this.$el.html(
      infoPanelHeaderTemplate({
        isUserProfile: this.options.isUserProfile,
        isArchive: this.model.hasPersonalChat(),
        goToChat: headerTexts().t('go-to-chat'),
        contactUnavailable: this.model.get('user')?.type !== USER_TYPES.DEFAULT && !isInternalUser(),
      }),
    );
    // The template has no chat data yet, so it is filled at once.
    this.showChat();
    return this;
  }

  private showChat(): void {
    const [avatar] = this.$('.js-heading-avatar');
    // A change may come before the first render, when there is nothing to fill.
    if (!avatar) return;
    const { title, description } = this.model.getChatInfo();
    showChatAvatar(avatar, this.model);
    this.showText('.js-heading-name', this.model.hasPersonalChat() ? localizationManager.get('favorites') : title);
    this.$('.js-heading-desc').text(description ?? '');
    this.$('.js-room-status').text(describeRole(this.model));
    this.showMood();
    this.showGuests();
    this.showCallControl();
  }

  /**
   * The button is off for the user's own entry, for a person in a call, and while this user is
   * calling. The ARIA state goes with the class, so that assistive tools are told the same.
   */
  private showCallControl(): void {
    const user = this.model.get('user');
    const isOwn = user?._id === loginUserManager.getUserId();
    const isDisabled = Boolean(isOwn || user?.inCall || getCallManager().isCalling);
    this.$('.js-btn-audiocall')
      .toggleClass('heading-tools__link--disabled', isDisabled)
      .attr('aria-disabled', String(isDisabled));
  }

  private showMood(): void {
    const hasMoods = this.model.isPrivateChat() && compareAvailabilityFeatures(MIN_SERVER_VERSION.SUPPORT_USER_MOOD);
    // Rooms and servers without moods end up with null, which leaves the badge empty.
    const mood = hasMoods ? getUserMood(this.model.get('user'), true) : null;
    // By the variable's name and not by `mood.color`, so that the badge follows a change of theme.
    const color =
      mood?.type === USER_MOOD_TYPES.DO_NOT_DISTURB ? USER_MOOD_COLORS.DO_NOT_DISTURB : USER_MOOD_COLORS.OTHER;
    // Mere presence gets no text.
    const text = mood?.type === USER_MOOD_TYPES.ONLINE ? '' : mood?.text.trim();
    this.showText('.js-user-mood', text).css('color', `var(${color})`);
  }

  private showGuests(): void {
    const hasGuests =
      Boolean(this.model.get('room')?.hasGuests) &&
      isInternalUser() &&
      compareAvailabilityFeatures(MIN_SERVER_VERSION.GUESTS_DETECTED);
    // A guest as partner comes before guests in a room. If neither applies the key is false, which
    // clears both the text and the class from an earlier state.
    const key = this.model.isWithGuest() ? 'user-external' : hasGuests && 'presence-of-guest-users';
    this.$('.js-guest-status')
      .toggleClass('heading__descr--guest-status', Boolean(key))
      .text(key ? localizationManager.get(key) : '');
  }

  /** For texts that may be cut off: the tooltip has the whole. */
  private showText(hook: string, text: string | null | undefined): JQuery {
    // An empty text gives null, and jQuery then removes the attribute, so no empty tooltip is left
    // behind.
    return this.$(hook)
      .text(text ?? '')
      .attr('data-melbo-title', text || null);
  }
}
