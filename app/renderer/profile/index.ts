/*
 * Exports the header view directly, and the profile popup behind a dynamic import.
 */
import { lazyPopup } from '../components/popup';

export { HeaderProfileView } from './own/HeaderProfileView';

export const UserProfileModalView = lazyPopup<{ userID: string }>(
  async () => (await import('./popup/UserProfileModalView')).UserProfileModalView,
);
