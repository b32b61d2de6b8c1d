import Backbone from 'backbone';
import { IpcDeeplinkEvent } from '../../../shared/channels/names';
import { ChatContentView } from '../../chats';
import { dialogHost } from '../../components/popup';
import { userApiService, webApiHolder } from '../../connection/rest';
import { isSignInAnswer, loginUserManager } from '../../connection/session';
import { type MainLayoutOptions, MainLayoutView } from '../../containers/main-layout';
import { appStateManager } from '../../core/app-state';
import { APP_EVENTS, eventBus } from '../../core/bus';
import { config } from '../../core/config';
import { connectivityChecker } from '../../core/connectivity';
import { AVAILABLE_DEVICES, BROADCAST_CHANNEL_NAME, PAGE_NAMES, PAGES } from '../../core/consts';
import { parseUserAgent } from '../../core/device';
import { getUrlParameter } from '../../core/helpers';
import { hostIpcHelpers, listenToHost } from '../../core/host';
import { injector } from '../../core/injector';
import { log } from '../../core/logging';
import {
  forceNavigate,
  getRedirectUrl,
  isSignInFragment,
  navigate,
  type PageRouter,
  pageAddress,
  pendingCorporateSignIn,
  setRedirectUrl,
} from '../../core/navigation';
import { localStorageManager } from '../../core/storage';
import { isSuiteUser } from '../../documents';
import { chatPagePath } from '../../records/chats';
import { DocumentService } from '../../records/documents';
import { loginByLinkState } from '../../records/rooms';
import { endSession, goToSignIn } from '../endSession';
import { pageContainerElement } from '../mountPageFrame';
import { signInByNerloOmbra } from './corporateSignIn';
import { handleSigninByLink, showDeepLinkError, showLinkJoinPage } from './joinByLink';
import { Requests } from './Requests';
import type { JoinPageOptions, RouterHost } from './RouterHost';
import { runStartupRequests } from './runStartupRequests';

interface PageView {
  el: Element;
  render(): unknown;
  remove(): unknown;
  isFilledFor?(options: JoinPageOptions): boolean;
}

interface SignInScreens {
  AutoLoginView: new () => PageView;
  SigninServerView: new () => PageView;
  AuthWrapperView: new (options: { isAutoLogged?: string; autoLoginType?: string } | JoinPageOptions) => PageView;
}

/** One page is shown at a time, and an answer that comes after the user moved on changes nothing. */
export class AppRouter extends Backbone.Router implements PageRouter, RouterHost {
  readonly requests = new Requests();
  /** Resolves when there is a page to see. */
  readonly firstPage: Promise<void>;
  private announcePage!: () => void;
  page?: PageView;
  showParams: MainLayoutOptions = {};
  /** A corporate sign-in brings the token first, and the user is asked for with it. */
  private isUserAwaited = false;
  /** What the first page has asked before its route is taken. */
  private asked?: Promise<void>;
  private forgetAhead = () => {};

  private readonly stops = [
    listenToHost(IpcDeeplinkEvent.joinByLink, ({ server, token }) => handleSigninByLink(this, server, token)),
    listenToHost(IpcDeeplinkEvent.deepLinkError, () => showDeepLinkError()),
    listenToHost(IpcDeeplinkEvent.redirect, ({ data }) => this.handleRedirect(data)),
  ];

  constructor(private readonly signIn: SignInScreens) {
    super({
      routes: {
        [PAGES.AUTO_LOGIN]: 'showAutoLoginPage',
        [PAGES.SERVER]: 'showServerPage',
        '': 'defaultAction',
        'login(?isAutoLogged=:isAutoLogged?autoLoginType=:autoLoginType)': 'showLoginPage',
        'join/:token': 'showLinkJoinPage',
        calls: 'showCallsPage',
        'chats(?room=:roomID)': 'showChatsPage',
        contacts: 'showContactsPage',
        '*path': 'leaveUnknownPage',
      },
    });
    this.firstPage = new Promise((resolve) => {
      this.announcePage = resolve;
    });
    injector.set('app.router', this);
    this.listenTo(connectivityChecker.events, 'up', this.askAgain);
  }

  /** The frame takes longer to build than the server to answer, so the first page's questions leave before it. */
  askAhead(): void {
    if (!loginUserManager.isAuthorized()) return;
    if (!loginUserManager.getUserId()) loginUserManager.restore();
    this.asked = runStartupRequests(this.requests);
    const client = webApiHolder.requireClient();
    // The page waits for them, and they for the server's word that there is a suite.
    if (isSuiteUser() && appStateManager.hadNerloModules()) DocumentService.readSettingsAhead();
    if (/^(#chats|$)/.test(location.hash)) client.readAhead(chatPagePath(1));
    this.forgetAhead = () => client.forgetAhead();
  }

  execute(callback: Backbone.RouterCallback, args: string[]): void {
    if (!this.asked) this.requests.drop();
    callback.apply(this, args);
    this.asked = undefined;
  }

  /** The framework's own throws at a broken percent escape, and no page would show. */
  protected _extractParameters(route: RegExp, fragment: string): string[] {
    const parameters = route.exec(fragment)?.slice(1) ?? [];
    const query = parameters.splice(-1);
    return [...parameters.map((parameter) => parameter && decodeLeniently(parameter)), ...query];
  }

  forceNavigate(fragment: string, options?: Backbone.NavigateOptions): void {
    forceNavigate(fragment, options);
  }

  defaultAction(): void {
    if (getUrlParameter('provider') === 'nerloombra') {
      pageAddress.replace(`${location.origin}${config.AuthNerloOmbraEndpoint}?redirect_uri=${location.origin}`);
      return;
    }
    setRedirectUrl();
    const key = getUrlParameter('ask_key');
    if (getUrlParameter('redirect')) void this.finishSignInFromStartAddress();
    else if (key) void this.signInByKey(key);
    else this.showChatsPage();
  }

  leaveUnknownPage(): void {
    navigate(PAGES.CHATS);
  }

  showAutoLoginPage(): void {
    this.show(() => new this.signIn.AutoLoginView());
  }

  showServerPage(): void {
    this.show(() => new this.signIn.SigninServerView());
  }

  showLoginPage(isAutoLogged?: string, autoLoginType?: string): void {
    if (this.restoreSession()) navigate(PAGES.CHATS);
    else this.show(() => new this.signIn.AuthWrapperView({ isAutoLogged, autoLoginType }));
  }

  showLinkJoinPage(token: string, server?: string): void {
    void showLinkJoinPage(this, token, server);
  }

  showJoinPage(options: JoinPageOptions): void {
    if (!this.page?.isFilledFor?.(options)) this.show(() => new this.signIn.AuthWrapperView(options));
  }

  showChatsPage(roomID?: string): void {
    this.showPage(PAGE_NAMES.CHATS, roomID);
  }

  showCallsPage(): void {
    this.showPage(PAGE_NAMES.CALLS);
  }

  showContactsPage(): void {
    this.showPage(PAGE_NAMES.CONTACTS);
  }

  /** A token without its user, or one of another server, is no session: no page can be drawn for it. */
  restoreSession(): boolean {
    if (!loginUserManager.isAuthorized()) return false;
    if (!loginUserManager.getUserId()) loginUserManager.restore();
    if (loginUserManager.getUserId() && loginUserManager.getToken()) return true;
    if (this.isUserAwaited && loginUserManager.getToken()) return false;
    localStorageManager.deleteCredentials();
    loginUserManager.clear();
    return false;
  }

  handleUserLogout(callback?: () => void, keepLinkState = true): void {
    signOutOnServer();
    this.forgetSession(callback, keepLinkState);
  }

  forgetSession(callback?: () => void, keepLinkState = true): void {
    appStateManager.resetCurrentChat();
    this.leaveSession();
    endSession(callback);
    if (keepLinkState) loginByLinkState.merge({ isChatOpenedByLink: true, roomID: null });
    if (!callback) goToSignIn();
  }

  /** Nothing of the session that ends stays on screen or arrives later. */
  leaveSession(): void {
    this.requests.drop();
    dialogHost.closeAll();
    if (this.page instanceof MainLayoutView) this.removePage();
  }

  leaveSignIn(): void {
    if (!(this.page instanceof MainLayoutView)) this.removePage();
  }

  /** A sign-in screen that is shown stays. A join route that was still waiting for its link begins again. */
  showSignIn(): void {
    if (isSignInFragment() && !this.page) Backbone.history.loadUrl();
    else goToSignIn();
  }

  stop(): void {
    this.stopListening();
    for (const stop of this.stops) stop();
    this.requests.drop();
    dialogHost.closeAll();
    this.removePage();
  }

  /** The page's reload may be hours away, and a page that opened without the server knows nothing of its features. */
  private askAgain(): void {
    if (loginUserManager.isAuthorized()) void runStartupRequests(this.requests);
  }

  private handleRedirect(address: string): void {
    if (pendingCorporateSignIn.finish()) void this.finishCorporateSignIn(address);
    else log.error('A sign-in result that nobody had asked for was ignored');
  }

  private async finishCorporateSignIn(address: string): Promise<void> {
    this.isUserAwaited = true;
    try {
      await signInByNerloOmbra(this, address);
    } finally {
      this.isUserAwaited = false;
    }
  }

  private async finishSignInFromStartAddress(): Promise<void> {
    await this.finishCorporateSignIn(takeStartAddress());
    if (window.name === BROADCAST_CHANNEL_NAME.SIGN_IN_BY_OMBRA_2024) window.close();
    else navigate(PAGES.CHATS);
  }

  private async signInByKey(ascKey: string): Promise<void> {
    takeStartAddress();
    this.removePage();
    const answer = await this.requests.send((...on) => userApiService.nerloSignIn(ascKey, ...on)).catch(() => null);
    if (isSignInAnswer(answer)) {
      loginUserManager.acceptSignIn(answer, { ascKey });
      this.showChatsPage();
    } else {
      this.forgetSession(undefined, false);
    }
  }

  private showPage(activeTab: string, roomID?: string): void {
    this.leaveSignIn();
    this.showParams = {
      currentPage: activeTab,
      el: '#page',
      sidebarOptions: { activeTab },
      headerOptions: { activeTab },
      mainContentOptions: { activeTab, ...(roomID && { roomID }) },
      mainContent: ChatContentView,
    };
    eventBus.trigger(APP_EVENTS.ROUTE_CHANGE, activeTab);

    if (!getRedirectUrl()) setRedirectUrl();
    if (this.restoreSession()) void this.onInit();
    else
      navigate(
        hostIpcHelpers.getValueFromStorage('APP_HAS_USER_EVER_LOGGED_IN') === false ? PAGES.AUTO_LOGIN : PAGES.LOGIN,
      );
  }

  private async onInit(): Promise<void> {
    // A click in the sidebar doesn't wait for the network.
    if (this.page instanceof MainLayoutView) this.page.redraw(this.showParams);
    await (this.asked ?? runStartupRequests(this.requests));
    eventBus.trigger(APP_EVENTS.USER_LOGIN);
    appStateManager.restoreAppState(() => this.renderPage());
    // Its answer knows nothing of what the socket brings from now on.
    this.forgetAhead();
  }

  private renderPage(): void {
    if (hasMobileClient() || getRedirectUrl()) {
      signOutOnServer();
      eventBus.trigger(APP_EVENTS.USER_LOGOUT);
    } else if (!(this.page instanceof MainLayoutView)) {
      this.show(() => new MainLayoutView(this.showParams));
    }
  }

  private show(create: () => PageView): void {
    this.removePage();
    const container = pageContainerElement();
    const page = create();
    this.page = page;
    page.render();
    // A page may move on while it renders: the automatic sign-in does when it has nothing to try.
    if (this.page === page && page.el !== container) container.append(page.el);
    this.announcePage();
  }

  private removePage(): void {
    this.page?.remove();
    this.page = undefined;
  }
}

function signOutOnServer(): void {
  webApiHolder.requireClient().authApiService.signout();
}

/** The start address may hold a key or tokens, so it leaves the history. */
function takeStartAddress(): string {
  const address = location.href;
  history.replaceState(null, '', location.pathname);
  return address;
}

function hasMobileClient(): boolean {
  const facts = parseUserAgent();
  return AVAILABLE_DEVICES.some(({ device, os }) => device === facts.device.type && os === facts.os.family);
}

function decodeLeniently(text: string): string {
  try {
    return decodeURIComponent(text);
  } catch {
    return text;
  }
}
