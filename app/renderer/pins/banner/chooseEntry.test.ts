import { expect, test } from 'vitest';
import { chooseEntry } from './chooseEntry';

const entries = ['c', 'b', 'a'].map((_id) => ({ _id }));
const after = (messageId: string, isRecursive = false) => ({ messageId, showNext: true, isRecursive });

test.each([
  ['stays without a target', null, false, 'b', false],
  ['starts over after the oldest', after('a', true), false, 'c', false],
  ['does not start over by scrolling', after('a'), false, 'b', false],
  ['waits for the next page before it starts over', after('a', true), true, 'b', true],
  ['looks for a target on later pages', after('z'), true, 'b', true],
  ['gives up on a target that is no pin any more', after('z', true), false, 'b', false],
])('the bar %s', (_title, target, hasMore, _id, needsMore) => {
  expect(chooseEntry({ entries, hasMore, target, shownId: 'b' })).toEqual({ entry: { _id }, needsMore });
});
