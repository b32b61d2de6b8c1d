import type { AppWindow, Contents, View } from '../../../runtime/api';
import { createDeferred, type Deferred } from '../../../shared/createDeferred';
import type { Logger } from '../../../shared/logging';
import { type DocumentSettingsDto, ExternalWindow, Window } from '../../../shared/records';
import { type ActiveService, DEFAULT_SERVICE } from '../../../shared/stores/superAppState';
import { type HostServices, inject, injectable, lazyInject, TYPES } from '../../shell/container';
import { routeNavigations } from './routeNavigations';
import type { SuperAppFactory } from './SuperAppFactory';

/** A service on its way to its first document. */
interface Opening {
  view?: View;
  /** The address of a choice that came meanwhile. */
  nextUrl?: string;
}

/**
 * The suite's other modules, each in a view of the main window that outlasts the switches between them. A name has
 * at most one view, and whatever finishes late shows only the service that was chosen last.
 */
@injectable()
export class SuperAppService {
  @lazyInject(TYPES.SuperAppStoreProxyMediator)
  private readonly pageStores!: HostServices['SuperAppStoreProxyMediator'];
  @lazyInject(TYPES.DocumentSettingsCaller) private readonly settingsCaller!: HostServices['DocumentSettingsCaller'];

  readonly activeServices = new Map<string, { instance: View }>();
  private readonly openings = new Map<string, Opening>();
  private readonly serviceGates = new Map<string, Deferred<void>>();
  private chosenName = DEFAULT_SERVICE.name;

  constructor(
    @inject(TYPES.Logger) private readonly logger: Logger,
    @inject(TYPES.SuperAppFactory) private readonly factory: SuperAppFactory,
    @inject(TYPES.WindowManagementService) private readonly windows: HostServices['WindowManagementService'],
  ) {}

  get window(): AppWindow | undefined {
    return this.windows.getWindow(Window.Main);
  }

  /** Each read asks the messenger page anew. */
  get documentSettings(): Promise<DocumentSettingsDto> {
    return this.settingsCaller.request();
  }

  async setActiveService({ name, url }: ActiveService): Promise<void> {
    const { window } = this;
    if (!window) return;
    this.chosenName = name;
    try {
      if (name === DEFAULT_SERVICE.name) return this.showMessenger(window);
      const view = this.liveViewOf(name, 'display');
      await (view ? this.showLoaded(window, view, { name, url }) : this.open(window, { name, url }));
    } catch (error) {
      this.logger.error(`setActiveService: ${error}`);
      throw error;
    }
  }

  displaySuperAppView(view: View): void {
    const { window } = this;
    if (view.contents.isDestroyed) {
      this.logger.warn('Attempted to display a destroyed view');
      return;
    }
    window?.attach(view, this.factory.calculateBounds(window));
    this.wakeUpParentWindow();
    view.focus();
  }

  wakeUpParentWindow(): void {
    const { window } = this;
    if (window && (!window.state.isVisible || window.state.isMinimized)) window.show();
  }

  /** Uncovers the messenger. Through the page, so that its strip and the window agree. */
  returnToMessenger(): void {
    const name = this.chosenName;
    if (name === DEFAULT_SERVICE.name) return;
    this.pageStores
      .handleSetActiveService(DEFAULT_SERVICE)
      .catch((error) => this.logger.error(`Failed to return from ${name} to the messenger: ${error}`));
  }

  shutdownActiveServices(): void {
    this.chosenName = DEFAULT_SERVICE.name;
    for (const [name, { instance }] of this.activeServices) this.endView(name, instance);
    for (const [name, { view }] of this.openings) if (view) this.endView(name, view);
    this.activeServices.clear();
    this.openings.clear();
    this.serviceGates.clear();
    try {
      const { window } = this;
      if (window) this.factory.removeLoaderView(window);
    } catch (error) {
      this.logger.error(`Error while removing loader view during shutdown: ${error}`);
    }
  }

  /** Resolved when the service's view has its first document. */
  getServiceGate(name: string): Deferred<void> {
    const gate = this.serviceGates.get(name) ?? createDeferred();
    this.serviceGates.set(name, gate);
    return gate;
  }

  invokeServiceHistoryGoBack(name: string): void {
    const page = this.liveViewOf(name, 'go back on')?.contents;
    if (page?.navigation.canGoBack) page.back();
  }

  invokeServiceReload(name: string): void {
    this.liveViewOf(name, 'reload')?.contents.reload();
  }

  attachSuperAppLikeNavigatorHandler(page: Contents, allowedUrls: string[] = []): void {
    routeNavigations(page, allowedUrls);
  }

  async createWindowWithAttachedSuperAppLikeNavigationHandlers(url: string, allowedUrls: string[] = []): Promise<void> {
    const { content } = await this.windows.createExternalWindow(ExternalWindow.Default, { url });
    this.attachSuperAppLikeNavigatorHandler(content.view.contents, allowedUrls);
  }

  private liveViewOf(name: string, purpose: string): View | undefined {
    const view = this.activeServices.get(name)?.instance;
    if (!view?.contents.isDestroyed) return view;
    this.logger.warn(`Attempted to ${purpose} destroyed service: ${name}`);
    return undefined;
  }

  private showMessenger(window: AppWindow): void {
    for (const { instance } of this.activeServices.values()) window.detach(instance);
    this.factory.removeLoaderView(window);
    this.wakeUpParentWindow();
  }

  private showLoaded(window: AppWindow, view: View, { name, url }: ActiveService): Promise<void> {
    if (url) this.loadInto(view, { name, url });
    // At once: a loader that has to be made first takes far longer than a switch may.
    this.displaySuperAppView(view);
    return this.showLoaderUnderChoice(window);
  }

  private loadInto(view: View, { name, url }: ActiveService): void {
    view.contents
      .load(url)
      .catch((error) => this.logger.error(`Failed to load url in ${name} super app service: ${error}`));
  }

  private async showLoaderUnderChoice(window: AppWindow): Promise<void> {
    const loader = await this.factory.createLoaderView(window);
    if (this.chosenName === DEFAULT_SERVICE.name) return this.factory.removeLoaderView(window);
    if (!loader.view) return;
    const chosen = this.activeServices.get(this.chosenName)?.instance;
    // Never over it, even for a moment: the service would flash, and lose the keys that are typed meanwhile.
    if (chosen && !chosen.contents.isDestroyed)
      window.attach(loader.view, this.factory.calculateBounds(window), chosen);
    else this.displaySuperAppView(loader.view);
  }

  private async open(window: AppWindow, { name, url }: ActiveService): Promise<void> {
    const underway = this.openings.get(name);
    if (underway) {
      if (url) underway.nextUrl = url;
      return this.showLoaderUnderChoice(window);
    }
    const opening: Opening = {};
    this.openings.set(name, opening);
    try {
      const { ModuleUrls } = (await this.documentSettings).ModuleSettings;
      const moduleUrl = ModuleUrls.find(({ Name }) => Name === name)?.Url;
      if (moduleUrl === undefined) throw new Error(`The suite has no module "${name}"`);
      if (this.openings.get(name) !== opening) return;
      await Promise.all([
        this.showLoaderUnderChoice(window),
        this.startView(window, opening, { name, url }, moduleUrl),
      ]);
    } catch (error) {
      this.giveUp(name, opening);
      throw error;
    }
  }

  private async startView(window: AppWindow, opening: Opening, { name, url }: ActiveService, moduleUrl: string) {
    const { view, readyGate } = await this.factory.createSuperAppService({ window });
    const isAwaited = () => this.openings.get(name) === opening;
    if (!isAwaited()) return view.destroy();
    opening.view = view;
    void readyGate.then(() => {
      if (!isAwaited()) return;
      this.openings.delete(name);
      this.admit(name, view, moduleUrl);
      if (opening.nextUrl) this.loadInto(view, { name, url: opening.nextUrl });
    });
    const fail = (reason: unknown) => {
      if (!isAwaited()) return;
      this.logger.error(`Failed to set active ${name} super app service, url loading failed: ${reason}`);
      this.giveUp(name, opening);
    };
    // The first document may send the view on to one that fails, which the load itself does not tell.
    view.contents.once('failed', ({ description }) => fail(description));
    view.contents.load(url || moduleUrl).catch(fail);
  }

  private admit(name: string, view: View, moduleUrl: string): void {
    this.activeServices.set(name, { instance: view });
    this.attachSuperAppLikeNavigatorHandler(view.contents, [moduleUrl]);
    // What stays of a crashed page is the browser's own notice, with links that no route sees.
    view.contents.once('crashed', () => view.destroy());
    // A page can also close itself: the loader under it would stay for good.
    view.contents.once('destroyed', () => {
      this.serviceGates.delete(name);
      this.leaveChoice(name);
    });
    this.getServiceGate(name).resolve();
    if (this.chosenName === name) this.displaySuperAppView(view);
  }

  private giveUp(name: string, opening: Opening): void {
    if (this.openings.get(name) !== opening) return;
    this.openings.delete(name);
    opening.view?.destroy();
    this.leaveChoice(name);
  }

  private leaveChoice(name: string): void {
    if (this.chosenName === name) this.returnToMessenger();
  }

  private endView(name: string, view: View): void {
    this.logger.info(`Removing the view of service ${name}`);
    try {
      view.destroy();
    } catch (error) {
      this.logger.error(`Error while shutting down service ${name}: ${error}`);
    }
  }
}
