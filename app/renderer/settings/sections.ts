import { loginUserManager } from '../connection/session';
import { MIN_SERVER_VERSION, USER_TYPES } from '../core/consts';
import { compareAvailabilityFeatures } from '../core/helpers';
import { SettingsGUIView } from './interface/SettingsGUIView';
import { SettingsLocalizationView } from './localization/SettingsLocalizationView';
import { SettingsMediaView } from './media/SettingsMediaView';
import { SettingsPrivacyView } from './privacy/SettingsPrivacyView';
import { SettingsEditUserProfileView } from './profile/SettingsEditUserProfileView';
import { SettingsOperationSystemView } from './system/SettingsOperationSystemView';

export interface SectionView {
  el: Element;
  render(): unknown;
  /** Writes the section's edits. The dialog does not wait for what this starts. */
  save(): unknown;
  /** Drops what was not saved. */
  remove(): unknown;
  /** Save leaves the dialog open. The section closes it with `SETTINGS_USER_CLOSE`, or tells of an error. */
  readonly holdsDialog?: boolean;
}

export interface SettingsSection {
  /** Also names the icon. */
  type: string;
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
  { type: 'profile', title: 'profile', description: 'data-editing', View: SettingsEditUserProfileView },
  {
    type: 'interface',
    title: 'settings-interface',
    description: 'settings-interface-description',
    View: SettingsGUIView,
    isForGuests: true,
  },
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
    type: 'privacy',
    title: 'settings-privacy',
    description: 'settings-privacy-description',
    View: SettingsPrivacyView,
    isAvailable: knowsInCallStatus,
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
  return SETTINGS_SECTIONS.filter(
    ({ isForGuests, isAvailable = () => true }) => (!isGuest || isForGuests) && isAvailable(),
  );
}

function knowsInCallStatus(): boolean {
  const isInnerUser = loginUserManager.getUserType() === USER_TYPES.DEFAULT;
  return !isInnerUser || compareAvailabilityFeatures(MIN_SERVER_VERSION.IN_CALL_STATUS);
}
