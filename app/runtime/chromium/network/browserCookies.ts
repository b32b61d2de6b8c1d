/*
 * Puts the cookie interface of the API on top of the browser's storage commands, borrowing a
 * browser link through `withBrowser` for each call. Reading fetches all cookies and filters them
 * here; removal also reads first, then writes the matches back as expired.
 */
import type { Cookie, Cookies } from '../../api';
import { cookieUrl, matching } from '../../common/cookieMatch';
import type { Link } from '../engine/Pipe';

type WithBrowser = <Result>(work: (browser: Link) => Promise<Result>) => Promise<Result>;

async function readAll(browser: Link): Promise<Cookie[]> {
  const { cookies } = await browser.send('Storage.getCookies', {});
  return cookies.map(({ name, value, domain, path, secure, httpOnly, sameSite, session, expires }) => ({
    name,
    value,
    domain,
    path,
    secure,
    httpOnly,
    sameSite,
    expirationDate: session ? undefined : expires,
  }));
}

export function browserCookies(withBrowser: WithBrowser): Cookies {
  return {
    get: async (filter) => matching(await withBrowser(readAll), filter),
    set: ({ url, expirationDate, ...cookie }) =>
      withBrowser((browser) =>
        browser.send('Storage.setCookies', {
          cookies: [{ ...cookie, url: cookieUrl(url).href, expires: expirationDate }],
        }),
      ),
    remove: (url, name) =>
      withBrowser(async (browser) => {
        const found = matching(await readAll(browser), { url, name });
        // An expiry of 1, one second into 1970, makes the browser drop the cookie. Domain and path
        // go along, so that the write hits the same cookie and does not create another.
        const cookies = found.map(({ expirationDate, ...cookie }) => ({ ...cookie, expires: 1 }));
        if (cookies.length > 0) await browser.send('Storage.setCookies', { cookies });
      }),
    clear: () => withBrowser((browser) => browser.send('Storage.clearCookies', {})),
    // The protocol has no command for it. This waits for the changes so far; the browser saves them on its own.
    flush: async () => void (await withBrowser(readAll)),
  };
}
