import { injector, type ServiceSet } from '../../core/injector';
import { attempt } from '../../core/logging';
import { BackgroundType } from './enumerations';
import { ResourcesModel } from './ResourcesModel';
import { SettingsModel } from './SettingsModel';

declare module '../../core/injector' {
  interface PageServices {
    'settings.model': SettingsModel;
    'resources.model': ResourcesModel;
  }
}

export const settingsServices: ServiceSet = {
  register(container) {
    container.set('settings.model', () => new SettingsModel());
    container.set('resources.model', () => new ResourcesModel());
  },
};

/** Reads the settings and keeps the page's look in step with them. Nothing here waits for the uploaded pictures. */
export function startSettings(): void {
  const settings = injector.get('settings.model');
  const resources = injector.get('resources.model');
  const apply = () => {
    settings.gui.applyThemeVariables();
    if (settings.gui.themeBackground.type === BackgroundType.Loaded) void resources.fetch();
  };

  settings.checkPermissions();
  attempt('Noise suppression could not be switched off', () => settings.checkNoiseSuppressionSupport());
  settings.fetch();
  settings.takeThemeOfHost();
  settings.on('change:gui', apply);
  resources.backgroundTheme.on('change', () => settings.gui.applyChatPicture());
  apply();
}
