import { availableParallelism } from 'node:os';
import { defineConfig } from 'vitest/config';
import { findChromium } from './app/runtime/chromium/engine/findChromium.mjs';
import { stillPictures } from './app/runtime/chromium/engine/stillPictures';
import { buildConstants, definesFor } from './scripts/build/buildConstants';
import { handlebarsTemplates } from './scripts/build/handlebarsTemplates';
import { leanEmojiFont } from './scripts/build/leanEmojiFont';
import { pagePackages } from './scripts/build/pagePackages';
import { endWithParent } from './scripts/paths';
import { mediaSwitches } from './tests/support/mediaSwitches';
import { plainFrame, promptAnimations } from './tests/support/page/aimedClicks';
import { bundledTests } from './tests/support/page/bundledTests';
import { cheaperPages } from './tests/support/page/cheaperPages';
import { localServerCommands } from './tests/support/page/localServerCommands';
import { SlowestFirst } from './tests/support/SlowestFirst';

/**
 * Wherever and whenever the tests begin, it is noon. Most talk in chats whose last messages are minutes old: shortly after
 * midnight these would be of two days, with another look and other ways through them.
 */
const hoursPastNoon = new Date().getUTCHours() - 12;
process.env.TZ = `Etc/GMT${hoursPastNoon < 0 ? '' : '+'}${hoursPastNoon}`;

const constants = buildConstants('local');
const pageTests = 'app/{renderer,ui,bridge}/**/*.test.{ts,tsx}';
const esbuild = { keepNames: true };
/**
 * Far beyond what any test needs: a machine that is busy with something else fails none. With ten times its work a page
 * test took over a minute. No test has a limit of its own.
 */
const patience = { testTimeout: 300_000, hookTimeout: 300_000, expect: { poll: { timeout: 120_000 } } };

export default defineConfig({
  test: {
    // Most test files start a browser, and each browser keeps more than one core busy.
    minWorkers: 1,
    maxWorkers: '50%',
    poolOptions: { forks: { execArgv: endWithParent } },
    silent: 'passed-only',
    sequence: { sequencer: SlowestFirst },
    // A page that has not come after the usual minute would end the run without any verdict. Only this place is read.
    browser: { connectTimeout: 600_000 },
    projects: [
      {
        define: definesFor('host', constants),
        esbuild,
        test: {
          name: 'unit',
          include: ['{app,local-server,scripts}/**/*.test.ts'],
          exclude: [pageTests, '**/*.{engine,display}.test.ts'],
          setupFiles: ['tests/support/freshModules.ts'],
          ...patience,
        },
      },
      {
        plugins: [bundledTests(definesFor('page', constants)), handlebarsTemplates(), leanEmojiFont()],
        define: definesFor('page', constants),
        esbuild,
        publicDir: false,
        optimizeDeps: { include: pagePackages, noDiscovery: true },
        test: {
          name: 'page',
          include: [pageTests],
          // The limit above does not reach the browser's pages.
          ...{ maxWorkers: availableParallelism() },
          setupFiles: ['tests/support/page/setup.ts'],
          ...patience,
          browser: {
            enabled: true,
            provider: 'playwright',
            headless: true,
            screenshotFailures: false,
            commands: localServerCommands,
            viewport: { width: 800, height: 650 },
            orchestratorScripts: [{ content: plainFrame }],
            instances: [
              {
                browser: 'chromium',
                launch: {
                  executablePath: findChromium(),
                  args: [...mediaSwitches, ...cheaperPages, promptAnimations, stillPictures],
                },
              },
            ],
          },
        },
      },
      withRealEngine('engine', 'app/**/*.engine.test.ts'),
      withRealEngine('story', 'tests/stories/*.story.ts', ['tests/support/buildForStories.ts']),
      withRealEngine('display', '{app,tests}/**/*.display.test.ts', ['tests/support/buildForStories.ts']),
    ],
  },
});

function withRealEngine(name: string, files: string, globalSetup: string[] = []) {
  return {
    define: definesFor('host', constants),
    esbuild,
    test: {
      name,
      include: [files],
      globalSetup,
      // Every wait inside has a limit of its own. On a machine with eight times its work the longest story took 140 s.
      testTimeout: 300_000,
      hookTimeout: 60_000,
      expect: { poll: { timeout: 30_000 } },
    },
  };
}
