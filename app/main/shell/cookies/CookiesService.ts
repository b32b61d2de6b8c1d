import type { Cookie, Cookies, DesktopRuntime } from '../../../runtime/api';
import { MASK } from '../../../shared/logging';
import { inject, injectable, TYPES } from '../container';
import { loggable } from '../logging/loggable';

const defaultUrl = 'localhost';

/** A cookie store takes whole addresses only, and the default is a bare host. */
const toAddress = (url: string) => (url.includes('://') ? url : `http://${url}`);

/** The cookies of the session that the main window uses. */
@injectable()
export class CookiesService {
  private readonly cookies: Cookies;

  constructor(@inject(TYPES.Runtime) runtime: DesktopRuntime) {
    this.cookies = runtime.sessions.default.cookies;
  }

  @loggable({ withArguments: true })
  async get({ name, url = defaultUrl }: { name: string; url?: string }): Promise<Cookie | null> {
    const [cookie] = await this.cookies.get({ name, url: toAddress(url) });
    return cookie ?? null;
  }

  /**
   * The log gets a copy of the cookie with its value masked; the other fields stay readable.
   */
  @loggable({ withArguments: true, maskArguments: (cookie: Cookie) => [{ ...cookie, value: MASK }] })
  set({ url = defaultUrl, ...cookie }: Cookie & { url?: string }): Promise<void> {
    return this.cookies.set({ ...cookie, url: toAddress(url) });
  }

  @loggable({ withArguments: true })
  delete(name: string, url = defaultUrl): Promise<void> {
    return this.cookies.remove(toAddress(url), name);
  }

  @loggable({ withArguments: true })
  async clearSpecific(url: string): Promise<void> {
    // The url goes on as it came, since delete completes it itself. A removal that fails ends the
    // loop and leaves the later cookies in place.
    for (const { name } of await this.cookies.get({ url: toAddress(url) })) await this.delete(name, url);
  }

  @loggable
  clearAll(): Promise<void> {
    return this.cookies.clear();
  }

  @loggable
  flush(): Promise<void> {
    return this.cookies.flush();
  }
}
