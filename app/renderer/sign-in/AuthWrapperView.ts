/*
 * Shows the sign-in page: a loader while the server is asked, then the employee's form, the tabs
 * of a join link, or the reason why a link does not work. `render` starts `loadFeatures`, which
 * waits for the answers or for a time limit and passes on to `renderAuthMode`; late answers are
 * handed to the form that is already drawn. The forms share one `GeneralAuthState`, whose changes
 * start the countdowns here, and the countdowns report back to whichever form shows. A corporate
 * sign-in arrives over the event bus and waits for a busy form. `remove` has to run, since it ends
 * the requests, the countdowns and the hold on reloading.
 */
import $ from 'jquery';
import { isEqual } from 'underscore';
import { IpcDeeplinkEvent } from '../../shared/channels/names';
import { TabsComponent, TabsModel } from '../components/controls/tabs';
import { INFO_TOOLTIP_POSITION, INFO_TOOLTIP_THEME, TooltipComponent, TooltipModel } from '../components/tooltip';
import { BaseView, View } from '../components/view';
import { type LinkRecord, type RequestFailure, type RequestHandle, userApiService } from '../connection/rest';
import { loginUserManager } from '../connection/session';
import { appStateManager } from '../core/app-state';
import { APP_EVENTS, eventBus } from '../core/bus';
import { config } from '../core/config';
import { connectivityChecker, pageReload } from '../core/connectivity';
import {
  BROADCAST_CHANNEL_MESSAGE,
  ErrorCodes,
  LOCK_AUTH_DURATION,
  LOCK_RESEND_CODE_DURATION,
  LOCK_STATE,
  PAGES,
  TABS_FONT_SIZE,
} from '../core/consts';
import { hostIpc } from '../core/host';
import { localizationManager } from '../core/i18n';
import { log } from '../core/logging';
import { Event } from '../core/mvc';
import { navigate } from '../core/navigation';
import template from './AuthWrapperView.hbs';
import type { AuthFormView } from './forms/AuthFormView';
import { afterSignIn, type LinkData } from './forms/afterSignIn';
import { ExternalUserSignInFormView } from './forms/ExternalUserSignInFormView';
import { GeneralAuthState } from './forms/GeneralAuthState';
import { SignInFormView } from './forms/SignInFormView';
import { authHeaderTemplate, Countdown, LOADING_CLASS, showLine } from './frame';
import { returnToPreviousSession } from './returnToPreviousSession';
import { isScreenText, screenTexts } from './texts/signInScreenTranslations';

export interface AuthWrapperOptions {
  /** From the route, hence text. */
  isAutoLogged?: string | null;
  autoLoginType?: string | null;
  linkUrl?: string;
  linkData?: LinkRecord & { errorCode?: number };
  isLinkExpired?: boolean;
  server?: string;
}

const AUTH_WRAPPER_MODE = { DEFAULT: 0, LOADER: 1, JOIN_BY_LINK: 2, LINK_EXPIRED: 3 } as const;
const GUEST_TAB = 'external-user';
const INNER_USER_TAB = 'default-user';
const HINT_MS = 10_000;
/** Whoever has waited so long gets the form without the server's answers. It takes them in when they come. */
const SERVER_WAIT_MS = 4000;

const loaderIcon = {
  iconType: 'loader',
  iconNamespace: 'actions',
  iconModification: 'new',
  iconOptions: { color: 'var(--white)' },
};

/** What was typed before a look at the server's page. It is for that server only, and never leaves the page's memory. */
let leftInput: { server: string | null; values: Map<string, string> } | undefined;

/** The page of whoever is not signed in. Its two countdowns outlive the forms, so a change of tab escapes neither. */
@View({ id: 'view-login', className: 'auth-wrapper' })
export class AuthWrapperView extends BaseView<undefined, AuthWrapperOptions> {
  declare private t: ReturnType<typeof screenTexts>['t'];
  declare private generalAuthState: GeneralAuthState;
  declare private attemptLock: Countdown;
  declare private resendLock: Countdown;
  /**
   * All requests of this page, including those made after the server's return, so that `remove`
   * can abort them.
   */
  declare private requests: RequestHandle[];
  /**
   * Present from the first input on, so it also tells that something has been typed.
   */
  declare private releaseReload?: () => void;
  /** Drawn without all that the server should have told: the form may lack a field that the sign-in needs. */
  declare private isIncomplete?: boolean;
  declare private isCorporateUserWaiting?: boolean;

  initialize(): void {
    this.t = screenTexts().t;
    this.requests = [];
    this.generalAuthState = new GeneralAuthState();
    // Both callbacks look up the form when they run, and so reach the one that is shown at that
    // moment.
    this.attemptLock = new Countdown(() => this.showAttemptLock());
    this.resendLock = new Countdown(() => this.showResendLock());
    this.listenTo(this.generalAuthState, 'change:remainingAttemptsNumber', this.followAttempts);
    this.listenTo(this.generalAuthState, 'change:isResendCodeLocked', this.followResendLock);
    this.listenTo(connectivityChecker.events, 'up', this.handleServerReturn);
    this.listenTo(eventBus, APP_EVENTS.BROADCAST_CHANNEL_MESSAGE, this.onAuthorizationByNerlo);
    this.listenTo(eventBus, APP_EVENTS.TOGGLE_AUTH_TABS, (isShown) => this.$('.js-auth-tabs').prop('hidden', !isShown));
  }

  render(): this {
    const { isSignInLink, options, t } = this;
    this.removeSubviews();
    // A join link may name its own server, which is then shown instead of the current one.
    this.$el.html(
      template({
        server: (isSignInLink && options.server) || loginUserManager.getServer(),
        isSignInLink,
        loaderIcon,
        loading: t('loading-sign-in'),
        back: t('leave-link-sign-in'),
        changeServer: t('change-server-sign-in'),
      }),
    );
    this.$('.js-auth-header').html(authHeaderTemplate({ appTitle: config.AppTitle }));
    if (options.isLinkExpired) {
      this.renderAuthMode(AUTH_WRAPPER_MODE.LINK_EXPIRED);
    } else {
      this.setModeClass(AUTH_WRAPPER_MODE.LOADER);
      void this.loadFeatures();
    }
    return this;
  }

  @Event('click .js-change-server')
  handleChangeServer(): void {
    const fields = this.$('.auth-field').get() as HTMLInputElement[];
    // Stored by the id of each field, which is how `bringBackInput` finds its counterpart in a new
    // form.
    leftInput = { server: loginUserManager.getServer(), values: new Map(fields.map(({ id, value }) => [id, value])) };
    // Hands the rest of the lock to the server page: with 13 seconds left, it goes on from 13.
    appStateManager.setBlockAuthInterval(this.attemptLock.secondsLeft);
    navigate(PAGES.SERVER);
  }

  @Event('click .js-back')
  handleBack({ currentTarget: button }: JQuery.TriggeredEvent): void {
    // A second click would find the previous session taken, and leave for the sign-in page.
    button.disabled = true;
    returnToPreviousSession();
  }

  /** Whether another page for the same link would only take away what has been typed here. */
  isFilledFor(options: AuthWrapperOptions): boolean {
    // Three conditions: something was typed, no request has failed, and the options are equal in
    // content. An incomplete page is worth replacing even with text in it.
    return Boolean(this.releaseReload) && !this.isIncomplete && isEqual(this.options, options);
  }

  /** The server's return would empty the form under the user's hands. */
  @Event('input')
  keepInput(): void {
    // One hold serves the whole life of the page, however many keys are pressed. A second one
    // would overwrite the only means of letting the first go.
    this.releaseReload ??= pageReload.hold();
  }

  remove(options?: unknown): this {
    // A sign-in has asked the server for everything afresh.
    if (loginUserManager.isAuthorized()) {
      // Has to come before the release below, which would otherwise let a requested reload run
      // right after the sign-in.
      pageReload.cancel();
      connectivityChecker.forgetOutage();
    }
    this.releaseReload?.();
    this.attemptLock.stop();
    this.resendLock.stop();
    for (const request of this.requests) request.abort();
    return super.remove(options);
  }

  private get isSignInLink(): boolean {
    return Boolean(this.options.linkUrl);
  }

  private get linkData(): LinkData {
    const { linkUrl, linkData, server } = this.options;
    // The address and the server from the options win over fields of the same name in the link's
    // record.
    return { ...linkData, url: linkUrl, server };
  }

  /**
   * Undefined until the first form is drawn, and on the page of a link that does not work.
   */
  private get form(): AuthFormView | undefined {
    return this.getSubview<AuthFormView>('form');
  }

  private async loadFeatures(): Promise<void> {
    const requests = this.askServer((failure) => this.reportMissingFeatures(failure));
    // `allSettled` does not reject, so a failed request ends the wait just as an answer does.
    // Silence ends it after 4000 ms.
    await Promise.race([Promise.allSettled(requests), new Promise((resolve) => setTimeout(resolve, SERVER_WAIT_MS))]);
    // Aborted requests settle too. Without this check, a page that has been left would draw its
    // form and signal the host.
    if (requests.some(({ isAborted }) => isAborted)) return;
    this.renderAuthMode(this.isSignInLink ? AUTH_WRAPPER_MODE.JOIN_BY_LINK : AUTH_WRAPPER_MODE.DEFAULT);
  }

  /** Asks for all that the forms depend on. One that is drawn already takes in what comes. */
  private askServer(onMissingFeatures?: (failure: RequestFailure) => void): RequestHandle[] {
    // Only a failure sets this again. A request that is merely slow leaves it false, so the
    // server's return does not ask twice for what may still come.
    this.isIncomplete = false;
    const requests: RequestHandle[] = [];
    // The guest form depends on the server's version.
    if (this.isSignInLink && !appStateManager.getSpecifiedSystemInfo()) {
      const version = userApiService.systemInfo((info) => {
        // Stored before the form is told, because `takeVersion` gets no argument.
        appStateManager.setSystemInfo(info);
        if (this.form instanceof ExternalUserSignInFormView) this.form.takeVersion();
      });
      requests.push(version);
    }
    // An abort also ends in the failure callback, but it only means that the page was left, so it
    // is not reported.
    const features = userApiService.featuresInfo(
      (list) => {
        appStateManager.setFeaturesInfo(list);
        if (this.form instanceof SignInFormView) this.form.takeFeatures();
      },
      (failure) => features.isAborted || onMissingFeatures?.(failure),
    );
    requests.push(features);
    for (const request of requests) {
      // Apart from the mark, this handles the rejection, which nobody else does when
      // `handleServerReturn` asks.
      request.catch(() => {
        this.isIncomplete = true;
      });
    }
    this.requests.push(...requests);
    return requests;
  }

  private reportMissingFeatures({ status }: RequestFailure): void {
    log.error('It is impossible to get information about the organization', { status });
    showLine(this.$('.js-server-trouble'), localizationManager.get('server-unavailable'));
  }

  /** Whoever is about to sign in holds the reload that would draw the form anew. */
  private handleServerReturn(): void {
    showLine(this.$('.js-server-trouble'));
    // A page that has all its answers needs nothing, and one without a form is still waiting for
    // its first round.
    if (!this.isIncomplete || !this.form) return;
    // Asked without a handler for missing features: another failure marks the page again but shows
    // no line.
    this.askServer();
  }

  private setModeClass(mode: number): void {
    this.$el
      .toggleClass(LOADING_CLASS, mode === AUTH_WRAPPER_MODE.LOADER)
      .toggleClass('auth-wrapper--information', mode === AUTH_WRAPPER_MODE.LINK_EXPIRED);
  }

  private renderAuthMode(mode: number): void {
    // Leaving the loader mode here is what takes the loading class off.
    this.setModeClass(mode);
    if (mode === AUTH_WRAPPER_MODE.JOIN_BY_LINK) this.renderAuthTabs();
    else if (mode === AUTH_WRAPPER_MODE.LINK_EXPIRED) this.renderLinkError();
    else this.renderSigInUserBlock(INNER_USER_TAB);

    if (this.isSignInLink) return;
    if (this.options.isAutoLogged === 'true') this.renderAutoLoginHint();
    // Sent after the form is drawn, so a page that is left while loading announces nothing.
    hostIpc.send(IpcDeeplinkEvent.signInByLinkReadyToHandle);
  }

  private renderLinkError(): void {
    // A missing code, a code without a key and a key that this screen has no text for all end in
    // the general sentence.
    const key = ErrorCodes[this.options.linkData?.errorCode ?? 0] ?? '';
    this.$('.js-auth-info').text(this.t(isScreenText(key) ? key : 'something-went-wrong-sign-in'));
  }

  private renderAuthTabs(): void {
    const model = new TabsModel({
      items: [
        { key: GUEST_TAB, title: this.t('user-external-sign-in'), isAllowed: true },
        { key: INNER_USER_TAB, title: this.t('user-inner-sign-in'), isAllowed: true },
      ],
      activeKey: GUEST_TAB,
      fontSize: TABS_FONT_SIZE.SMALL,
      withUnderline: true,
      // No form is drawn by this method itself. It comes through this callback, which replaces the
      // form with the one for the chosen tab.
      onSelect: (key: string) => this.renderSigInUserBlock(key),
    });
    const tabs = new TabsComponent({ model });
    this.registerSubview('tabs', tabs);
    this.$('.js-auth-tabs').append(tabs.render().el);
  }

  private renderSigInUserBlock(key: string): void {
    const Form = key === INNER_USER_TAB ? SignInFormView : ExternalUserSignInFormView;
    const form = new Form({ linkData: this.linkData, generalAuthState: this.generalAuthState });
    // Both kinds of form use the same slot, so the old one has to leave before the new one is
    // registered.
    this.removeSubview('form');
    this.registerSubview('form', form);
    this.$('.js-auth-form').append(form.render().el);
    // A new form knows nothing of a running countdown, so both states are passed to it at once.
    this.showAttemptLock();
    this.showResendLock();
    this.bringBackInput();
    this.letCorporateUserIn();
  }

  private bringBackInput(): void {
    const { server, values } = leftInput ?? {};
    // Taken once, whatever the server is: text left for another server is dropped here and cannot
    // turn up later.
    leftInput = undefined;
    if (!values || server !== loginUserManager.getServer()) return;
    for (const field of this.$('.auth-field').get()) {
      const value = values.get(field.id);
      // The event makes the value count as typed, so the page holds the reload for it as well.
      if (value) $(field).val(value).trigger('input');
    }
  }

  /** Its window is open for minutes: by the end another tab may show, or another link. */
  private onAuthorizationByNerlo(message: unknown): void {
    if (message === BROADCAST_CHANNEL_MESSAGE.ERROR_SIGN_IN_BY_OMBRA_2024) this.form?.showCorporateError();
    if (message !== BROADCAST_CHANNEL_MESSAGE.SIGN_IN_BY_OMBRA_2024) return;
    loginUserManager.restore();
    // A mark and not an immediate entry, because the form may be busy. It is looked at again after
    // a refused attempt and whenever a form is drawn.
    this.isCorporateUserWaiting = true;
    this.letCorporateUserIn();
  }

  /** An attempt that is under way ends first: nobody enters a chat both as a guest and as an employee. */
  private letCorporateUserIn(): void {
    if (!this.isCorporateUserWaiting || this.form?.isBusy) return;
    // Cleared first, so that one corporate sign-in leads to one entry.
    this.isCorporateUserWaiting = false;
    afterSignIn(this.linkData, true);
  }

  private renderAutoLoginHint(): void {
    const model = new TooltipModel({
      text: presetText(this.options.autoLoginType),
      $targetEl: this.$('.auth-card'),
      className: 'auth-hint',
      theme: INFO_TOOLTIP_THEME.GRAY,
      position: INFO_TOOLTIP_POSITION.RIGHT,
      timeout: HINT_MS,
    });
    // As a subview it is removed along with the page, even if its time is not up.
    this.registerSubview('hint', new TooltipComponent({ model }).open());
  }

  /** The count is never restored: after the first lock, every failure locks again. */
  private followAttempts(): void {
    // Below zero counts as well. The listener needs a new value each time, so further refusals
    // have to take the count past zero.
    if (this.generalAuthState.remainingAttemptsNumber <= 0) this.attemptLock.start(LOCK_AUTH_DURATION);
    // A refused guest has just finished the attempt that a corporate user may have been waiting
    // for.
    this.letCorporateUserIn();
  }

  private followResendLock(_state: unknown, isLocked: boolean): void {
    if (isLocked) this.resendLock.start(LOCK_RESEND_CODE_DURATION);
    else this.resendLock.end();
  }

  private showAttemptLock(): void {
    this.form?.handleLockAuthorization(lockState(this.attemptLock), this.attemptLock.text);
  }

  private showResendLock(): void {
    const { resendLock } = this;
    // Silent, since `followResendLock` listens to this field and would answer by ending the
    // countdown again.
    if (!resendLock.isRunning) this.generalAuthState.set({ isResendCodeLocked: false }, { silent: true });
    const { form } = this;
    // Only the guest form is told about this lock. The countdown runs on while the other tab
    // shows.
    if (form instanceof ExternalUserSignInFormView) form.handleLockResendCode(lockState(resendLock), resendLock.text);
  }
}

/** The route may name any method. */
function presetText(method?: string | null): string {
  const key = 'auto-login-data-has-been-autofilled';
  const text = localizationManager.get(`${key}-${method}`);
  // A key that comes back unchanged is taken as one without a text. With no method the key ends in
  // "-undefined", and the general hint is used.
  return text === `${key}-${method}` ? localizationManager.get(key) : text;
}

function lockState({ isRunning }: Countdown): number {
  return isRunning ? LOCK_STATE.LOCK : LOCK_STATE.UNLOCK;
}
