import { readFileSync } from 'node:fs';
import { readFile } from 'node:fs/promises';
import { dirname, relative, resolve } from 'node:path';
import { type Plugin as BundlerPlugin, build } from 'esbuild';
import type { Plugin } from 'vite';
import { compileTemplate } from '../../../scripts/build/handlebarsTemplates';
import { projectFolder } from '../../../scripts/paths';

const TEST_FILE = /\.test\.tsx?$/;
/** Such a file replaces or lists modules, which it can do only while they are served one by one. */
const NEEDS_SINGLE_MODULES = /\bvi\.(mock|doMock|hoisted)\b|import\.meta\b/;

/** A run of all files does without: translating the lines of such large modules takes longer than most tests. */
const hasMaps = !process.argv.some((arg) => arg.startsWith('--shard'));

/**
 * Serves each test file as one module. Every file runs in a page of its own, and fetching and linking some 700 modules
 * for each took longer than all the tests.
 */
export function bundledTests(define: Record<string, string>): Plugin {
  return {
    name: 'bundled-tests',
    enforce: 'pre',
    async load(id) {
      const file = id.replace(/\?.*$/, '');
      if (!TEST_FILE.test(file) || NEEDS_SINGLE_MODULES.test(readFileSync(file, 'utf8'))) return null;
      const { outputFiles } = await build({
        entryPoints: [file],
        bundle: true,
        write: false,
        format: 'esm',
        target: 'es2022',
        jsx: 'automatic',
        keepNames: true,
        define,
        packages: 'external',
        sourcemap: hasMaps && 'external',
        outfile: file.replace(/tsx?$/, 'js'),
        logLevel: 'error',
        plugins: [pageSources],
      });
      const [map, code] = ['.js.map', '.js'].map(
        (end) => outputFiles.find((output) => output.path.endsWith(end))?.text,
      );
      return { code: code ?? '', map: map ?? { mappings: '' } };
    },
  };
}

const templates = new Map<string, string>();

const pageSources: BundlerPlugin = {
  name: 'page-sources',
  setup(bundler) {
    // The test server knows pictures, workers, and sheets that name files or give out class names.
    bundler.onResolve({ filter: /^\..*(\?.+|\.(png|svg|css))$/ }, ({ path, resolveDir }) => {
      const file = resolve(resolveDir, path);
      if (/(?<!\.module)\.css$/.test(path) && !readFileSync(file, 'utf8').includes('url(')) return { path: file };
      return { path: `/${relative(projectFolder, file)}`, external: true };
    });
    bundler.onLoad({ filter: /\.css$/ }, async ({ path }) => {
      const sheet = JSON.stringify(await readFile(path, 'utf8'));
      return {
        contents: `document.head.append(Object.assign(document.createElement('style'), { textContent: ${sheet} }));`,
      };
    });
    bundler.onLoad({ filter: /\.hbs$/ }, async ({ path }) => {
      const template = templates.get(path) ?? compileTemplate(await readFile(path, 'utf8'), path);
      templates.set(path, template);
      return { contents: template, resolveDir: dirname(path) };
    });
  },
};
