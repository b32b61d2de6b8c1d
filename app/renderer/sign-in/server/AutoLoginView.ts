/*
 * Shows a loader while the presets that the host reports are tried against their servers. The
 * first one that is confirmed becomes the default server and is handed over, and the page moves on
 * when the settings event comes back. Without a working preset an alert comes first, and then the
 * choice of server. One AbortController and one timer tie this work to the life of the view, and
 * remove() ends both.
 */
import type { AutoLoginMethod } from '../../../shared/records';
import { BaseView, View } from '../../components/view';
import { loginUserManager } from '../../connection/session';
import { tell, untilEvent } from '../../core/alerts';
import { APP_EVENTS, eventBus } from '../../core/bus';
import { config } from '../../core/config';
import { LocalStorageKeyOrganization, PAGES } from '../../core/consts';
import { hostIpcHelpers } from '../../core/host';
import { localizationManager } from '../../core/i18n';
import { log } from '../../core/logging';
import { forceNavigate, navigate } from '../../core/navigation';
import { localStorageManager } from '../../core/storage';
import { authHeaderTemplate, LOADING_CLASS } from '../frame';
import { screenTexts } from '../texts/signInScreenTranslations';
import template from './AutoLoginView.hbs';
import { findWorkingPreset } from './findWorkingPreset';

const ALERT_MS = 5000;

/** The very first start: takes over the server that an administrator has preset. It always leads on to another page. */
@View({ className: `auth-wrapper ${LOADING_CLASS}` })
export class AutoLoginView extends BaseView<undefined> {
  /**
   * Declared without being emitted: initialize() already runs during construction, and a real
   * field could be reset to undefined after it.
   */
  declare private lifetime: AbortController;
  declare private nextTurn?: number;

  initialize(): void {
    this.lifetime = new AbortController();
  }

  render(): this {
    const header = authHeaderTemplate({ appTitle: config.AppTitle });
    const loading = screenTexts().t('loading-sign-in');
    this.$el.html(template({ header, loading, loaderOptions: { color: 'var(--white)' } }));
    // Starts one turn later, so that the caller can first put the element into the page. remove()
    // clears the timer if the view goes before that.
    this.nextTurn = window.setTimeout(() => this.startProcess());
    return this;
  }

  remove(options?: unknown): this {
    this.lifetime.abort();
    clearTimeout(this.nextTurn);
    return super.remove(options);
  }

  private startProcess(): void {
    const methods = hostIpcHelpers.getAvailableAutoLoginMethods() ?? [];
    if (methods.length > 0) {
      void this.tryMethods(methods);
      return;
    }
    const errors = hostIpcHelpers.getAllAutoLoginMethodsErrorData() ?? [];
    for (const { type, error } of errors) log.error(`${type}: ${error}`);
    // Presets that failed to load are told in an alert before the sign-in page. With neither
    // methods nor errors there is nothing to tell, so the page changes at once.
    if (errors.length > 0) this.showAlert(PAGES.LOGIN);
    else navigate(PAGES.LOGIN);
  }

  private async tryMethods(methods: AutoLoginMethod[]): Promise<void> {
    const { signal } = this.lifetime;
    const preset = await findWorkingPreset(methods, signal);
    // An abort gives undefined just as a fruitless search does, so without this line a removed
    // view would still raise the alert.
    if (signal.aborted) return;
    if (preset) this.applyPreset(preset);
    else this.showAlert(PAGES.SERVER);
  }

  private applyPreset({ type, server, organization }: AutoLoginMethod): void {
    hostIpcHelpers.setDefaultServer(server);
    if (organization) localStorageManager.set(LocalStorageKeyOrganization, organization);
    // Listens before setServer() is called, so that the confirmation cannot come too early.
    this.listenToOnce(eventBus, APP_EVENTS.APP_SETTINGS_SUCCESSFULLY_UPDATED, () =>
      forceNavigate(`${PAGES.LOGIN}?isAutoLogged=true?autoLoginType=${type}`),
    );
    loginUserManager.setServer(server);
  }

  private async showAlert(nextPage: string): Promise<void> {
    this.$el.removeClass(LOADING_CLASS);
    const isClosed = await tell({
      title: localizationManager.get('error'),
      message: localizationManager.get('auto-login-something-went-wrong'),
      isAlert: true,
      duration: ALERT_MS,
      isForSignIn: true,
      until: [untilEvent(this, 'remove')],
    });
    if (isClosed) navigate(nextPage);
  }
}
