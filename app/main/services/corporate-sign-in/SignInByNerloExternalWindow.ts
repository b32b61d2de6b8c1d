import type { AppWindow, DesktopRuntime, View } from '../../../runtime/api';
import type { Logger } from '../../../shared/logging';
import { ExternalWindow, hasOwnScheme } from '../../../shared/records';
import { inject, injectable, TYPES } from '../../shell/container';
import type { ApplicationStateService } from '../../shell/state/ApplicationStateService';
import { endWithParent } from '../../shell/windows/externalContent';
import { openInBrowser } from '../../shell/windows/openInBrowser';
import type { ContentWrapper, ExternalContent } from '../../shell/windows/wrappers';
import type { DeepLinkControllerService } from '../deep-links/DeepLinkControllerService';

const HAND_OVER_DELAY_MS = 1500;

/** The organisation's identity pages. They end in a redirect to our own scheme, which carries the result. */
@injectable()
export class SignInByNerloExternalWindow implements ContentWrapper {
  readonly token = ExternalWindow.SignInByNerlo;

  constructor(
    @inject(TYPES.Logger) private readonly logger: Logger,
    @inject(TYPES.ApplicationStateService) private readonly applicationState: ApplicationStateService,
    @inject(TYPES.DeeplinkController) private readonly deepLinks: DeepLinkControllerService,
    @inject(TYPES.Runtime) private readonly runtime: DesktopRuntime,
  ) {}

  async create(): Promise<ExternalContent> {
    const partition = await this.applicationState.getPartition();
    this.logger.info(`Creating SignInByNerloWindow with partition: ${partition}`);
    const view = await this.runtime.windows.createView({ partition });
    this.attachDeepLinkRedirectHandler(view);
    return { view, setupWindowListeners: (parent) => this.setupWindowListeners(parent, view) };
  }

  attachDeepLinkRedirectHandler(view: View): void {
    let hasResult = false;
    view.contents.routeNavigation((url, kind) => {
      if (kind === 'newWindow') openInBrowser(url);
      if (kind !== 'redirect') return 'allow';
      const isDeepLinkEvent = hasOwnScheme(url);
      this.logger.debug(`Handling redirect event. isDeepLinkEvent: ${isDeepLinkEvent}`);
      if (!isDeepLinkEvent) return 'allow';
      if (!hasResult) this.handOverAfterLoading(view, url);
      hasResult = true;
      return 'cancel';
    });
  }

  setupWindowListeners(parent: AppWindow, view: View): void {
    endWithParent(parent, view, this.logger);
  }

  private handOverAfterLoading(view: View, link: string): void {
    const handOver = () => {
      this.deepLinks.handleDeepLink(this.applicationState.getMainWindow(), link);
      // The window ends with it. A sign-in that asks nothing has never been laid into that.
      view.destroy();
    };
    const stopWaiting = view.contents.on('loading', (isLoading) => {
      if (isLoading) return;
      stopWaiting();
      setTimeout(handOver, HAND_OVER_DELAY_MS);
    });
  }
}
