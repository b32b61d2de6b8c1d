/*
 * Checks the lists by what ends up in the page: the parts a `List` shows for a mix of items and
 * flags, the number of lines or copies in a placeholder, and the rows a long virtual list keeps.
 * Results that depend on measuring or scrolling are polled, as they may settle only after a few
 * frames.
 */
import { page } from '@vitest/browser/context';
import { expect, test } from 'vitest';
import { stageEachTest } from '../../../testing';
import { ManyPeople, samplePeople } from '../samples';
import { settle } from '../samples/testing';
import { List, Skeleton, Table } from '.';

const stage = stageEachTest();
/**
 * Queries afresh on each call, so it can be used in a poll.
 */
const all = (selector: string) => [...stage.page.querySelectorAll<HTMLElement>(selector)];

// Each case gives the items, the flags and the class names expected directly under `main`, in
// order. The second shows that loading wins over the empty message, the third that a list without
// items still renders the anchor while its end isn't known, so that a first fetch can start.
test.each([
  [[], { isEndOfList: true }, ['nothing']],
  [[], { isEndOfList: true, isLoading: true }, ['ui-kit-list__initial-loader']],
  [[], {}, ['ui-kit-list', 'ui-kit-list__fetch-anchor']],
  [['a'], { isLoading: true }, ['ui-kit-list', 'ui-kit-list__fetch-anchor', 'ui-kit-list__next-page-loader']],
])('a list of %j with %j shows %j', async (items, state, shown) => {
  await settle(() =>
    stage.render(
      <main>
        <List items={items} renderItem={String} empty={<p className="nothing" />} fetchItemRef={() => {}} {...state} />
      </main>,
    ),
  );
  expect(all('main > *').map((element) => element.className)).toEqual(shown);
});

test('a table placeholder has a line in each of its cells', async () => {
  await settle(() => stage.render(<Table.Skeleton rows={3} columns={4} />));
  expect([all('th > .ui-kit__skeleton-line').length, all('td > .ui-kit__skeleton-line').length]).toEqual([4, 12]);
});

test('a repeating placeholder fills its space and follows its size', async () => {
  stage.render(
    <main style={{ height: 300 }}>
      <Skeleton.RepeateContainer>
        <p style={{ height: 70 }} />
      </Skeleton.RepeateContainer>
    </main>,
  );
  // Leaves out the sample row that is there for measuring. The 300 px take ceil(300 / 70) = 5
  // copies, and at height 0 one remains.
  const copies = () => all(':not(.ui-kit_skeleton-measure) > p').length;
  await expect.poll(copies).toBe(5);
  all('main')[0]?.style.setProperty('height', '0');
  await expect.poll(copies).toBe(1);
});

test('10,000 rows of mixed height keep under 60 in the page and cover the view wherever it rests', async () => {
  await settle(() => stage.render(<ManyPeople people={samplePeople(10_000)} />));
  const list = page.getByRole('list', { name: 'People' }).element();
  const view = list.getBoundingClientRect();
  // Finds the row drawn at this height of the window, 100 px from the left edge, or nothing where
  // there is a gap.
  const rowAt = (y: number) => document.elementFromPoint(100, y)?.closest<HTMLElement>('[data-index]');
  // Probes just inside the top, in the middle and just inside the bottom.
  const isCovered = () => [view.top + 1, view.top + view.height / 2, view.bottom - 2].every(rowAt);

  // Far jumps are mixed with the short step back from 0.5 to 0.499.
  for (const share of [0, 0.5, 0.499, 0.9, 0.1]) {
    list.scrollTop = list.scrollHeight * share;
    await expect.poll(isCovered).toBe(true);
    expect(all('[data-index]').length).toBeLessThan(60);
  }
  await expect
    .poll(() => {
      // Heights are estimates until rows are measured, so the end can move as the last rows
      // appear. Each try reads the bottom row and then scrolls to the current end again, until the
      // row with index 9999 is there.
      const lastSeen = rowAt(view.bottom - 2)?.dataset.index;
      list.scrollTop = list.scrollHeight;
      return lastSeen;
    })
    .toBe('9999');
});
