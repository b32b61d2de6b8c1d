import { createHash } from 'node:crypto';
import { existsSync, readFileSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { mergeConfig } from 'vite-8';
import { buildApplication } from '../../scripts/build/buildApplication';
import { buildConstants } from '../../scripts/build/buildConstants';
import { baseConfig, buildHost } from '../../scripts/build/bundles';
import { filesIn } from '../../scripts/paths';
import { storyHostFile } from './HostProcess';

/**
 * Builds the application as `npm start` does, and in its folder the host that stories can reach into. That goes with the
 * folder when the application is built anew, and else only changes with the files here.
 */
export default async function buildForStories(): Promise<void> {
  await buildApplication('local');
  const stampFile = join(dirname(storyHostFile), 'stamp');
  const stamp = fingerprint();
  if (existsSync(stampFile) && readFileSync(stampFile, 'utf8') === stamp) return;

  const constants = buildConstants('local');
  // Each story has a server of its own, so the default address can't be fixed at build time.
  const settings = `{ ...${JSON.stringify(constants.settings)}, defaultServerAddress: process.env.STORY_SERVER }`;
  const config = mergeConfig(baseConfig('host', constants), {
    define: { __BUILD_SETTINGS__: 'globalThis.storySettings' },
    build: { rolldownOptions: { output: { banner: `globalThis.storySettings = ${settings};` } } },
  });
  await buildHost('tests/support/storyHost.ts', storyHostFile, config);
  writeFileSync(stampFile, stamp);
}

function fingerprint(): string {
  const hash = createHash('sha256');
  for (const file of filesIn('tests/support')) hash.update(readFileSync(file));
  return hash.digest('hex');
}
