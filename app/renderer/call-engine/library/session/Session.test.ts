/*
 * Exercises sessions against a test conference service, from joining through lost connections to
 * expulsion. Each member records its listener's events as texts, and the tests mostly compare that
 * list, in order. The `knobs` make the service misbehave: they replace single answers, hold back
 * offers or end links. Where waiting times matter, only setTimeout and clearTimeout are faked, so
 * requests and WebRTC go on in real time.
 */
import { afterEach, expect, onTestFinished, test, vi } from 'vitest';
import { type Member, openTestConference } from '../../testing/conferences';
import { PATIENTLY, play } from '../../testing/sights';
import { ParticipantRole, SessionOptions, SessionState, VeskoSDK } from '..';

// Faked timers and spies would otherwise reach into the next test, where a wait in real time might
// never end.
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

/**
 * Returns a polling expectation, which has to be awaited. It reads the member's list again at each
 * try.
 */
const told = (member: Member) => expect.poll(() => member.events, PATIENTLY);
/**
 * Silences console.warn and returns the live list of its calls, so it has to be called before the
 * warnings that a test wants to see.
 */
const warnings = () => vi.spyOn(console, 'warn').mockImplementation(() => {}).mock.calls;

/**
 * Hands a text to the connection as if the service had sent it. With no resource given,
 * JSON.stringify leaves the key out.
 */
function notify({ session }: Member, type: string, location: string, resource?: object): void {
  session.connection.onMessageReceived(JSON.stringify({ type, location, resource }));
}

test('the others are told of each change', async () => {
  const { join, knobs, id } = await openTestConference();
  const anna = await join('Anna');
  const ben = await join('Ben');
  // Ben as Anna's client knows him. Changing this record sends a request about Ben on Anna's
  // behalf.
  const benAtAnna = await anna.meets(ben);
  // Pairs of an action and the one event it must raise at Ben. Order matters: the recording events
  // already bear the new conference name, and later ones the name Ann. The message to the
  // application has no event of its own, so the microphone's media change must be the first thing
  // Ben hears after it.
  const changes: [() => Promise<unknown>, string][] = [
    [() => anna.conference.setName('Planning'), 'onConferenceNameChanged Planning'],
    [() => anna.conference.startRecording(), 'onConferenceRecordingStarted Planning'],
    [() => anna.conference.stopRecording(), 'onConferenceRecordingStopped Planning'],
    [() => anna.me.setName('Ann'), 'onParticipantNameChanged Ann'],
    [() => anna.me.setPriority(3), 'onParticipantPriorityChanged Ann'],
    [() => benAtAnna.setRole(ParticipantRole.ATTENDEE), 'onMeRoleChanged Ben'],
    [
      () => anna.me.sendMessageToApplication('Unseen').then(() => anna.microphone.acquire()),
      'onParticipantMediaChanged Ann',
    ],
    [() => anna.me.sendMessageToParticipant('Hello', benAtAnna), 'onMeReceivedMessageFromParticipant Ben Hello Ann'],
    [() => knobs.sendApplicationMessage(id, 'Five minutes'), 'onMeReceivedMessageFromApplication Ben Five minutes'],
  ];
  for (const [change, event] of changes) {
    await change();
    // The whole list is compared, so a surplus event that has come by then fails as well.
    await told(ben).toEqual([event]);
    // Emptied in place, because the member goes on writing to the same array.
    ben.events.length = 0;
  }
  expect(anna.conference.getName()).toBe('Planning');
  expect([anna.me.getPriority(), benAtAnna.getRole()]).toEqual([3, 'attendee']);

  // The request is refused, and setName stores a name only after an answer, so Ben's copy keeps
  // the old one.
  await expect(ben.conference.setName('Mine')).rejects.toThrow('HTTP response status code: 403');
  expect(ben.conference.getName()).toBe('Planning');
  VeskoSDK.exit2(anna.session);
  await told(ben).toEqual(['onParticipantExited Ann']);
});

test('an own change is taken from the answer and raises no event', async () => {
  const { join, knobs, id } = await openTestConference();
  const anna = await join('Anna');
  // The answered name differs from the one sent, which shows that the answer is what gets stored.
  await knobs.answerWith({ path: `/${id}/`, method: 'PATCH', body: { name: 'Trimmed' } });
  // An empty body is enough here, as startRecording looks only at whether the request succeeded.
  await knobs.answerWith({ path: '/recording/start', body: '' });
  await anna.conference.setName(' Trimmed ');
  await anna.conference.startRecording();
  expect([anna.conference.getName(), anna.conference.isRecording(), anna.events]).toEqual(['Trimmed', true, []]);
});

test.each([
  ['the conference ends', 'onConferenceEnded Weekly sync'],
  ['the service expels', 'onMeExpelled Anna'],
  ['a request is answered with 404', 'onMeExpelled Anna'],
])('when %s, the session closes and lets go of its media', async (cause, event) => {
  const { join, knobs, id } = await openTestConference();
  await knobs.addSampleParticipants(id, 1);
  const anna = await join('Anna');
  // Gives Anna a picture of her own to lose, so that the check for sending video at the end means
  // something.
  await anna.camera.acquire();
  // Plays another participant's stream, to see that a tile is emptied when the session closes.
  const tile = play('video', anna.conference.getParticipants()[0]?.getMediaStream());
  expect(tile.srcObject).not.toBeNull();

  if (cause === 'the conference ends') await knobs.endConference(id);
  else if (cause === 'the service expels') await knobs.expelFromConference(id, anna.id);
  else {
    // No notification arrives in this case; the 404 to her own request has to lead to the same
    // event.
    await knobs.answerWith({ path: '/messages', status: 404 });
    await expect(anna.me.sendMessageToAll('Hello')).rejects.toMatchObject({ status: 404 });
  }
  // Only the last event counts, since others may have come before it.
  await expect.poll(() => anna.events.at(-1), PATIENTLY).toBe(event);
  expect([anna.session.getConference(), anna.session.getWebRtcConnection(), tile.srcObject]).toEqual([
    null,
    null,
    null,
  ]);
  // Me asks the connection, which must still answer after its end, while publishing on it throws.
  expect(anna.me.isStreamingVideo()).toBe(false);
  expect(() => anna.me.setMediaStream(null)).toThrow('WebRTC connection has been already destroyed');
});

test('a join that fails leaves no connection behind, and the next one works', async () => {
  const { join, knobs, id, uri } = await openTestConference();
  const { token } = await knobs.admitToConference(id, { name: 'Anna' });
  // Each connection attempt opens a data channel, so the spy's contexts collect all peer
  // connections, including those no session hands out.
  const opened = vi.spyOn(RTCPeerConnection.prototype, 'createDataChannel');
  const path = `/${id}/`;
  // Each answer spoils a later step than the one before or spoils it differently: the status, the
  // JSON, the session description, and at last the fetch of the conference after the offer was
  // accepted.
  const failures: [Parameters<typeof knobs.answerWith>[0], string][] = [
    [{ path, status: 404 }, 'HTTP response status code: 404'],
    [{ path, body: '<html>Gateway</html>', contentType: 'text/html' }, 'JSON'],
    [{ path, body: '{"sdp": "v=' }, 'JSON'],
    [{ path, body: {} }, 'no session description'],
    [{ path, body: { sdp: 'rubbish' } }, 'SessionDescription'],
    [{ path, method: 'GET', status: 500 }, 'HTTP response status code: 500'],
    [{ path, method: 'GET', body: { id, participants: [] } }, 'no conference with participants'],
  ];
  for (const [answer, reason] of failures) {
    // Replaces one answer per round, so each join fails for its own reason.
    await knobs.answerWith(answer);
    await expect(VeskoSDK.join(uri, token, new SessionOptions())).rejects.toThrow(reason);
  }
  // A token that the service does not know, sent to an address with a trailing slash, must fail
  // with the service's 401 and nothing else.
  await expect(VeskoSDK.join(`${uri}/`, 'guessed', new SessionOptions())).rejects.toMatchObject({ status: 401 });

  const states = (opened.mock.contexts as RTCPeerConnection[]).map(({ signalingState }) => signalingState);
  // Seven prepared failures and the guessed token make eight connections, and each must be closed.
  expect(states).toEqual(Array(failures.length + 1).fill('closed'));
  expect((await join('Ben')).session.getState()).toBe(SessionState.NORMAL);
});

test('without any candidate a join fails after ten seconds', async () => {
  const { knobs, id, uri } = await openTestConference();
  const { token } = await knobs.admitToConference(id, { name: 'Anna' });
  // Gathering starts with the local description.
  const described = vi.spyOn(RTCPeerConnection.prototype, 'setLocalDescription').mockResolvedValue();
  // Session is used directly, so `open` can be started and watched without the steps of
  // VeskoSDK.join.
  const { Session } = await import('./Session');
  // Faking more than these two could stall the requests and promises that the join needs.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  // The catch is attached at once, so the rejection is never unhandled, and the error becomes a
  // text that can be compared.
  const outcome = new Session(uri, token, null, new SessionOptions()).open().catch(String);
  // This wait moves the timers on.
  await vi.waitFor(() => expect(described).toHaveBeenCalled(), { timeout: 45_000, interval: 5 });
  // The wait above moved the clock by 5 ms per try at most, so these ten seconds carry it past the
  // limit, wherever in that wait the limit began.
  vi.advanceTimersByTime(10_000);
  expect(await outcome).toBe('Error: Connection failed');
});

test('a join that is given up does not go on', async () => {
  const { knobs, id, uri } = await openTestConference();
  const { token } = await knobs.admitToConference(id, { name: 'Anna' });
  // With its offer held back, the join stays open until the test ends it.
  await knobs.holdOffers(id);
  const opened = vi.spyOn(RTCPeerConnection.prototype, 'createDataChannel');
  const ending = new AbortController();
  const outcome = VeskoSDK.join(uri, token, new SessionOptions(), ending.signal).catch(({ name }) => name);
  // Aborting before a connection exists would not show that an open one gets closed.
  await expect.poll(() => opened.mock.calls.length, PATIENTLY).toBe(1);
  ending.abort();
  expect(await outcome).toBe('AbortError');
  expect((opened.mock.contexts[0] as RTCPeerConnection).signalingState).toBe('closed');
});

test('a join fails soon when the way that was agreed on leads nowhere', async () => {
  const { knobs, id, uri } = await openTestConference();
  const { token } = await knobs.admitToConference(id, { name: 'Anna' });
  // The service still answers the offer, but no media path can come about.
  await knobs.cutMedia('Anna', true);
  const described = vi.spyOn(RTCPeerConnection.prototype, 'setRemoteDescription');
  const { Session } = await import('./Session');
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const failed = vi.fn();
  new Session(uri, token, null, new SessionOptions()).open().catch(failed);
  // This wait moves the timers on.
  await vi.waitFor(() => expect(described).toHaveBeenCalled(), { timeout: 45_000, interval: 5 });
  // The mock has recorded the promise that the real call returned. Awaiting it makes sure that the
  // description is applied before the clock jumps.
  await described.mock.results[0]?.value;
  vi.advanceTimersByTime(8000);
  // The engine itself would say so seconds later.
  await vi.waitFor(() => expect(failed.mock.calls.join()).toBe('Error: Connection failed'));
});

test('waits longer after each failure in a row, opens once for each, and starts again at 0 after a success', async () => {
  const { join, knobs } = await openTestConference();
  const anna = await join('Anna');
  const { connection } = anna.session;
  const warned = warnings();
  // Takes the seconds out of the warning texts; warnings of another kind give an empty array,
  // which flatMap drops.
  const delays = () => warned.flatMap(([text]) => /reopened in (\d+) seconds after a failure:/.exec(text)?.[1] ?? []);
  // Nothing is really opened, so the failures below are the only ones and the calls can be
  // counted.
  const open = vi.spyOn(connection, 'open').mockImplementation(() => {});
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  for (let failure = 0; failure < 12; failure++) connection.onFailed(new Error('Connection failed'));
  // The wait equals the number of failures before it, up to ten: the first gives 0, the eleventh
  // 10, and the twelfth 10 as well instead of 11.
  expect(delays().join()).toBe('0,1,2,3,4,5,6,7,8,9,10,10');
  vi.advanceTimersByTime(9_999);
  // Each failure must cancel the timer of the one before. Otherwise the first one, with a wait of
  // 0, would have opened by now.
  expect(open).not.toHaveBeenCalled();
  vi.advanceTimersByTime(60_000);
  // A minute later there is still only one call, so no earlier timer was left over.
  expect(open).toHaveBeenCalledOnce();

  // From here on a real connection is opened, which needs real timers and the real `open`.
  vi.useRealTimers();
  open.mockRestore();
  connection.abort();
  connection.open();
  await told(anna).toContain('onSessionStateChanged NORMAL');
  const tenSecondsLater = performance.now() + 10_000;
  // The clock now stands ten seconds ahead, so the link seems to have held that long before it
  // ends.
  vi.spyOn(performance, 'now').mockReturnValue(tenSecondsLater);
  await knobs.endLinks();
  // The first twelve delays belong to the loop above. The next one is 0 instead of 10, so the
  // count has begun anew.
  await expect.poll(() => delays().slice(12), PATIENTLY).toEqual(['0']);
});

test('a device that finds its place taken by another one of the user hears so before it takes that back', async () => {
  const { join, uri } = await openTestConference();
  const laptop = await join('Anna');
  warnings();
  // The laptop gives up as soon as it hears of it; if it went on, both devices would keep taking
  // the place from each other.
  const taken = vi.fn(() => laptop.session.close());
  laptop.session.setListener({ onTakenElsewhere: taken });
  // The same token makes the service see the same participant on a second device.
  const phone = await VeskoSDK.join(uri, laptop.token, new SessionOptions());
  onTestFinished(() => VeskoSDK.exit2(phone));
  const onSessionStateChanged = vi.fn();
  phone.setListener({ onSessionStateChanged });
  await expect.poll(() => taken.mock.calls, PATIENTLY).toHaveLength(1);
  // The phone's link was never touched while the laptop found out.
  expect(onSessionStateChanged).not.toHaveBeenCalled();
});

test('a device whose own microphone has opened its way again is not taken for another one of the user', async () => {
  const { join, knobs, id } = await openTestConference();
  const anna = await join('Anna');
  warnings();
  const { Session } = await import('./Session');
  // The service appears to say that the user is online, which by itself would look like a second
  // device.
  const asked = vi.spyOn(Session, 'isOnline').mockResolvedValue(true);
  // Reopening now hangs at the offer, which leaves time to use the microphone while the session
  // has failed.
  await knobs.holdOffers(id);
  await knobs.endLinks();
  await told(anna).toContain('onSessionStateChanged FAILED');
  await anna.microphone.acquire();
  // Makes sure that the question was really asked before the offers are let through.
  await expect.poll(() => asked.mock.calls, PATIENTLY).toHaveLength(1);
  await knobs.release();
  // Just these two events: no word of another device stands between them.
  await told(anna).toEqual(['onSessionStateChanged FAILED', 'onSessionStateChanged NORMAL']);
});

test('tells what happened while it was away, also when the first fetch after that fails', async () => {
  const { join, knobs, id, server } = await openTestConference();
  const [leaving = ''] = await knobs.addSampleParticipants(id, 2);
  const anna = await join('Anna');
  // Read now, because the record is gone by the time the events are compared.
  const leavingName = anna.conference.getParticipantById(leaving)?.getName();
  warnings();

  // Held before the links end, so Anna can't come back until all the changes have been made.
  await knobs.holdOffers(id);
  await knobs.endLinks();
  await knobs.expelFromConference(id, leaving);
  await knobs.addEcho(id, anna.id);
  // A plain request instead of Anna's startRecording, which would set her own flag and so hide the
  // event that is expected below.
  await fetch(`${server.address}/${anna.session.getApplicationId()}/${id}/recording/start`, {
    method: 'POST',
    headers: { Authorization: `Bearer ${anna.token}` },
  });
  // The first fetch after the return fails, so the changes can only come from a later one.
  await knobs.answerWith({ path: `/${id}/`, method: 'GET', status: 503 });
  await knobs.release();

  // The order follows updateEntireModel: conference, exits, arrivals. The session counts as NORMAL
  // only after that.
  await told(anna).toEqual([
    'onSessionStateChanged FAILED',
    'onConferenceRecordingStarted Weekly sync',
    `onParticipantExited ${leavingName}`,
    'onParticipantJoined Echo',
    'onSessionStateChanged NORMAL',
  ]);
});

test('a fetch that a notification has overtaken does not take it back', async () => {
  const { join, knobs, id } = await openTestConference();
  const [leaving = ''] = await knobs.addSampleParticipants(id, 1);
  const anna = await join('Anna');
  // Puts the session in the state of a lost link without cutting the real one.
  anna.session.setState(SessionState.FAILED);

  anna.session.connection.onOpened();
  // Both notifications come in the same turn as the opening, before any answer can have arrived.
  // The service knows nothing of them, so its answer contradicts both.
  notify(anna, 'updated', '/participants/late', { id: 'late', name: 'Vera', online: true });
  notify(anna, 'deleted', `/participants/${leaving}`);
  await told(anna).toContain('onSessionStateChanged NORMAL');
  // Vera stays though the fetch lacks her, and the sample participant stays away though the fetch
  // has him.
  expect(anna.conference.getParticipants().map(({ name }) => name)).toEqual(['Vera']);
});

test('notifications that make no sense cost a warning at most', async () => {
  const { join } = await openTestConference();
  const anna = await join('Anna');
  const warned = warnings();
  const vera = { id: 'vera', name: 'Vera', online: true };

  // The number parses but has no type and is dropped silently. The broken text is not JSON and
  // gives the first warning.
  for (const text of ['4002', '{"type": "upd']) anna.session.connection.onMessageReceived(text);
  notify(anna, 'moved', '/participants/vera', vera);
  notify(anna, 'created', '/participants/vera', { ...vera, online: false });
  // Without a resource the parser refuses it, which gives the second warning.
  notify(anna, 'created', '/participants/vera');
  notify(anna, 'deleted', '/participants/nobody');
  notify(anna, 'updated', '/elsewhere', vera);
  // She is unknown at this point, so the update lets her join; the creation after it changes
  // nothing, and going offline makes her exit.
  notify(anna, 'updated', '/participants/vera', vera);
  notify(anna, 'created', '/participants/vera', vera);
  notify(anna, 'updated', '/participants/vera', { ...vera, online: false });

  // Nine of the texts and notifications before this raise nothing at the listener; only her
  // arrival and her exit do.
  expect(anna.events).toEqual(['onParticipantJoined Vera', 'onParticipantExited Vera']);
  expect(warned.map(([text]) => text)).toEqual([
    'Can\'t parse notification `{"type": "upd`:',
    expect.stringContaining("Can't parse notification"),
  ]);
});

test('an event that the listener has no method for goes to the log', async () => {
  const { knobs, id, uri } = await openTestConference();
  const { token } = await knobs.admitToConference(id, { name: 'Anna' });
  const info = vi.spyOn(console, 'info').mockImplementation(() => {});
  warnings();
  // The listener has this one method, so the exit below finds none.
  const onParticipantJoined = vi.fn();
  const session = await VeskoSDK.join2(uri, token, { onParticipantJoined });
  onTestFinished(() => VeskoSDK.exit2(session));

  const [sample = ''] = await knobs.addSampleParticipants(id, 1);
  await knobs.expelFromConference(id, sample);
  // The log holds the exit alone: the arrival went to the listener's method and is not logged as
  // well.
  await expect.poll(() => info.mock.calls.flat(), PATIENTLY).toEqual([`Participant ${sample} exited`]);
  expect(onParticipantJoined).toHaveBeenCalledOnce();
});
