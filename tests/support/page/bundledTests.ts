import { readFileSync } from 'node:fs';
import { mkdir, readFile, writeFile } from 'node:fs/promises';
import { dirname, join, relative } from 'node:path';
import { pathToFileURL } from 'node:url';
import { gzipSync } from 'node:zlib';
import { type Plugin as BundlerPlugin, build } from 'esbuild';
import type { TestProject, Vite, Vitest } from 'vitest/node';
import { compileTemplate } from '../../../scripts/build/handlebarsTemplates';
import { outFolder, projectFolder } from '../../../scripts/paths';

const TEST_FILE = /\.test\.tsx?$/;
/** Such a file replaces or lists modules, which it can do only while they are served one by one. */
const NEEDS_SINGLE_MODULES = /\bvi\.(mock|doMock|hoisted)\b|import\.meta\b/;
/** These belong to the page's runner, which has loaded them already. */
const RUNNER_PACKAGES = /^(vitest|@vitest\/browser\/context)$/;

const mapFile = join(outFolder, 'page-tests.js.map');
const ADDRESS = '/page-tests.js';
const KEPT_BY_THE_BROWSER = 'max-age=86400, immutable';
/** Some fifty files that each test file's page loads, and that no run changes. */
const RUNNER_FILE = /^\/(node_modules|@fs|@id|@vite|__vitest_browser__)\//;

/**
 * Serves all test files of a run in one script, which each file's page takes from its cache. Every file runs in a page
 * of its own: fetching and linking some 700 modules for each took longer than all the tests.
 */
export function bundledTests(define: Record<string, string>): Vite.Plugin {
  let vitest: Vitest;
  let project: TestProject;
  let bundle: Promise<Buffer> | undefined;
  /** The run may hold other projects' files, too. */
  const ownFiles = () => vitest.state.getPaths().filter((file) => project.matchesTestGlob(file));

  return {
    name: 'bundled-tests',
    enforce: 'pre',
    configureVitest(context) {
      ({ vitest, project } = context);
    },
    configureServer({ middlewares }) {
      middlewares.use(({ url = '' }, response, next) => {
        const setHeader = response.setHeader.bind(response);
        if (RUNNER_FILE.test(url))
          response.setHeader = (name, value) => setHeader(name, name === 'Cache-Control' ? KEPT_BY_THE_BROWSER : value);
        next();
      });
      middlewares.use(ADDRESS, async (_request, response) => {
        response.setHeader('Content-Type', 'text/javascript');
        response.setHeader('Cache-Control', KEPT_BY_THE_BROWSER);
        response.setHeader('Content-Encoding', 'gzip');
        response.end(await bundle);
      });
    },
    resolveId: (id) => (id === ADDRESS ? id : null),
    async load(id) {
      const file = id.replace(/\?.*$/, '');
      if (!TEST_FILE.test(file) || needsSingleModules(file)) return null;
      const environment = this.environment as Vite.DevEnvironment;
      bundle ??= bundleTests(ownFiles(), define, environment);
      await bundle;
      // Only for the runner, which looks there for the lines of a failure.
      const entry = await environment.moduleGraph.ensureEntryFromUrl(ADDRESS);
      entry.transformResult = { code: `//# sourceMappingURL=${mapFile}`, map: null };
      return { code: beginning(file), map: { mappings: '' } };
    },
  };
}

function needsSingleModules(file: string): boolean {
  return NEEDS_SINGLE_MODULES.test(readFileSync(file, 'utf8'));
}

const nameOf = (file: string) => JSON.stringify(relative(projectFolder, file));

const beginning = (file: string) => `
import * as vitest from 'vitest';
import * as context from '@vitest/browser/context';
globalThis.runnerPackages = { vitest, '@vitest/browser/context': context };
const address = '${ADDRESS}';
const { tests } = await import(/* @vite-ignore */ address);
await tests[${nameOf(file)}]();
`;

async function bundleTests(
  files: string[],
  define: Record<string, string>,
  environment: Vite.DevEnvironment,
): Promise<Buffer> {
  const tests = files.filter((file) => TEST_FILE.test(file) && !needsSingleModules(file));
  const entries = tests.map((file) => `${nameOf(file)}: () => import(${JSON.stringify(file)}),`);
  const { outputFiles } = await build({
    stdin: { contents: `export const tests = {\n${entries.join('\n')}\n};`, resolveDir: projectFolder },
    bundle: true,
    write: false,
    format: 'esm',
    target: 'es2022',
    jsx: 'automatic',
    keepNames: true,
    minifyWhitespace: true,
    // The libraries in the form that users get. Their development forms took a sixth of the tests' processor time.
    define: { ...define, 'process.env.NODE_ENV': '"production"' },
    sourcemap: 'external',
    sourceRoot: pathToFileURL(`${outFolder}/`).href,
    sourcesContent: false,
    outfile: join(outFolder, 'page-tests.js'),
    logLevel: 'error',
    plugins: [pageSources(environment)],
  });
  const [map, script] = outputFiles;
  await mkdir(outFolder, { recursive: true });
  await writeFile(mapFile, map?.contents ?? '');
  return gzipSync(script?.contents ?? '');
}

const pageSources = (environment: Vite.DevEnvironment): BundlerPlugin => ({
  name: 'page-sources',
  setup(bundler) {
    bundler.onResolve({ filter: RUNNER_PACKAGES }, ({ path }) => ({ path, namespace: 'runner' }));
    bundler.onLoad({ filter: /./, namespace: 'runner' }, ({ path }) => ({
      contents: `module.exports = globalThis.runnerPackages[${JSON.stringify(path)}];`,
    }));

    // The test server knows pictures, workers, and sheets that name files or give out class names.
    bundler.onResolve({ filter: /\?|\.(png|svg|css)$/ }, async ({ path, pluginData, ...importer }) => {
      if (pluginData === 'plain') return null;
      const [, name = '', query = ''] = /^([^?]*)(.*)$/.exec(path) ?? [];
      const resolved = await bundler.resolve(name, { ...importer, pluginData: 'plain' });
      const isPlainSheet = /(?<!\.module)\.css$/.test(path) && !readFileSync(resolved.path, 'utf8').includes('url(');
      return isPlainSheet ? resolved : { ...resolved, suffix: query, namespace: 'served' };
    });
    bundler.onLoad({ filter: /./, namespace: 'served' }, async ({ path, suffix }) => {
      const answer = await environment.transformRequest(`/${relative(projectFolder, path)}${suffix}`);
      return { contents: answer?.code, resolveDir: projectFolder };
    });
    bundler.onResolve({ filter: /^\/@vite\/client$/ }, ({ path }) => ({ path, namespace: 'client' }));
    bundler.onLoad({ filter: /./, namespace: 'client' }, () => ({
      contents: `
        export const createHotContext = () => ({ accept() {}, prune() {} });
        export const updateStyle = (_id, textContent) =>
          document.head.append(Object.assign(document.createElement('style'), { textContent }));
        export const removeStyle = () => {};`,
    }));

    bundler.onLoad({ filter: /\.css$/ }, async ({ path }) => {
      const sheet = JSON.stringify(await readFile(path, 'utf8'));
      return {
        contents: `document.head.append(Object.assign(document.createElement('style'), { textContent: ${sheet} }));`,
      };
    });
    bundler.onLoad({ filter: /\.hbs$/ }, async ({ path }) => {
      return { contents: compileTemplate(await readFile(path, 'utf8'), path), resolveDir: dirname(path) };
    });
  },
});
