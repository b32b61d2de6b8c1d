import { page, userEvent } from '@vitest/browser/context';
import Backbone from 'backbone';
import { beforeEach, expect, test, vi } from 'vitest';
import { ConferenceStateModel } from '../call-engine';
import { obeyWishes } from '../call-engine/testing/obeyWishes';
import { APP_EVENTS, eventBus } from '../core/bus';
import { conferenceOf } from '../records/chats';
import { onBus } from '../records/chats/chats.fixture';
import { recordCalls, stageEachTest } from '../testing';
import { ConferenceFinishView, ConferencePanelView } from '.';
import { callIn, showCalls } from './testing/sampleCalls';

const stage = stageEachTest();
let calls: ReturnType<typeof recordCalls>;
beforeEach(() => {
  calls = recordCalls(stage);
});

const button = () => page.getByRole('button', { name: 'Hang up' });
const entries = () => [...document.querySelectorAll('[role="menuitem"]')].map((entry) => entry.textContent?.trim());
const MENU = ['Leave the call', 'End the call with all participants'];

function showButton(typeUnion: number, userStatus: number): Backbone.Model {
  const conference = new Backbone.Model({ typeUnion, userStatus });
  stage.show(new ConferenceFinishView({ conference, roomID: '3-team' }));
  return conference;
}

test.each([
  ['an administrator of a private call', 1, 3, [], ['leave 3-team']],
  ['a member of a group', 3, 4, [], ['leave 3-team']],
  ['an administrator of a group', 3, 2, MENU, []],
  ['an administrator of a phone call', 0, 2, MENU, []],
])('a click of %s leaves, or asks for whom the call ends', async (_who, kind, role, menu, ended) => {
  await calls.join('3-team');
  showButton(kind, role);
  await button().click();
  expect([entries(), calls.ended]).toEqual([menu, ended]);
});

test('where no menu would be seen, an administrator leaves at once, and the system shows what a tool does', async () => {
  const conference = (await calls.join('3-team')).set({ typeUnion: 3, userStatus: 2 });
  const model = obeyWishes(new ConferenceStateModel({ isScreenShared: true }));
  stage.show(new ConferencePanelView({ model, conference, hasNoMenu: true }));
  await expect.element(page.getByTitle('Stop screen sharing')).toBeVisible();
  await page.getByTitle('Turn on microphone').click();
  await expect.element(page.getByTitle('Turn off microphone')).toBeVisible();
  await button().click();
  expect([entries(), calls.ended]).toEqual([[], ['leave 3-team']]);
});

test('whoever becomes an administrator can end the call for everybody, by keyboard alone', async () => {
  await calls.join('3-team');
  const conference = showButton(3, 0);
  conference.set({ userStatus: 2 });
  await userEvent.tab();
  await userEvent.keyboard(' ');
  await expect.element(page.getByRole('menuitem', { name: 'Leave the call' })).toBeVisible();
  await userEvent.keyboard('{ArrowDown}{ArrowDown}{Enter}');
  expect([calls.ended, entries()]).toEqual([['end for all 3-team'], []]);
  await expect.element(button()).toHaveFocus();
});

test('a group call that others have taken can be joined from its row while it still rings here', async () => {
  calls.ring('3-team');
  onBus('CONFERENCE_ANSWER_PARTICIPANT', { confId: String(conferenceOf('3-team')?.id) });
  const list = showCalls(document.body, [callIn('team')]);
  stage.onClose(list.remove);
  await page.getByRole('button', { name: 'Join the call' }).click();
  expect(calls.asked).toMatchObject([{ roomID: '3-team' }]);
});

test('the compact panel follows the devices and the right to speak, and ends the call', async () => {
  const conference = (await calls.join('3-team')).set({ callType: 'conference' });
  const model = obeyWishes(new ConferenceStateModel({ speaker: true, fullScreen: true }));
  const { el } = stage.show(new ConferencePanelView({ model, conference }));
  const tools = () =>
    [...el.querySelectorAll('[role="button"], button')].map((tool) => tool.ariaLabel ?? tool.textContent?.trim());
  expect(tools()).toEqual(['Turn off speakers', 'Hang up']);
  conference.set({ active: false });
  expect(tools(), 'before anybody has answered').toEqual(['Hang up']);
  conference.set({ active: true });

  conference.set({ isTempSpeaker: true });
  await page.getByRole('button', { name: 'Turn on microphone' }).click();
  await expect.poll(tools).toEqual(['Turn on camera', 'Turn off microphone', 'Turn off speakers', 'Hang up']);
  expect(el.querySelector('.micro-off-button-mini')?.checkVisibility()).toBe(false);

  const sharing = vi.fn();
  eventBus.on(APP_EVENTS.CALL_TOOLS_SCREEN_SHARE, sharing);
  model.set({ isScreenShared: true });
  await page.getByRole('button', { name: 'Stop screen sharing' }).click();
  expect(sharing.mock.calls).toEqual([[false]]);
  model.set({ isScreenShared: false });
  expect(tools()).toHaveLength(4);
  conference.set({ roomID: '3-larger-team' });
  await button().click();
  expect(calls.ended).toEqual(['leave 3-larger-team']);
});
