import type { Readable } from 'node:stream';
import type { Off } from './basics';
import type { CaptureSource } from './capture';

export interface Cookie {
  name: string;
  value: string;
  domain?: string;
  path?: string;
  secure?: boolean;
  httpOnly?: boolean;
  /** Seconds since 1970; absent for a cookie that ends with the run. */
  expirationDate?: number;
  sameSite?: 'Strict' | 'Lax' | 'None';
}

export interface Cookies {
  /** The cookies that a request to `url` would carry; all of them without an address. */
  get(filter?: { url?: string; name?: string }): Promise<Cookie[]>;
  set(cookie: Cookie & { url: string }): Promise<void>;
  remove(url: string, name: string): Promise<void>;
  clear(): Promise<void>;
  flush(): Promise<void>;
}

export interface Download {
  /** With its fragment. */
  url: string;
  /** 0 when the server did not say. */
  sizeBytes: number;
  /** As the server or the link names the file. */
  fileName?: string;
  /**
   * The file itself, on its way: what an outside page was sent, or what any page made ("blob:", "data:"). Fetched anew,
   * it could be another one. Whoever does not want it destroys it.
   */
  content?: Readable;
}

export type MediaPermission = 'camera' | 'microphone' | 'notifications';

/** The cookies, storage and cache that a group of pages shares. */
export interface Session {
  readonly cookies: Cookies;
  /** May end the open pages of a partition. */
  clearData(): Promise<void>;
  clearCache(): Promise<void>;
  /** Told of every download that a page starts and no route cancels. The engine itself puts no file before the user. */
  onDownload(listener: (download: Download) => void): Off;
  /**
   * Asked for each request that an application page makes to its own origin, documents excepted, with the path and
   * query ("/api/v2/x?y=1"). An address as the answer has the request served from there.
   */
  forwardRequests(route: (path: string) => string | undefined): Off;
  /** A streamed GET with this session's cookies, under the application's judge of certificates. */
  fetch(url: string, options?: { signal?: AbortSignal; headers?: Record<string, string> }): Promise<Response>;
  /** Application pages have all of these from the start, outside pages none. */
  allowMedia(origin: string, permissions: Partial<Record<MediaPermission, boolean>>): Promise<void>;
  /** From now on the top frame of the page `to`, and nothing else, gets `source` when it asks for a display. */
  shareScreen(to: { readonly id: number }, source: CaptureSource, options: { withSound: boolean }): Promise<void>;
  setSpellCheckLanguages(languages: string[]): void;
}

export interface Sessions {
  readonly default: Session;
  /** The same name gives the same session. One whose name begins with "persist:" outlasts the run. */
  partition(name: string): Session;
}
