import { perServer } from '../core';

export type Feature = keyof ReturnType<typeof settingsOf>['features'];

/** What the server says about itself. */
export const settingsOf = perServer(({ options: { version = '1.11.0', isDemo = false } }) => ({
  version,
  /** Of the interface. */
  languages: [
    { code: 'ru', name: 'Russian', nativeName: 'Русский', rtl: false },
    { code: 'en', name: 'English', nativeName: 'English', rtl: false },
  ],
  features: {
    'nerlo-documents': isDemo,
    ldap: false,
    nerlo: false,
    telephony: isDemo,
    calling: true,
    singleorg: false,
    'hide-internal-login': false,
    'nerlo-oauth2': isDemo,
    uploading: true,
    mailserver: true,
    remote: false,
    messaging: true,
  },
}));
