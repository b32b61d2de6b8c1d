/*
 * Opens a small fixed panel over its parent with the application's name, version and description,
 * and closes it as soon as it loses focus. The texts are put together in the host and handed to
 * the page as a filling.
 */
import type { AppWindow } from '../../../runtime/api';
import { Window } from '../../../shared/records';
import { container, TYPES } from '../container';
import { buildCentredWindow, FIXED_PANEL } from './buildWindow';
import { showFilledWindow } from './showFilledWindow';

export const AboutWindow = {
  async showAboutWindow(parent: AppWindow): Promise<void> {
    const { t } = container.get(TYPES.I18n).i18n;
    const config = container.get(TYPES.ConfigService);
    const title = t('menu-file-about') + (container.get(TYPES.IsDevelopmentRun) ? `(${t('title-add-debug')})` : '');
    const window = await buildCentredWindow(
      { width: 370, height: 350 },
      { ...FIXED_PANEL, parent, title, movable: false, alwaysOnTop: true },
    );
    // Set before the page is filled, so that a panel left during loading closes as well.
    window.once('blur', () => window.close());
    await showFilledWindow(window, Window.About, () => ({
      title,
      texts: {
        'about-version': config.applicationVersionData,
        'about-title': t('app-full-name'),
        'about-description': config.applicationDescriptionData,
      },
    }));
  },
};
