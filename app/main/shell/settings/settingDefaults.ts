/*
 * Supplies the value of each setting that the file does not hold. The object is shared, so the
 * settings service clones what it takes from here. Resetting sends these values through the schema
 * check, so a default that does not fit its schema would make the reset throw.
 */
import { buildSettings } from '../../../shared/buildSettings';
import { BadgeInfoType, BadgePosition, LANGUAGES, type Settings, Theme } from '../../../shared/records';

export const settingDefaults: Readonly<Settings> = {
  IS_APP_FIRST_START: true,
  APP_HAS_USER_EVER_LOGGED_IN: false,
  APP_WIDTH: 1024,
  APP_HEIGHT: 768,
  APP_POSITION_X: 0,
  APP_POSITION_Y: 0,
  APP_MAXIMIZED: true,
  APP_DEFAULT_SERVER_ADDRESS: buildSettings.defaultServerAddress,
  APP_SERVER_ADDRESS: buildSettings.defaultServerAddress,
  APP_LANGUAGE: LANGUAGES[0],
  APP_DEBUGGING_MODE: false,
  APP_THEME: Theme.Classic,
  APP_AUTO_LAUNCH: true,
  APP_BADGE_INFO_TYPE: BadgeInfoType.UnreadMessages,
  APP_TRAY_BADGE_STYLE: { badgeSize: 0.8, position: BadgePosition.RightBottom },
  APP_TASKBAR_BADGE_STYLE: { badgeSize: 0.75, position: BadgePosition.RightTop },
  APP_EXTERNAL_WINDOW_WIDTH: 800,
  APP_EXTERNAL_WINDOW_HEIGHT: 650,
  APP_EXTERNAL_WINDOW_MAXIMIZED: false,
  APP_PARTITION_USERS: {},
};
