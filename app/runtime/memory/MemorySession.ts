/*
 * Holds the state of a session in plain fields that a test can read back. Cookies live in one
 * array, which the `cookies` methods and clearData replace or extend; the other methods note what
 * they were asked, except fetch, which goes to the real network.
 */
import type { CaptureSource, Contents, Cookie, Cookies, MediaPermission, Session } from '../api';
import { BaseSession } from '../common/BaseSession';
import { cookieUrl, isSentTo, matching } from '../common/cookieMatch';

export class MemorySession extends BaseSession implements Session {
  private jar: Cookie[] = [];
  readonly cleared = { data: 0, cache: 0 };
  readonly media = new Map<string, Partial<Record<MediaPermission, boolean>>>();
  sharedScreen: { to: Contents; source: CaptureSource; withSound: boolean } | undefined;
  spellCheckLanguages: string[] = [];

  readonly cookies: Cookies = {
    get: async (filter) => matching(this.jar, filter),
    set: async ({ url, ...cookie }) => {
      // Taking out the old cookie first makes `set` a replacement: setting "a" twice for the same
      // address leaves one "a" with the later value.
      await this.cookies.remove(url, cookie.name);
      // The spread comes last, so a domain or path given by the caller wins over these defaults.
      this.jar.push({ domain: cookieUrl(url).hostname, path: '/', ...cookie });
    },
    remove: async (url, name) => {
      this.jar = this.jar.filter((cookie) => cookie.name !== name || !isSentTo(cookie, url));
    },
    clear: async () => {
      this.jar = [];
    },
    flush: async () => {},
  };

  async clearData(): Promise<void> {
    this.jar = [];
    this.cleared.data++;
  }

  async clearCache(): Promise<void> {
    this.cleared.cache++;
  }

  fetch(url: string, options?: RequestInit): Promise<Response> {
    // Inside the method this name means the global function, so it doesn't call itself. The
    // cookies of the jar are not added to the request.
    return fetch(url, options);
  }

  async allowMedia(origin: string, permissions: Partial<Record<MediaPermission, boolean>>): Promise<void> {
    // Merges by origin: a permission decided earlier stays as it was unless the new call names it.
    this.media.set(origin, { ...this.media.get(origin), ...permissions });
  }

  async shareScreen(to: Contents, source: CaptureSource, { withSound }: { withSound: boolean }): Promise<void> {
    this.sharedScreen = { to, source, withSound };
  }

  setSpellCheckLanguages(languages: string[]): void {
    this.spellCheckLanguages = languages;
  }
}
