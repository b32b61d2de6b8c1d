import { page, userEvent } from '@vitest/browser/context';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { callManager } from '../../call-engine';
import { callStageEachTest } from '../../call-engine/testing/callStage';
import { PATIENTLY } from '../../call-engine/testing/sights';
import { keepKeyboard } from '../../components/focus';
import { BasePopupView } from '../../components/popup';
import { View } from '../../components/view';
import { appStateManager } from '../../core/app-state';
import { attention } from '../../core/attention';
import { APP_EVENTS, channel, eventBus } from '../../core/bus';
import { raise } from '../../core/bus/raise.fixture';
import { CHAT_TYPES } from '../../core/consts';
import { router } from '../../core/navigation';
import { loadConferenceView } from '..';
import { selectMember } from '../participants';

const stage = callStageEachTest({ loadConferenceView });
const PLACES = { 'conference-modal-mode': 'docked', 'conference-small-mode': 'small', 'conference-full-mode': 'full' };

const place = () =>
  PLACES[document.querySelector('.conference-modal')?.parentElement?.id as keyof typeof PLACES] ?? 'nowhere';

@View({ className: 'popup-layout', template: () => '<div class="popup"><input></div>' })
class WidePopup extends BasePopupView {}

beforeEach(() => {
  for (const id of Object.keys(PLACES)) stage.page.append(Object.assign(document.createElement('div'), { id }));
  stage.page.append(Object.assign(document.createElement('main'), { className: 'chat-content' }));
});

test('a docked call gives its place to a dialog that needs it, and comes back after the last one', async () => {
  appStateManager.state.get('infoPanel').set({ closed: false });
  await stage.joinGroupCall(1);
  channel('app-channel').trigger(APP_EVENTS.CALL_CHAT_OPENED);
  expect(place()).toBe('docked');
  const dialogs = [new WidePopup().open(), new WidePopup().open()];
  for (const dialog of dialogs) dialog.$('.popup').css({ width: 3000, height: 3000 });
  await expect.poll(place, PATIENTLY).toBe('small');
  dialogs[0]?.remove();
  await new Promise(requestAnimationFrame);
  expect(place()).toBe('small');
  dialogs[1]?.remove();
  await expect.poll(place, PATIENTLY).toBe('docked');
});

test('a call on the full page makes way for the chat that the user asks for', async () => {
  await stage.joinGroupCall(1);
  expect([place(), attention.isPageInSight]).toEqual(['full', false]);
  // A call that moves to another group takes its chat along, unasked.
  attention.keepCovered(() => attention.uncover());
  expect(place()).toBe('full');
  attention.uncover();
  expect([place(), attention.isPageInSight]).toEqual(['small', true]);
});

test('an Escape right behind the end of a call is spent only where the call lay over the chats', async () => {
  onTestFinished(keepKeyboard());
  const hear = vi.fn();
  document.addEventListener('keydown', hear);
  onTestFinished(() => document.removeEventListener('keydown', hear));
  const ben = stage.idOf('benjamin');
  const search = stage.page.appendChild(document.createElement('input'));
  for (const [placement, move, heard] of [
    ['full', APP_EVENTS.APP_EXPAND_CALL_VIEW, 1],
    ['small', APP_EVENTS.APP_COLLAPSE_CALL_VIEW, 2],
  ] as const) {
    search.focus();
    await stage.call(ben);
    const confId = String(callManager.conference?.id);
    await stage.server.knobs.joinCall(confId, ben);
    await expect.poll(place, PATIENTLY).not.toBe('nowhere');
    channel('app-channel').trigger(move);
    expect(place()).toBe(placement);
    await stage.server.knobs.leaveCall(confId, ben);
    await expect.poll(place, PATIENTLY).toBe('nowhere');
    hear.mockClear();
    await userEvent.keyboard('{Escape}{Escape}');
    expect(hear, placement).toHaveBeenCalledTimes(heard);
  }
});

test('a small call that somebody else makes a group of opens no chat in the place of a search', async () => {
  const navigate = vi.spyOn(router, 'navigate').mockImplementation(() => {});
  onTestFinished(() => void vi.restoreAllMocks());
  const conference = await stage.joinGroupCall(1);
  channel('app-channel').trigger(APP_EVENTS.APP_COLLAPSE_CALL_VIEW);
  const search = document.createElement('input');
  stage.page.append(search);
  await userEvent.type(search, 'vera');
  const moveToGroup = () => {
    conference.set({ typeUnion: CHAT_TYPES.PRIVATE }, { silent: true });
    conference.set({ typeUnion: CHAT_TYPES.GROUP });
  };
  moveToGroup();
  expect(navigate).not.toHaveBeenCalled();
  search.remove();
  moveToGroup();
  expect(navigate).toHaveBeenCalled();
});

test('a call that is to stand beside a chat while none is open leaves the info panel as it is', async () => {
  appStateManager.state.get('infoPanel').set({ closed: true });
  await stage.joinGroupCall(1);
  document.getElementById('conference-modal-mode')?.remove();
  channel('app-channel').trigger(APP_EVENTS.APP_MODAL_CALL_VIEW, '.js-tools-pin');
  expect([place(), appStateManager.state.get('infoPanel').get('closed')]).toEqual(['full', true]);
});

test('beside its chat a call goes from any other page, also when the chat has to be opened first', async () => {
  vi.spyOn(router, 'showParams', 'get').mockReturnValue({ currentPage: 'calls' });
  const navigate = vi.spyOn(router, 'navigate').mockImplementation(() => {});
  onTestFinished(() => void vi.restoreAllMocks());
  const { roomID } = await stage.joinGroupCall(1);
  for (const hook of ['.js-tools-pin', '.js-tools-modal']) {
    channel('app-channel').trigger(APP_EVENTS.APP_COLLAPSE_CALL_VIEW);
    navigate.mockClear();
    channel('app-channel').trigger(APP_EVENTS.APP_MODAL_CALL_VIEW, hook);
    expect([navigate.mock.calls, appStateManager.getCurrentChatID()]).toEqual([[['#chats']], roomID]);
    channel('app-channel').trigger(APP_EVENTS.CALL_CHAT_OPENED);
    expect(place()).toBe('docked');
  }
});

test('a chat that opens late docks no call that the user has enlarged meanwhile, nor the next one', async () => {
  const isAwaited = () => Boolean(appStateManager.state.get('modalConference'));
  await stage.joinGroupCall(1);
  for (const changeMind of [
    () => channel('app-channel').trigger(APP_EVENTS.APP_EXPAND_CALL_VIEW),
    () => callManager.finishConference({ roomID: callManager.conference?.roomID }),
  ]) {
    channel('app-channel').trigger(APP_EVENTS.APP_MODAL_CALL_VIEW, '.js-tools-modal');
    expect(isAwaited()).toBe(true);
    changeMind();
    expect(isAwaited()).toBe(false);
  }
});

test('what a click has hidden over the full video stays hidden when the picture is another', async () => {
  const { members } = await stage.joinGroupCall(1);
  const isMenuShown = () =>
    document.querySelector('.js-current-participant .js-drop-down-menu')?.checkVisibility({ visibilityProperty: true });
  eventBus.trigger(APP_EVENTS.CALL_TOOLS_TOGGLE_FULL_SCREEN, null, true);
  expect(isMenuShown()).toBe(true);
  document.querySelector<HTMLElement>('.js-current-participant')?.click();
  expect(isMenuShown()).toBe(false);
  for (const member of members.models) {
    selectMember(members, member);
    expect(isMenuShown()).toBe(false);
  }
});

test('a document enlarges the call of whoever shows it; to the others its name leads there', async () => {
  const { id: callId } = await stage.joinGroupCall(1);
  const show = (userId: string, name: string) =>
    raise(channel('socket-channel'), APP_EVENTS.NERLODOCUMENT_SHARING_START, {
      ...{ callId, userId, docSharingId: name },
      nerloDocument: { id: 7, name, links: [{ id: name, accessType: 0 }] },
    });
  callManager.conferenceView?.onSmallScreen();
  show(stage.idOf('benjamin'), 'Plan');
  expect(place()).toBe('small');
  const hint = document.querySelector<HTMLElement>('.document-hint');
  expect(hint?.dataset.melboTitle).toContain('Plan');
  await expect.element(page.getByRole('button', { name: 'Plan' })).toBeVisible();
  hint?.click();
  expect([place(), document.querySelector('iframe')?.title]).toEqual(['full', 'Plan']);

  callManager.conferenceView?.onSmallScreen();
  show(stage.idOf('anna'), 'Mine');
  expect([place(), document.querySelector('iframe')?.title]).toEqual(['full', 'Mine']);
});
