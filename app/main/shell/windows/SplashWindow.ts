/*
 * Builds the splash panel, titled with the full name of the application and kept above other
 * windows. As in the other wrappers, create() leaves loading the page to its caller.
 */
import type { AppWindow } from '../../../runtime/api';
import { Bridge } from '../../../shared/channels';
import { Window } from '../../../shared/records';
import { inject, injectable, TYPES } from '../container';
import type { I18nService } from '../i18n/I18nService';
import { buildCentredWindow, FIXED_PANEL, pageUrl } from './buildWindow';
import type { WindowWrapper } from './wrappers';

@injectable()
export class SplashWindow implements WindowWrapper {
  readonly token = Window.Splash;
  readonly url = pageUrl(this.token);
  window?: AppWindow;

  constructor(@inject(TYPES.I18n) private readonly translations: I18nService) {}

  async create(): Promise<this> {
    // Assigned after the await, so the field stays unset until the first window exists. No blur
    // listener is added here: losing focus does not close it.
    this.window = await buildCentredWindow(
      { width: 600, height: 350 },
      { ...FIXED_PANEL, bridge: Bridge.Splash, title: this.translations.i18n.t('app-full-name'), alwaysOnTop: true },
    );
    return this;
  }
}
