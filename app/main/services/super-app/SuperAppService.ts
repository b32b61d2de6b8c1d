import type { Contents, View } from '../../../runtime/api';
import type { Logger } from '../../../shared/logging';
import { type ActiveService, DEFAULT_SERVICE } from '../../../shared/stores/superAppState';
import { inject, injectable, TYPES } from '../../shell/container';
import { openInBrowser } from '../../shell/windows/openInBrowser';

const withoutFragment = (url: string) => url.replace(/#.*/, '');

/** Embedded services are not built yet, so none is ever active and every link leads to the system's browser. */
@injectable()
export class SuperAppService {
  readonly activeServices = new Map<string, { instance: View }>();

  constructor(@inject(TYPES.Logger) private readonly logger: Logger) {}

  /** The messenger itself is what the main window always shows. */
  setActiveService({ name }: ActiveService): void {
    if (name !== DEFAULT_SERVICE.name) this.logger.warn(`Embedded services are not available yet: ${name}`);
  }

  shutdownActiveServices(): void {
    for (const { instance } of this.activeServices.values()) instance.destroy();
    this.activeServices.clear();
  }

  /** Settles when the service's view is ready, which none becomes yet. */
  getServiceGate(_name: string): Promise<void> {
    return new Promise(() => {});
  }

  invokeServiceHistoryGoBack(name: string): void {
    this.activeServices.get(name)?.instance.contents.back();
  }

  invokeServiceReload(name: string): void {
    this.activeServices.get(name)?.instance.contents.reload();
  }

  /** Keeps a page on its document. A redirect only follows a load that was allowed, so it passes. */
  attachSuperAppLikeNavigatorHandler(page: Contents): void {
    page.routeNavigation((url, kind) => {
      const isReload = kind === 'navigate' && withoutFragment(url) === withoutFragment(page.navigation.url);
      if (isReload || kind === 'redirect') return 'allow';
      openInBrowser(url);
      return 'cancel';
    });
  }
}
