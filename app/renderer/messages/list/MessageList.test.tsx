/*
 * Drives the message list in a real page and measures where its rows stand. Most tests open it
 * through show, wait until the newest row rests 25 pixels above the lower edge, then scroll or
 * change the properties and measure again. Messages are told apart by their minute, from which
 * both the id and the text follow. Positions are read from the layout, so the number of frames
 * waited for is part of what a test states.
 */
import { useState } from 'react';
import { flushSync } from 'react-dom';
import _ from 'underscore';
import { expect, test, vi } from 'vitest';
import { createStoreModule } from '../../../shared/stores';
import { type LocalMessage, transformMessageToLocalTypes } from '../../records/messages';
import { idAt, messageAt, withFile } from '../../records/messages/messages.fixture';
import { stageEachTest } from '../../testing';
import { SampleList, type SampleListProps } from './list.fixture';

const stage = stageEachTest();
const DAY_MINUTES = 24 * 60;
const scroller = () => document.getElementById('message-list') as HTMLElement;
const rowOf = (minute: number) => document.getElementById(idAt(minute));
const topEdge = (row: Element) => row.getBoundingClientRect().top;
const topOf = (minute: number) => rowOf(minute)?.getBoundingClientRect().top;
/**
 * A row that is not in the page counts as ending at 0, which gives the scroller's own lower edge
 * instead of a gap, so a poll for 25 goes on until the row is there.
 */
const gapBelow = (minute: number) =>
  Math.round(scroller().getBoundingClientRect().bottom - (rowOf(minute)?.getBoundingClientRect().bottom ?? 0));
const goDown = () => scroller().parentElement?.querySelector<HTMLElement>(':scope > button');

/**
 * The end is exclusive. Texts have one to three lines, so that heights differ: minute 3 gets one,
 * 4 gets two, 5 gets three. Without Math.abs a negative minute could give repeat a negative count,
 * which throws.
 */
const between = (from: number, to: number, step = 1): LocalMessage[] =>
  _.range(from, to, step).map((minute) =>
    transformMessageToLocalTypes(
      messageAt(minute, { message: `At ${minute}${'\nmore'.repeat(Math.abs(minute) % 3)}` }),
    ),
  );

async function frames(count: number): Promise<void> {
  for (let left = count; left > 0; left--) await new Promise(requestAnimationFrame);
}

/**
 * The store is called as a hook while drawing, so a change of its state draws the list again.
 */
const Screen = ({ useProps }: { useProps(): SampleListProps }) => <SampleList {...useProps()} />;

/** What it is handed shows with the next drawing, whoever brings that about. */
function RedrawnSoon({ first, hand }: { first: LocalMessage[]; hand: { redraw(messages: LocalMessage[]): void } }) {
  const [messages, setMessages] = useState(first);
  // Replaces the caller's empty function with the state's own setter. No flushSync is involved, so
  // React picks the moment of the drawing.
  hand.redraw = setMessages;
  return <SampleList messages={messages} />;
}

/** Gives the way to change the list's properties. */
async function show(first: SampleListProps) {
  const store = createStoreModule(() => first, { name: 'SampleList' });
  stage.page.style.display = 'block';
  stage.render(<Screen useProps={store} />);
  await expect.poll(scroller).toBeTruthy();
  // With flushSync the page already holds the change on return, and a test can measure before the
  // next frame.
  return (changes: Partial<SampleListProps>) => flushSync(() => store.setState(changes));
}

test('opens at the newest of 500 with few rows in the page, and the button leads back there', async () => {
  // 500 rows an hour apart span almost 21 days, so the middle of the list lies some ten days after
  // its start.
  const messages = between(0, 500 * 60, 60);
  await show({ messages });
  await expect.poll(() => gapBelow(499 * 60)).toBe(25);
  expect(goDown()).toBeNull();
  const frame = scroller().parentElement as HTMLElement;
  frame.style.height = `${frame.clientHeight / 2}px`;
  await expect.poll(() => gapBelow(499 * 60), { message: 'in a window drawn smaller' }).toBe(25);

  scroller().scrollTop = scroller().scrollHeight / 2;
  // Each poll scrolls a little further before it reads, as the date comes only with scrolling.
  const scrollAndReadDate = () => {
    scroller().scrollBy(0, -15);
    return scroller().parentElement?.querySelector(':scope > [aria-hidden]')?.textContent;
  };
  await expect.poll(scrollAndReadDate, { interval: 20 }).toMatch(/^(1[6-9]|2\d) Mar/);
  expect(scroller().querySelectorAll('[data-index]').length).toBeLessThan(60);

  goDown()?.click();
  await expect.poll(() => gapBelow(499 * 60)).toBe(25);
  await expect.poll(goDown).toBeNull();
});

test('a row that comes into the page moves none that is being read, not for a single frame', async () => {
  await show({ messages: between(0, 300) });
  await expect.poll(() => gapBelow(299)).toBe(25);
  // The list still makes sure of its end.
  await frames(10);
  const moves = [];
  for (let turn = 0; turn < 40; turn++) {
    const { top } = scroller().getBoundingClientRect();
    // The first article whose top is not above the view. The element itself is kept, so the same
    // row is measured before and after the scroll.
    const read = [...document.querySelectorAll('#message-list article')].find((row) => topEdge(row) >= top) as Element;
    const before = topEdge(read);
    scroller().scrollBy(0, -100);
    await frames(1);
    // A timer set during the frame lets its layout and size observers have their turn before the
    // row is measured.
    await new Promise((painted) => setTimeout(painted));
    moves.push(Math.round(topEdge(read) - before));
  }
  // Scrolling up by 100 moves the row down by 100. A single turn of the forty with another result
  // would add a second value to the set.
  expect([...new Set(moves)]).toEqual([100]);
});

test.each([
  ['lower', 'Short'],
  ['higher', 'Long\n'.repeat(20)],
])(
  'a new row at the end, %s than guessed, is followed without the date and the scroll bar, which come for a scroll',
  async (_height, message) => {
    const messages = between(0, 60);
    const change = await show({ messages });
    // The class name comes from a CSS module, so it is matched by a part of it. At rest there is
    // no date element, hence undefined, and the scroll bar is hidden, hence true.
    const signs = () => [
      scroller().parentElement?.querySelector(':scope > [aria-hidden]')?.textContent,
      scroller().matches('[class*="hideScroll"]'),
    ];
    const atRest = [undefined, true];
    await expect.poll(() => gapBelow(59)).toBe(25);
    // The opening itself may bring them.
    await frames(40);
    await expect.poll(signs, { timeout: 3000 }).toEqual(atRest);
    change({ messages: [...messages, transformMessageToLocalTypes(messageAt(60, { message }))] });
    // Measured before any frame has passed: the new row has to stand at the end already when it is
    // first painted.
    expect(gapBelow(60)).toBe(25);
    for (let frame = 0; frame < 20; frame++) {
      await frames(1);
      expect([gapBelow(60), ...signs()]).toEqual([25, ...atRest]);
    }
  },
);

test('a page that comes is not built at once, but row by row until twenty stand above the view', async () => {
  const change = await show({ messages: between(0, 60) });
  await expect.poll(() => gapBelow(59)).toBe(25);
  scroller().scrollTop = 100;
  const rows = () => [...scroller().querySelectorAll('[data-index]')];
  const countAbove = () => rows().filter((row) => row.getBoundingClientRect().bottom <= topEdge(scroller())).length;
  await expect.poll(() => rowOf(0)).toBeTruthy();
  await frames(20);
  // Holds elements and not ids, so a row that is built anew counts as new as well.
  const before = new Set(rows());

  change({ messages: between(-60, 60) });
  // Sixty rows have come, but fewer than ten may be built in the drawing that brings them.
  expect(rows().filter((row) => !before.has(row)).length).toBeLessThan(10);
  await expect.poll(countAbove).toBe(20);
});

test('two rows that grow in one frame move nothing below them, though the list hears of one only', async () => {
  const messages = between(0, 60);
  // Does nothing until RedrawnSoon puts its setter here at the first drawing.
  const hand = { redraw: (_messages: LocalMessage[]) => {} };
  stage.page.style.display = 'block';
  stage.render(<RedrawnSoon first={messages} hand={hand} />);
  await expect.poll(() => scroller() && gapBelow(59)).toBe(25);
  scroller().scrollBy(0, -900);
  await frames(20);

  const read = [...document.querySelectorAll('#message-list article')].find((row) => topEdge(row) > 400) as Element;
  // The messages start at minute 0 without gaps, so an index in the array is also the minute.
  const minute = messages.findIndex(({ _id }) => _id === read.id);
  const before = topEdge(read);
  const longer = transformMessageToLocalTypes(messageAt(minute - 5, { message: 'more\n'.repeat(6) }));
  const painted = await new Promise<number>((resolve) => {
    // An observer reports once soon after it starts, with the place the row has after this frame's
    // layout. That is where the user sees it, while a reading in the callback itself would come
    // too early.
    const painting = new IntersectionObserver(([entry]) => resolve(entry?.boundingClientRect.top ?? 0));
    requestAnimationFrame(() => {
      (rowOf(minute - 6) as HTMLElement).style.marginBottom = '50px';
      // Drawn when the list answers to the other one.
      hand.redraw(messages.with(minute - 5, longer));
      painting.observe(read);
    });
  });
  expect(rowOf(minute - 5)?.textContent).toContain('more');
  // A precision of -0.5 allows a difference below 10 to the power of 0.5, halved, which is about
  // 1.6 pixels.
  expect(painted).toBeCloseTo(before, -0.5);
});

test('a page that comes while the wheel turns takes nothing from its way', async () => {
  const change = await show({ messages: between(0, 60) });
  await expect.poll(() => gapBelow(59)).toBe(25);
  scroller().scrollBy(0, -500);
  await frames(3);
  const before = topOf(45) as number;
  scroller().scrollBy(0, -100);
  // Comes right after the scroll, before a frame has passed. The row must still end up the full
  // 100 lower, so the new rows may not swallow the scroll.
  change({ messages: between(-20, 60) });
  await frames(3);
  expect(topOf(45)).toBeCloseTo(before + 100, -0.5);
});

test('a page that comes while the wheel still turns against the top moves nothing', async () => {
  const change = await show({ messages: between(0, 20) });
  await expect.poll(() => gapBelow(19)).toBe(25);
  scroller().scrollTop = 0;
  await frames(3);
  const before = topOf(1) as number;
  // As an answer comes: between two frames, so that the list hears of its new offset before it hears of new sizes.
  await new Promise((resolve) => setTimeout(resolve));
  change({ messages: between(-20, 20) });
  await frames(6);
  expect(topOf(1)).toBeCloseTo(before, -0.5);
});

test.each([
  ['the same day', -20],
  ['the day before', -DAY_MINUTES],
])('the top asks for older rows once; those of %s move nothing, nor does a newer one', async (_name, from) => {
  // The change is put off to a microtask because React cannot flush while it is still in the
  // middle of its own work, from which this callback may be called.
  const onLoadMoreTop = vi.fn(() => queueMicrotask(() => change({ isFetchingPrev: true })));
  const change = await show({ messages: between(0, 20), onLoadMoreTop });
  await expect.poll(() => gapBelow(19)).toBe(25);

  scroller().scrollTop = 0;
  await expect.poll(() => onLoadMoreTop).toHaveBeenCalled();
  await frames(3);
  const before = topOf(1) as number;
  // With -20 the older rows join on to minute 0. With a whole day they end at minute -1421 and
  // leave a gap.
  const messages = [...between(from, from + 20), ...between(0, 20)];
  change({ messages, isFetchingPrev: false });
  await frames(6);
  expect(topOf(1)).toBeCloseTo(before, -0.5);

  change({ messages: [...messages, ...between(20, 21)] });
  await frames(6);
  expect(topOf(1)).toBeCloseTo(before, -0.5);
  // Neither the end of the fetching nor the newer row may ask a second time.
  expect(onLoadMoreTop).toHaveBeenCalledOnce();
});

test('a page that brings little while the user scrolls to the top is followed by the next', async () => {
  const onLoadMoreTop = vi.fn(() => queueMicrotask(() => change({ isFetchingPrev: true })));
  const change = await show({ messages: between(0, 20), onLoadMoreTop });
  await expect.poll(() => gapBelow(19)).toBe(25);
  scroller().scrollTop = 0;
  await expect.poll(() => onLoadMoreTop).toHaveBeenCalledOnce();
  await frames(20);

  // A single older row, at minute -1, leaves the view close to the top.
  change({ messages: between(-1, 20), isFetchingPrev: false });
  // In the same frame as the list's own step back to what is being read.
  scroller().scrollTop = 0;
  await expect.poll(() => onLoadMoreTop).toHaveBeenCalledTimes(2);
});

test('a short list stands at the bottom, asks for more unscrolled, and follows what is added', async () => {
  const onLoadMoreTop = vi.fn();
  const change = await show({ messages: between(0, 2), onLoadMoreTop });
  await expect.poll(() => gapBelow(1)).toBe(25);
  // Two rows do not fill the view, so no scroll could ever bring this request about.
  await expect.poll(() => onLoadMoreTop).toHaveBeenCalledOnce();

  change({ messages: between(-20, 2) });
  await frames(6);
  expect(gapBelow(1)).toBe(25);
  change({ messages: between(-20, 4) });
  await expect.poll(() => gapBelow(3)).toBe(25);
});

test("a bubble is round on its author's side only where a run begins", async () => {
  await show({ messages: between(0, 3) });
  await expect.poll(() => rowOf(2)).toBeTruthy();
  const corners = [0, 1, 2].map((minute) => getComputedStyle(rowOf(minute) as Element).borderTopLeftRadius);
  // The three messages make one run. The first corner only has to differ from 4px, so its exact
  // radius stays free to change.
  expect(corners).toEqual([expect.not.stringMatching('^4px$'), '4px', '4px']);
});

test('who is at the end when a row comes is never offered the way there', async () => {
  const change = await show({ messages: between(0, 60) });
  await expect.poll(() => gapBelow(59)).toBe(25);
  await frames(10);
  const drawings = new MutationObserver(() => {});
  drawings.observe(scroller().parentElement as HTMLElement, { childList: true });
  change({ messages: between(0, 61) });
  // takeRecords gives what has been noted so far without waiting for the callback. Even a button
  // that was added and taken away within the change would be among the records, which a look at
  // the page afterwards would miss.
  expect(drawings.takeRecords().flatMap(({ addedNodes }) => [...addedNodes])).toEqual([]);
  await expect.poll(() => gapBelow(60)).toBe(25);
});

test('a slow first page shows the skeleton alone, and then its newest row', async () => {
  const change = await show({ messages: [], isLoading: true });
  await expect.poll(() => scroller().querySelector('.ui-kit__skeleton-circle')).toBeTruthy();
  change({ messages: between(0, 40), isLoading: false });
  // The drawing that brings the messages does not show the newest row yet.
  expect(rowOf(39)).toBeNull();
  await expect.poll(() => gapBelow(39)).toBe(25);
  expect(scroller().querySelector('.ui-kit__skeleton-circle')).toBeNull();
});

test('a picture keeps its shape in a chat that is narrower than it', async () => {
  const photo = withFile('image/png', { thumb: { name: 'a', frame: { width: 360, height: 240 } } });
  await show({ messages: [transformMessageToLocalTypes(messageAt(0, photo))] });
  const sizeIn = (width: number) => {
    stage.page.style.width = `${width}px`;
    // Until the picture is there, both sizes are 0 and their ratio is NaN, so the poll goes on.
    // Reading them after the new width is set forces a layout, and no frame has to pass.
    const { clientWidth = 0, clientHeight = 0 } = rowOf(0)?.querySelector('[aria-busy]') ?? {};
    return [clientWidth, Math.round((clientWidth / clientHeight) * 100)];
  };
  await expect.poll(() => sizeIn(700)).toEqual([360, 150]);
  // 360 by 240 is a ratio of 1.5, written as 150, and it has to hold at the smaller width too.
  expect(sizeIn(300)).toEqual([expect.any(Number), 150]);
  expect(sizeIn(300)[0]).toBeLessThan(300);
});
