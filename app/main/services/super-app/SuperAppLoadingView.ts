import type { AppWindow, DesktopRuntime, View } from '../../../runtime/api';
import { Bridge } from '../../../shared/channels';
import type { Logger } from '../../../shared/logging';
import { SUPER_APP_LOADING_PAGE, View as ViewToken } from '../../../shared/records';
import { inject, injectable, TYPES } from '../../shell/container';
import { askForRetry, withdrawRetry } from '../../shell/windows/askForRetry';
import type { ViewWrapper } from '../../shell/windows/wrappers';

/** Runs in the page. */
function setBusy(isBusy: boolean): void {
  document.body.ariaBusy = String(isBusy);
}

/** The view that covers the messenger while a service has nothing to show. At most one exists. */
@injectable()
export class SuperAppLoadingView implements ViewWrapper {
  readonly token = ViewToken.SuperAppLoading;
  view?: View;
  /** Settles when the page is there, or has failed. */
  loading?: Promise<void>;
  private creation?: Promise<void>;
  /** What the page says; nothing while it turns its spinner. */
  private text?: string;
  private isCovered = false;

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

  /** Says why there is nothing to see, and calls back when the user wants to try again. */
  async offerRetry(text: string, onRetry: () => void): Promise<void> {
    const { view } = this;
    if (!view || this.text === text) return;
    this.text = text;
    await this.loading;
    if (this.text !== text || this.view !== view) return;
    // A page that has gone meanwhile never answers.
    const wantsRetry = await askForRetry(view.contents, text).catch(() => false);
    if (!wantsRetry || this.text !== text) return;
    this.text = undefined;
    onRetry();
  }

  wait(): void {
    if (this.text === undefined) return;
    this.text = undefined;
    if (this.view) withdrawRetry(this.view.contents);
  }

  /** Its spinner turns only where it can be seen. */
  setCovered(isCovered: boolean): void {
    if (this.isCovered === isCovered) return;
    this.isCovered = isCovered;
    this.view?.contents.call(setBusy, !isCovered).catch(() => {});
  }

  fullyRemove(window: AppWindow): void {
    const { view } = this;
    if (!view) return;
    this.view = undefined;
    this.text = undefined;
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
    this.text = undefined;
    this.isCovered = false;
    this.loading = view.contents.load(this.runtime.app.pageUrl(SUPER_APP_LOADING_PAGE)).catch((error) => {
      if (this.view === view) this.logger.error(`Failed to load ${this.token} view: ${error}`);
    });
  }
}
