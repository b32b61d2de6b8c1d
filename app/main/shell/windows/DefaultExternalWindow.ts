/*
 * Builds the view for an external page and hands it back with a function that ties it to a parent
 * window. The view's partition comes from the application state and follows the configured server
 * address, so it shares stored logins with whatever else uses that partition.
 */
import type { DesktopRuntime } from '../../../runtime/api';
import type { Logger } from '../../../shared/logging';
import { ExternalWindow } from '../../../shared/records';
import { type HostServices, inject, injectable, lazyInject, TYPES } from '../container';
import type { ApplicationStateService } from '../state/ApplicationStateService';
import { endWithParent } from './externalContent';
import type { ContentWrapper, ExternalContent } from './wrappers';

/** Makes a view for an outside page: in the server's own session, and without a bridge. */
@injectable()
export class DefaultExternalWindow implements ContentWrapper {
  @lazyInject(TYPES.DownloadService) private readonly downloads!: HostServices['DownloadService'];
  readonly token = ExternalWindow.Default;

  constructor(
    @inject(TYPES.Logger) private readonly logger: Logger,
    @inject(TYPES.ApplicationStateService) private readonly applicationState: ApplicationStateService,
    @inject(TYPES.Runtime) private readonly runtime: DesktopRuntime,
  ) {}

  async create(): Promise<ExternalContent> {
    const partition = await this.applicationState.getPartition();
    this.logger.info(`Creating DefaultExternalWindow with partition: ${partition}`);
    const view = await this.runtime.windows.createView({ partition });
    // Done before the view is handed out, so that downloads are followed before the caller can
    // load a page.
    this.downloads.followSession(view.contents.session);
    return {
      view,
      // The parent is known only to the caller, who must call this for the view to end with it.
      setupWindowListeners: (parent) => endWithParent(parent, view, this.logger),
    };
  }
}
