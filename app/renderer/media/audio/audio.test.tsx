/*
 * Runs the audio player in a real browser page, with items, header, playlist and call handling
 * working together on one store. Tests receive messages from a staged server, press the visible
 * controls and then read the store, the audio element or the text of the items. The store and the
 * playlist are shared by all tests, so each one ends by stopping the player and emptying the list.
 * Real clips play, which is why many checks poll while others deliberately read at once.
 */
import { page, userEvent } from '@vitest/browser/context';
import Backbone from 'backbone';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { APP_EVENTS, channel, eventBus } from '../../core/bus';
import { pageReload } from '../../core/connectivity';
import { log } from '../../core/logging';
import type { ChatRoom } from '../../records/chats';
import { groupEntry } from '../../records/chats/chats.fixture';
import { MessageModel } from '../../records/messages';
import { messageAt, withFile } from '../../records/messages/messages.fixture';
import { recordCalls, watchReload } from '../../testing';
import { AudioPlayer, AudioPlaylist, GroupMediaAudioService, type MediaMessageView, SoundPlayerStore } from '..';
import { askedPopups, mediaStageEachTest } from '../testing/mediaStage';

const stage = mediaStageEachTest();
const player = () => SoundPlayerStore.getState();
const header = page.getByRole('region', { name: 'Audio player' });
const within = (item: MediaMessageView | undefined) => page.elementLocator(item?.el as Element);
const press = (item: MediaMessageView | undefined, name: string) => within(item).getByRole('button', { name }).click();
/**
 * The label of the one visible button and the time beside it, such as "Play 00:06": what a user
 * can tell of the item's state.
 */
const sight = (item: MediaMessageView | undefined) =>
  `${item?.$('button:visible').attr('aria-label')} ${item?.$('.js-audio-duration').text()}`;
/**
 * Polls, because a start has to wait for the clip's metadata. While nothing plays the value is
 * false, which equals no name.
 */
const plays = (name: string) => expect.poll(() => player().isPlaying && player().soundSource?.soundName).toBe(name);
/**
 * Builds the shape that the playlist reads: a collection of months, each holding a collection of
 * clips, in the order shown.
 */
const monthsOf = (...months: MessageModel[][]) =>
  new Backbone.Collection(months.map((clips) => ({ messages: new Backbone.Collection(clips) })));

async function showClips(...names: string[]): Promise<MediaMessageView[]> {
  return (await stage.receive('audio', ...names)).map((record) => stage.showItem(record));
}

beforeEach(() => {
  GroupMediaAudioService.init();
  stage.render(<AudioPlayer />, stage.page.appendChild(document.createElement('div')));
  // The returned function runs after each test. Without it a loaded clip, the playlist or the ids
  // of deleted clips would leak into the next one.
  return () => {
    player().stop();
    AudioPlaylist.destroy();
    GroupMediaAudioService.destroy();
  };
});

test('each clip leads to the one listed above it, also to one that came later; the header follows and closes', async () => {
  const items = await showClips('A', 'B', 'C');
  const [a, b, c] = items.map(({ model }) => model) as [MessageModel, MessageModel, MessageModel];
  const months = monthsOf([b], [a]);
  AudioPlaylist.appendAttachment(months);
  // Added after the list was handed over. The list now shows C, B, A, and as playing goes upwards
  // the order is A, B, C.
  months.at(0).get('messages').unshift(c);

  await press(items[0], 'Play');
  for (const name of ['A', 'B', 'C']) {
    await plays(name);
    await expect.element(header.getByText(name, { exact: true })).toBeVisible();
    // Jumps to just before the end, so that the element ends by itself and the real ended event
    // leads to the next clip.
    player().seek(player().duration - 0.1);
  }
  await expect.poll(() => player().isEnded).toBe(true);
  // After the end the items show the full length again, not the place where the clip stopped.
  expect(items.map(sight)).toEqual(Array(3).fill('Play 00:06'));

  await header.getByRole('button', { name: 'Play', exact: true }).click();
  await plays('C');
  // The ended clip must have started over; had it kept its place, it would stand near its sixth
  // second.
  expect(player().audio?.currentTime).toBeLessThan(5);
  await header.getByRole('button', { name: 'Close the player' }).click();
  await expect.element(header).not.toBeInTheDocument();
  expect(sight(items[2])).toBe('Play 00:06');
});

test('a second list of the same clips repeats none, and a deleted clip is stepped over', () => {
  const clips = [3, 2, 1].map((minute) => new MessageModel(messageAt(minute, withFile('audio/mpeg'))));
  AudioPlaylist.appendAttachment(monthsOf(clips));
  // A new list object pushes the first one's clips into the earlier ones, so each clip is now
  // known twice and has to be filtered by its id.
  AudioPlaylist.appendAttachment(monthsOf(clips));
  eventBus.trigger(APP_EVENTS.DELETE_MESSAGE, { messageID: clips[1]?.id });
  // Playing order is clips[2], clips[1], clips[0]. With the middle one deleted, clips[2] leads to
  // clips[0]; the deleted clip is not found, and clips[0] is the last, so both give undefined.
  expect(clips.map(({ id }) => AudioPlaylist.playNext(id)?.messageId)).toEqual([undefined, undefined, clips[0]?.id]);
});

test('all items of a clip show its place, also one built late; another clip takes the player over', async () => {
  const [first, other] = await showClips('A', 'B');
  await press(first, 'Play');
  await plays('A');
  await press(first, 'Pause');
  expect(player().isPlaying).toBe(false);
  first?.$('.audio-progress-bar')[0]?.focus();
  // Home goes to 0 and the arrow adds 5 seconds, which gives the exact 00:05 below. The clip is
  // paused, so no tick can shift it.
  await userEvent.keyboard('{Home}{ArrowRight}');
  // A second item for the same message, built after the seek: no change of the store follows, so
  // it must draw itself on creation.
  const late = stage.showItem(first?.model.attributes);
  expect([first, late, other].map(sight)).toEqual(['Play 00:05', 'Play 00:05', 'Play 00:06']);

  const { width } = header.getByRole('slider').element().getBoundingClientRect();
  // A quarter of a clip of about six seconds is 1.5, shown as 00:01.
  await header.getByRole('slider').click({ position: { x: width / 4, y: 8 } });
  expect(sight(late)).toBe('Play 00:01');

  // A click on the bar of a clip that is not loaded starts that clip, and the first one falls back
  // to its full length.
  await within(other).getByRole('slider').click();
  await plays('B');
  expect([sight(first), sight(other)]).toEqual(['Play 00:06', expect.stringMatching(/^Pause/)]);
});

test('a call that rings while a clip is loading keeps it silent, and its small window shrinks the player', async () => {
  const [item] = await showClips('A');
  // Holds back the clip's file, so that the call arrives while the element is still loading.
  await stage.server.knobs.hold(item?.model.get('file')?.file?.name ?? '');
  await press(item, 'Play');
  eventBus.trigger(APP_EVENTS.START_INCOMING_CALL, {});
  await stage.server.knobs.release();
  // Waits until the clip could play. Checked earlier, it would be silent merely for want of data,
  // and the test would prove nothing.
  await expect.poll(() => player().audio?.readyState).toBe(HTMLMediaElement.HAVE_ENOUGH_DATA);
  expect([player().audio?.paused, player().isPlaying]).toEqual([true, false]);

  await recordCalls(stage).join('3-team', 'small');
  channel('group-media').trigger(APP_EVENTS.CHATS_MEDIA_VIEW_UPDATE);
  await expect.element(header.getByText('A', { exact: true })).not.toBeInTheDocument();
});

test('a call that the user makes silences a clip, which plays on in it when asked, and after it only when asked', async () => {
  const calls = recordCalls(stage);
  const [item] = await showClips('A');
  await press(item, 'Play');
  await plays('A');
  const ring = (isCalling: boolean) => {
    if (isCalling) calls.ring('3-team');
    else calls.end();
    // Read without polling: the pause has to take effect within the call's own event.
    return player().audio?.paused;
  };
  expect(ring(true)).toBe(true);
  await press(item, 'Play');
  await plays('A');
  // The end of a call must not pause a clip that the user started during it.
  expect(ring(false)).toBe(false);
  await press(item, 'Pause');
  // After a pause by hand, neither the start nor the end of another call sets the clip going.
  expect([ring(true), ring(false)]).toEqual([true, true]);
});

test('clips and videos take turns, also one that is still loading', async () => {
  const [clip] = await showClips('A');
  const film = stage.showItem((await stage.receive('video', 'a.webm'))[0]);
  const video = () => document.querySelector('video');
  await press(clip, 'Play');
  await plays('A');
  await within(film).getByRole('link').click();
  await expect.poll(() => video()?.currentTime).toBeGreaterThan(0);
  expect(player().isPlaying).toBe(false);

  // Plays the element directly, past the store, as media keys do. The store must learn of it from
  // the element's events and silence the video.
  await player().audio?.play();
  expect([player().isPlaying, video()?.paused]).toEqual([true, true]);
  // Unloads the clip, so that the next play has to fetch it again and meets the held file.
  player().stop();

  await stage.server.knobs.hold(clip?.model.get('file')?.file?.name ?? '');
  clip?.playMedia();
  // The video starts while the clip is still loading and so takes its turn; once loaded, the clip
  // must stay paused.
  await video()?.play();
  await stage.server.knobs.release();
  await expect.poll(() => player().audio?.readyState).toBe(HTMLMediaElement.HAVE_ENOUGH_DATA);
  expect([player().audio?.paused, video()?.paused]).toEqual([true, false]);
});

test.each<[string, (items: MediaMessageView[]) => unknown]>([
  [
    'its own deletion, with no item left',
    ([own]) => eventBus.trigger(APP_EVENTS.DELETE_MESSAGE, { _id: own?.remove().model.id }),
  ],
  [
    'the deletion of another shown clip',
    ([, other]) => eventBus.trigger(APP_EVENTS.DELETE_MESSAGE, { messageID: other?.model.id }),
  ],
  ['a loss of access', () => stage.changeRoom({ guestMessageAccessForbidden: 1 })],
])('a clip stops at %s', async (_, happen) => {
  const items = await showClips('A', 'B');
  await press(items[0], 'Play');
  await plays('A');
  // Kept beforehand, because stopping clears the store's reference and the element itself has to
  // be checked.
  const { audio } = player();
  happen(items);
  expect([player().soundSource, audio?.paused]).toEqual([null, true]);
});

test("the page's reload waits for the last clip of a row", async () => {
  const reload = watchReload();
  const items = await showClips('A', 'B');
  // Reversed to B, A as a list shows them, so that B follows A in playing.
  AudioPlaylist.appendAttachment(monthsOf(items.map(({ model }) => model as MessageModel).reverse()));
  await press(items[0], 'Play');
  await plays('A');
  // Asked for while A plays. Between A and B the store is ended for a moment, and the reload must
  // not slip through there.
  pageReload.request();
  player().seek(player().duration - 0.1);
  await plays('B');
  expect(reload).not.toHaveBeenCalled();
  player().seek(player().duration - 0.1);
  await expect.poll(() => reload.mock.calls.length).toBe(1);
});

test('a clip and a photo outlast the reading that follows an outage, unless it closes the chat to the user', async () => {
  const [clip] = await showClips('A');
  const photo = stage.showItem((await stage.receive('photo', 'lake'))[0]);
  // Puts a fresh server entry for the room into the chat, as a reading after an outage would.
  const read = (room: ChatRoom) => stage.chat.set(stage.chat.parse(groupEntry(stage.server.roomId, {}, room)));
  const seen = () => [player().isPlaying, document.querySelectorAll('.media-gallery__image').length];
  await press(clip, 'Play');
  await plays('A');
  await within(photo).getByRole('link').click();
  await expect.poll(seen).toEqual([true, 1]);

  // Flags that are present but 0 leave access open, so clip and photo both stay.
  read({ name: 'New', guestMessageAccessForbidden: 0, mobileOnlyMessageAccess: 0 });
  expect(seen()).toEqual([true, 1]);
  read({ name: 'New', guestMessageAccessForbidden: 0, mobileOnlyMessageAccess: 1 });
  expect(seen()).toEqual([false, 0]);
});

test('a clip can be played again after a change of access that did not concern its listener', async () => {
  const [item] = await showClips('A');
  // Access changes while no clip is loaded, and the player must still accept a later start.
  stage.changeRoom({ guestMessageAccessForbidden: 1 });
  await press(item, 'Play');
  await plays('A');
});

test('a clip that is missing says so, costs one log line, and plays at the next try once it is there', async () => {
  const logged = vi.spyOn(log, 'error').mockImplementation(() => {});
  onTestFinished(() => logged.mockRestore());
  const [item] = await showClips('A');
  await stage.server.knobs.answerWith({ path: item?.model.get('file')?.file?.name ?? '', status: 404 });
  const notices = askedPopups();
  await press(item, 'Play');
  await expect.poll(() => logged).toHaveBeenCalled();
  expect(notices).toMatchObject([{ title: 'The clip could not be played' }]);
  const reload = watchReload();
  pageReload.request();
  // A failed clip does not hold the reload back, since its element carries an error.
  expect(reload).toHaveBeenCalledOnce();
  await header.getByRole('slider').click();
  expect([sight(item), header.element().textContent]).toEqual(['Play 00:06', 'A']);

  // The failed element is not reused: play() sees its error and loads the clip into a new one.
  await press(item, 'Play');
  await plays('A');
  expect(logged).toHaveBeenCalledOnce();
});

test('a clip of endless length shows its time and no progress', async () => {
  // Replaced on the prototype, because the store creates the element itself.
  const endless = vi.spyOn(HTMLMediaElement.prototype, 'duration', 'get').mockReturnValue(Number.POSITIVE_INFINITY);
  onTestFinished(() => endless.mockRestore());
  const [item] = await showClips('A');
  await press(item, 'Play');
  await expect.poll(() => player().currentTime).toBeGreaterThan(0);
  // The store keeps an endless length as 0, and a seek with duration 0 does nothing.
  await within(item).getByRole('slider').click();
  expect([player().percent, stage.page.innerHTML.includes('NaN')]).toEqual([0, false]);
});
