import type { AppWindow, DesktopRuntime, View } from '../../../runtime/api';
import { Bridge } from '../../../shared/channels';
import type { Logger } from '../../../shared/logging';
import { SUPER_APP_LOADING_PAGE, View as ViewToken } from '../../../shared/records';
import { inject, injectable, TYPES } from '../../shell/container';
import type { ViewWrapper } from '../../shell/windows/wrappers';

/** The view that covers the messenger while a service loads. At most one exists. */
@injectable()
export class SuperAppLoadingView implements ViewWrapper {
  readonly token = ViewToken.SuperAppLoading;
  view?: View;
  private creation?: Promise<void>;

  constructor(
    @inject(TYPES.Logger) private readonly logger: Logger,
    @inject(TYPES.Runtime) private readonly runtime: DesktopRuntime,
  ) {}

  /** Does not wait for the page. */
  async create(): Promise<this> {
    if (this.view && !this.view.contents.isDestroyed) return this;
    this.creation ??= this.build().finally(() => {
      this.creation = undefined;
    });
    await this.creation;
    return this;
  }

  fullyRemove(window: AppWindow): void {
    const { view } = this;
    if (!view) return;
    this.view = undefined;
    try {
      window.detach(view);
      view.destroy();
    } catch (error) {
      this.logger.warn(`Failed to fully remove loader view: ${error}`);
    }
  }

  private async build(): Promise<void> {
    const view = await this.runtime.windows.createView({ bridge: Bridge.SuperAppLoading });
    this.view = view;
    view.contents.load(this.runtime.app.pageUrl(SUPER_APP_LOADING_PAGE)).catch((error) => {
      if (this.view === view) this.logger.error(`Failed to load ${this.token} view: ${error}`);
    });
  }
}
