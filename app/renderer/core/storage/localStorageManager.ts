import { harmlessText } from '../../../shared/harmlessText';
import {
  LocalStorageKeyAscKey,
  LocalStorageKeyExpiresIn,
  LocalStorageKeyOrganizationData,
  LocalStorageKeyPassword,
  LocalStorageKeyRefreshToken,
  LocalStorageKeyToken,
  LocalStorageKeyUserData,
  LocalStorageLink,
  LocalStorageLoginExternalUser,
} from '../consts';
import { log } from '../logging';
import { canKeyLinkRecord } from './canKeyLinkRecord';

const COOKIE_YEARS = 10;

const SESSION_KEYS = [
  LocalStorageKeyToken,
  LocalStorageKeyRefreshToken,
  LocalStorageKeyExpiresIn,
  LocalStorageKeyUserData,
  LocalStorageKeyOrganizationData,
  // Left behind, it leads the next user into the linked chat's call as if they were that guest.
  LocalStorageLoginExternalUser,
];

export class LocalStorageManager {
  isEnabled = false;

  init(): void {
    try {
      this.isEnabled = Boolean(window.localStorage);
    } catch {
      // Where storage is forbidden, even looking at it throws.
      this.isEnabled = false;
    }
  }

  set(key: string, value?: string | number | boolean | null, force = false): void {
    if (force || (this.isEnabled && value !== undefined)) localStorage.setItem(key, String(value));
  }

  /** A falsy value is not written: the earlier one stays. */
  setAsJson(key: string, value: unknown): void {
    if (value) this.set(key, JSON.stringify(value));
  }

  get(key: string): string | null | undefined {
    return this.isEnabled ? localStorage.getItem(key) : undefined;
  }

  /** Text that is no JSON comes back raw, whatever `Value` says. For a record, `getRecord` is the safe way. */
  getFromJson<Value = unknown>(key: string): Value | null | undefined {
    const text = this.get(key);
    if (!text) return text as Value | null | undefined;
    try {
      // Copies of what others wrote, perhaps from before such texts were bounded.
      return JSON.parse(harmlessText(text));
    } catch (error) {
      // Only the error's name: its message quotes the text, which may be a secret.
      log.error(`Error while parsing value from localStorage by key - ${key}`, (error as Error).name);
      return text as Value;
    }
  }

  /** The stored record; anything else under the key counts as absent. */
  getRecord<Fields extends object = Record<string, unknown>>(key: string): Partial<Fields> | undefined {
    const value = this.getFromJson(key);
    return value && typeof value === 'object' && !Array.isArray(value) ? value : undefined;
  }

  keys(): string[] {
    return this.isEnabled ? Object.keys(localStorage) : [];
  }

  del(key: string): void {
    if (this.isEnabled) localStorage.removeItem(key);
  }

  deleteCredentials(): void {
    const linkUrl = this.getRecord(LocalStorageLink)?.linkUrl;
    if (canKeyLinkRecord(linkUrl)) this.del(linkUrl);
    this.del(LocalStorageLink);
    for (const key of SESSION_KEYS) this.del(key);
    this.deleteSignInSecrets();
  }

  /** What a repeated sign-in would use. Left behind, it signs the next user in as this one, or reaches another server. */
  deleteSignInSecrets(): void {
    this.del(LocalStorageKeyAscKey);
    this.del(LocalStorageKeyPassword);
  }

  getCookie(name: string): string | undefined {
    const start = `${encodeURIComponent(name)}=`;
    const value = document.cookie
      .split('; ')
      .find((cookie) => cookie.startsWith(start))
      ?.slice(start.length);
    try {
      return value && decodeURIComponent(value);
    } catch {
      return value;
    }
  }

  setCookie(name: string, value: string): void {
    const expires = new Date();
    expires.setFullYear(expires.getFullYear() + COOKIE_YEARS);
    const pair = `${encodeURIComponent(name)}=${encodeURIComponent(value)}`;
    // biome-ignore lint/suspicious/noDocumentCookie: the page's cookie jar stands behind this property
    document.cookie = `${pair}; path=/; expires=${expires.toUTCString()}; secure`;
  }
}

export const localStorageManager = new LocalStorageManager();

declare module '../injector' {
  interface PageServices {
    'localstorage.manager': LocalStorageManager;
  }
}
