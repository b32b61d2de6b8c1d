import { loginUserManager } from '../connection/session';
import { USER_TYPES } from '../core/consts';
import { SettingsLocalizationView } from './localization/SettingsLocalizationView';
import { SettingsMediaView } from './media/SettingsMediaView';
import { SettingsOperationSystemView } from './system/SettingsOperationSystemView';

export interface SectionView {
  el: Element;
  render(): unknown;
  /** Writes the section's edits. The dialog does not wait for what this starts. */
  save(): unknown;
  /** Drops what was not saved. */
  remove(): unknown;
}

export interface SettingsSection {
  /** Also names the icon. */
  type: string;
  title: string;
  description: string;
  View: new () => SectionView;
  /** Others see every section. */
  isForGuests?: boolean;
}

/** In the order of the list. A new section needs no more than its line here. */
export const SETTINGS_SECTIONS: SettingsSection[] = [
  {
    type: 'media',
    title: 'settings-media',
    description: 'settings-media-description',
    View: SettingsMediaView,
    isForGuests: true,
  },
  {
    type: 'localization',
    title: 'localization',
    description: 'language-and-region',
    View: SettingsLocalizationView,
    isForGuests: true,
  },
  {
    type: 'system-settings',
    title: 'system-settings',
    description: 'system-specified-settings',
    View: SettingsOperationSystemView,
  },
];

export function sectionsOfUser(): SettingsSection[] {
  const isGuest = loginUserManager.getUserType() === USER_TYPES.EXTERNAL;
  return SETTINGS_SECTIONS.filter(({ isForGuests }) => !isGuest || isForGuests);
}
