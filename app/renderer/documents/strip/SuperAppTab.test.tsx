/*
 * Tests the service strip in a real browser page against a test server and a simulated host. Most
 * tests render the strip, act through its buttons or through host events, and then check the
 * stores, the calls sent to the host or the open subscriptions. They share one stage, which signs
 * in before each test. Much arrives asynchronously, so the tests poll for a state before they go
 * on to check that something did not happen.
 */
import { page } from '@vitest/browser/context';
import { Profiler } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { IpcConferenceEvent, IpcRpcEvent } from '../../../shared/channels';
import { queryClient } from '../../connection/query';
import { tell } from '../../core/alerts';
import { attention } from '../../core/attention';
import { APP_EVENTS, channel, eventBus } from '../../core/bus';
import { pageReload } from '../../core/connectivity';
import { CLIENT_ACTION, CLIENT_MESSAGE } from '../../notifications';
import { route } from '../../records/living';
import { inUsersTurn, stageWithServerEachTest, watchReload } from '../../testing';
import { button } from '../../testing/signInStage';
import { SuperAppTab, superAppStore } from '..';
import { suiteSettingsWith } from '../documents.fixture';
import { superAppNavigationStore } from './superAppNavigationStore';

const stage = stageWithServerEachTest();
// The suite is opened after signing in, and before a test renders the strip that depends on it.
beforeEach(async () => {
  await stage.signIn();
  await stage.server.knobs.openSuiteTo();
});
// Puts back real timers and the spied functions even if a test failed halfway, so that neither
// leaks into the next.
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

const answerSettings = (data: object) =>
  stage.server.knobs.answerWith({ path: '/settings', body: { code: 1, data }, times: 9 });
/**
 * Plays the host's report about the service's view.
 */
const navigate = (canGoBack: boolean, isLoading = false) =>
  stage.host.emitRpc('superApp.onNavigationStateChanged', { canGoBack, isLoading });

/** The procedures that the page is subscribed to now. */
function subscriptions(): string[] {
  // What is open is what was begun less what was ended, matched by id. Paths are cut to their last
  // part, so 'documentSettings.onRequest' reads 'onRequest'.
  const ended = stage.host.sentOn(IpcRpcEvent.unsubscribe).flat();
  const begun = stage.host.sentOn(IpcRpcEvent.subscribe).flat() as { id: string; path: string }[];
  return begun.filter(({ id }) => !ended.includes(id)).map(({ path }) => path.replace(/.*\./, ''));
}

test('the messenger comes first whatever its flags, and the host gets the same record each time it asks', async () => {
  // One module for each rule: an unusable address and icon, no access, not to be shown, and the
  // messenger with both flags off and in last place.
  const modules = [
    { Name: 'Unknown', Url: 'no address', Icon: 'icon.svg' },
    { Name: 'Mail', HasAccess: false },
    { Name: 'Tasks', ShowItem: false },
    { Name: 'Cordo', HasAccess: false, ShowItem: false },
  ];
  await answerSettings(suiteSettingsWith(modules));
  // Set before rendering, to show that the strip starts from the messenger even if another service
  // was active.
  superAppStore.getState().setActiveService({ name: 'Ombra', url: '' });
  const rendered = vi.fn();
  stage.render(
    <Profiler id="strip" onRender={rendered}>
      <SuperAppTab />
    </Profiler>,
  );

  await expect.element(button('Cordo')).toHaveAttribute('aria-current', 'true');
  const drawn = page
    .getByRole('button')
    .elements()
    .map((each) => [each.id, each.querySelector('svg, img')?.localName]);
  // Mail and Tasks are filtered out by their flags. 'Unknown' stays, but with an svg and no img,
  // because its icon can't be resolved against 'no address'.
  expect(drawn).toEqual([
    ['Cordo', 'svg'],
    ['Unknown', 'svg'],
  ]);

  // The host's requests would go unheard before this subscription is open.
  await expect.poll(subscriptions).toEqual(['onRequest']);
  // Forgets the renders up to here, so that the last check covers only the new message and the
  // host's two requests.
  rendered.mockClear();
  eventBus.trigger(APP_EVENTS.NEW_MESSAGE, { _id: 'other', roomID: '3-other' });
  stage.host.emitRpc('documentSettings.onRequest');
  stage.host.emitRpc('documentSettings.onRequest');
  // The expected order: the messenger, fourth in the list above, comes first, and the other three
  // follow as they were.
  const input = suiteSettingsWith([...modules.slice(3), ...modules.slice(0, 3)]);
  await expect.poll(() => stage.host.rpcCalls).toEqual(Array(2).fill({ path: 'documentSettings.submit', input }));
  expect(rendered).not.toHaveBeenCalled();
});

// Three ways to end up without a strip. Undefined `ModuleSettings` overrides the fixture's own, so
// the record fails its check on arrival.
test.each([
  ['the feature is off', () => stage.server.knobs.setFeature('nerlo-documents', false)],
  ['the settings have no modules', () => answerSettings({ ...suiteSettingsWith([]), ModuleSettings: undefined })],
  ['the settings fail', () => stage.server.knobs.answerWith({ path: '/settings', status: 500, times: 9 })],
])('when %s, there is no strip and the host waits for nobody', async (reason, arrange) => {
  // Keeps the failures that are expected here out of the test's output.
  vi.spyOn(console, 'error').mockImplementation(() => {});
  await arrange();
  stage.render(<SuperAppTab />);
  const stateOf = (key: string) => queryClient.getQueryState([key]);
  // Picks the query that the reason is about. Both settings cases wait for a failed fetch, and the
  // feature case waits for the features to arrive.
  const hasAnswer = () =>
    reason.includes('settings') ? stateOf('document-settings')?.fetchFailureCount : stateOf('system-feature')?.data;
  // Before the answer is in, the strip is missing anyway, so checking earlier would prove nothing.
  // The extra frame gives a wrongly shown strip time to appear.
  await expect.poll(hasAnswer).toBeTruthy();
  await new Promise(requestAnimationFrame);
  expect([page.getByRole('button').query(), subscriptions()]).toEqual([null, []]);
});

test('the strip of a messenger that is in front already chooses nothing: that would bring up a hidden window', async () => {
  const chosen = vi.fn();
  // Subscribed before rendering, so that a choice made while mounting would be caught too.
  stage.onClose(superAppStore.subscribe(chosen));
  stage.render(<SuperAppTab />);
  await expect.element(button('Cordo')).toHaveAttribute('aria-current', 'true');
  expect(chosen).not.toHaveBeenCalled();
});

test('back and reload follow the shown service, and 200 switches leave no subscription behind', async () => {
  stage.render(<SuperAppTab />);
  await button('Ombra').click();
  // Until the host reports something, there is no page to go back to.
  await expect.element(button('Back')).toHaveAttribute('aria-disabled');
  await expect.poll(subscriptions).toContain('onNavigationStateChanged');
  navigate(true);
  await button('Back').click();
  // The host has sent no loading report at this point: the click on Back alone makes Reload busy.
  // The next report ends that.
  await expect.element(button('Reload')).toHaveAttribute('aria-busy');
  navigate(false);
  await button('Reload').click();
  const input = { name: 'Ombra' };
  await expect
    .poll(() => stage.host.rpcCalls)
    .toEqual([
      { path: 'superApp.invokeHistoryGoBack', input },
      { path: 'superApp.invokeReload', input },
    ]);

  // Even rounds click Pintel and odd ones Cordo. Round 199, the last, is odd, so the run ends on
  // the messenger, where there is no navigation.
  for (let round = 0; round < 200; round++) {
    document.getElementById(round % 2 ? 'Cordo' : 'Pintel')?.click();
    // Waits just one microtask, so that the next click follows before slower work from the last
    // one has finished.
    await new Promise((resolve) => queueMicrotask(() => resolve(undefined)));
  }
  // Only the host's request for the settings is still listened to, so each navigation subscription
  // that was begun has also ended.
  await expect.poll(subscriptions).toEqual(['onRequest']);
  expect(button('Back').query()).toBeNull();
});

test('an answered call and the chat of a clicked notice come out from under a service', async () => {
  stage.render(<SuperAppTab />);
  const opens = (action: string) => channel('sw-channel').trigger(CLIENT_MESSAGE, { action });
  // Brings Ombra to the front, fires the event and reads the store at once, so the return to the
  // messenger has to happen within the event itself.
  const isOmbraLeft = async (event: () => unknown) => {
    await button('Ombra').click();
    event();
    return superAppStore.getState().activeService.name === 'Cordo';
  };
  // The cancelled call is the counterexample: a message from the same channel that must leave the
  // service in front.
  expect(await isOmbraLeft(() => opens(CLIENT_ACTION.CALL_CANCEL))).toBe(false);
  expect(await isOmbraLeft(() => opens(CLIENT_ACTION.CHAT_OPEN))).toBe(true);
  expect(await isOmbraLeft(() => stage.host.emit(IpcConferenceEvent.answerVoice, 'true', 'call'))).toBe(true);
});

test('the chats are out of sight from service to service, and the keyboard is back in its field after them', async () => {
  // A bare element in the chats' place, with one field to hold the focus, is handed to the strip
  // as what the services cover.
  const chats = Object.assign(document.createElement('main'), { className: 'chat-content' });
  chats.innerHTML = '<input aria-label="Message">';
  stage.page.append(chats);
  stage.render(<SuperAppTab covered={chats} />);
  const sights: boolean[] = [];
  // Records whether the page is in sight at each change of attention, so that a brief return
  // between two services would show up.
  stage.onClose(route(attention.events, { change: () => sights.push(attention.isPageInSight) }));
  const field = page.getByRole('textbox', { name: 'Message' });
  await field.click();
  await button('Ombra').click();
  await button('Pintel').click();
  await expect.poll(() => superAppStore.getState().activeService.name).toBe('Pintel');
  // The set has to hold exactly `false`: a single `true` would fail, and so would no change at
  // all.
  expect(new Set(sights)).toEqual(new Set([false]));
  await button('Cordo').click();
  // Focus returns to the field that had it before the first service was opened, without a click on
  // it.
  await expect.poll(() => document.activeElement).toBe(field.element());
  expect(attention.isPageInSight).toBe(true);
});

test('a dialog waits beneath a service, and does not lie over the strip', async () => {
  stage.render(<SuperAppTab />);
  await expect.element(button('Cordo')).toBeVisible();
  inUsersTurn(() => void tell('document-open-error'));
  // Judged by where the focus is, since a dialog that waits beneath a service still exists.
  const isInDialog = () => Boolean(document.activeElement?.closest('[aria-modal]'));
  await expect.poll(isInDialog).toBe(true);
  // By a link in a document window.
  superAppStore.getState().setActiveService({ name: 'Ombra', url: '' });
  // Waits until the messenger is no longer the current one before checking that the focus has left
  // the dialog.
  await expect.element(button('Cordo')).not.toHaveAttribute('aria-current');
  expect(isInDialog()).toBe(false);
  await button('Cordo').click();
  await expect.poll(isInDialog).toBe(true);
});

test("the page's reload leaves whoever works in a service there", async () => {
  const reload = watchReload();
  stage.render(<SuperAppTab />);
  await button('Ombra').click();
  await expect.element(button('Ombra')).toHaveAttribute('aria-current', 'true');
  // Asked for while a service is in front, so it has to be held back. It is not dropped: returning
  // to the messenger carries it out, once.
  pageReload.request();
  expect(reload).not.toHaveBeenCalled();
  await button('Cordo').click();
  await expect.poll(() => reload.mock.calls).toHaveLength(1);
});

test('a burst of updates counts by its first and last, and none passes to the next service', async () => {
  // Works on the store directly, without the strip, so the only subscription is the one begun
  // here.
  const { subscribeToService } = superAppNavigationStore.getState();
  subscribeToService('Ombra');
  // The subscription has to be open before fake timers take over, as the updates below need it.
  await expect.poll(subscriptions).toHaveLength(1);
  vi.useFakeTimers();
  const seen: boolean[] = [];
  stage.onClose(superAppNavigationStore.subscribe(({ isLoading }) => seen.push(isLoading)));
  // `isLoading` is true for even counts, so the burst starts with true at 0 and ends with false at
  // 9. Of the ten updates, just those two values are expected.
  for (let count = 0; count < 10; count++) navigate(true, count % 2 === 0);
  await vi.advanceTimersByTimeAsync(500);
  expect(seen).toEqual([true, false]);

  // One more update for Ombra comes right before the switch. Even after a second has passed,
  // nothing of it may show in Pintel's state, which has to stand at its initial values.
  navigate(true, true);
  stage.onClose(subscribeToService('Pintel'));
  await vi.advanceTimersByTimeAsync(1000);
  expect(superAppNavigationStore.getState()).toMatchObject({ canGoBack: false, isLoading: false });
});
