/*
 * Drives the location picker in a real browser against a staged server, from the search for a
 * position to the message that goes out. The device's answer is a spy on getCurrentPosition, while
 * the estimate, the addresses and the tiles come from the server, whose knobs can hold or replace
 * an answer. Most tests sign in, open the picker and read the sent copies from the event bus. What
 * they guard is mainly order: late positions and late addresses must not disturb a point that was
 * chosen since.
 */
import { page, userEvent } from '@vitest/browser/context';
import { afterEach, expect, test, vi } from 'vitest';
import { APP_EVENTS, channel, eventBus } from '../../core/bus';
import { MessageModel } from '../../records/messages';
import { stageWithServerEachTest } from '../../testing';
import { GeolocationService } from './GeolocationService';
import { LocationMapsView } from './LocationMapsView';

const stage = stageWithServerEachTest();
// The spies sit on shared objects, navigator.geolocation and GeolocationService, so without this
// they would leak into the next test.
afterEach(() => vi.restoreAllMocks());

const FALLBACK = { lat: 55.753595, lng: 37.621031 };
const send = page.getByRole('button', { name: 'Send' });
const marker = page.getByRole('button', { name: 'Chosen point' });
/**
 * Looked up anew at each call, so it can be polled, and gives undefined once the popup is gone.
 */
const title = () => document.querySelector('.js-popup-title')?.textContent;
/**
 * Counted from the map's top left corner, so a larger x is a point further east.
 */
const clickMap = (x: number) =>
  userEvent.click(document.querySelector('.modal-map') as Element, { position: { x, y: 60 } });

/**
 * Without coordinates the device refuses, which sends getLocation on to the estimate from the
 * network.
 */
function deviceAnswers(coords?: Partial<GeolocationCoordinates>) {
  vi.spyOn(navigator.geolocation, 'getCurrentPosition').mockImplementation((found, refused) =>
    coords ? found({ coords } as GeolocationPosition) : refused?.({ code: 1 } as GeolocationPositionError),
  );
}

/**
 * Returns once the marker is visible. The marker joins the map only when a point is chosen, so
 * from then on Send has something to send. The array fills later, as messages go out.
 */
async function openPicker() {
  const { newToken } = await stage.signIn();
  const shown: MessageModel[] = [];
  eventBus.on(APP_EVENTS.NEW_LOCAL_MESSAGE, (copy) => shown.push(new MessageModel(copy)));
  const view = new LocationMapsView({ roomID: `3-${stage.server.roomId}` }).open();
  stage.onClose(() => view.remove());
  await expect.element(marker).toBeVisible();
  return { shown, token: newToken };
}

// "Not found" becomes NaN, which fails the range check. The third body fits the pattern of a call,
// but its argument is no JSON, so parsing throws before anything could run. Both end at the
// fallback.
test.each([
  ['a position', 'callback({"latitude":"52.5","longitude":13.4});', { lat: 52.5, lng: 13.4 }],
  ['no position', 'callback({"latitude":"Not found"})', FALLBACK],
  ['code', 'callback((document.title = "run", {"latitude":1,"longitude":2}))', FALLBACK],
])('without the device, an estimate that holds %s gives the point', async (_what, body, point) => {
  deviceAnswers();
  await stage.server.knobs.answerWith({ path: '/jsonp', body, contentType: 'text/javascript' });
  expect(await GeolocationService.getLocation()).toEqual(point);
  expect(document.title).not.toBe('run');
});

test('with no position and no address the map opens at the fixed point, which can be sent', async () => {
  deviceAnswers();
  // The estimate never answers, so its own limit of 2000 ms has to end it before the marker can
  // appear.
  await stage.server.knobs.hold('/jsonp');
  await stage.server.knobs.answerWith({ path: '/reverse', status: 500 });
  const { shown } = await openPicker();
  await send.click();
  expect(shown.map((message) => message.get('location'))).toEqual([FALLBACK]);
  expect(document.querySelector('.map-popup')).toBeNull();
});

test('a clicked point goes as a silent reply with its own address, and no map service sees the token', async () => {
  deviceAnswers({ latitude: 48.1, longitude: 11.5 });
  // The id matters: a reply target without one is treated as no reply at all.
  const replied = new MessageModel({ _id: 'a'.repeat(24), type: 1, message: 'Where?' });
  const closeReply = vi.fn();
  channel('chats-channel').reply(APP_EVENTS.MESSAGE_REPLY_MODEL, () => replied);
  stage.onClose(() => channel('chats-channel').stopReplying(APP_EVENTS.MESSAGE_REPLY_MODEL));
  channel('chats-channel').on(APP_EVENTS.MESSAGE_REPLY_CLOSE, closeReply);
  const { shown, token } = await openPicker();
  // The first address must have arrived before the server's answer is replaced, or the new answer
  // could belong to the first point.
  await expect.poll(title).toMatch(/^Westmoor, Larkfield, /);

  await stage.server.knobs.answerWith({ path: '/reverse', body: { address: { city: '<b>Town', road: 'Mill Lane' } } });
  await clickMap(60);
  // The tag must show up as plain letters, and the two blanks at the end belong to the address.
  await expect.poll(title).toBe('<b>Town, Mill Lane  ');
  await send.click({ button: 'right' });
  await page.getByRole('menuitem', { name: 'Send without sound' }).click();

  expect(shown[0]?.getMessage()).toBe('<b>Town, Mill Lane  ');
  expect(shown[0]?.get('repliedMessageId')).toBe(replied.get('_id'));
  // The map is centred on longitude 11.5, and x = 60 lies to the left of its middle, hence further
  // west.
  expect(shown[0]?.get('location')?.lng).toBeLessThan(11.5);
  expect(closeReply).toHaveBeenCalledOnce();
  // The stored values are JSON already, and stringify escapes their quotes once more, hence the
  // backslash in the pattern.
  expect(JSON.stringify(Object.values(localStorage))).toMatch(/silent\\":1/);
  const toMaps = (await stage.server.record()).requests.filter(({ path }) => path.startsWith('/maps'));
  // The map stands at zoom 13, and its tiles are asked for one level lower.
  expect(toMaps.some(({ path }) => path.includes('/tiles/12/'))).toBe(true);
  expect(JSON.stringify(toMaps)).not.toContain(token);
});

test('while the device is still looking, the map is there, and a point can be chosen by hand', async () => {
  // Keeps the success callback, so that the test decides when the device answers.
  let answer: PositionCallback = () => {};
  vi.spyOn(navigator.geolocation, 'getCurrentPosition').mockImplementation((found) => (answer = found));
  await stage.signIn();
  const view = new LocationMapsView({ roomID: `3-${stage.server.roomId}` }).open();
  stage.onClose(() => view.remove());
  await expect.poll(() => document.querySelector('.leaflet-tile')).not.toBeNull();
  await expect.element(send).toBeDisabled();
  // The map is there but nothing is chosen yet: the spot it opens at doesn't count as a choice.
  expect(marker.query()).toBeNull();

  await clickMap(60);
  await expect.element(marker).toBeVisible();
  await expect.element(send).toBeEnabled();
  const chosen = title();
  // The position comes after the click, so it must neither move the choice nor change the title.
  answer({ coords: { latitude: 48.1, longitude: 11.5 } } as GeolocationPosition);
  await Promise.resolve();
  expect([document.querySelector('.js-submit-btn')?.matches(':disabled'), title()]).toEqual([false, chosen]);
});

test('Enter sends the point that the mouse has chosen, and on the map it chooses another one', async () => {
  // Neither callback is ever called, so each point here comes from the keyboard or the mouse.
  vi.spyOn(navigator.geolocation, 'getCurrentPosition').mockReturnValue();
  await stage.signIn();
  const sent = vi.fn();
  eventBus.on(APP_EVENTS.NEW_LOCAL_MESSAGE, sent);
  const view = new LocationMapsView({ roomID: `3-${stage.server.roomId}` }).open();
  stage.onClose(() => view.remove());
  await expect.poll(() => document.querySelector('.leaflet-tile')).not.toBeNull();
  // Tab moves the focus to the map, where Enter chooses the middle. The same key also bubbles up
  // to the popup, which must not send yet.
  await userEvent.keyboard('{Tab}{Enter}');
  await expect.element(send).toBeEnabled();
  expect([document.activeElement?.className, sent.mock.calls.length]).toEqual([
    expect.stringContaining('modal-map'),
    0,
  ]);
  await clickMap(60);
  await userEvent.keyboard('{Enter}');
  expect([sent.mock.calls.length, document.querySelector('.map-popup')]).toEqual([1, null]);
});

test('a moved point never goes with the address of another one, however late the answers come', async () => {
  deviceAnswers({ latitude: 48.1, longitude: 11.5 });
  // One entry for each request, in order: 0 for the device's point, 1 for the first click, 2 for
  // the second. The mock ignores the abort signal, so even an outdated request can still answer.
  const answers: ((address: string) => void)[] = [];
  vi.spyOn(GeolocationService, 'getLocationNameByCoordinates').mockImplementation(
    (latLng) => new Promise((resolve) => answers.push((address) => resolve({ address, latLng }))),
  );
  const { shown } = await openPicker();
  await clickMap(60);
  await expect.poll(() => answers.length).toBe(2);
  // Answered in reverse, so the older address arrives last and would win if it weren't dropped.
  answers[1]?.('Newer');
  answers[0]?.('Older');
  await expect.poll(title).toBe('Newer');
  await clickMap(120);
  // The third request stays open, so the title falls back to the general word and the message goes
  // without text.
  await expect.poll(title).toBe('Location');
  await send.click();
  expect(shown[0]?.getMessage()).toBe('');
});

test('a map that is closed while it changes its zoom ends without an error', async () => {
  deviceAnswers();
  // An exception inside a timer reaches no promise of the test, only the window's error event.
  // preventDefault keeps the browser from reporting it as well.
  const fail = vi.fn((event: ErrorEvent) => event.preventDefault());
  addEventListener('error', fail);
  stage.onClose(() => removeEventListener('error', fail));
  await openPicker();
  await page.getByRole('button', { name: 'Zoom in' }).click();
  await userEvent.keyboard('{Escape}');
  // Longer than any change of zoom takes.
  await new Promise((resolve) => setTimeout(resolve, 500));
  expect([fail.mock.calls, document.querySelector('.modal-map')]).toEqual([[], null]);
});
