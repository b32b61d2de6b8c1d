import type { AppWindow, View, WindowOptions } from '../../../runtime/api';
import { Bridge } from '../../../shared/channels';
import type { Logger } from '../../../shared/logging';
import { plainName } from '../../../shared/plainName';
import { BROWSER_PANEL_PAGE, type ExternalWindowOptions } from '../../../shared/records';
import { THEME_GROUNDS } from '../../../shared/themeGrounds';
import { inject, injectable, lazyInject, TYPES } from '../container';
import type { I18nService } from '../i18n/I18nService';
import { loggable } from '../logging/loggable';
import { externalWindowRouterModule, type RpcBinding, type RpcMediator } from '../rpc';
import type { PersistentStorageService } from '../settings/PersistentStorageService';
import { bringToFront, buildCentredWindow, pageUrl } from './buildWindow';
import { EXTERNAL_USER_AGENT, showContent } from './externalContent';
import { whenReadyToShow } from './loadPage';
import { isWebAddress } from './openInBrowser';
import { rememberExternalGeometry } from './rememberGeometry';
import type { WindowFactory } from './WindowFactory';
import type { ExternalContent, ViewWrapper } from './wrappers';

/** Shown before it has painted, a window is white in every theme, and named after an address of ours. */
const SHOW_ANYWAY_MS = 3000;

interface ExternalWindowRecord {
  /** The window with the navigation bar. */
  parent: AppWindow;
  content: ExternalContent & { view: View };
  rpcHandler: RpcBinding;
}

/** Building takes a while; whoever asks for the same key meanwhile shares the result instead of getting a twin. */
function shared<Made>(underway: Map<string, Promise<Made>>, key: string, build: () => Promise<Made>): Promise<Made> {
  const building = underway.get(key) ?? build().finally(() => underway.delete(key));
  underway.set(key, building);
  return building;
}

/** Owns the live windows: one for each token, and one external window for each address. */
@injectable()
export class WindowManagementService {
  @lazyInject(TYPES.WindowFactory) private static readonly windowFactory: WindowFactory;
  @lazyInject(TYPES.RpcMediator) private readonly rpc!: RpcMediator;

  private readonly windows = new Map<string, AppWindow>();
  private readonly externalWindows = new Map<string, ExternalWindowRecord>();
  private readonly windowsUnderway = new Map<string, Promise<AppWindow>>();
  private readonly externalWindowsUnderway = new Map<string, Promise<ExternalWindowRecord>>();

  constructor(
    @inject(TYPES.Logger) private readonly logger: Logger,
    @inject(TYPES.PlatformTarget) private readonly platform: string,
    @inject(TYPES.PersistentStorage) private readonly settings: PersistentStorageService,
    @inject(TYPES.I18n) private readonly translations: I18nService,
  ) {}

  /**
   * Answers a new window hidden, when it is ready to show; a live one is brought to the front. A page runs and
   * speaks before it paints, so what must not miss that goes into `beforeLoad`.
   */
  async createWindow(token: string, beforeLoad?: (window: AppWindow) => unknown): Promise<AppWindow> {
    return this.showWindow(token) ?? shared(this.windowsUnderway, token, () => this.buildWindow(token, beforeLoad));
  }

  @loggable({ withArguments: true })
  async createExternalWindow(token: string, options: ExternalWindowOptions): Promise<ExternalWindowRecord> {
    const { url } = options;
    if (url && !isWebAddress(url)) throw new Error('An external window shows web addresses only');
    const record = this.externalWindows.get(url);
    if (!record) return shared(this.externalWindowsUnderway, url, () => this.buildExternalWindow(token, options));
    bringToFront(record.parent);
    return record;
  }

  createView(token: string): Promise<ViewWrapper> {
    return WindowManagementService.windowFactory.createView(token);
  }

  /** Hidden and empty: its page is loaded once there is a router to answer it. */
  async createParentForExternalWindow(extraOptions?: WindowOptions): Promise<AppWindow> {
    const window = await buildCentredWindow(
      {
        width: this.settings.get('APP_EXTERNAL_WINDOW_WIDTH'),
        height: this.settings.get('APP_EXTERNAL_WINDOW_HEIGHT'),
      },
      {
        minSize: { width: 800, height: 650 },
        bridge: Bridge.BrowserPanel,
        backgroundColor: THEME_GROUNDS[this.settings.get('APP_THEME')],
        ...extraOptions,
      },
    );
    if (this.settings.get('APP_EXTERNAL_WINDOW_MAXIMIZED')) window.maximize();
    rememberExternalGeometry(window, this.settings);
    return window;
  }

  showWindow(token: string): AppWindow | undefined {
    const window = this.windows.get(token);
    if (window) bringToFront(window);
    return window;
  }

  @loggable({ withArguments: true })
  getWindow(token: string): AppWindow | undefined {
    return this.windows.get(token);
  }

  @loggable({ withArguments: true })
  closeWindow(token: string): void {
    this.windows.get(token)?.close();
  }

  @loggable
  closeAllWindows(): void {
    for (const window of [...this.windows.values()]) window.close();
  }

  /** Without asking their pages, which might refuse. */
  closeExternalWindows(): void {
    for (const { parent } of [...this.externalWindows.values()]) parent.destroy();
  }

  private async buildWindow(token: string, beforeLoad?: (window: AppWindow) => unknown): Promise<AppWindow> {
    const { window, url } = await WindowManagementService.windowFactory.createWindow(token);
    if (!window) throw new Error(`Window instance of ${token} is empty`);
    this.windows.set(token, window);
    window.once('closed', () => {
      this.logger.debug(`Window ${token} is closed`);
      this.windows.delete(token);
    });
    try {
      await beforeLoad?.(window);
      const painted = whenReadyToShow(window);
      await Promise.race([painted, window.contents.load(url).then(() => painted)]);
    } catch (error) {
      this.logger.error(`Window ${token} failed to load: ${error}`);
      window.destroy();
      throw error;
    }
    this.logger.debug(`Window ${token} is ready to show`);
    return window;
  }

  private async buildExternalWindow(token: string, options: ExternalWindowOptions): Promise<ExternalWindowRecord> {
    // A window without a title is named by the address of its page.
    const title = plainName(options.title ?? '') || this.translations.i18n.t('app-full-name');
    const { url } = options;
    const parent = await this.createParentForExternalWindow({ title, ...options.parentWindowExtraOptions });
    const content = await this.createContent(token).catch((error) => {
      parent.destroy();
      throw error;
    });
    const { view } = content;
    if (parent.state.isClosed) {
      view.destroy();
      throw new Error('closed');
    }
    const rpcHandler = this.rpc.open(parent.contents, externalWindowRouterModule(view.contents));
    const record = { parent, content, rpcHandler };
    view.contents.setUserAgent(EXTERNAL_USER_AGENT);
    this.externalWindows.set(url, record);
    parent.once('closed', () => {
      this.logger.debug(`External window ${url} is closed`);
      rpcHandler.release();
      this.externalWindows.delete(url);
    });
    view.contents.once('destroyed', () => {
      rpcHandler.release();
      // A navigation bar over nothing would stay, still under the page's title.
      if (!parent.contents.isDestroyed) parent.destroy();
    });
    content.setupWindowListeners(parent, view);
    const painted = whenReadyToShow(parent);
    const bar = this.loadNavigationBar(parent);
    const { platform, logger } = this;
    if (url) parent.once('show', () => showContent(parent, view, { url, title, bar, platform, logger }));
    // The outside page does not wait for a navigation bar that is slow, or that fails.
    await Promise.race([painted, new Promise((resolve) => setTimeout(resolve, SHOW_ANYWAY_MS))]);
    bringToFront(parent);
    return record;
  }

  private async createContent(token: string): Promise<ExternalWindowRecord['content']> {
    const content = await WindowManagementService.windowFactory.createExternalWindow(token);
    if (!content.view) throw new Error(`External content view for token "${token}" is empty`);
    return content as ExternalWindowRecord['content'];
  }

  private async loadNavigationBar(parent: AppWindow): Promise<void> {
    try {
      await parent.contents.load(pageUrl(BROWSER_PANEL_PAGE));
    } catch (error) {
      // A sign-in that asks nothing closes the window before the bar is there.
      if (!parent.contents.isDestroyed) this.logger.warn(`Failed to load the navigation bar: ${error}`);
    }
  }
}
