import type { AppWindow, DesktopRuntime, Off, Rect, View } from '../../../runtime/api';
import { createDeferred, type Deferred } from '../../../shared/createDeferred';
import type { Logger } from '../../../shared/logging';
import { View as ViewToken } from '../../../shared/records';
import { type HostServices, inject, injectable, lazyInject, TYPES } from '../../shell/container';
import { debounce } from '../../shell/timing/debounce';
import { EXTERNAL_USER_AGENT } from '../../shell/windows/externalContent';
import { registerShortcut } from '../shortcuts/pageShortcuts';
import type { SuperAppLoadingView } from './SuperAppLoadingView';

const STRIP_WIDTH = 48;
const SIZE_EVENTS = ['resize', 'enterFullScreen', 'leaveFullScreen'] as const;

interface ServiceView {
  view: View;
  /** Resolved when the view's first document is parsed. */
  readyGate: Deferred<void>;
}

/** Makes the views of the embedded services and their loader, and keeps each of them as large as its place. */
@injectable()
export class SuperAppFactory {
  @lazyInject(TYPES.ApplicationStateService)
  private readonly applicationState!: HostServices['ApplicationStateService'];
  @lazyInject(TYPES.DownloadService) private readonly downloads!: HostServices['DownloadService'];
  private loader?: SuperAppLoadingView;
  private readonly windowListeners = new WeakMap<AppWindow, Map<View, Off>>();

  constructor(
    @inject(TYPES.Logger) private readonly logger: Logger,
    @inject(TYPES.PlatformTarget) private readonly platform: string,
    @inject(TYPES.WindowManagementService) private readonly windows: HostServices['WindowManagementService'],
    @inject(TYPES.Runtime) private readonly runtime: DesktopRuntime,
  ) {}

  async createSuperAppService({ window }: { window: AppWindow }): Promise<ServiceView> {
    try {
      const view = await this.runtime.windows.createView({ partition: await this.applicationState.getPartition() });
      view.contents.setUserAgent(EXTERNAL_USER_AGENT);
      this.downloads.followSession(view.contents.session);
      this.logger.debug(`Super application service successfully created: ${view.contents.id}`);
      this.attachShortcuts(view);
      this.attachResizeListeners(window, view);
      const readyGate = createDeferred();
      view.contents.once('parsed', () => readyGate.resolve());
      return { view, readyGate };
    } catch (error) {
      this.logger.error(`Failed to create super application service: ${error}`);
      throw error;
    }
  }

  attachShortcuts({ contents }: View): void {
    registerShortcut(contents, 'CommandOrControl+F12', () => contents.devTools.open());
    registerShortcut(contents, ['CommandOrControl+R', 'F5'], () => contents.reload());
    registerShortcut(contents, ['Alt+Left', 'Command+['], () => contents.navigation.canGoBack && contents.back());
    registerShortcut(
      contents,
      ['Alt+Right', 'Command+]'],
      () => contents.navigation.canGoForward && contents.forward(),
    );
  }

  /** No view follows its window by itself, so each keeps its listeners: a covered one must not peep out. */
  attachResizeListeners(window: AppWindow, view: View): void {
    const cleanUps = this.cleanUpsOf(window);
    if (cleanUps.has(view)) return;
    const place = () => view.setBounds(this.calculateBounds(window));
    const placeSoon = debounce(place, 0);
    const offs = SIZE_EVENTS.map((event) => window.on(event, placeSoon));
    const cleanUp = () => {
      for (const off of offs) off();
      cleanUps.delete(view);
    };
    cleanUps.set(view, cleanUp);
    view.contents.once('destroyed', cleanUp);
    place();
  }

  cleanupWindow(window: AppWindow): void {
    for (const cleanUp of this.windowListeners.get(window)?.values() ?? []) cleanUp();
  }

  /** All of the window but the strip of services and the title bar. */
  calculateBounds(window: AppWindow): Rect {
    const { width, height } = window.state.isMaximized ? window.contentBounds() : window.bounds();
    const y = this.platform === 'darwin' ? 28 : 30;
    return { x: STRIP_WIDTH, y, width: width - STRIP_WIDTH, height: height - y };
  }

  async createLoaderView(window: AppWindow): Promise<SuperAppLoadingView> {
    const loader = (await this.windows.createView(ViewToken.SuperAppLoading)) as SuperAppLoadingView;
    this.loader = loader;
    if (loader.view) this.attachResizeListeners(window, loader.view);
    return loader;
  }

  removeLoaderView(window: AppWindow): void {
    this.loader?.fullyRemove(window);
    this.loader = undefined;
  }

  private cleanUpsOf(window: AppWindow): Map<View, Off> {
    const known = this.windowListeners.get(window);
    if (known) return known;
    const cleanUps = new Map<View, Off>();
    this.windowListeners.set(window, cleanUps);
    window.once('closed', () => this.cleanupWindow(window));
    return cleanUps;
  }
}
