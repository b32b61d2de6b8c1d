/*
 * Times the kit in a real page and returns figures, each a value set against a yardstick. A
 * virtual list of 10,000 people is compared with the same people rendered in full, while a jump in
 * that list and the opening of a menu and a modal are held against the length of one frame.
 * Repeated timings go through `medianOf`, so one slow round doesn't decide the result.
 */
import type { ReactNode } from 'react';
import { flushSync } from 'react-dom';
import { createRoot } from 'react-dom/client';
import { type Figure, median } from '../../../shared/Figure';
import { closeMenu, openMenu } from './context-menu';
import { MODAL_TYPE, ModalsStore } from './modals';
import { ManyPeople, PersonRow, samplePeople } from './samples';

const people = samplePeople(10_000);
/**
 * Resolves with the frame's timestamp, so the difference between two in a row is the length of a
 * frame.
 */
const nextFrame = () => new Promise<number>(requestAnimationFrame);

/** Script and layout, until the page could be painted. */
function timed(work: () => void): number {
  const start = performance.now();
  // `flushSync` makes React finish the update inside the measured span, and reading a box
  // afterwards forces the layout. Without them that work could fall after the clock is read.
  flushSync(work);
  document.body.getBoundingClientRect();
  return performance.now() - start;
}

async function medianOf(rounds: number, sample: (round: number) => number | Promise<number>): Promise<number> {
  const samples: number[] = [];
  for (let round = 0; round < rounds; round++) {
    // Rounds run one after another, each starting from a new frame, so that samples don't pile up
    // in the same one.
    await nextFrame();
    samples.push(await sample(round));
  }
  return median(samples);
}

async function measureList(list: ReactNode, rowSelector: string) {
  const place = document.getElementById('page')?.appendChild(document.createElement('div')) as HTMLElement;
  place.style.height = '100%';
  const root = createRoot(place);
  const showMs = timed(() => root.render(list));
  const scroller = place.firstElementChild as HTMLElement;
  let mostRows = 0;
  const jumpMs = await medianOf(30, (round) => {
    // Rows are counted before the jump, so round 0 counts the list as first shown.
    mostRows = Math.max(mostRows, place.querySelectorAll(rowSelector).length);
    return timed(() => {
      // Round 0 goes to 15,000 px and round 29 to 450,000 px. The scroll event is sent by hand
      // because the browser's own comes later, outside the measured time.
      scroller.scrollTop = (round + 1) * 15_000;
      scroller.dispatchEvent(new Event('scroll'));
    });
  });
  root.unmount();
  place.remove();
  return { showMs, jumpMs, mostRows };
}

async function measureOpening(open: () => void, close: () => void): Promise<number> {
  return medianOf(30, () => {
    const openMs = timed(open);
    // Closing is flushed so that the next round starts from a closed state, but its time is not
    // counted.
    flushSync(close);
    return openMs;
  });
}

export default async (): Promise<Figure[]> => {
  // Operands are evaluated left to right, so this is the second timestamp minus the first.
  const frameMs = await medianOf(20, async () => -(await nextFrame()) + (await nextFrame()));
  const { openModal, closeModal } = ModalsStore.getState();
  const items = people.slice(0, 12).map(({ id, name }) => ({ id, label: name }));
  const menuMs = await measureOpening(() => openMenu({ x: 700, y: 600, items }), closeMenu);
  const modalMs = await measureOpening(
    () => void openModal(MODAL_TYPE.CONFIRMATION).catch(() => {}),
    () => closeModal(MODAL_TYPE.CONFIRMATION),
  );
  const virtual = await measureList(<ManyPeople people={people} />, '[data-index]');
  const plain = await measureList(
    <div style={{ height: '100%', overflow: 'auto' }}>
      {people.map((person) => (
        <PersonRow key={person.id} {...person} />
      ))}
    </div>,
    '.ui-kit-list-content',
  );
  return [
    {
      name: 'Show 10,000 rows, against all of them in the page',
      value: virtual.showMs,
      unit: 'ms',
      against: plain.showMs,
    },
    { name: 'Most rows in the page, against all', value: virtual.mostRows, unit: 'rows', against: plain.mostRows },
    { name: 'Jump to unseen rows, against one frame', value: virtual.jumpMs, unit: 'ms', against: frameMs },
    { name: 'Open a component menu, against one frame', value: menuMs, unit: 'ms', against: frameMs },
    { name: 'Open a component modal, against one frame', value: modalMs, unit: 'ms', against: frameMs },
  ];
};
