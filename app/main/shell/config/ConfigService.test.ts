/*
 * Checks how build number, build time and platform turn into the texts about the application.
 */
import { expect, test } from 'vitest';
import { startHost } from '../../testing/startHost';
import { TYPES } from '../container';

test.each([
  ['', 'linux', '1.11.0', 'Linux'],
  ['0', 'darwin', '1.11.0', 'Mac'],
  ['123-rc', 'win32', '1.11.0 (123)', 'Windows'],
] as const)('build "%s" on %s calls itself %s', async (buildNumber, platform, version, system) => {
  // Months count from 0, so 4 is May. The record holds the time as milliseconds in text; of
  // `123-rc` only 123 is shown, and 0 not at all.
  const buildTime = new Date(2024, 4, 6);
  const { container } = await startHost({ platform, record: { buildNumber, buildTime: String(+buildTime) } });
  const config = container.get(TYPES.ConfigService);
  expect(config.applicationVersionData).toBe(`${version} от 06.05.2024`);
  expect(config.applicationDescriptionData).toBe(`Приложение Nerlo-Cordo для ${system}`);
});
