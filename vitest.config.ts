import { defineConfig } from 'vitest/config';
import { findChromium } from './app/runtime/chromium/engine/findChromium';
import { buildConstants, definesFor } from './scripts/build/buildConstants';
import { handlebarsTemplates } from './scripts/build/handlebarsTemplates';
import { pagePackages } from './scripts/build/pagePackages';
import { localServerCommands } from './tests/support/page/localServerCommands';

const constants = buildConstants('local');
const pageTests = 'app/{renderer,ui,bridge}/**/*.test.{ts,tsx}';
const esbuild = { keepNames: true };

export default defineConfig({
  test: {
    projects: [
      {
        define: definesFor('host', constants),
        esbuild,
        test: {
          name: 'unit',
          include: ['{app,local-server,scripts}/**/*.test.ts'],
          exclude: [pageTests, '**/*.{engine,display}.test.ts'],
          testTimeout: 20_000,
        },
      },
      {
        plugins: [handlebarsTemplates()],
        define: definesFor('page', constants),
        esbuild,
        publicDir: false,
        optimizeDeps: { include: pagePackages, noDiscovery: true },
        test: {
          name: 'page',
          include: [pageTests],
          setupFiles: ['tests/support/page/setup.ts'],
          testTimeout: 20_000,
          expect: { poll: { timeout: 10_000 } },
          browser: {
            enabled: true,
            provider: 'playwright',
            headless: true,
            screenshotFailures: false,
            commands: localServerCommands,
            viewport: { width: 800, height: 650 },
            instances: [{ browser: 'chromium', launch: { executablePath: findChromium() } }],
          },
        },
      },
      {
        define: definesFor('host', constants),
        esbuild,
        test: {
          name: 'engine',
          include: ['app/**/*.engine.test.ts'],
          testTimeout: 120_000,
          hookTimeout: 60_000,
          expect: { poll: { timeout: 20_000 } },
        },
      },
      {
        define: definesFor('host', constants),
        esbuild,
        test: {
          name: 'display',
          include: ['{app,tests}/**/*.display.test.ts'],
          testTimeout: 120_000,
          hookTimeout: 60_000,
          expect: { poll: { timeout: 20_000 } },
        },
      },
    ],
  },
});
