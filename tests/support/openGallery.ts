import { chromium, type Page, type ViewportSize } from 'playwright';
import { type LibraryForms, serveGallery } from '../../scripts/build/serveGallery';

export interface Gallery {
  /** Opens the gallery at a route and waits until it is drawn. Fails with the page's error, if it raised one. */
  open(route: string, size?: ViewportSize): Promise<Page>;
  close(): Promise<void>;
}

/** The gallery in a browser of its own. Benchmarks ask for the libraries' production forms. */
export async function openGallery(executablePath: string, mode: LibraryForms): Promise<Gallery> {
  const server = await serveGallery(mode, { isLive: false });
  const browser = await chromium.launch({ executablePath, ignoreDefaultArgs: ['--hide-scrollbars'] });

  return {
    async open(route, viewport = { width: 800, height: 650 }) {
      const page = await browser.newPage({ viewport });
      page.setDefaultTimeout(120_000);
      const failure = firstFailure(page, route);
      const body = page.locator('body[data-gallery]');
      await Promise.race([failure, page.goto(`${server.address}#${route}`)]);
      await Promise.race([failure, body.waitFor({ state: 'attached' })]);
      const state = await body.getAttribute('data-gallery');
      if (state !== 'ready') throw new Error(`The gallery could not show ${route}: ${state}`);
      return page;
    },
    async close() {
      await browser.close();
      await server.close();
    },
  };
}

/** A module that fails to load or to run never lets the gallery report itself ready. */
function firstFailure(page: Page, route: string): Promise<never> {
  return new Promise((_resolve, reject) => {
    const fail = (reason: string) => reject(new Error(`The gallery could not show ${route}: ${reason}`));
    page.on('pageerror', (error) => fail(error.stack || error.message));
    page.on('response', (response) => {
      if (response.request().resourceType() === 'script' && response.status() >= 400) fail(response.url());
    });
  });
}
