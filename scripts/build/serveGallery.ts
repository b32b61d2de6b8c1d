import { join } from 'node:path';
import { createServer, mergeConfig, normalizePath } from 'vite-8';
import { localFolder, projectFolder } from '../paths';
import { buildConstants } from './buildConstants';
import { baseConfig } from './bundles';
import { pagePackages } from './pagePackages';

export type LibraryForms = 'development' | 'production';

/** Serves the gallery from the sources, on the loopback address. A live one follows every save. */
export async function serveGallery(mode: LibraryForms, { isLive }: { isLive: boolean }) {
  process.env.NODE_ENV = mode;
  const server = await createServer(
    mergeConfig(baseConfig('page', buildConstants('development')), {
      mode,
      cacheDir: join(projectFolder, 'node_modules/.vite', `gallery-${mode}`),
      optimizeDeps: { include: pagePackages, noDiscovery: true },
      server: {
        host: '127.0.0.1',
        port: 0,
        // The checkout's keys and the local server's state lie beside the sources.
        fs: { deny: [`${normalizePath(localFolder)}/**`, '**/.git/**'] },
        ...(!isLive && { hmr: false, watch: null }),
      },
    }),
  );
  await server.listen();
  return { address: `${server.resolvedUrls?.local[0]}app/renderer/gallery/gallery.html`, close: () => server.close() };
}
