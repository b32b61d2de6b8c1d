/*
 * Shows the password form as it opens and after a refused save, by clicking through the real
 * settings dialog. User, server version and application type are set first, because what the
 * dialog offers depends on them.
 */
import type { GalleryPage } from '../../ui/GalleryPage';
import { loginUserManager } from '../connection/session';
import { appStateManager } from '../core/app-state';
import { APP_TYPE } from '../core/consts';
import { runServerVersion } from '../core/helpers/serverVersion.fixture';
import { SettingsMainView } from './SettingsMainView';

/** The application itself runs as a type that offers no change of password. */
function openForm(): SettingsMainView {
  loginUserManager.setUser({ _id: 'anna', userid: 'anna', name: 'Anna Berg', type: 1 });
  runServerVersion('1.11.0');
  appStateManager.setAppType(APP_TYPE.DEFAULT);
  const dialog = new SettingsMainView({ active: 'profile' }).open();
  dialog.$('.js-edit-password').trigger('click');
  return dialog;
}

export default {
  scenes: {
    form: () => void openForm(),
    refused() {
      const dialog = openForm();
      // Only the new password is filled in, so Save meets an incomplete form.
      dialog.$('#new-password').val('lake');
      dialog.$('.js-save-btn').trigger('click');
    },
  },
} satisfies GalleryPage;
