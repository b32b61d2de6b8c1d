import { join } from 'node:path';
import { type Browser, chromium, type Page } from 'playwright';
import { createServer, mergeConfig } from 'vite';
import { buildConstants } from '../../scripts/build/buildConstants';
import { baseConfig } from '../../scripts/build/bundles';
import { pagePackages } from '../../scripts/build/pagePackages';
import { projectFolder } from '../../scripts/paths';

export interface Gallery {
  browser: Browser;
  /** Opens the gallery at a route and waits until it is drawn. Fails with the page's error, if it raised one. */
  open(route: string): Promise<Page>;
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
      server: { host: '127.0.0.1', port: 0, hmr: false, watch: null, ws: false },
    }),
  );
  await server.listen();
  const browser = await chromium.launch({ executablePath, ignoreDefaultArgs: ['--hide-scrollbars'] });
  const document = `${server.resolvedUrls?.local[0]}app/renderer/gallery/gallery.html`;

  return {
    browser,
    async open(route) {
      const page = await browser.newPage({ viewport: { width: 800, height: 650 } });
      page.on('pageerror', (error) => /WebSocket/.test(error.message) || console.error(`${route}: ${error.stack}`));
      await page.goto(`${document}#${route}`, { timeout: 120_000 });
      const body = page.locator('body[data-gallery]');
      await body.waitFor({ state: 'attached', timeout: 120_000 });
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
