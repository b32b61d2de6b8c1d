/*
 * Looks for what stays in the page's heap after long use, by comparing the state after one round
 * of work with the state after ten. A round switches chats, takes calls and opens every dialog, so
 * whatever is kept each time shows as growth between the two readings. Two accounts of different
 * size go through this in worlds of their own, at the same time.
 */
import { expect } from 'playwright/test';
import type { Figure } from '../../app/shared/Figure';
import { reactToCall } from '../support/calls';
import { dataInHeapMb } from '../support/heapMb';
import { heldBy } from '../support/leftBehind';
import { PATIENCE_MS, type RunningApp } from '../support/RunningApp';
import { switchTo } from '../support/switchTo';
import { World } from '../support/World';
import { DIALOGS_CHAT, everyDialog, prepareDialogs } from './everyDialog';

const ROUNDS = 10;
/**
 * Times ten rounds this makes 1,000 switches, 20 calls and 50 openings. The names of the figures
 * spell out these totals, so they have to change together with these numbers and ROUNDS.
 */
const OF_EACH_ROUND = { switches: 100, calls: 2, openings: 5 };

async function takeCall({ server }: World, app: RunningApp): Promise<void> {
  const [anna, , vera] = server.accounts;
  const window = app.page.locator('.conference-modal');
  const { confId } = server.knobs.ringAs(vera.id, anna.id);
  await reactToCall(app, 'Answer');
  await window.locator('video').first().waitFor();
  server.knobs.endCall(confId);
  // isVisible answers at once without waiting, hence the poll. The next call must not find this
  // one's window still open.
  await expect.poll(() => window.isVisible(), { timeout: PATIENCE_MS }).toBe(false);
}

async function measureHeap(size: string, world: World): Promise<Figure[]> {
  const { launch, server } = world;
  if (size === 'large') server.knobs.addLargeAccount();
  else server.knobs.addSamples();
  prepareDialogs(server);
  const app = await (await launch({ hasDevices: true })).signIn(server.accounts[0]);
  const openEveryDialog = await everyDialog(app);
  async function spendRound() {
    // Each pass makes two switches, so 100 takes 50 passes. The last one ends in DIALOGS_CHAT,
    // where the calls and dialogs then begin.
    for (let count = 0; count < OF_EACH_ROUND.switches; count += 2) {
      for (const name of [server.accounts[1].name, DIALOGS_CHAT]) await app.page.evaluate(switchTo, name);
    }
    for (let count = 0; count < OF_EACH_ROUND.calls; count++) await takeCall(world, app);
    for (let count = 0; count < OF_EACH_ROUND.openings; count++) await openEveryDialog();
  }
  const session = await app.page.context().newCDPSession(app.page);
  const held = async () => ({ ...(await heldBy(app.page)), dataMb: await dataInHeapMb(session) });
  // The first round also pays for everything that is loaded once, so its reading, and not that of
  // a fresh page, is the base.
  await spendRound();
  const first = await held();
  // Starts at 1 because one round is already spent: nine more make ten.
  for (let round = 1; round < ROUNDS; round++) await spendRound();
  const last = await held();
  const name = (what: string) =>
    `${what} after 1,000 chat switches, 20 calls and 50 openings of each dialog, against a tenth, ${size} account`;
  return [
    // Without a limit: for hundreds of rounds the engine goes on compiling what is hot.
    { name: name('Heap'), value: last.heapMb, unit: 'MB', against: first.heapMb },
    {
      name: name('The same without compiled code'),
      value: last.dataMb,
      unit: 'MB',
      against: first.dataMb,
      limit: 1.1,
    },
    { name: name('Listeners'), value: last.listeners, unit: 'listeners', against: first.listeners },
    { name: name('Nodes'), value: last.nodes, unit: 'nodes', against: first.nodes },
  ];
}

/** Both accounts at once: what stays in a heap is the same under load. */
export default async function measureWholeHeap(): Promise<Figure[]> {
  const measure = (size: string) => World.during((world) => measureHeap(size, world));
  // Promise.all keeps the order of its input, so the sample account's figures come first whichever
  // ends earlier.
  return (await Promise.all(['sample', 'large'].map(measure))).flat();
}
