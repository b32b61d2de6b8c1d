/*
 * Lets the user type a server address, checks that a server answers there and hands the address to
 * the host. Saving runs from the form through the address parser and checkServer() to setServer(),
 * and the page changes only when the settings event reports the new address. Failures end in
 * showFailure(), which makes the form usable again. What initialize() and render() start or hold,
 * such as the countdown, the timer and the hold on reloads, is given back in remove().
 */
import { IpcDeeplinkEvent } from '../../../shared/channels/names';
import { parseServerAddress } from '../../../shared/serverAddress';
import { takeFocus } from '../../components/focus';
import { BaseView, View } from '../../components/view';
import { loginUserManager } from '../../connection/session';
import { appStateManager } from '../../core/app-state';
import { APP_EVENTS, eventBus } from '../../core/bus';
import { pageReload } from '../../core/connectivity';
import { BROADCAST_CHANNEL_MESSAGE, PAGES } from '../../core/consts';
import { hostIpc, hostIpcHelpers } from '../../core/host';
import { localizationManager } from '../../core/i18n';
import { Event, ViewChild } from '../../core/mvc';
import { navigate } from '../../core/navigation';
import { afterSignIn } from '../forms/afterSignIn';
import { authHeaderTemplate, Countdown, LOADING_CLASS, showLine } from '../frame';
import { screenTexts } from '../texts/signInScreenTranslations';
import template from './SigninServerView.hbs';
import { checkServer } from './serverChecks';

/** The choice of server. An address reaches the host only after a server has answered there. */
@View({ className: 'auth-wrapper' })
export class SigninServerView extends BaseView<undefined> {
  @ViewChild('[name="serverurl"]') private readonly $field!: JQuery;
  @ViewChild('.js-save-server') private readonly $button!: JQuery;

  declare private lock: Countdown;
  declare private lifetime: AbortController;
  declare private nextTurn?: number;
  /**
   * Returned by pageReload.hold(). Until it is called, a requested reload stays pending, so
   * remove() must call it.
   */
  declare private releaseReload: () => void;

  initialize(): void {
    this.lifetime = new AbortController();
    // The return of the server that is being left would put its own address back into the field.
    this.releaseReload = pageReload.hold();
    this.lock = new Countdown(() => this.renderButton());
    // Takes over a lock that is still running, for example 12 seconds, and sets the stored value
    // to 0 below, so that the next view does not start the same lock again.
    const lockedSeconds = appStateManager.getBlockAuthInterval() ?? 0;
    if (lockedSeconds > 0) this.lock.start(lockedSeconds);
    appStateManager.setBlockAuthInterval(0);
    this.listenTo(eventBus, APP_EVENTS.APP_SETTINGS_SUCCESSFULLY_UPDATED, () => navigate(PAGES.LOGIN));
    this.listenTo(eventBus, APP_EVENTS.BROADCAST_CHANNEL_MESSAGE, this.onAuthorizationByNerlo);
  }

  render(): this {
    const header = authHeaderTemplate({ appTitle: localizationManager.get('app-title-nerlo') });
    const loading = screenTexts().t('loading-sign-in');
    this.$el.html(template({ header, loading, server: loginUserManager.getServer() }));
    this.renderButton();
    // The field can take the focus only once the element is in the page, which is the caller's
    // next step. The host hears that links can be handled at the same moment.
    this.nextTurn = window.setTimeout(() => {
      this.focusField();
      hostIpc.send(IpcDeeplinkEvent.signInByLinkReadyToHandle);
    });
    return this;
  }

  @Event('click .js-set-default')
  handleSetDefault(event: JQuery.TriggeredEvent): void {
    event.preventDefault();
    const defaultServer = hostIpcHelpers.getDefaultServer() ?? '';
    if (this.$field.val() === defaultServer) return;
    // Setting the value from code fires no input event, so the error has to be cleared by hand.
    this.clearError();
    this.$field.val(defaultServer);
    this.focusField();
  }

  @Event('input [name="serverurl"]')
  clearError(): void {
    this.showError();
  }

  /** The button and Enter both end here, and a disabled button holds up both. */
  @Event('submit form')
  handleSave(event: JQuery.TriggeredEvent): void {
    // Keeps the browser from submitting the form itself, which would load the page anew.
    event.preventDefault();
    const text = String(this.$field.val());
    const address = parseServerAddress(text);
    if (URL.parse(text)?.href === loginUserManager.getServer()) navigate(PAGES.LOGIN);
    else if (address) void this.saveServer(address);
    else this.showFailure();
  }

  remove(options?: unknown): this {
    this.releaseReload();
    this.lock.stop();
    this.lifetime.abort();
    clearTimeout(this.nextTurn);
    return super.remove(options);
  }

  /** Its window was opened on the sign-in page. A failure is told there, too. */
  private onAuthorizationByNerlo(message: unknown): void {
    if (message === BROADCAST_CHANNEL_MESSAGE.SIGN_IN_BY_OMBRA_2024) afterSignIn({}, true);
  }

  /** The loader stays until the host has confirmed the address. */
  private async saveServer(address: string): Promise<void> {
    const { signal } = this.lifetime;
    this.clearError();
    this.setLoading(true);
    try {
      await checkServer(address, signal);
      // A session of the server that is being left leads nowhere any more.
      this.stopListening(eventBus, APP_EVENTS.BROADCAST_CHANNEL_MESSAGE);
      loginUserManager.setServer(address);
    } catch {
      // After remove() the aborted request lands here too, and there is no longer a form to show
      // an error in.
      if (!signal.aborted) this.showFailure();
    }
  }

  private setLoading(isLoading: boolean): void {
    this.$el.toggleClass(LOADING_CLASS, isLoading);
    // Inert elements take neither clicks nor focus, so a second save cannot start while one is
    // under way.
    this.$('form, .auth-help').prop('inert', isLoading);
  }

  private showFailure(): void {
    // Has to come before focusField(), because a field inside an inert form cannot be focused.
    this.setLoading(false);
    this.showError(localizationManager.get('server-unavailable'));
    this.focusField();
  }

  /**
   * Without a text this clears the error: the class goes, aria-invalid becomes "false" and the
   * line gets no text.
   */
  private showError(text?: string): void {
    const isWrong = Boolean(text);
    this.$field.toggleClass('auth-field--error', isWrong).attr('aria-invalid', String(isWrong));
    showLine(this.$('#auth-settings-form-server-error'), text);
  }

  private focusField(): void {
    const field = this.$field[0] as HTMLInputElement;
    if (field === document.activeElement) return;
    takeFocus(field, { from: document.body });
    field.setSelectionRange(field.value.length, field.value.length);
  }

  /**
   * Called by render() and by the countdown. While a time is left the label shows it in place of
   * %n, and otherwise it reads as the plain save text.
   */
  private renderButton(): void {
    const timer = this.lock.text;
    this.$button
      .text(timer ? localizationManager.get('try-again').replace('%n', timer) : localizationManager.get('save'))
      .toggleClass('auth-enter--disabled', this.lock.isRunning)
      .prop('disabled', this.lock.isRunning);
  }
}
