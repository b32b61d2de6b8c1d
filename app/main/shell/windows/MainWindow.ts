/*
 * Creates the messenger's main window and connects it to the services that depend on it. Its
 * bounds come from the saved geometry, or are centred while that is still at its defaults. Once
 * the window exists, request forwarding and navigation handling are attached first; then the
 * window is announced to the application state, and the menus are built. Loading the page is left
 * to the caller, who finds its address in `url`.
 */
import type { AppWindow, DesktopRuntime, Rect } from '../../../runtime/api';
import { Bridge } from '../../../shared/channels';
import type { Logger } from '../../../shared/logging';
import { Window } from '../../../shared/records';
import { type HostServices, inject, injectable, TYPES } from '../container';
import type { I18nService } from '../i18n/I18nService';
import type { PersistentStorageService } from '../settings/PersistentStorageService';
import type { ApplicationStateService } from '../state/ApplicationStateService';
import { centredIn, pageUrl } from './buildWindow';
import { serverAddressFor } from './serverAddressFor';
import type { WindowWrapper } from './wrappers';

/** Below it the parts of the page begin to cover each other. */
const LEAST_SIZE = { width: 720, height: 540 };

/**
 * If any one of these differs from its default, the saved bounds count as the user's own.
 */
const GEOMETRY = ['APP_POSITION_X', 'APP_POSITION_Y', 'APP_WIDTH', 'APP_HEIGHT'] as const;

@injectable()
export class MainWindow implements WindowWrapper {
  readonly token = Window.Main;
  readonly url = pageUrl(this.token);
  window?: AppWindow;

  constructor(
    @inject(TYPES.Logger) private readonly logger: Logger,
    @inject(TYPES.PersistentStorage) private readonly settings: PersistentStorageService,
    @inject(TYPES.I18n) private readonly translations: I18nService,
    @inject(TYPES.TopBarMenu) private readonly topBarMenu: HostServices['TopBarMenu'],
    @inject(TYPES.TrayMenu) private readonly trayMenu: HostServices['TrayMenu'],
    @inject(TYPES.IconStrategy) private readonly icons: HostServices['IconStrategy'],
    // These three work on their own once they are built, and begin with the main window.
    @inject(TYPES.UpdateService) _updates: unknown,
    @inject(TYPES.NotificationService) _notifications: unknown,
    @inject(TYPES.BadgeService) _badges: unknown,
    @inject(TYPES.ApplicationStateService) private readonly applicationState: ApplicationStateService,
    @inject(TYPES.SuperAppService) private readonly superApp: HostServices['SuperAppService'],
    @inject(TYPES.Runtime) private readonly runtime: DesktopRuntime,
  ) {}

  async create(): Promise<this> {
    // On a working area of 1280 by 500, the least size below becomes 720 by 500.
    const { width, height } = this.applicationState.activeWorkingArea;
    const window = await this.runtime.windows.create({
      bridge: Bridge.Main,
      bounds: this.startingBounds(),
      // A display may be smaller still.
      minSize: { width: Math.min(LEAST_SIZE.width, width), height: Math.min(LEAST_SIZE.height, height) },
      title: this.translations.i18n.t('app-full-name'),
      icon: this.icons.getDefaultIcon(),
      frame: false,
    });
    // The order matters from here on: `setMainWindow` at once runs the callbacks that waited for a
    // window, and they must find it with its session and navigation already prepared.
    this.window = window;
    this.attachRequestInterceptor(window);
    this.superApp.attachSuperAppLikeNavigatorHandler(window.contents);
    this.applicationState.setMainWindow(window);
    this.topBarMenu.buildAndSet(window);
    // Not awaited, so a slow tray doesn't hold up the window.
    void this.trayMenu.buildAndSet(window);
    return this;
  }

  attachRequestInterceptor(window: AppWindow): void {
    window.contents.session.forwardRequests((path) => {
      try {
        // The address is read anew for each request, so a changed server applies from the next one
        // without a new window.
        const address = serverAddressFor(path, this.settings.get('APP_SERVER_ADDRESS'));
        if (address) this.logger.debug(`Redirecting ${path} to ${address}`);
        return address;
      } catch {
        // An exception must not escape into the session's forwarding; the request gets no new
        // address instead.
        this.logger.error(`Cannot redirect ${path}: the server address is not valid`);
        return undefined;
      }
    });
  }

  private startingBounds(): Rect {
    const { savedBounds, activeWorkingArea } = this.applicationState;
    // A missing position reads as 0, so without this check a first start could land in the corner
    // of the display. Moving the window sideways alone changes one key, and that is enough to keep
    // its place.
    const wasPlaced = GEOMETRY.some((key) => this.settings.get(key) !== this.settings.getDefault(key));
    return wasPlaced ? savedBounds : centredIn(activeWorkingArea, savedBounds);
  }
}
