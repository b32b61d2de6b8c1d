import { loginUserManager } from '../connection/session';
import { MIN_SERVER_VERSION, USER_TYPES } from '../core/consts';
import { compareAvailabilityFeatures } from '../core/helpers';
import { SettingsGUIView } from './interface/SettingsGUIView';
import { SettingsLocalizationView } from './localization/SettingsLocalizationView';
import { SettingsMediaView } from './media/SettingsMediaView';
import { SettingsPrivacyView } from './privacy/SettingsPrivacyView';
import { SettingsEditUserProfileView } from './profile/SettingsEditUserProfileView';
import { SettingsOperationSystemView } from './system/SettingsOperationSystemView';

/** Each also names its section's icon. */
export const SETTINGS_SECTION_TYPE = {
  PROFILE: 'profile',
  INTERFACE: 'interface',
  MEDIA: 'media',
  LOCALIZATION: 'localization',
  PRIVACY: 'privacy',
  SYSTEM_SETTINGS: 'system-settings',
} as const;

export interface SectionView {
  el: Element;
  render(): unknown;
  /**
   * Writes the section's edits. A promise keeps the dialog open until it is kept; `false` leaves it so, with its input. Was
   * the dialog closed meanwhile, the removed section may be asked to send again what was refused.
   */
  save(): unknown;
  /** Save waits for this, such as a picture that is still being read. */
  readonly reading?: Promise<unknown>;
  /** Drops what was not saved. */
  remove(): unknown;
}

export interface SettingsSection {
  type: (typeof SETTINGS_SECTION_TYPE)[keyof typeof SETTINGS_SECTION_TYPE];
  title: string;
  description: string;
  View: new () => SectionView;
  /** Others see every section. */
  isForGuests?: boolean;
  /** Asked whenever the dialog opens. */
  isAvailable?(): boolean;
}

/** In the order of the list. A new section needs no more than its line here. */
export const SETTINGS_SECTIONS: SettingsSection[] = [
  {
    type: SETTINGS_SECTION_TYPE.PROFILE,
    title: 'profile',
    description: 'data-editing',
    View: SettingsEditUserProfileView,
  },
  {
    type: SETTINGS_SECTION_TYPE.INTERFACE,
    title: 'settings-interface',
    description: 'settings-interface-description',
    View: SettingsGUIView,
    isForGuests: true,
  },
  {
    type: SETTINGS_SECTION_TYPE.MEDIA,
    title: 'settings-media',
    description: 'settings-media-description',
    View: SettingsMediaView,
    isForGuests: true,
  },
  {
    type: SETTINGS_SECTION_TYPE.LOCALIZATION,
    title: 'localization',
    description: 'language-and-region',
    View: SettingsLocalizationView,
    isForGuests: true,
  },
  {
    type: SETTINGS_SECTION_TYPE.PRIVACY,
    title: 'settings-privacy',
    description: 'settings-privacy-description',
    View: SettingsPrivacyView,
    isAvailable: knowsInCallStatus,
  },
  {
    type: SETTINGS_SECTION_TYPE.SYSTEM_SETTINGS,
    title: 'system-settings',
    description: 'system-specified-settings',
    View: SettingsOperationSystemView,
  },
];

export function sectionsOfUser(): SettingsSection[] {
  const isGuest = loginUserManager.getUserType() === USER_TYPES.EXTERNAL;
  return SETTINGS_SECTIONS.filter(
    ({ isForGuests, isAvailable = () => true }) => (!isGuest || isForGuests) && isAvailable(),
  );
}

function knowsInCallStatus(): boolean {
  const isInnerUser = loginUserManager.getUserType() === USER_TYPES.DEFAULT;
  return !isInnerUser || compareAvailabilityFeatures(MIN_SERVER_VERSION.IN_CALL_STATUS);
}
