import { page } from '@vitest/browser/context';
import { afterEach, expect, test } from 'vitest';
import type { ConferenceMemberModel } from '../../call-engine';
import { loginUserManager } from '../../connection/session';
import { APP_EVENTS, channel } from '../../core/bus';
import { raise } from '../../core/bus/raise.fixture';
import { runServerVersion } from '../../core/helpers/serverVersion.fixture';
import { stageEachTest, visibleLines } from '../../testing';
import { selectMember } from '../participants';
import { openSampleWindow } from '../testing/sampleWindow';

const stage = stageEachTest();
const CAMERA = { audio: true, video: true };

afterEach(() => page.viewport(800, 650));

async function openWindow(width: number, height: number) {
  await page.viewport(width, height);
  loginUserManager.setUser({ _id: 'anna', type: 1 });
  runServerVersion('1.11.0');
  const opened = await openSampleWindow(stage.page, 1, CAMERA);
  stage.onClose(() => opened.view.remove());
  return opened;
}

/** The tools that a click in their middle would miss: covered, cut off or outside the window. */
function unreachableTools(): (string | undefined)[] {
  const tools = [...document.querySelectorAll<HTMLElement>('.conference-tools [data-melbo-title]')];
  const unreachable = tools.filter((tool) => {
    if (!tool.checkVisibility()) return false;
    const { x, y, width, height } = tool.getBoundingClientRect();
    return !tool.contains(document.elementFromPoint(x + width / 2, y + height / 2));
  });
  return unreachable.map((tool) => tool.dataset.melboTitle);
}

test.each([
  [800, 650],
  [1280, 800],
])('at %i x %i the open members panel covers no tool and no tile', async (width, height) => {
  const { view, state } = await openWindow(width, height);
  state.set({ isRecording: true, raisedHands: 3 });
  view.toggleInfoPanel();
  await Promise.all(view.el.getAnimations({ subtree: true }).map(({ finished }) => finished.catch(() => {})));
  expect(unreachableTools()).toEqual([]);
  const panel = view.$('.info-panel-wrapper')[0]?.getBoundingClientRect();
  const tiles = view.$('.conference-participant').toArray();
  await expect.poll(() => tiles.every((tile) => tile.getBoundingClientRect().right <= Number(panel?.left))).toBe(true);
});

test('a double click opens the members panel, and does not close it again', async () => {
  const { state } = await openWindow(1280, 800);
  const strip = page.getByRole('button', { name: 'Meeting participants' });
  await strip.dblClick();
  expect([strip.element().ariaExpanded, state.get('open')]).toEqual(['true', true]);
});

test('a right click on a tile opens its menu where the pointer is, and inside the window', async () => {
  const { view } = await openWindow(800, 650);
  const tiles = view.$('.conference-participant').toArray();
  await expect.poll(() => tiles.at(-1)?.getBoundingClientRect().bottom).toBeGreaterThan(400);
  for (const tile of tiles) {
    const { left, top, right, bottom } = tile.getBoundingClientRect();
    for (const [clientX, clientY] of [
      [left + 2, top + 2],
      [right - 2, top + 2],
      [left + 2, bottom - 2],
      [right - 2, bottom - 2],
    ] as const) {
      tile.dispatchEvent(
        new MouseEvent('contextmenu', { button: 2, clientX, clientY, bubbles: true, cancelable: true }),
      );
      const menu = page.getByRole('menu');
      await expect.element(menu).toBeVisible();
      const box = menu.element().getBoundingClientRect();
      const away = [box.left - clientX, clientX - box.right, box.top - clientY, clientY - box.bottom];
      expect(Math.max(...away), `${clientX}, ${clientY}`).toBeLessThanOrEqual(10);
      expect([box.left >= 0, box.top >= 0, box.right <= 800, box.bottom <= 650]).not.toContain(false);
    }
  }
});

test('the main area shows whose picture is awaited, and of a screen that it is on its way', async () => {
  const { view, people, send, state, holdPictures } = await openWindow(800, 650);
  state.set({ isMosaicVideo: false });
  const [, ben] = people;
  if (!ben) throw new Error('Nobody else is in the call');
  const sight = () => ({
    face: view.$('.js-current-participant .conference-avatar')[0]?.checkVisibility(),
    isScreenComing: view.$('.conference-participant--current').attr('aria-busy') === 'true',
  });
  await expect.poll(sight).toEqual({ face: false, isScreenComing: false });

  const letCome = holdPictures(ben);
  await expect.poll(sight).toEqual({ face: true, isScreenComing: false });
  send(ben, { screen: true });
  await expect.poll(sight).toEqual({ face: false, isScreenComing: true });
  letCome();
  await expect.poll(sight).toEqual({ face: false, isScreenComing: false });
});

test('whoever is chosen for the main area is seen there at once when their picture was flowing in a tile', async () => {
  const { view, state } = await openWindow(800, 650);
  state.set({ isMosaicVideo: false });
  const large = view.$('#video')[0] as HTMLVideoElement;
  const tiles = view.$('.conference-participant').toArray();
  for (const tile of [...tiles, ...tiles]) {
    const small = tile.querySelector('video') as HTMLVideoElement;
    await expect.poll(() => [small.readyState, large.readyState]).toEqual([4, 4]);
    const wasShown = large.mediaStream === small.mediaStream;
    tile.click();
    expect([large.readyState, view.$('.js-current-participant .conference-avatar')[0]?.checkVisibility()]).toEqual([
      wasShown ? 4 : 0,
      false,
    ]);
  }
  await expect.poll(() => view.$('.js-still').length).toBe(0);
});

test('whoever is added to a private call is counted and named before its record knows of it', async () => {
  await page.viewport(800, 650);
  const call = await openSampleWindow(stage.page, 1, CAMERA, { typeUnion: 1, name: 'Ben', usersCount: 2 });
  stage.onClose(() => call.view.remove());
  call.view.onFullScreen();
  const lines = () => visibleLines(call.view.$('.conference-header__info')[0] as HTMLElement).slice(0, -1);
  expect(lines()).toEqual(['Ben']);
  const added = call.join();
  const names = call.people
    .slice(1)
    .concat(added)
    .map(({ name }) => name);
  expect(lines()).toEqual([names.join(', '), expect.stringContaining('/ 3')]);
  await expect.element(page.getByRole('region', { name: `On a call: ${names.join(', ')}` })).toBeVisible();
  call.leave(added);
  expect(lines()).toEqual(['Ben']);
});

test('the menu of a tile brings a camera into the place of a document, and the document back', async () => {
  const { view, state, people } = await openWindow(1280, 800);
  const [, ben] = people;
  raise(channel('socket-channel'), APP_EVENTS.NERLODOCUMENT_SHARING_START, {
    ...{ callId: 'call', userId: 'benjamin', veskoUserId: ben?.id, docSharingId: 'plan' },
    nerloDocument: { id: 7, name: 'Plan', links: [{ id: 'plan', accessType: 0 }] },
  });
  const seen = () => {
    const large = view.$('#video')[0] as HTMLVideoElement;
    if (view.$('iframe')[0]?.checkVisibility()) return 'document';
    return large.checkVisibility() && large.mediaStream === ben?.getMediaStream() ? 'camera' : 'nothing';
  };
  await expect.poll(() => [seen(), state.get('isMosaicVideo')]).toEqual(['document', false]);
  for (const [entry, expected] of [
    ['Switch to the camera', 'camera'],
    ['Switch to document sharing', 'document'],
  ] as const) {
    view.$(`#participant-${ben?.id}`).trigger('contextmenu');
    await page.getByRole('menuitem', { name: 'Switch video' }).hover();
    await page.getByRole('menuitem', { name: entry }).click();
    expect([seen(), state.get('isMosaicVideo')]).toEqual([expected, false]);
  }
});

test('the menu at the large picture goes with whoever it shows', async () => {
  const { state, join, leave, members } = await openWindow(800, 650);
  const guest = join();
  selectMember(members, members.get(guest.getId()) as ConferenceMemberModel);
  state.set({ isFullVideo: true });
  const menu = page.getByRole('menu');
  await page.getByRole('button', { name: 'Participant menu' }).click();
  await expect.element(menu).toBeVisible();
  leave(guest);
  await expect.element(menu).not.toBeInTheDocument();
});
