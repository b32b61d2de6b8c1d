import { basename, join } from 'node:path';
import { build, type InlineConfig, mergeConfig, type Rolldown } from 'vite-8';
import { filesIn, projectFolder } from '../paths';
import { type BuildConstants, definesFor } from './buildConstants';
import { compiledWhole } from './compiledWhole';
import { handlebarsTemplates } from './handlebarsTemplates';
import { leanEmojiFont } from './leanEmojiFont';
import { messengerFirst } from './messengerFirst';
import { messengerScripts } from './messengerScripts';
import { pageDocuments } from './pageDocuments';

/** These load native code or their own files at run time, which a bundle would break. */
export const unbundledPackages = ['@napi-rs/keyring', '@jellybrick/dbus-next', 'x11', 'pngjs'];

/**
 * Log lines and error texts carry the names of classes and functions. Measured: shortening them and putting them back
 * while the page runs, one call for each function that is made, cost a start more than the longer scripts do. So only the
 * few that meet another of their name are put back.
 */
const scripts = {
  keepNames: true,
  // One letter beyond Latin-1 makes the engine keep two bytes for each.
  charset: 'ascii',
  comments: false,
} as const;
const pageScripts = { ...scripts, minify: { mangle: false } };

export function baseConfig(side: 'host' | 'page', constants: BuildConstants): InlineConfig {
  return {
    configFile: false,
    root: projectFolder,
    publicDir: false,
    logLevel: 'warn',
    define: definesFor(side, constants),
    plugins: [handlebarsTemplates(), leanEmojiFont()],
    // An audio worklet is loaded as a module, and has none of the globals that the other form relies on.
    worker: { format: 'es', rolldownOptions: { output: pageScripts } },
    build: {
      target: 'es2023',
      cssTarget: 'chrome120',
      // The bundler's own way cuts lengths to five decimals, which leaves thirteenths of a rem short of a whole pixel.
      cssMinify: 'esbuild',
      emptyOutDir: false,
      reportCompressedSize: false,
      rolldownOptions: {
        output: side === 'page' ? pageScripts : scripts,
        // Remarks on the directives of packages are nothing that we could mend.
        onwarn: (warning, warn) => {
          if (warning.code === 'MODULE_LEVEL_DIRECTIVE') return;
          // That package's script also serves Node.js, and looks where it runs before it asks for Node's modules.
          if (!warning.message.includes('@litertjs/core/wasm')) warn(warning);
        },
      },
    },
  };
}

export async function buildHost(entry: string, file: string, config: InlineConfig): Promise<void> {
  await build(
    mergeConfig(config, {
      ssr: { noExternal: true, external: unbundledPackages },
      build: {
        ssr: entry,
        outDir: join(file, '..'),
        sourcemap: true,
        rolldownOptions: { output: { entryFileNames: basename(file), chunkFileNames: 'host/[name]-[hash].js' } },
      },
    }),
  );
}

const isMessenger = (file: string) => file.endsWith(join('startup', 'index.html'));

/**
 * The messenger's page for itself: of what it has in common with the small windows, the bundler would make a dozen scripts,
 * and each one that a start has to fetch and compile holds it up.
 */
export async function buildPages(folder: string, constants: BuildConstants): Promise<void> {
  const documents = filesIn('app/renderer', /\.html$/).filter((file) => !file.endsWith('gallery.html'));
  await buildDocuments(documents.filter(isMessenger), folder, constants, { groups: [messengerScripts()] });
  await buildDocuments(
    documents.filter((file) => !isMessenger(file)),
    folder,
    constants,
  );
}

async function buildDocuments(
  documents: string[],
  folder: string,
  constants: BuildConstants,
  codeSplitting?: Rolldown.CodeSplittingOptions,
): Promise<void> {
  await build(
    mergeConfig(baseConfig('page', constants), {
      plugins: [pageDocuments(), messengerFirst(), compiledWhole()],
      build: {
        outDir: folder,
        assetsInlineLimit: 0,
        modulePreload: { polyfill: false },
        // The files come from the local disk: their size costs no download, and full names make them longer.
        chunkSizeWarningLimit: 3000,
        rolldownOptions: { input: documents, output: { codeSplitting } },
      },
    }),
  );
}

/** One file each: a bridge runs before its page and can import nothing. */
export async function buildBridges(folder: string, constants: BuildConstants): Promise<void> {
  const buildOne = (entry: string) =>
    buildScript(entry, join(folder, `${basename(entry, '.bridge.ts')}.js`), constants);
  await Promise.all(filesIn('app/bridge', /\.bridge\.ts$/).map(buildOne));
}

/** Beside the pages and under a fixed name: a worker's address is its scope and its identity. */
export function buildServiceWorker(folder: string, constants: BuildConstants): Promise<void> {
  const entry = 'app/renderer/notifications/worker/service-worker.ts';
  return buildScript(entry, join(folder, 'service-worker.js'), constants);
}

async function buildScript(entry: string, file: string, constants: BuildConstants): Promise<void> {
  await build(
    mergeConfig(baseConfig('page', constants), {
      build: {
        outDir: join(file, '..'),
        rolldownOptions: { input: entry, output: { format: 'iife', entryFileNames: basename(file) } },
      },
    }),
  );
}
