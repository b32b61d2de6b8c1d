/*
 * Requests a user, builds a chat model from the answer and shows it in the chat's info panel
 * inside a popup. The handlers rely on userDetail and chat, which showUser sets before it draws
 * anything to click. Going to the chat or to a section removes the popup first and then acts in
 * the main window. While open, the popup marks itself as the current container by its cid, unless
 * another mark is there already.
 */
import $ from 'jquery';
import { ChatInfoPanelView } from '../../chat-info';
import { BasePopupView } from '../../components/popup';
import { View } from '../../components/view';
import { type RequestHandle, wasAborted } from '../../connection/rest';
import { loginUserManager } from '../../connection/session';
import { tell } from '../../core/alerts';
import { appStateManager } from '../../core/app-state';
import { localizationManager } from '../../core/i18n';
import { Event } from '../../core/mvc';
import { startOutgoingCall } from '../../records/calls';
import { buildChatModel, type ChatModel, type ChatUser, showInfoPanelBesideChat } from '../../records/chats';
import { UserDetailService, type UserFields } from '../../records/users';
import { goToChat } from '../goToChat';
import { openPanelSection, type PanelSection } from './openPanelSection';
import userProfilePopupTemplate from './userProfilePopupTemplate.hbs';
import './UserProfileModalView.css';

const ALERT_MS = 20_000;

/** Who somebody is: the info panel of the private chat with them. Whatever is chosen here happens in the main window. */
@View({ className: 'popup-layout', escapeEvent: 'userProfileModal', enterSubmittedEvent: 'userProfileModal' })
export class UserProfileModalView extends BasePopupView<undefined, { userID: string }> {
  /** Both are there as soon as there is anything to click. */
  declare private userDetail: UserFields;
  declare private chat: ChatModel;
  /**
   * Kept so that a new render or the removal can abort it; a late answer must not draw into a
   * popup that is gone.
   */
  declare private request?: RequestHandle;

  initialize(): void {
    super.initialize();
    // By name: a share that starts here raises the same flag, and must keep it when the popup goes.
    if (!appStateManager.getCurrentContainer()) appStateManager.setCurrentContainer(this.cid);
  }

  render(): this {
    this.request?.abort();
    // An answer without an ID is treated like a failed request.
    this.request = UserDetailService.getUserDetail(this.options.userID, (user) =>
      user?._id ? this.showUser(user) : this.showFailure(),
    );
    // An abort comes from this popup's own render or remove, so there is nothing to report.
    this.request.catch((failure) => wasAborted(failure) || this.showFailure());
    return this;
  }

  @Event('click .js-close')
  @Event('click .js-share-contact')
  handleClose(): void {
    this.remove();
  }

  @Event('click')
  handleOutsideClick({ target }: JQuery.ClickEvent): void {
    // The popup's own element is the space around the content; a click on anything within has
    // another target.
    if (target === this.el) this.remove();
  }

  @Event('click .js-btn-go-to-chat')
  handleGoToChat(): void {
    this.remove();
    goToChat(this.userDetail);
    // Last, because the panel belongs to the chat that goToChat has just opened.
    showInfoPanelBesideChat();
  }

  @Event('click .js-btn-audiocall')
  handleAudioCall(event: JQuery.ClickEvent): void {
    event.stopPropagation();
    // A disabled link does nothing at all: no call, and the popup stays.
    if (event.currentTarget.classList.contains('heading-tools__link--disabled')) return;
    // Before the removal, since the panel is what holds the chat by now and goes with the popup.
    startOutgoingCall(this.chat);
    this.remove();
  }

  @Event('click .js-media-link')
  handleMedia(event: JQuery.ClickEvent): void {
    this.openSection('media', event);
  }

  @Event('click .js-detailed-user')
  handleAbout(event: JQuery.ClickEvent): void {
    this.openSection('about', event);
  }

  @Event('click .js-shared-chats')
  handleSharedChats(event: JQuery.ClickEvent): void {
    this.openSection('sharedChats', event);
  }

  remove(options?: unknown): this {
    this.request?.abort();
    if (appStateManager.getCurrentContainer() === this.cid) appStateManager.setCurrentContainer(false);
    return super.remove(options);
  }

  protected makesWay(): boolean {
    return true;
  }

  /** The click is copied: the library changes its event on the way up. */
  private openSection(section: PanelSection, { target, currentTarget }: JQuery.ClickEvent): void {
    // The popup goes first. The copied click still names its target and currentTarget, though both
    // have left the page by the time the section gets them.
    this.remove();
    openPanelSection(this.userDetail, section, $.Event('click', { target, currentTarget }));
  }

  private showUser(user: UserFields): void {
    const isOwnProfile = user._id === loginUserManager.getUserId();
    this.userDetail = user;
    this.chat = buildChatModel({ attributes: user }).set({ isActive: false, userProfileModal: true, isOwnProfile });
    this.chat.setUserDetail(undefined, user as ChatUser);

    // After a repeated render an earlier panel may still be here; it is ended before its element
    // is overwritten.
    this.removeSubviews();
    this.$el.html(userProfilePopupTemplate());
    const panel = new ChatInfoPanelView({ el: this.$('.info-panel-inn'), model: this.chat, isUserProfile: true });
    this.setSubview('panel', panel.render());
    this.nameAfterTitle();
    // The panel holds it from here on.
    this.chat.release();
  }

  private showFailure(): void {
    // The popup itself stays, empty if no user was ever drawn, and is closed separately from the
    // alert.
    this.log.error('It is not possible to request user data');
    void tell({
      title: localizationManager.get('error'),
      message: localizationManager.get('something-went-wrong'),
      isAlert: true,
      duration: ALERT_MS,
    });
  }
}
