import { mergeConfig } from 'vite';
import { buildApplication } from '../../scripts/build/buildApplication';
import { buildConstants } from '../../scripts/build/buildConstants';
import { baseConfig, buildHost } from '../../scripts/build/bundles';
import { storyHostFile } from './HostProcess';

/** Builds the application as `npm start` does, and beside its host the one that stories can reach into. */
export default async function buildForStories(): Promise<void> {
  await buildApplication('local');
  const constants = buildConstants('local');
  // Each story has a server of its own, so the default address can't be fixed at build time.
  const settings = `{ ...${JSON.stringify(constants.settings)}, defaultServerAddress: process.env.STORY_SERVER }`;
  const config = mergeConfig(baseConfig('host', constants), {
    define: { __BUILD_SETTINGS__: 'globalThis.storySettings' },
    build: { rollupOptions: { output: { banner: `globalThis.storySettings = ${settings};` } } },
  });
  await buildHost('tests/support/storyHost.ts', storyHostFile, config);
}
