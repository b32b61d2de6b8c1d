import * as z from 'zod/mini';
import { parseServerAddress } from '../serverAddress';
import { BadgeInfoType, badgeStyleSchema } from './badges';

export enum LanguageShortName {
  EN = 'en',
  RU = 'ru',
}

export enum LanguageName {
  EN = 'English',
  RU = 'Russian',
}

export enum LanguageNativeName {
  EN = 'English',
  RU = 'Русский',
}

export enum Theme {
  Classic = 'classic',
  Light = 'light',
  Dark = 'dark',
}

export const languageSchema = z.object({
  code: z.enum(LanguageShortName),
  name: z.enum(LanguageName),
  nativeName: z.enum(LanguageNativeName),
  rtl: z.literal(false),
});
export type Language = z.infer<typeof languageSchema>;

/** The first is the default. */
export const LANGUAGES: readonly [Language, Language] = [
  { code: LanguageShortName.RU, name: LanguageName.RU, nativeName: LanguageNativeName.RU, rtl: false },
  { code: LanguageShortName.EN, name: LanguageName.EN, nativeName: LanguageNativeName.EN, rtl: false },
];

/** Two spellings of one server would pass for two. Whoever edits the file may also leave what is no address at all. */
const serverAddressSchema = z.pipe(
  z.string(),
  z.transform((text) => parseServerAddress(text) ?? text),
);

/** What each key of the settings file may hold. The defaults are the host's. */
export const settingSchemas = {
  IS_APP_FIRST_START: z.boolean(),
  APP_HAS_USER_EVER_LOGGED_IN: z.boolean(),
  APP_WIDTH: z.number(),
  APP_HEIGHT: z.number(),
  APP_POSITION_X: z.nullable(z.number()),
  APP_POSITION_Y: z.nullable(z.number()),
  APP_MAXIMIZED: z.boolean(),
  APP_DEFAULT_SERVER_ADDRESS: serverAddressSchema,
  APP_SERVER_ADDRESS: serverAddressSchema,
  APP_LANGUAGE: languageSchema,
  APP_DEBUGGING_MODE: z.boolean(),
  APP_THEME: z.enum(Theme),
  APP_AUTO_LAUNCH: z.boolean(),
  APP_BADGE_INFO_TYPE: z.enum(BadgeInfoType),
  APP_TRAY_BADGE_STYLE: badgeStyleSchema,
  APP_TASKBAR_BADGE_STYLE: badgeStyleSchema,
  APP_EXTERNAL_WINDOW_WIDTH: z.number(),
  APP_EXTERNAL_WINDOW_HEIGHT: z.number(),
  APP_EXTERNAL_WINDOW_MAXIMIZED: z.boolean(),
  /** By partition, the id of the user whose logins it may hold. */
  APP_PARTITION_USERS: z.record(z.string(), z.string()),
};
export type SettingKey = keyof typeof settingSchemas;
export type Settings = { [Key in SettingKey]: z.infer<(typeof settingSchemas)[Key]> };

/** What the messenger page needs to know of the host before its own scripts run. */
export interface StartFacts {
  theme: Theme;
  /** The code of the language of this run. */
  language: string;
  server: string;
}

/** The keys of the settings file; each member's value is its name. */
export const PersistentStorage = Object.fromEntries(Object.keys(settingSchemas).map((key) => [key, key])) as {
  readonly [Key in SettingKey]: Key;
};

/** The keys of the values that the host keeps in memory for one run. */
export enum TemporaryStorage {
  previousLoginUserData = 'previous-login-user-data',
  IS_APP_NEED_CLOSE = 'IS_APP_NEED_CLOSE',
}
