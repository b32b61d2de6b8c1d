/*
 * Builds the frame of header, sidebar, main content and banners, and changes its parts as the
 * route, language or server version changes. initialize() begins the dialog session, may open a
 * pending modal and starts listening; render() then draws the markup and fills the regions. A
 * later route goes through redraw(), which keeps a header or main view whose class still fits and
 * replaces it otherwise. Both work from `layout`, which setOptions() has to fill first. Modals go
 * into `#main-modal`, outside the view's own element, so they can open before render().
 */
import $ from 'jquery';
import { callManager } from '../../call-engine';
import { dialogHost } from '../../components/popup';
import { BaseView, type ChildView, View } from '../../components/view';
import { loginUserManager, mediaCheck } from '../../connection/session';
import { handleAPIErrors } from '../../core/alerts';
import { appStateManager } from '../../core/app-state';
import { APP_EVENTS, channel, eventBus, MVC_GLOBAL_EVENT } from '../../core/bus';
import { MIN_SERVER_VERSION, USER_TYPES } from '../../core/consts';
import { compareAvailabilityFeatures } from '../../core/helpers';
import { pageAddress } from '../../core/navigation';
import { isSuiteUser, SuperAppTab, stripRoom } from '../../documents';
import { JoinGroupModalView } from '../../groups';
import { UserProfileModalView } from '../../profile';
import { CallHistoryChatModel } from '../../records/calls';
import { loginByLinkState, type RoomSummary } from '../../records/rooms';
import { SettingsMainView } from '../../settings';
import { type HeaderOptions, HeaderView } from '../header';
import { InfoMessagesListView } from '../info-banners';
import { SidebarMenuView, sidebarStore } from '../sidebar';
import { CallTools } from './CallTools';
import { CorporateSignInPrompt } from './CorporateSignInPrompt';
import template from './MainLayoutView.hbs';
import './MainLayoutView.css';

const SUITE_TAB = 'super-app-tab';

interface MainContentOptions {
  activeTab?: string;
  roomID?: string;
}

interface MainContent {
  el: Element;
  render(options: MainContentOptions): unknown;
  remove(): unknown;
}

export interface MainLayoutOptions {
  el?: string;
  currentPage?: string;
  mainContent?: new (options: MainContentOptions) => MainContent;
  mainContentOptions?: MainContentOptions;
  headerContent?: typeof HeaderView;
  headerOptions?: HeaderOptions;
  sidebarOptions?: { activeTab?: string };
}

/** The signed-in screen. It stays while the user moves between the sections, and owns the page-level modals. */
@View()
export class MainLayoutView extends BaseView<undefined, MainLayoutOptions> {
  /**
   * The options with their defaults filled in. `declare` emits no field, so nothing can reset to
   * undefined what initialize() stores while a base constructor is still running.
   */
  declare private layout: Required<Omit<MainLayoutOptions, 'el' | 'currentPage'>>;
  declare private signInPrompt: CorporateSignInPrompt;
  declare private stopFollowingSidebar: () => void;

  initialize(): void {
    // The session begins before anything below can open a modal, and remove() ends it.
    dialogHost.beginSession();
    this.setOptions(this.options);
    // The store is not followed through listenTo(), so its unsubscribe function is kept for
    // remove() to call.
    this.stopFollowingSidebar = this.createStoreSingleSubscriber();
    this.signInPrompt = new CorporateSignInPrompt();

    const { isJoinGroupByLinkCompleted, chatModel, linkUrl, isAccessByRequest } = loginByLinkState.read();
    // The strict `false` matters: an undefined flag means no join was begun. A chat and a link are
    // needed as well, since the modal is built from both.
    const isJoining = isJoinGroupByLinkCompleted === false && chatModel && linkUrl;
    if (isJoining) this.openJoinGroupModal(chatModel, linkUrl, isAccessByRequest);
    // A guest gets them from the call manager, which knows whether a call waits.
    else if (mediaCheck.isDue && isMember()) this.openMediaSettings();

    this.listenTo(appStateManager.state, 'change:lang change:localTimeAndDateFormat', this.handleLanguageChange);
    // A page that opened without the server learns its version later.
    this.listenTo(appStateManager.state, 'change:systemInfo', () => {
      // The tab is registered under this key once it has been added. If an earlier try returned
      // early, the key is missing and the next change of the system info tries again.
      if (!this.componentSubviews.has(SUITE_TAB)) this.renderSuperAppTab();
    });
    this.listenTo(channel('app-channel'), {
      [APP_EVENTS.APP_MODAL_JOIN_CHAT_VIEW]: this.openJoinGroupModal,
      [APP_EVENTS.APP_MODAL_LINK_ERROR_VIEW]: this.openLinkExpiredModal,
      [APP_EVENTS.APP_MODAL_MEDIA_SETTINGS_VIEW]: this.openMediaSettings,
      [APP_EVENTS.APP_SIGNING_IN_BY_NERLO_OMBRA]: this.openModalSinginByNerloOmbra,
    });
    this.listenTo(eventBus, {
      [APP_EVENTS.APP_USER_PROFILE_MODAL]: this.openUserProfileModal,
      [APP_EVENTS.BROADCAST_CHANNEL_MESSAGE]: this.handleWindowClose,
    });
  }

  setOptions(options: MainLayoutOptions): void {
    // A missing option falls back to its default, not to the value of the previous route: redraw()
    // without `headerOptions` resets the header with an empty object.
    const { mainContent = BaseView, headerContent = HeaderView } = options;
    const { mainContentOptions = {}, headerOptions = {}, sidebarOptions = {} } = options;
    this.layout = { mainContent, mainContentOptions, headerContent, headerOptions, sidebarOptions };
  }

  render(): this {
    // On a repeated render the old regions are removed before their markup is replaced. Open
    // modals are not in this list and stay.
    for (const region of ['header', 'sidebar', 'main', 'banners']) this.removeSubview(region);
    this.$el.html(template());
    this.renderHeader();
    this.setSubview('sidebar', new SidebarMenuView({ ...this.layout.sidebarOptions, el: this.$('#sidebar') }).render());
    // The store subscription handles later changes; the fresh markup needs the present state
    // applied once by hand.
    this.changeSidebarVisibility(sidebarStore.getState().isOpen);
    this.renderMainView();
    this.setSubview('banners', new InfoMessagesListView({ el: this.$('.info-messages') }).render());
    this.openLinkExpiredModal();
    this.renderSuperAppTab();
    return this;
  }

  /** A change of route while the layout stays. */
  redraw(options: MainLayoutOptions): void {
    this.setOptions(options);
    const { headerContent, headerOptions, mainContent, mainContentOptions, sidebarOptions } = this.layout;

    const header = this.getSubview<HeaderView>('header');
    // A header of the same class, or of a subclass, stays in place and just takes the new options.
    if (header instanceof headerContent) header.reset(headerOptions);
    else this.renderHeader();

    const mainView = this.getSubview<MainContent>('main');
    if (mainView instanceof mainContent) mainView.render(mainContentOptions);
    else this.renderMainView();

    // Without an `activeTab` the sidebar keeps the item it had marked.
    this.getSubview<SidebarMenuView>('sidebar')?.setActiveTab(sidebarOptions.activeTab);
    this.openLinkExpiredModal();
  }

  handleLanguageChange(): void {
    // The language can change before the first render, when there is no main view to rebuild.
    // Afterwards the main view is created anew, while the other regions render again in place and
    // keep their state.
    if (this.getSubview('main')) {
      eventBus.trigger(MVC_GLOBAL_EVENT.BEFORE_REDRAW);
      keepOpenCalls(() => this.renderMainView());
    }
    for (const region of ['header', 'sidebar', 'banners']) this.getSubview(region)?.render();
    callManager.handleLanguageChange();
  }

  createStoreSingleSubscriber(): () => void {
    return sidebarStore.subscribe(
      (sidebar) => sidebar.isOpen,
      (isOpen) => this.changeSidebarVisibility(isOpen),
    );
  }

  changeSidebarVisibility(isOpen: boolean): void {
    // Before render() the selector finds nothing and jQuery does nothing, so an early store change
    // is harmless: render() applies the state itself.
    this.$('#sidebar').toggleClass('sidebar--hidden', !isOpen);
  }

  renderSuperAppTab(): void {
    const container = this.$('.super-app-tab')[0];
    if (!container || !isSuiteUser()) return;
    const keepRoom = (isKept: boolean) => container.classList.toggle('super-app-tab--kept', isKept);
    const hasServices = compareAvailabilityFeatures(MIN_SERVER_VERSION.SUPER_APP);
    // Room is held for an expected strip while the server version is still unknown, so the class
    // is set even though `hasServices` is false. Once a version is known and too old, the same
    // line takes the class away.
    keepRoom(stripRoom.isExpected && (hasServices || !appStateManager.getSpecifiedSystemInfo()));
    if (!hasServices) return;
    // The component's answer replaces the guess: it is remembered for `stripRoom` and the class
    // follows it at once.
    const onTold = (hasStrip: boolean) => {
      stripRoom.remember(hasStrip);
      keepRoom(hasStrip);
    };
    const props = { CallTools, covered: this.$('.app-content')[0], onTold };
    this.addComponentSubview(SUITE_TAB, { component: SuperAppTab, props, container });
  }

  openJoinGroupModal(chat: RoomSummary, link?: string, isAccessByRequest: boolean | null = null): void {
    // The channel event can also arrive without a link, and then no modal opens.
    if (!link) return;
    this.openModal('join', () => new JoinGroupModalView({ chat, link, isAccessByRequest }));
  }

  openMediaSettings(): void {
    // Runs ahead of both checks, so the media check is taken even when the address or the user
    // type keeps the modal from opening.
    mediaCheck.take();
    if (!pageAddress.isSecure()) {
      console.warn("Can't use MediaDevices API via http");
    } else if (isMember()) {
      this.openModal('settings', () => new SettingsMainView({ isSingleSetting: true, active: 'media' }));
    }
  }

  openUserProfileModal(userID: string): void {
    this.openModal('profile', () => new UserProfileModalView({ userID }));
  }

  openLinkExpiredModal(): void {
    const { isLinkExpired } = loginByLinkState.read();
    // Just undefined and null mean that there is nothing to report; another falsy value would
    // still reach handleAPIErrors().
    if (isLinkExpired === undefined || isLinkExpired === null) return;
    handleAPIErrors(isLinkExpired);
    // render(), redraw() and a channel event all lead here, so the value is cleared to report an
    // error once.
    loginByLinkState.merge({ isLinkExpired: undefined });
  }

  openModalSinginByNerloOmbra(): void {
    this.signInPrompt.open();
  }

  handleWindowClose(message: unknown): void {
    this.signInPrompt.handleWindowClose(message);
  }

  remove(options?: unknown): this {
    // These three were started outside the view's own listeners, so they are ended by hand before
    // the base class removes the view.
    this.stopFollowingSidebar();
    this.signInPrompt.abort();
    dialogHost.endSession();
    return super.remove(options);
  }

  /** The element is the frame's "page" container, which belongs to the component root and outlives the layout. */
  protected _removeElement(): void {
    this.$el.empty();
  }

  private renderHeader(): void {
    // render() has already removed the region, so an old header is found here when redraw()
    // changes the class. It closes before the next one takes over the same `#header` element.
    this.getSubview<HeaderView>('header')?.close();
    const header = new this.layout.headerContent({ ...this.layout.headerOptions, el: this.$('#header') });
    this.setSubview('header', header.render());
  }

  private renderMainView(): void {
    this.removeSubview('main');
    const mainView = new this.layout.mainContent(this.layout.mainContentOptions);
    // Rendered while still detached and appended afterwards, so the content cannot count on being
    // in the document during its first render. It gets the same options twice because redraw()
    // later passes new ones through render() alone.
    mainView.render(this.layout.mainContentOptions);
    this.setSubview('main', mainView);
    this.$('.chat-content-wrapper').append(mainView.el);
  }

  /** The one before goes first: two popups of a kind share their names on the key stacks. */
  private openModal(slot: string, create: () => ChildView & { el: Element; render(): unknown }): void {
    this.removeSubview(slot);
    // A callback rather than a finished view, so that the constructor runs after the earlier modal
    // is gone.
    const modal = create();
    this.setSubview(slot, modal);
    modal.render();
    $('#main-modal').append(modal.el);
  }
}

const isMember = () => loginUserManager.getUserType() === USER_TYPES.DEFAULT;

/** A new page of the calls begins without a chat. Whoever reads the calls of one goes on reading. */
function keepOpenCalls(redraw: () => void): void {
  const chat = channel('chats-channel').request(APP_EVENTS.CHAT_MODEL);
  if (!(chat instanceof CallHistoryChatModel)) {
    redraw();
    return;
  }
  // The hold spans the redraw, in which the old main view is removed. The selection event comes
  // after it, so that the new view is there to receive the chat, and the hold is released last.
  const letGo = chat.hold();
  redraw();
  eventBus.trigger(APP_EVENTS.CALL_CONTACT_SELECTED, chat);
  letGo();
}
