/*
 * Keeps three facts about calls, updates and the server's version, and draws the whole list anew
 * from them whenever one of the two events arrives. The version comes from the app state; if it is
 * missing at the start, the view asks the server, and the answer returns through the state's
 * change event.
 */
import { BaseView, View } from '../../components/view';
import { userApiService } from '../../connection/rest';
import { appStateManager } from '../../core/app-state';
import { APP_EVENTS, channel } from '../../core/bus';
import { config } from '../../core/config';
import { LocalIsVeskoSDKInitialized } from '../../core/consts';
import type { DeviceTypeProvider } from '../../core/device';
import { compareAvailabilityFeatures } from '../../core/helpers';
import { Event, Inject, InjectConfigProperty } from '../../core/mvc';
import { pageAddress } from '../../core/navigation';
import { localStorageManager } from '../../core/storage';
import template from './InfoMessagesListView.hbs';
import './InfoMessagesListView.css';

/** The notices above the header: calls may fail here, a newer page is ready, the server is too old. */
@View()
export class InfoMessagesListView extends BaseView<undefined> {
  @Inject('device.type.provider') private readonly deviceTypeProvider!: DeviceTypeProvider;
  @InjectConfigProperty readonly minimumSupportedServerVersion!: string;

  declare private isVeskoSDKInitialized: boolean;
  declare private isUpdateAvailable: boolean;
  declare private systemInfoRequest?: { abort(): void };

  initialize(): void {
    // Read once per view, so a later change of the stored value shows only in a new view. Anything
    // but a stored true counts as not initialized.
    this.isVeskoSDKInitialized = localStorageManager.getFromJson(LocalIsVeskoSDKInitialized) === true;
    this.isUpdateAvailable = false;
    this.listenTo(appStateManager.state, 'change:systemInfo', this.handleUpdateUnsupportedServerVersionInfoMessage);
    this.listenTo(channel('app-channel'), APP_EVENTS.APP_FRONTEND_UPDATE_AVAILABLE, this.handleFrontendUpdateAvailable);
    // The listener above is already in place, so the answer to this request leads to a render.
    if (!appStateManager.getSpecifiedSystemInfo()) {
      this.systemInfoRequest = userApiService.systemInfo((list) => appStateManager.setSystemInfo(list));
    }
  }

  render(): this {
    // Without a known version there is nothing to compare, so the warning waits. With a minimum of
    // 1.7.4, a server of 1.7.3 is warned about and one of 1.7.4 isn't.
    const isVersionKnown = Boolean(appStateManager.getSpecifiedSystemInfo());
    const markup = template({
      hasCallsBanner: !this.isVeskoSDKInitialized || !this.deviceTypeProvider.isCurrentBrowserFamilyChrome(),
      isVeskoSDKInitialized: this.isVeskoSDKInitialized,
      browsers: config.BROWSER_DOWNLOAD_PAGES,
      isUpdateAvailable: this.isUpdateAvailable,
      isServerTooOld: isVersionKnown && !compareAvailabilityFeatures(this.minimumSupportedServerVersion),
      minimumVersion: this.minimumSupportedServerVersion,
    });
    this.$el.html(markup.trim());
    return this;
  }

  handleFrontendUpdateAvailable(isAvailable: boolean): void {
    this.isUpdateAvailable = isAvailable;
    this.render();
  }

  handleUpdateUnsupportedServerVersionInfoMessage(): void {
    this.render();
  }

  @Event('click .info-message-wrapper--frontend-update-available')
  handleUpdateFrontend(event: JQuery.ClickEvent): void {
    event.stopPropagation();
    event.preventDefault();
    pageAddress.reload();
  }

  remove(options?: unknown): this {
    // Ends a request that is still open, so that it doesn't outlive the view. There is none if the
    // version was known at the start.
    this.systemInfoRequest?.abort();
    return super.remove(options);
  }
}
