import { expect, test } from 'vitest';
import { givenOptions } from './givenOptions';

const USUAL = ['--maxWorkers=75%', '--minWorkers=75%', '--no-isolate', '--reporter=default'];

// Each row holds what is typed, what is passed on, and which usual options remain. `--isolate`
// displaces `--no-isolate` because names are compared without `no-`; in the last row both projects
// leave the arguments.
test.each<[string, string[], string[]]>([
  ['reporter figures', ['reporter', 'figures'], USUAL],
  ['--maxWorkers 1 figures', ['--maxWorkers=1', 'figures'], USUAL.slice(1)],
  ['--isolate --reporter=verbose', ['--isolate', '--reporter=verbose'], USUAL.slice(0, 2)],
  ['--project unit --project=page --retry=1', ['--retry=1'], USUAL],
])('"%s" reaches the test runner once, in the place of the usual options', (typed, args, usual) => {
  const given = givenOptions(typed.split(' '));
  expect([given.args, given.without(USUAL)]).toEqual([args, usual]);
});
