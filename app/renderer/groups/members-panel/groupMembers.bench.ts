/*
 * Measures how long the members panel takes to open and to filter, with 20 and with 2,000 members.
 * Each round opens a new panel on one shared model, and the medians over the rounds go into the
 * returned figures.
 */
import { type Figure, median } from '../../../shared/Figure';
import { loginUserManager } from '../../connection/session';
import { roomWithMembers } from '../members.fixture';
import { GroupMembersPanelView } from './GroupMembersPanelView';

const FRAME_MS = 1000 / 60;
const ROUNDS = 21;

/** With the layout that the work has caused. */
async function timeMs(work: () => unknown): Promise<number> {
  await new Promise(requestAnimationFrame);
  const start = performance.now();
  work();
  // Reading a rectangle forces the pending layout, so its cost falls inside the measured time.
  document.body.getBoundingClientRect();
  return performance.now() - start;
}

async function timePanel(usersCount: number) {
  const model = roomWithMembers(usersCount);
  const [opening, filtering]: [number[], number[]] = [[], []];
  while (opening.length < ROUNDS) {
    let panel: GroupMembersPanelView | undefined;
    opening.push(
      await timeMs(() => {
        panel = new GroupMembersPanelView({ model });
        panel.$el.css({ width: 340, height: 900 }).appendTo('#page');
        panel.render();
      }),
    );
    // The text occurs in 110 of the 2,000 names: those numbered 19, 190 to 199 and 1900 to 1998.
    filtering.push(await timeMs(() => panel?.handleUsersSearch('league 19')));
    panel?.remove();
  }
  model.release();
  return { openMs: median(opening), filterMs: median(filtering) };
}

export default async function measureMembersPanel(): Promise<Figure[]> {
  loginUserManager.setUser({ _id: 'anna', type: 1 });
  // A warm-up whose result is dropped, so that first-run costs don't burden the smaller room.
  await timePanel(20);
  const [few, many] = [await timePanel(20), await timePanel(2000)];
  return [
    {
      name: 'Opening the panel of 2,000 members, against 20',
      value: many.openMs,
      unit: 'ms',
      against: few.openMs,
      limit: 2,
    },
    { name: 'Filtering 2,000 members, against a frame', value: many.filterMs, unit: 'ms', against: FRAME_MS, limit: 1 },
  ];
}
