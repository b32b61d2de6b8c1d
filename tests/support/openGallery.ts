import { join } from 'node:path';
import { chromium, type Page, type ViewportSize } from 'playwright';
import { createServer, mergeConfig } from 'vite';
import { buildConstants } from '../../scripts/build/buildConstants';
import { baseConfig } from '../../scripts/build/bundles';
import { pagePackages } from '../../scripts/build/pagePackages';
import { projectFolder } from '../../scripts/paths';

export interface Gallery {
  /** Opens the gallery at a route and waits until it is drawn. Fails with the page's error, if it raised one. */
  open(route: string, size?: ViewportSize): Promise<Page>;
  close(): Promise<void>;
}

/** Serves the gallery from the sources. Benchmarks ask for the libraries' production forms. */
export async function openGallery(executablePath: string, mode: 'development' | 'production'): Promise<Gallery> {
  process.env.NODE_ENV = mode;
  const server = await createServer(
    mergeConfig(baseConfig('page', buildConstants('development')), {
      mode,
      cacheDir: join(projectFolder, 'node_modules/.vite', `gallery-${mode}`),
      optimizeDeps: { include: pagePackages, noDiscovery: true },
      server: { host: '127.0.0.1', port: 0, hmr: false, watch: null },
    }),
  );
  await server.listen();
  const browser = await chromium.launch({ executablePath, ignoreDefaultArgs: ['--hide-scrollbars'] });
  const document = `${server.resolvedUrls?.local[0]}app/renderer/gallery/gallery.html`;

  return {
    async open(route, viewport = { width: 800, height: 650 }) {
      const page = await browser.newPage({ viewport });
      page.setDefaultTimeout(120_000);
      const failure = firstFailure(page, route);
      const body = page.locator('body[data-gallery]');
      await Promise.race([failure, page.goto(`${document}#${route}`)]);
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
