import { tell } from '../core/alerts';
import { APP_EVENTS, channel } from '../core/bus';
import { pageReload } from '../core/connectivity';
import { injector } from '../core/injector';

export function showSavingError(): void {
  tell('edit-user-profile-saving-error');
}

/** Stores the record as it stands. When that fails the user hears of it, and the record is again what was stored. */
function saveSettings(): void {
  const settings = injector.get('settings.model');
  settings.save(null, {
    error() {
      settings.set(settings.parse(settings.stored()));
      showSavingError();
    },
  });
  channel('app-channel').trigger(APP_EVENTS.APP_MEDIA_CHANGED, settings);
}

/**
 * Stores the record while its uploaded pictures are being stored. Begin with the pictures: whoever shows one looks for
 * it as soon as the settings change. When they fail, `takeBack` undoes the choice of a lost one, and says whether it did.
 */
export function saveWithPictures(storing: Promise<void> | undefined, takeBack: () => boolean): void {
  const letPageReload = pageReload.hold();
  Promise.resolve(storing)
    .catch(() => {
      if (takeBack()) saveSettings();
      showSavingError();
    })
    .finally(letPageReload);
  saveSettings();
}
