import type { Protocol } from 'devtools-protocol';
import type { Link } from '../engine/Pipe';

/**
 * The browser drops the cookies that have no end date as soon as its last window closes. They must last for the run:
 * what a sign-in window has set is what the next page of its session is known by.
 */
export class SessionCookies {
  private pageCount = 0;
  private saved: Promise<Protocol.Network.Cookie[]> | undefined;
  private restored: Promise<unknown> = Promise.resolve();

  /** The page must not load anything before this has settled. */
  pageOpened(browser: Link): Promise<unknown> {
    const { saved } = this;
    this.pageCount++;
    this.saved = undefined;
    if (saved) this.restored = saved.then((cookies) => browser.send('Storage.setCookies', { cookies })).catch(() => {});
    return this.restored;
  }

  /** Before the browser is told to close the page. */
  pageCloses(browser: Link): void {
    if (--this.pageCount > 0) return;
    this.saved = browser.send('Storage.getCookies', {}).then(
      ({ cookies }) => cookies.filter(({ session }) => session),
      () => [],
    );
  }

  forget(): void {
    this.saved = undefined;
  }
}
