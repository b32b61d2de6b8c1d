import { lazyPopup } from '../components/popup';
import type { SettingsOptions } from './SettingsMainView';

export const loadSettingsView = async () => (await import('./SettingsMainView')).SettingsMainView;

/** The dialog for the frame, which has its class at hand before the code is loaded. */
export const SettingsMainView = lazyPopup<SettingsOptions>(loadSettingsView);
