import { type Figure, median } from '../../shared/Figure';
import { loginUserManager } from '../connection/session';
import { channel } from '../core/bus';
import { MESSAGE_RENDER_DIRECTION } from '../core/consts';
import { runServerVersion } from '../core/helpers/serverVersion.fixture';
import { CallHistoryChatModel } from '../records/calls';
import { onSocket } from '../records/chats/chats.fixture';
import { recordCalls } from '../testing/recordCalls';
import { CallHistoryView } from './history/CallHistoryView';
import { callIn, manyCalls, showCalls } from './testing/sampleCalls';

const FRAME_MS = 16.7;
const [ROWS, PAGE, EVENTS] = [500, 20, 400];
const CALLS_A_PAGE = 30;

const place = () => document.getElementById('page') as HTMLElement;
const nextFrame = () => new Promise(requestAnimationFrame);
/** The list draws its spare rows two frames after the first ones. Whatever is timed next would pay for their layout. */
const spareRowsPainted = async () => {
  for (let frame = 0; frame < 3; frame++) await nextFrame();
};
const within = (name: string, value: number, against: number, unit = 'ms'): Figure => ({
  name,
  value,
  unit,
  against,
  limit: 1,
});

/** With the layout that it causes. */
function elapsedMs(work: () => unknown): number {
  const start = performance.now();
  work();
  place().getBoundingClientRect();
  return performance.now() - start;
}

async function timeTab(): Promise<Figure[]> {
  const [first, early, late, all]: number[][] = [[], [], [], []];
  for (let round = 0; round < 7; round++) {
    const list = showCalls(place(), [], '1000px');
    const pageMs = (number: number) => elapsedMs(() => list.addPage(manyCalls(PAGE, (number - 1) * PAGE)));
    await nextFrame();
    first?.push(pageMs(1));
    for (let number = 2; number <= 25; number++) {
      const times = number <= 4 ? early : number >= 23 ? late : undefined;
      // A page that follows another at once costs half.
      if (times) await spareRowsPainted();
      const ms = pageMs(number);
      times?.push(ms);
    }
    const box = list.view.$('.js-select-all label');
    all?.push(elapsedMs(() => box.trigger('click')));
    list.remove();
  }
  return [
    within('The tab, from its first answer', median(first ?? []), 2 * FRAME_MS),
    within('Pages 23 to 25 of the tab, against pages 2 to 4', median(late ?? []), 1.5 * median(early ?? [])),
    within('"All calls" on 500 rows', median(all ?? []), 3 * FRAME_MS),
  ];
}

async function timeEvents(): Promise<Figure[]> {
  const list = showCalls(place(), manyCalls(ROWS), '1000px');
  const calls = recordCalls({ onClose() {} });
  await calls.join('3-0');
  await nextFrame();

  let touched = 0;
  const observer = new MutationObserver((changes) => {
    touched = new Set(changes.map(({ target }) => (target as HTMLElement).closest?.('li') ?? target.parentElement))
      .size;
  });
  observer.observe(list.scroller, { subtree: true, childList: true, characterData: true, attributes: true });
  const presence = (count: number) =>
    onSocket('ONLINE_STATUS', { userId: String(1 + ((count * 137) % (ROWS - 1))), status: count % 2, lastSeen: count });
  const tick = (count: number) => channel('conference-channel').trigger('3-0:conference:duration', count * 1000);
  const figures: Figure[] = [];
  for (const [name, raise] of Object.entries({ 'presence event': presence, 'duration tick': tick })) {
    const ms = elapsedMs(() => Array.from({ length: EVENTS }, (_none, count) => raise(count))) / EVENTS;
    figures.push(within(`A ${name} with 500 rows`, ms, 1));
  }
  await nextFrame();
  tick(7000);
  await nextFrame();
  figures.push(within('Rows that a duration tick touches', touched, 1, 'rows'));
  observer.disconnect();
  list.remove();
  return figures;
}

async function timeHistory(): Promise<Figure[]> {
  const [first, second, late]: number[][] = [[], [], []];
  for (let round = 0; round < 7; round++) {
    const model = new CallHistoryChatModel(callIn('team'));
    const view = new CallHistoryView({ model });
    const box = place().appendChild(document.createElement('div'));
    box.style.height = '900px';
    box.append(view.render().el);
    const pageMs = (number: number) => {
      const calls = Array.from({ length: CALLS_A_PAGE }, (_none, index) => {
        const created = 1_700_000_000_000 - ((number - 1) * CALLS_A_PAGE + index) * 3 * 3_600_000;
        return {
          _id: `${number}-${index}`,
          created,
          ended: created + 60_000,
          typeMedia: 1,
          userInitiate: 'ben',
          users: [],
        };
      });
      const direction = MESSAGE_RENDER_DIRECTION.PREPEND;
      return elapsedMs(() => view.collection.add(calls, { direction } as object));
    };
    await nextFrame();
    first?.push(pageMs(1));
    await nextFrame();
    second?.push(pageMs(2));
    for (let number = 3; number < 25; number++) pageMs(number);
    await nextFrame();
    late?.push(pageMs(25));
    view.remove();
    box.remove();
    model.release();
  }
  return [
    within("A chat's history, from its first answer", median(first ?? []), 2 * FRAME_MS),
    within("Page 25 of a chat's history, against page 2", median(late ?? []), 1.5 * median(second ?? [])),
  ];
}

export default async function measureCalls(): Promise<Figure[]> {
  loginUserManager.setUser({ _id: 'anna', name: 'Anna', type: 1 });
  runServerVersion('1.11.0');
  return [...(await timeTab()), ...(await timeEvents()), ...(await timeHistory())];
}
