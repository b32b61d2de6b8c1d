/*
 * Builds the panel for the media troubleshooting page, without loading or showing it.
 * WindowManagementService takes the window and the address from the wrapper that create() returns,
 * then loads the one into the other. The panel closes as soon as it loses focus.
 */
import type { AppWindow } from '../../../runtime/api';
import { Bridge } from '../../../shared/channels';
import { Window } from '../../../shared/records';
import { inject, injectable, TYPES } from '../container';
import type { I18nService } from '../i18n/I18nService';
import { buildCentredWindow, FIXED_PANEL, pageUrl } from './buildWindow';
import { openInBrowser } from './openInBrowser';
import type { WindowWrapper } from './wrappers';

@injectable()
export class MediaTroubleshootingWindow implements WindowWrapper {
  readonly token = Window.MediaTroubleshooting;
  /**
   * Field initialisers run in order, so the token has to stand above this line.
   */
  readonly url = pageUrl(this.token);
  window?: AppWindow;

  constructor(@inject(TYPES.I18n) private readonly translations: I18nService) {}

  async create(): Promise<this> {
    const title = this.translations.i18n.t('media-troubleshooting-window-title');
    const window = await buildCentredWindow(
      { width: 540, height: 450 },
      { ...FIXED_PANEL, bridge: Bridge.MediaTroubleshooting, title },
    );
    // Cancelling keeps the panel on its own page while the link opens in the browser.
    window.contents.routeNavigation((url) => {
      openInBrowser(url);
      return 'cancel';
    });
    window.once('blur', () => window.close());
    this.window = window;
    return this;
  }
}
