import type { AppWindow, Contents, View } from '../../../runtime/api';
import { createDeferred, type Deferred } from '../../../shared/createDeferred';
import type { Logger } from '../../../shared/logging';
import { type DocumentSettingsDto, ExternalWindow, Window } from '../../../shared/records';
import { type ActiveService, DEFAULT_SERVICE } from '../../../shared/stores/superAppState';
import { type HostServices, inject, injectable, lazyInject, TYPES } from '../../shell/container';
import type { I18nService } from '../../shell/i18n/I18nService';
import { routeNavigations } from './routeNavigations';
import type { SuperAppFactory } from './SuperAppFactory';

/** A server that takes the connection and then says nothing would keep the user waiting for ever. */
const PATIENCE_MS = 20_000;

/** Only a "shown" service has a page to show. In the place of any other lies the loader. */
type Phase = 'loading' | 'failed' | 'shown';

interface Service {
  name: string;
  phase: Phase;
  /** Settles when there is a view, which may still be empty. */
  made: Deferred<View>;
  view?: View;
  /** The address of a choice that came before the first document. */
  nextUrl?: string;
  patience?: NodeJS.Timeout;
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

  /** Those that have had a document. */
  readonly activeServices = new Map<string, { instance: View }>();
  private readonly services = new Map<string, Service>();
  private readonly serviceGates = new Map<string, Deferred<void>>();
  private chosenName = DEFAULT_SERVICE.name;
  /** The window whose page is followed through its reloads. */
  private followedWindow?: AppWindow;

  constructor(
    @inject(TYPES.Logger) private readonly logger: Logger,
    @inject(TYPES.SuperAppFactory) private readonly factory: SuperAppFactory,
    @inject(TYPES.WindowManagementService) private readonly windows: HostServices['WindowManagementService'],
    @inject(TYPES.I18n) private readonly translations: I18nService,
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
      this.wakeUpParentWindow();
      this.followReloads(window);
      const service = this.services.get(name);
      if (!service) return await this.open(window, { name, url });
      if (url) this.loadInto(service, url);
      else if (service.phase === 'failed') this.loadAgain(service);
      await this.showChoice(window);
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
    view.focus();
  }

  /** Only for the user's choice: a page that comes late, or fails at night, must not bring up a window that was put away. */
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
    const ended = [...this.services.values()];
    this.services.clear();
    this.activeServices.clear();
    this.serviceGates.clear();
    for (const service of ended) this.endView(service);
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

  /** Settles when the service has a view to follow, be there something in it or not. */
  async whenMade(name: string): Promise<View | undefined> {
    const service = this.services.get(name);
    if (service) return service.made;
    await this.getServiceGate(name);
    return this.activeServices.get(name)?.instance;
  }

  invokeServiceHistoryGoBack(name: string): void {
    const page = this.liveViewOf(name, 'go back on')?.contents;
    if (page?.navigation.canGoBack) page.back();
  }

  invokeServiceReload(name: string): void {
    const service = this.services.get(name);
    if (service) this.loadAgain(service);
    else this.liveViewOf(name, 'reload');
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
    this.uncoverMessenger(window);
    this.wakeUpParentWindow();
  }

  private uncoverMessenger(window: AppWindow): void {
    for (const { view } of this.services.values()) if (view) window.detach(view);
    this.factory.removeLoaderView(window);
  }

  /** A page that has reloaded begins with the messenger. Without its server it has no strip that would lead there. */
  private followReloads(window: AppWindow): void {
    if (this.followedWindow === window) return;
    this.followedWindow = window;
    window.contents.on('parsed', () => {
      this.chosenName = DEFAULT_SERVICE.name;
      this.uncoverMessenger(window);
    });
  }

  /** Lays the chosen service over the window, and the loader under it or in its place. */
  private async showChoice(window: AppWindow): Promise<void> {
    // At once: a loader that has to be made first takes far longer than a switch may.
    const page = this.chosenPage();
    if (page) this.displaySuperAppView(page);
    const loader = await this.factory.createLoaderView(window);
    const { view } = loader;
    // An empty page would be seen as a white flash.
    await loader.loading;
    const name = this.chosenName;
    if (name === DEFAULT_SERVICE.name) return this.factory.removeLoaderView(window);
    // Another one may have taken its place meanwhile, whose own page is still to come.
    if (!view || loader.view !== view) return;
    if (this.services.get(name)?.phase === 'failed') {
      const text = this.translations.i18n.t('service-unavailable').replace('%n', () => name);
      void loader.offerRetry(text, () => this.invokeServiceReload(name));
    } else {
      loader.wait();
    }
    const cover = this.chosenPage();
    loader.setCovered(cover !== undefined);
    // Never over it, even for a moment: the service would flash, and lose the keys that are typed meanwhile.
    if (cover) window.attach(view, this.factory.calculateBounds(window), cover);
    else this.displaySuperAppView(view);
  }

  private chosenPage(): View | undefined {
    const { phase, view } = this.services.get(this.chosenName) ?? {};
    return phase === 'shown' ? view : undefined;
  }

  private loadInto(service: Service, url: string): void {
    const { name, view, phase } = service;
    // A first page that has failed brings no document that this could wait for.
    if (!view || (phase !== 'failed' && !this.activeServices.has(name))) {
      service.nextUrl = url;
      return;
    }
    service.nextUrl = undefined;
    if (phase === 'failed') this.enter(service, 'loading');
    view.contents
      .load(url)
      .catch((error) => this.logger.error(`Failed to load url in ${name} super app service: ${error}`));
  }

  private loadAgain(service: Service): void {
    if (service.phase === 'failed') this.enter(service, 'loading');
    service.view?.contents.reload();
  }

  private enter(service: Service, phase: Phase): void {
    const { window } = this;
    clearTimeout(service.patience);
    // A page that comes later than that still shows.
    if (phase === 'loading') service.patience = setTimeout(() => this.enter(service, 'failed'), PATIENCE_MS).unref();
    if (service.phase === phase) return;
    service.phase = phase;
    if (!window) return;
    // In the place of a page that failed, crashed or hung the browser puts a notice of its own, with links that no route sees.
    if (phase !== 'shown' && service.view) window.detach(service.view);
    if (this.chosenName !== service.name) return;
    this.showChoice(window).catch((error) => this.logger.error(`Failed to show ${service.name}: ${error}`));
  }

  private async open(window: AppWindow, { name, url }: ActiveService): Promise<void> {
    const service: Service = { name, phase: 'loading', made: createDeferred<View>() };
    this.services.set(name, service);
    try {
      const { ModuleUrls } = (await this.documentSettings).ModuleSettings;
      const moduleUrl = ModuleUrls.find(({ Name }) => Name === name)?.Url;
      if (moduleUrl === undefined) throw new Error(`The suite has no module "${name}"`);
      if (this.services.get(name) !== service) return;
      this.enter(service, 'loading');
      await Promise.all([this.showChoice(window), this.startView(window, service, url, moduleUrl)]);
    } catch (error) {
      if (this.services.get(name) === service) this.forget(service);
      throw error;
    }
  }

  private async startView(window: AppWindow, service: Service, url: string, moduleUrl: string): Promise<void> {
    const { name } = service;
    const { view, readyGate } = await this.factory.createSuperAppService({ window });
    const isLive = () => this.services.get(name) === service;
    if (!isLive()) return view.destroy();
    service.view = view;
    service.made.resolve(view);
    const { contents } = view;
    contents.on('painted', () => isLive() && this.enter(service, 'shown'));
    contents.on('hung', () => isLive() && this.enter(service, 'loading'));
    contents.on('failed', ({ description, isPartial }) => {
      // The user may be at work in what there is.
      if (!isPartial || service.phase !== 'shown') this.fail(service, description);
    });
    contents.on('crashed', () => this.fail(service, 'crashed'));
    // A page can also close itself: the loader under it would stay for good.
    contents.once('destroyed', () => isLive() && this.forget(service));
    void readyGate.then(() => isLive() && this.admit(service, view, moduleUrl));
    contents.load(url || moduleUrl).catch((error) => {
      // Given up for another load, or for a file that the page wants to save.
      if (error.message !== 'net::ERR_ABORTED') this.fail(service, error);
    });
  }

  private admit(service: Service, view: View, moduleUrl: string): void {
    this.activeServices.set(service.name, { instance: view });
    this.attachSuperAppLikeNavigatorHandler(view.contents, [moduleUrl]);
    this.getServiceGate(service.name).resolve();
    if (service.nextUrl) this.loadInto(service, service.nextUrl);
  }

  private fail(service: Service, reason: unknown): void {
    if (this.services.get(service.name) !== service || service.phase === 'failed') return;
    this.logger.error(`Failed to set active ${service.name} super app service, url loading failed: ${reason}`);
    this.enter(service, 'failed');
  }

  private forget(service: Service): void {
    const { name } = service;
    this.services.delete(name);
    this.serviceGates.delete(name);
    if (!service.view?.contents.isDestroyed) this.endView(service);
    if (this.chosenName === name) this.returnToMessenger();
  }

  private endView({ name, view, patience }: Service): void {
    clearTimeout(patience);
    if (!view) return;
    this.logger.info(`Removing the view of service ${name}`);
    try {
      view.destroy();
    } catch (error) {
      this.logger.error(`Error while shutting down service ${name}: ${error}`);
    }
  }
}
