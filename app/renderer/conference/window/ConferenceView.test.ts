import { page, userEvent } from '@vitest/browser/context';
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { type ConferenceMemberModel, type ConferenceModel, callManager } from '../../call-engine';
import { callStageEachTest } from '../../call-engine/testing/callStage';
import { PATIENTLY, seesMovingPicture } from '../../call-engine/testing/sights';
import { watchCapture } from '../../call-engine/testing/watchCapture';
import { mountPanel, selectChat } from '../../chat-info/panel.fixture';
import { trapFocus } from '../../components/focus';
import { socketIOManager } from '../../connection/socket';
import { appStateManager } from '../../core/app-state';
import { attention } from '../../core/attention';
import { APP_EVENTS, channel, eventBus } from '../../core/bus';
import { raise } from '../../core/bus/raise.fixture';
import { DeviceTypeProvider } from '../../core/device';
import { injector } from '../../core/injector';
import { router } from '../../core/navigation';
import { superAppStore } from '../../documents';
import { privateEntry } from '../../records/chats/chats.fixture';
import { EffectType, ResourcesModel, settingsServices } from '../../records/settings';
import { hearDialogs, watchListeners } from '../../testing';
import { loadConferenceView } from '..';
import type { ConferenceView } from './ConferenceView';

const stage = callStageEachTest({ loadConferenceView });
const view = () => callManager.conferenceView as ConferenceView;
const state = () => callManager.conferenceState;
const me = () => view().conference?.getMe();
const eventually = <Value>(read: () => Value) => expect.poll(read, PATIENTLY);
const press = (name: string) => page.getByRole('button', { name, exact: true }).first().click();
/** Into the page's header, and from there over the whole page. */
const makeSmall = () => press('Minimize the call');
const makeFull = () => press('Expand the call');

/** What the page has captured, as "audio live" or "video ended". */
let tracks: MediaStreamTrack[];
const captured = () => tracks.map(({ kind, readyState }) => `${kind} ${readyState}`);

beforeEach(() => {
  tracks = watchCapture();
  for (const id of ['conference-small-mode', 'conference-full-mode']) {
    stage.page.append(Object.assign(document.createElement('div'), { id }));
  }
  stage.page.append(Object.assign(document.createElement('main'), { className: 'chat-content' }));
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

async function callBen(): Promise<string> {
  await stage.call(stage.idOf('benjamin'));
  const confId = String(callManager.conference?.id);
  await stage.server.knobs.joinCall(confId, stage.idOf('benjamin'));
  await eventually(() => view()?.isRendered).toBe(true);
  return confId;
}

/** Somebody has answered. The media service is slow, so Anna joins until the server's `release`. */
async function beginToJoin(callee: string): Promise<ConferenceModel> {
  await stage.call(callee);
  const conference = callManager.conference as ConferenceModel;
  await stage.server.knobs.holdOffers(conference.get('veskoConfId') as string);
  await stage.server.knobs.joinCall(String(conference.id), stage.idOf('benjamin'));
  await eventually(() => state().get('confId')).toBe(conference.id);
  return conference;
}

async function joinModeratedCall(): Promise<ConferenceModel> {
  const conference = await stage.joinGroupCall(1);
  return conference.set({ callType: 'conference' });
}

test('a second call works like the first, and nothing is left of either', async () => {
  const listeners = watchListeners();
  const left: string[][] = [];
  for (const _ of ['first', 'second']) {
    tracks.length = 0;
    const confId = await callBen();
    await seesMovingPicture(view().$('#video')[0] as HTMLVideoElement);
    await eventually(() => me()?.isStreamingAudio()).toBe(true);
    expect([state().get('camera'), captured()]).toEqual([false, ['audio live']]);

    await press('Turn off microphone');
    await press('Turn on camera');
    await eventually(captured).toEqual(['audio ended', 'video live']);
    await stage.server.knobs.leaveCall(confId, stage.idOf('benjamin'));
    await eventually(() => callManager.isCalling).toBe(false);
    await eventually(captured).toEqual(['audio ended', 'video ended']);
    expect(document.querySelectorAll('.conference-modal, video, audio')).toHaveLength(0);
    left.push(listeners().sort());
  }
  expect(left[1]).toEqual(left[0]);
});

test('hanging up during the join opens no device and no window', async () => {
  const { attributes } = await beginToJoin(stage.idOf('benjamin'));
  callManager.finishConference(attributes);
  await callManager.conferenceChainPromise;
  await stage.server.knobs.release();
  expect(captured()).toEqual([]);
  await callBen();
  await eventually(captured).toEqual(['audio live']);
});

test('a mute, a pin and a device that are chosen while the call is being joined hold when it opens', async () => {
  const { knobs, roomId } = stage.server;
  const conference = await beginToJoin(`3-${roomId}`);
  const [conferenceId, anna, vera] = [String(conference.id), stage.idOf('anna'), stage.idOf('vera')];
  await knobs.joinCall(conferenceId, vera);
  expect(state().get('microphone')).toBe(true);

  const settings = injector.get('settings.model');
  const microphones = (await navigator.mediaDevices.enumerateDevices()).filter(({ kind }) => kind === 'audioinput');
  const chosen = microphones.at(-1)?.deviceId ?? '';
  settings.media.set({ audioInputId: chosen });
  settings.save();
  // From Anna's other device: she administers the room.
  await knobs.emitAs(anna, 'conference_spotlite', { conferenceId, userId: vera });
  await knobs.emitAs(anna, 'conference_modify_participant_media', { conferenceId, userId: anna, media: { audio: 0 } });
  await eventually(() => state().get('microphone')).toBe(false);
  await knobs.release();
  await eventually(() => view().isRendered).toBe(true);
  await eventually(() => view().selectedMember?.get('userId')).toBe(vera);
  expect([captured(), state().get('isMosaicVideo')]).toEqual([[], false]);
  await press('Turn on microphone');
  await eventually(captured).toEqual(['audio live']);
  expect(tracks[0]?.getSettings().deviceId).toBe(chosen);
});

test('a mute that comes right behind the answer holds, also in the first call', async () => {
  await stage.call(stage.idOf('benjamin'));
  const { conference } = callManager;
  await eventually(() => callManager.conferenceView).not.toBeNull();
  const confId = String(conference?.id);
  eventBus.trigger(APP_EVENTS.CONFERENCE_ANSWER_PARTICIPANT, { confId });
  // Two messages of a socket are two tasks.
  await new Promise((resolve) => setTimeout(resolve));
  raise(channel('socket-channel'), APP_EVENTS.CONFERENCE_MEDIA_MODIFY, { conferenceId: confId, media: { audio: 0 } });
  await eventually(() => view().isRendered).toBe(true);
  expect([state().get('microphone'), captured()]).toEqual([false, []]);
});

test('a line that breaks off during the join ends no call: the window opens once it is back', async () => {
  const { knobs } = stage.server;
  await beginToJoin(stage.idOf('benjamin'));
  await knobs.cutLine();
  await eventually(() => socketIOManager.isLoginned).toBe(false);
  await knobs.release();
  await knobs.restoreLine();
  await eventually(() => view().isRendered).toBe(true);
  await eventually(captured).toEqual(['audio live']);
});

test('a way to the media that does not open is tried again', async () => {
  const { knobs } = stage.server;
  const conference = await beginToJoin(stage.idOf('benjamin'));
  await knobs.answerWith({ path: `/${conference.get('veskoConfId')}/`, body: {} });
  await knobs.release();
  await eventually(() => view().isRendered).toBe(true);
  await eventually(captured).toEqual(['audio live']);
});

test('a private call that has become a group while Anna joins opens as the group: a third person hears her', async () => {
  const { id: confId } = await beginToJoin(stage.idOf('benjamin'));
  const { knobs, roomId } = stage.server;
  await knobs.emitAs(stage.idOf('benjamin'), 'conference_move_to_room', { confId, roomId });
  await knobs.joinCall(String(confId), stage.idOf('vera'));
  await knobs.release();
  await expect.element(page.getByRole('region', { name: 'On a call: Weekly sync' })).toBeVisible();
  expect(view().$('.conference-header__name').text()).toBe('Weekly sync');
  await eventually(() => view().$('.conference-participant__name').text()).toContain('Вера Соколова');
  await eventually(() => state().get('chatModel')?.roomID).toBe(`3-${roomId}`);
});

test('a call that opens takes the keyboard when nobody has it, and neither from a field nor out of a dialog', async () => {
  const field = stage.page.appendChild(document.createElement('textarea'));
  await callBen();
  expect(document.activeElement).toBe(page.getByRole('region', { name: 'On a call: Ben Okafor' }).element());
  await userEvent.keyboard('{Tab}');
  expect(document.activeElement?.matches('.conference-header__backwards button')).toBe(true);
  callManager.finishConference(callManager.conference?.attributes ?? {});

  const { attributes } = await beginToJoin(stage.idOf('benjamin'));
  field.focus();
  await stage.server.knobs.release();
  await eventually(() => view().isRendered).toBe(true);
  expect([document.activeElement, field.value]).toEqual([field, '']);
  callManager.finishConference(attributes);

  const release = trapFocus(stage.page.appendChild(document.createElement('dialog')));
  stage.onClose(release);
  (stage.page.lastElementChild as HTMLDialogElement).show();
  await callBen();
  expect(document.activeElement).not.toBe(view().el);
});

test('whoever is expelled from the media session is out of the call, which goes on', async () => {
  const conference = await stage.joinGroupCall(1);
  const { veskoConfId, myVeskoUserId } = conference.attributes;
  await stage.server.knobs.expelFromConference(String(veskoConfId), String(myVeskoUserId));
  await eventually(() => callManager.isCalling).toBe(false);
  expect([view().isRendered, conference.get('status')]).toEqual([false, 2]);
});

test('Space held on the full page lets the user speak, until the window loses the focus', async () => {
  await stage.joinGroupCall(1);
  await press('Turn off microphone');
  await eventually(() => state().get('microphone')).toBe(false);
  const field = stage.page.appendChild(document.createElement('textarea'));
  field.focus();
  const hold = () => userEvent.keyboard('{ >}');
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  await hold();
  vi.advanceTimersByTime(500);
  expect(state().get('microphone')).toBe(false);
  await userEvent.keyboard('{/ }');
  field.blur();

  await hold();
  vi.advanceTimersByTime(499);
  expect(state().get('microphone')).toBe(false);
  vi.advanceTimersByTime(1);
  expect(state().attributes).toMatchObject({ microphone: true, tempMicrophoneEnabled: true });
  window.dispatchEvent(new Event('blur'));
  expect(state().attributes).toMatchObject({ microphone: false, tempMicrophoneEnabled: false });
});

test('Space after a click that muted lets the user speak, and does not press the clicked tool again', async () => {
  await stage.joinGroupCall(1);
  const clicked = vi.fn();
  view().el.addEventListener('click', clicked);
  await press('Turn off microphone');
  await userEvent.keyboard('{ >}');
  await eventually(() => state().get('tempMicrophoneEnabled')).toBe(true);
  await userEvent.keyboard('{/ }');
  expect(state().get('microphone')).toBe(false);

  await userEvent.keyboard(' ');
  expect(clicked).toHaveBeenCalledOnce();
  // Whoever works by keyboard presses it.
  document.querySelector<HTMLElement>('.js-tools-microphone')?.focus();
  await userEvent.keyboard(' ');
  expect(clicked).toHaveBeenCalledTimes(2);
});

test('who is muted while Space is held stays so until the key is pressed anew', async () => {
  const conference = await stage.joinGroupCall(1);
  await press('Turn off microphone');
  const isHeard = () => state().get('microphone');
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const mute = () =>
    raise(channel('socket-channel'), APP_EVENTS.CONFERENCE_MEDIA_MODIFY, {
      conferenceId: conference.id,
      media: { audio: 0 },
    });
  for (const heldMs of [499, 500]) {
    await userEvent.keyboard('{ >}');
    vi.advanceTimersByTime(heldMs);
    expect(isHeard()).toBe(heldMs === 500);
    mute();
    // The engine repeats a held key.
    const again = { key: ' ', keyCode: 32, repeat: true, bubbles: true };
    document.activeElement?.dispatchEvent(new KeyboardEvent('keydown', again));
    vi.advanceTimersByTime(1000);
    expect(isHeard()).toBe(false);
    await userEvent.keyboard('{/ }');
    expect(isHeard()).toBe(false);
  }
});

test('who loses the right to speak sends nothing any more, and getting the floor switches nothing on', async () => {
  const conference = await joinModeratedCall();
  await conference.conferenceParticipants.fetch();
  const listed = () => conference.conferenceParticipants.getUser(stage.idOf('anna'))?.attributes;
  await press('Turn on camera');
  await shareScreen();
  await eventually(() => captured().sort()).toEqual(['audio live', 'video live', 'video live']);
  await eventually(listed).toMatchObject({ media: { audio: true, video: true }, screenShared: true });

  conference.set({ userStatus: 0 });
  await eventually(() => captured().sort()).toEqual(['audio ended', 'video ended', 'video ended']);
  await eventually(listed).toMatchObject({ media: { audio: false, video: false }, screenShared: false });
  const silent = { microphone: false, camera: false, isScreenShared: false };
  state().set({ microphone: true });
  conference.set({ isTempSpeaker: true });
  expect(state().attributes).toMatchObject(silent);
  // The floor can be taken back, too.
  await press('Turn on microphone');
  await eventually(() => captured().at(-1)).toBe('audio live');
  conference.set({ isTempSpeaker: false });
  expect([state().attributes, captured().at(-1)]).toMatchObject([silent, 'audio ended']);
});

const askedOfHost = () => stage.host.sentOn('to-main');

async function shareScreen(): Promise<void> {
  const { length } = askedOfHost();
  await press('Start screen sharing');
  await eventually(() => askedOfHost().length).toBe(length + 1);
  stage.host.emit('capture', { command: 'start-share', captureId: 'screen:0:0', isSoundEnabled: false });
}

test('a screen that is picked too late is not captured, and control ends with the sharing', async () => {
  stage.host.answer('capture-sources-get', () => [
    { id: 'screen:0:0', name: '', display_id: '', thumbnailDataUrl: '' },
  ]);
  await joinModeratedCall();
  await press('Start screen sharing');
  await eventually(askedOfHost).toEqual([[{ command: 'render-start-share' }]]);
  eventBus.trigger(APP_EVENTS.CALL_TOOLS_SCREEN_SHARE, false);
  expect(askedOfHost().slice(1)).toEqual([[{ command: 'withdraw-share' }]]);
  stage.host.emit('capture', { command: 'start-share', captureId: 'screen:0:0' });
  expect(state().get('isScreenShared')).toBe(false);

  await shareScreen();
  await eventually(() => state().get('isScreenShared')).toBe(true);
  await eventually(() => view().selectedMember?.isMe()).toBe(true);
  stage.host.emit('remote-control-command-start');
  expect(state().get('remoteControl')?.status).toBe('SLAVE');
  for (const track of tracks.filter(({ kind }) => kind === 'video')) track.dispatchEvent(new Event('ended'));
  await eventually(() => state().get('isScreenShared')).toBe(false);
  // Nobody wants to look at themselves from then on.
  expect(view().selectedMember?.isMe()).toBe(false);
  expect(state().get('remoteControl')?.status).toBe('NONE');
  expect(stage.host.sentOn('remote-control-stop-shared')).toHaveLength(1);
});

test('when the latest of several shared screens ends, whoever looked at it sees the one before', async () => {
  const confId = String((await joinModeratedCall()).id);
  const [first = '', second = '', third = ''] = await stage.server.knobs.addCallParticipants(confId, 3);
  const shown = () => view().selectedMember?.get('userId');
  const share = (id: string, sharesScreen: boolean) =>
    stage.server.knobs.showInCall(confId, id, { hasCamera: false, sharesScreen });
  for (const id of [first, second, third]) {
    await share(id, true);
    await eventually(shown).toBe(id);
  }
  await share(third, false);
  await eventually(shown).toBe(second);
  await share(second, false);
  await eventually(shown).toBe(first);
});

test('a speaker who has left is shown no longer, and the next one is, though nobody spoke in between', async () => {
  const conference = await joinModeratedCall();
  const confId = String(conference.id);
  // Whoever has made the call looks at themselves for want of others anyway.
  conference.set({ userInitiate: stage.idOf('benjamin') });
  const isHeard = () => me()?.isStreamingAudio();
  await eventually(isHeard).toBe(true);
  await press('Turn off microphone');
  await eventually(isHeard).toBe(false);
  const silent = { hasMicrophone: false, hasCamera: false };
  const [listener = '', next = ''] = await stage.server.knobs.addCallParticipants(confId, 2, silent);
  const { members } = view().model;
  await eventually(() => members.length).toBe(4);
  const shown = () => view().$('.js-current-participant .conference-participant__name').text();
  const nameOf = (userId: string) => members.findWhere({ userId })?.get('name');
  await makeSmall();
  await eventually(shown).toBe('Ben Okafor');

  await stage.server.knobs.leaveCall(confId, stage.idOf('benjamin'));
  await eventually(shown).toBe('Anna Lindgren');
  await makeFull();
  await makeSmall();
  await stage.server.knobs.showInCall(confId, next, {});
  await eventually(() => nameOf(next)).toBeTruthy();
  await eventually(shown).toBe(nameOf(next));
  expect(nameOf(listener)).not.toBe(nameOf(next));
});

test('a shared screen that ends leaves the camera, also when its tile was swapped and is on another page by then', async () => {
  const confId = String((await joinModeratedCall()).id);
  const [id = ''] = await stage.server.knobs.addCallParticipants(confId, 7);
  await stage.server.knobs.showInCall(confId, id, { sharesScreen: true });
  await eventually(() => [view().selectedMember?.get('userId'), state().get('isMosaicVideo')]).toEqual([id, false]);
  const participant = view().selectedMember?.get('participant');
  // By name: to print how two streams differ takes a page for ever.
  const shown = () => {
    const { mediaStream } = view().$('#video')[0] as HTMLVideoElement;
    if (mediaStream === participant?.getMediaStream()) return 'camera';
    return mediaStream === participant?.getSecondaryMediaStream() ? 'screen' : 'neither';
  };
  const swap = () => view().$('.conference-participant--selected .js-switch-media')[0]?.click();
  swap();
  expect(shown()).toBe('camera');
  swap();
  expect(shown()).toBe('screen');

  view().$('.js-next-page')[0]?.click();
  await stage.server.knobs.showInCall(confId, id, {});
  await eventually(shown).toBe('camera');
  const shareAgain = async () => {
    await stage.server.knobs.showInCall(confId, id, { sharesScreen: true });
    await eventually(shown).toBe('screen');
  };
  await shareAgain();

  // The tile that comes back with its page is a new one, and not swapped.
  const turnBack = () => view().$('.js-prev-page')[0]?.click();
  turnBack();
  swap();
  expect(shown()).toBe('camera');
  view().$('.js-next-page')[0]?.click();
  turnBack();
  expect(shown()).toBe('screen');

  swap();
  view().$('.js-next-page')[0]?.click();
  await stage.server.knobs.showInCall(confId, id, {});
  await eventually(() => participant?.isStreamingSecondaryVideo()).toBe(false);
  await shareAgain();
});

test('a private call that moves to a group takes its name, its people and its panel, and the sound goes on', async () => {
  const confId = await callBen();
  const sound = document.querySelector('audio');
  const { knobs, roomId } = stage.server;
  const adding = page.getByRole('dialog', { name: 'Adding participants' });
  await press('Add participants');
  await expect.element(adding).toBeVisible();
  socketIOManager.emit('conference_move_to_room', { confId, roomId });
  await eventually(() => view().model.get('name')).toBe('Weekly sync');
  expect(adding.query()).toBeNull();
  expect(document.activeElement).toBe(page.getByRole('region', { name: 'On a call: Weekly sync' }).element());
  expect(view().model.attributes).toMatchObject({
    roomID: `3-${roomId}`,
    typeUnion: 3,
    targetId: roomId,
    userStatus: 3,
  });
  await eventually(() => state().get('chatModel')?.roomID).toBe(`3-${roomId}`);
  expect(view().$('.conference-header__name').text()).toBe('Weekly sync');
  expect(view().$('.js-current-participant .conference-participant__name').text()).toBe('Ben Okafor');
  expect(view().$('.info-panel-wrapper')).toHaveLength(1);
  expect(document.querySelector('audio')).toBe(sound);

  // From now on the group's news are the call's.
  await knobs.requestAs(stage.idOf('anna'), `PUT /room/${roomId}`, { name: 'Launch' });
  await eventually(() => view().$('.conference-header__name').text()).toBe('Launch');
});

test("a call that moves to a group while the socket is down is shown as the group's once it is back", async () => {
  const confId = await callBen();
  const { knobs, roomId } = stage.server;
  await knobs.cutLine();
  await knobs.emitAs(stage.idOf('benjamin'), 'conference_move_to_room', { confId, roomId });
  await knobs.restoreLine();
  await eventually(() => state().get('chatModel')?.roomID).toBe(`3-${roomId}`);
  expect(view().model.get('targetID')).toBe(roomId);
  expect(view().$('.conference-header__name').text()).toBe('Weekly sync');
  expect(view().$('.info-panel-wrapper')).toHaveLength(1);
});

test('the call follows its own group, recording and moderators, and nobody else', async () => {
  const conference = await stage.joinGroupCall(1);
  const { knobs } = stage.server;
  const [confId, ben] = [String(conference.id), stage.idOf('benjamin')];
  const notice = page.getByText('Current call is being recorded');
  const tell = (event: string, payload: object) => raise(channel('socket-channel'), event, payload);

  await press('Turn on camera');
  eventBus.trigger(APP_EVENTS.CONFERENCE_RECORD, { confId: 'another', status: 1, userId: ben });
  tell(APP_EVENTS.CONFERENCE_MEDIA_MODIFY, { conferenceId: 'another', media: { audio: 0, video: 0 } });
  tell(APP_EVENTS.CONFERENCE_MEDIA_MODIFY, { conferenceId: confId, media: { audio: 1, video: 0 } });
  expect(state().attributes).toMatchObject({ microphone: true, camera: false, isRecording: false });

  tell(APP_EVENTS.UPDATE_CHAT, { roomID: conference.get('roomID'), name: 'Planning' });
  tell(APP_EVENTS.UPDATE_CHAT, { roomID: '3-another', name: 'Elsewhere' });
  await eventually(() => conference.get('name')).toBe('Planning');

  await knobs.setRecording(confId, stage.idOf('anna'), true);
  await eventually(() => state().get('isRecording')).toBe(true);
  expect(notice.query()).toBeNull();
  await knobs.setRecording(confId, stage.idOf('anna'), false);
  await eventually(() => state().get('isRecording')).toBe(false);
  eventBus.trigger(APP_EVENTS.CONFERENCE_RECORD, { confId, status: 1, userId: ben });
  await expect.element(notice).toBeVisible();
  await page.getByRole('button', { name: 'Leave the call' }).click();
  expect(callManager.isCalling).toBe(false);
});

test('a group that begins to hide whoever is neither heard nor seen does so in its running call, too', async () => {
  const conference = await stage.joinGroupCall(1);
  await eventually(() => state().get('chatModel')).toBeTruthy();
  const { knobs, roomId } = stage.server;
  const silent = { hasMicrophone: false, hasCamera: false };
  const ben = conference.members.find((member) => !member.isMe());
  await eventually(() => ben?.get('userId')).toBeTruthy();
  await knobs.showInCall(String(conference.id), String(ben?.get('userId')), silent);
  const tiles = () =>
    view()
      .$('.conference-participant')
      .toArray()
      .map(({ id }) => id);
  const tile = `participant-${ben?.id}`;
  await eventually(tiles).toContain(tile);
  for (const hideUsersWithoutAudioVideo of [1, 0]) {
    await knobs.requestAs(stage.idOf('anna'), `PUT /room/${roomId}`, { hideUsersWithoutAudioVideo });
    await eventually(() => tiles().includes(tile)).toBe(!hideUsersWithoutAudioVideo);
  }
  await knobs.cutLine();
  await knobs.requestAs(stage.idOf('anna'), `PUT /room/${roomId}`, { hideUsersWithoutAudioVideo: 1 });
  await knobs.restoreLine();
  await eventually(tiles).not.toContain(tile);
});

test('hands, a recording and a mute that came while the socket was down hold once it is back', async () => {
  const conference = await stage.joinGroupCall(1);
  await eventually(() => view()?.isRendered).toBe(true);
  const { knobs } = stage.server;
  const [confId, anna, ben] = [String(conference.id), stage.idOf('anna'), stage.idOf('benjamin')];
  const hands = () => [
    ...conference.members.filter((member) => Boolean(member.get('handRaisedAt'))).map((member) => member.isMe()),
    state().get('isHandRaised'),
    state().get('raisedHands'),
  ];
  await knobs.setHand(confId, anna, true);
  await eventually(hands).toEqual([true, true, 1]);

  await knobs.cutLine();
  await knobs.setHand(confId, anna, false);
  await knobs.setHand(confId, ben, true);
  await knobs.setRecording(confId, ben, true);
  // From Anna's other device: she administers the room.
  const mute = { conferenceId: confId, userId: anna, media: { audio: 0 } };
  await knobs.emitAs(anna, 'conference_modify_participant_media', mute);
  expect(state().get('microphone')).toBe(true);
  await knobs.restoreLine();
  await eventually(hands).toEqual([false, false, 1]);
  await eventually(captured).toEqual(['audio ended']);
  await expect.element(page.getByText('Current call is being recorded')).toBeVisible();
  expect(state().get('isRecording')).toBe(true);
});

test('what Anna switches off for all and the line loses goes off once it is back, unless it was switched on again since', async () => {
  const conference = await stage.joinGroupCall(2);
  const { knobs } = stage.server;
  const conferenceId = String(conference.id);
  const others = conference.members.filter((member) => !member.isMe());
  const talking = () => others.map((member) => member.get('participant')?.isStreamingAudio());
  const filming = () => others.map((member) => member.get('participant')?.isStreamingVideo());
  const switchOff = (media: object) =>
    socketIOManager.emit('conference_modify_all_participant_media', { conferenceId, media });
  await eventually(() => others.every((member) => member.get('userId'))).toBe(true);
  await eventually(() => [talking(), filming()].flat()).toEqual([true, true, true, true]);
  const second = String(others[1]?.get('userId'));

  // Into a line that has died unnoticed, and then without one.
  await knobs.swallowNext('conference_modify_all_participant_media');
  switchOff({ audio: 0 });
  await knobs.showInCall(conferenceId, second, { hasMicrophone: false });
  await eventually(talking).toEqual([true, false]);
  await knobs.showInCall(conferenceId, second, {});
  await eventually(talking).toEqual([true, true]);
  await knobs.cutLine();
  await eventually(() => socketIOManager.isLoginned).toBe(false);
  switchOff({ video: 0 });
  await knobs.restoreLine();
  await eventually(() => [talking(), filming()]).toEqual([
    [false, true],
    [false, false],
  ]);
});

test('a hand and a recording that are heard of while the answers after an outage are on their way stay', async () => {
  const conference = await stage.joinGroupCall(1);
  await eventually(() => view()?.isRendered).toBe(true);
  const { knobs } = stage.server;
  const [confId, anna, ben] = [String(conference.id), stage.idOf('anna'), stage.idOf('benjamin')];
  const roster = conference.conferenceParticipants;
  const me = { _id: anna, veskoUserId: conference.get('myVeskoUserId'), handRaisedAt: null };
  const answers = {
    '/conference': { list: [{ _id: confId, recording: false, usersCount: 99 }] },
    [`/conference/${confId}/participants`]: { participants: { innerOnline: [me] } },
  };
  await knobs.cutLine();
  for (const [path, data] of Object.entries(answers)) {
    await knobs.answerWith({ path, body: { code: 1, data, time: 1 } });
    await knobs.hold(path);
  }
  await knobs.restoreLine();
  await eventually(() => roster.isFetching).toBe(true);
  await knobs.setHand(confId, anna, true);
  await knobs.setRecording(confId, ben, true);
  const shown = () => [state().get('isHandRaised'), state().get('isRecording')];
  await eventually(shown).toEqual([true, true]);

  await knobs.release();
  await eventually(() => conference.get('usersCount')).toBe(99);
  // The event has the roster read once more.
  await eventually(() => roster.getUser(anna)?.get('handRaisedAt')).toBeTruthy();
  expect(shown()).toEqual([true, true]);
});

/** By the menu at a picture: at the tile, or at the one that fills the page. Only Windows offers it. */
async function askForControl(member?: ConferenceMemberModel): Promise<void> {
  injector.set('device.type.provider', new DeviceTypeProvider({ platform: 'win32' }));
  const isSharing = () =>
    state()
      .get('screenSharingParticipants')
      ?.some(({ id }) => id === member?.id);
  await eventually(() => Boolean(member?.get('userId') && isSharing())).toBe(true);
  const entry = () =>
    [...document.querySelectorAll<HTMLElement>('[role="menuitem"]')].find(
      ({ textContent }) => textContent?.trim() === 'Request remote control',
    );
  const openMenu = () => {
    const picture = state().get('isFullVideo')
      ? '.conference-window__current-participant'
      : `#participant-${member?.id}`;
    const click = new MouseEvent('contextmenu', { bubbles: true, cancelable: true });
    view().$(picture)[0]?.dispatchEvent(click);
  };
  // A tile that is drawn anew, as when the screen comes, takes its menu along.
  await eventually(() => {
    if (!entry()) openMenu();
    return entry()?.checkVisibility({ visibilityProperty: true });
  }).toBe(true);
  entry()?.click();
  await press('Request');
}

test('remote control: every answer of the host is told and leaves the right state', async () => {
  const conference = await stage.joinGroupCall(1, { sharesScreen: true });
  const other = conference.members.find((member) => !member.isMe());
  const ask = () => askForControl(other);
  const status = () => state().get('remoteControl')?.status;
  const sees = (text: string) => expect.element(page.getByText(text)).toBeVisible();

  await ask();
  expect([status(), state().get('isFullVideo')]).toEqual(['REQUEST_SENT', true]);
  // With the request, or as soon as there is a picture.
  const sizes = () => [
    stage.host.sentOn('remote-control-request')[0]?.[1],
    ...stage.host.sentOn('controlledScreenSize').flat(),
  ];
  await eventually(() => sizes().at(-1)).toMatchObject({ width: 1280, height: 720 });
  stage.host.emit('remote-control-command-accepted', false);
  await sees('Your request to control the remote screen has been rejected');
  expect(status()).toBe('NONE');

  await ask();
  stage.host.emit('remote-control-command-accepted', true);
  await sees('Your request to control the remote screen has been accepted');
  stage.host.emit('remote-control-client-service-event-state-changed', true);
  await eventually(() => view().$('.video-container--highlight').length).toBe(1);
  expect(stage.host.sentOn('remote-control-pause')).toEqual([]);
  // The picture shrinks, and what is typed now is meant for the user's own chats.
  state().set({ isFullVideo: false });
  expect(stage.host.sentOn('remote-control-pause')).toHaveLength(1);
  view().$('.js-remote-control-stop')[0]?.click();
  await eventually(() => [status(), view().$('.video-container--highlight').length]).toEqual(['NONE', 0]);
  expect(stage.host.sentOn('remote-control-stop')).toHaveLength(1);

  await ask();
  stage.host.emit('remote-control-command-error', 'gone');
  await sees('Control is currently unavailable');
  await ask();
  callManager.finishConference(conference.attributes);
  expect(stage.host.sentOn('remote-control-stop')).toHaveLength(2);
});

test.each<[string, () => void]>([
  ['a service', () => superAppStore.getState().setActiveService({ name: 'Mail', url: '' })],
  ['a document', () => void state().set({ stageDocument: 'plan' })],
  ['the notice of a recording', () => callManager.showConferenceRecordingModal()],
  ['a menu', () => view().$('.conference-window__current-participant .js-drop-down-menu').trigger('click')],
])('the steering of a screen pauses when %s comes over it', async (_name, cover) => {
  onTestFinished(() => superAppStore.getState().setActiveDefaultService());
  const conference = await stage.joinGroupCall(1, { sharesScreen: true });
  await askForControl(conference.members.find((member) => !member.isMe()));
  stage.host.emit('remote-control-command-accepted', true);
  await press('Close');
  view().$('#video').trigger('click');
  stage.host.emit('remote-control-client-service-event-state-changed', true);
  // What is done in the picture is meant for the peer's computer alone.
  for (const act of ['contextmenu', 'dblclick']) view().$('.conference-window__current-participant').trigger(act);
  await userEvent.keyboard('{Escape}{Escape}');
  expect([state().get('isFullVideo'), stage.host.sentOn('remote-control-pause')]).toEqual([true, []]);
  cover();
  await eventually(() => stage.host.sentOn('remote-control-pause').length).toBeGreaterThan(0);
  // No click begins it again, neither there nor beside it, where it hides the tools.
  for (const _click of [1, 2]) {
    view().$('#video').trigger('click');
    expect(stage.host.sentOn('isToolsVisible').at(-1)).toEqual([true]);
  }
});

test("from the peer's Yes on, the host knows whether a click is meant for the controlled screen", async () => {
  const conference = await stage.joinGroupCall(2, { sharesScreen: true });
  const [peer, third] = conference.members.filter((member) => !member.isMe());
  const told = () => stage.host.sentOn('isToolsVisible').map(([isVisible]) => isVisible);
  const clickPicture = () => view().$('#video').trigger('click');
  const show = (shown?: typeof peer) => conference.members.each((member) => member.set({ selected: member === shown }));

  await askForControl(peer);
  expect(told().at(-1)).toBe(true);
  clickPicture();
  expect(told().at(-1)).toBe(false);

  // The answer's message lies over the picture.
  stage.host.emit('remote-control-command-accepted', true);
  expect(told().at(-1)).toBe(true);
  clickPicture();
  expect(told().at(-1)).toBe(false);
  show(third);
  expect(told().at(-1)).toBe(true);
  show(peer);
  expect(told().at(-1)).toBe(false);
});

test('a call can be docked in a wide window while the info panel is open, in a narrow one while it is closed', async () => {
  await callBen();
  expect(view().isModalModeAvailable()).toBe(false);
  stage.page.append(Object.assign(document.createElement('div'), { id: 'conference-modal-mode' }));
  for (const [width, closed, isAvailable] of [
    [1000, false, true],
    [1000, true, false],
    [999, false, false],
    [999, true, true],
  ] as const) {
    await page.viewport(width, 650);
    appStateManager.state.get('infoPanel').set({ closed });
    expect(view().isModalModeAvailable(), `${width} px, closed: ${closed}`).toBe(isAvailable);
  }
});

test.each(['isExternal', 'isExternalTelephony'])(
  'a call with an outside number (%s), which has no chat, is minimised into the header while none is open',
  async (flag) => {
    await callBen();
    view().model.set({ [flag]: true });
    await makeFull();
    await press('Show beside the chat');
    expect(view().el.parentElement?.id).toBe('conference-small-mode');
  },
);

test('beside the chat a call is seen, though details lay over its place or the column was scrolled', async () => {
  await page.viewport(1200, 650);
  vi.spyOn(router, 'showParams', 'get').mockReturnValue({ currentPage: 'chats' });
  const { panel, column } = mountPanel(stage.page, 400);
  stage.onClose(() => panel.remove());
  selectChat(privateEntry('benjamin', { userDetail: { _id: 'ben', name: 'ben', userid: 'benjamin' } }));
  appStateManager.state.get('infoPanel').set({ closed: false });
  const area = column.querySelector('.info-panel') as HTMLElement;
  const isSeen = () => {
    const tool = view().$('.js-tools-microphone')[0] as HTMLElement;
    const { x, y, width, height } = tool.getBoundingClientRect();
    return view().el.contains(document.elementFromPoint(x + width / 2, y + height / 2));
  };
  area.scrollTo(0, 1000);
  await callBen();
  expect([column.contains(view().el), isSeen()]).toEqual([true, true]);

  await page.getByRole('button', { name: 'User info' }).click();
  await expect.poll(() => column.querySelector('.info-panel-details--open')).not.toBeNull();
  expect([column.contains(view().el), isSeen()]).toEqual([false, true]);
  await press('Show beside the chat');
  await expect.poll(() => [column.contains(view().el), isSeen()]).toEqual([true, true]);
});

test('in a narrow window the info panel goes with the docked call, and never covers the chat in its place', async () => {
  const infoPanel = appStateManager.state.get('infoPanel');
  const dock = stage.page.appendChild(Object.assign(document.createElement('div'), { id: 'conference-modal-mode' }));
  await page.viewport(800, 650);
  for (const wasClosed of [true, false]) {
    infoPanel.set({ closed: wasClosed });
    await callBen();
    channel('app-channel').trigger(APP_EVENTS.CALL_CHAT_OPENED);
    const sight = () => ({ isDocked: dock.contains(view().el), isPanelClosed: infoPanel.get('closed') });
    expect(sight()).toEqual({ isDocked: true, isPanelClosed: false });
    callManager.finishConference(callManager.conference?.attributes ?? {});
    expect(sight()).toEqual({ isDocked: false, isPanelClosed: true });
    expect(view().el.isConnected).toBe(false);
  }
});

test('the info panel that a call opens over the chat takes the keyboard from nobody who writes in a dialog', async () => {
  await page.viewport(800, 650);
  const { panel } = mountPanel(stage.page);
  stage.onClose(() => panel.remove());
  selectChat(privateEntry('benjamin'));
  const infoPanel = appStateManager.state.get('infoPanel').set({ closed: true });
  const field = document.createElement('textarea');
  const dialog = stage.page.appendChild(document.createElement('dialog'));
  dialog.append(field);
  dialog.show();
  stage.onClose(trapFocus(dialog));
  field.focus();

  await callBen();
  expect([infoPanel.get('closed'), document.activeElement]).toEqual([false, field]);
});

test('the chats are out of sight while the call fills the page, and no longer', async () => {
  const conference = await stage.joinGroupCall(1);
  expect(attention.isPageInSight).toBe(false);
  await makeSmall();
  expect(attention.isPageInSight).toBe(true);
  await makeFull();
  expect(attention.isPageInSight).toBe(false);
  callManager.finishConference(conference.attributes);
  expect(attention.isPageInSight).toBe(true);
});

test('a shared document is shown on the full page, in a frame that gets nothing of the call', async () => {
  const conference = await stage.joinGroupCall(1);
  const tell = (event: string, payload: object) => raise(channel('socket-channel'), event, payload);
  const sharing = { callId: conference.id, userId: stage.idOf('benjamin'), docSharingId: 'd1' };
  const nerloDocument = { id: 7, name: '<b>Plan</b>', links: [{ id: 'read-me', accessType: 0 }] };
  const frame = () => view().$('iframe')[0] as HTMLIFrameElement | undefined;

  await makeSmall();
  // Drawn anew, as after a change of formats, the window stays where it is, and so does what it shows.
  view().render();
  tell(APP_EVENTS.NERLODOCUMENT_SHARING_START, { ...sharing, nerloDocument });
  expect(frame()).toBeUndefined();
  await makeFull();
  view().render();
  expect(frame()?.src).toBe(`${stage.server.address}/api/document/view/redirect?uid=read-me`);
  expect(frame()?.allow).toBe("camera 'none'; microphone 'none'; display-capture 'none'");
  expect(stage.page.querySelector('#conference-small-mode')?.hasAttribute('inert')).toBe(true);
  tell(APP_EVENTS.NERLODOCUMENT_SHARING_STOP, { ...sharing, conferenceId: conference.id });
  expect(frame()).toBeUndefined();

  const alert = vi.fn();
  hearDialogs(alert);
  // Whoever comes back after a broken line is told again.
  for (const _ of ['first', 'again']) {
    tell(APP_EVENTS.NERLODOCUMENT_SHARING_START, { ...sharing, nerloDocument: { ...nerloDocument, links: [] } });
  }
  view().render();
  expect(frame()).toBeUndefined();
  expect(alert).toHaveBeenCalledOnce();
  callManager.finishConference(conference.attributes);
  expect(stage.page.querySelector('[inert]')).toBeNull();
});

test('what is shown last is seen first, then what came before; what ends unheard goes when the socket is back', async () => {
  const conference = await stage.joinGroupCall(1);
  const tell = (event: string, payload?: object) => raise(channel('socket-channel'), event, payload);
  const begin = (userId: string, name: string) => {
    const sharing = { conferenceId: conference.id, userId, docSharingId: name };
    const nerloDocument = { id: 7, name, links: [{ id: name, accessType: 0 }] };
    tell(APP_EVENTS.NERLODOCUMENT_SHARING_START, { ...sharing, nerloDocument });
    return sharing;
  };
  const frames = () => [...view().$('iframe')].map(({ title }) => title);
  const documents = () => ({ shown: frames(), own: state().get('docSharingId') });
  begin(stage.idOf('anna'), 'mine');
  const other = begin(stage.idOf('benjamin'), 'his');
  expect(frames()).toEqual(['his']);

  const presenter = conference.members.find((member) => !member.isMe());
  await eventually(() => presenter?.get('userId')).toBeTruthy();
  const show = (sharesScreen: boolean) =>
    stage.server.knobs.showInCall(String(conference.id), String(presenter?.get('userId')), { sharesScreen });
  await show(true);
  await eventually(frames).toEqual([]);
  await show(false);
  await eventually(frames).toEqual(['his']);

  tell(APP_EVENTS.NERLODOCUMENT_SHARING_STOP, other);
  expect(documents()).toEqual({ shown: ['mine'], own: 'mine' });
  const former = begin(stage.idOf('anna'), 'former');
  tell(APP_EVENTS.NERLODOCUMENT_SHARING_STOP, former);
  expect(documents()).toEqual({ shown: ['mine'], own: 'mine' });
  tell(APP_EVENTS.SOCKET_RECONNECT);
  await eventually(documents).toEqual({ shown: [], own: null });
});

test('an uploaded picture is behind the person also in the first call after a start', async () => {
  const mine = 'data:image/svg+xml,<svg xmlns="http://www.w3.org/2000/svg" width="64" height="36"/>';
  await new ResourcesModel().replace('backgroundChromaKey', { mine });
  injector.register(settingsServices);
  const effect = { type: EffectType.ChromaKey, background: 'mine', uploaded: true };
  localStorage.setItem('ls_settings', JSON.stringify({ media: { effect } }));
  injector.get('settings.model').fetch();
  await joinModeratedCall();
  await press('Turn on camera');
  await eventually(() => me()?.isStreamingVideo()).toBe(true);
});
