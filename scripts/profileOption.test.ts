/*
 * Checks that a profile is taken from either spelling, before or after the link, which stays as
 * the only other argument.
 */
import { basename } from 'node:path';
import { expect, test } from 'vitest';
import { profileOption } from './profileOption';

test.each([
  [['nerlo-cordo://link'], undefined],
  [['--profile', 'ben', 'nerlo-cordo://link'], 'ben'],
  [['nerlo-cordo://link', '--profile=Вера'], 'Вера'],
])('%j names the profile %s and hands the link on', (args, name) => {
  const { appDataFolder, otherArgs } = profileOption(args);
  expect([appDataFolder && basename(appDataFolder), otherArgs]).toEqual([name, ['nerlo-cordo://link']]);
});

// No name, a climbing path and an option: none starts with a letter or digit.
test.each([[[]], [['../..']], [['--hidden']]])('the name %j is refused', (rest) => {
  expect(() => profileOption(['--profile', ...rest])).toThrow('needs a name');
});
