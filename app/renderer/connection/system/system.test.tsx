/*
 * Tests the way from the server's answers to the flags and features that components read, against
 * a staged server made anew for each test. Some tests drive the store directly, while others
 * render small components and poll the page, since answers arrive later. The cache is also checked
 * for what must vanish on a logout or a change of server.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { stageWithServerEachTest } from '../../testing';
import { ApiValidationError } from '../http';
import { queryClient } from '../query';
import { loginUserManager } from '../session';
import { AvailabilityFeaturesStore, systemApi, useAvailabilityFeatures, useSystemFeatures } from '.';

const stage = stageWithServerEachTest();
afterEach(() => void vi.restoreAllMocks());

/**
 * Shows two flags with different gates: version 1.10.3 opens reactions but not yet pins.
 */
function Gates() {
  const { isReactionsAvailable, isPinMessageAvailable } = useAvailabilityFeatures();
  return <p>{`reactions ${isReactionsAvailable}, pins ${isPinMessageAvailable}`}</p>;
}

function Features() {
  return JSON.stringify(useSystemFeatures());
}

const info = (version: string) => ({ version, artifact: '', name: '', group: '', time: '' });

// Numbers are compared part by part, not as text: 1.9.12 is below 1.10.2. A suffix on the third
// part closes every gate for 1.10.4-rc1, but does no harm in 1.11.0-rc1, where the second part has
// already decided.
test.each([
  ['1.9.12', 0],
  ['1.10', 0],
  ['1.x.9', 0],
  ['1.10.2', 1],
  ['1.10.3', 9],
  ['1.10.4-rc1', 0],
  ['1.10.4.1', 14],
  ['1.11.0-rc1', 14],
  ['2.0.0', 14],
])('a server of version %s opens %i gates', (version, count) => {
  AvailabilityFeaturesStore.getState().init(info(version));
  expect(Object.values(AvailabilityFeaturesStore.getState().featuresAvailability).filter(Boolean)).toHaveLength(count);
});

test('an answer that changes no flag wakes no reader of the flags', () => {
  const { init } = AvailabilityFeaturesStore.getState();
  init(info('1.10.4'));
  const onFlags = vi.fn();
  // Subscribed only after the first `init`, so that a call could come from the second alone. That
  // one does change the server info, but 1.10.4 and 1.10.5 open the same gates.
  stage.onClose(AvailabilityFeaturesStore.subscribe((state) => state.featuresAvailability, onFlags));
  init(info('1.10.5'));
  expect(onFlags).not.toHaveBeenCalled();
});

test('components share one request for the server info, which is asked again after a logout', async () => {
  stage.render(<Gates />);
  stage.render(<Gates />);
  await expect.poll(() => stage.page.textContent).toBe('reactions true, pins true'.repeat(2));
  expect(await stage.server.requests('/serverinfo')).toHaveLength(1);

  queryClient.setQueryData(['room', 'secret'], { name: 'Salaries' });
  // Set before the logout, because clearing the session is what leads to the new request.
  await stage.server.knobs.setVersion('1.10.3');
  loginUserManager.clear();
  expect(queryClient.getQueryData(['room', 'secret'])).toBeUndefined();
  await expect.poll(() => stage.page.textContent).toBe('reactions true, pins false'.repeat(2));
});

test("a new server's answers take the place of the old one's", async () => {
  // The first server must have answered, or there would be no old answer to replace.
  await expect.poll(() => AvailabilityFeaturesStore.getState().serverInfo).not.toBeNull();
  queryClient.setQueryData(['system-feature'], { isDocumentsEnabled: true });
  const other = await stage.moveToAnotherServer();
  expect(queryClient.getQueryData(['system-feature'])).toBeUndefined();
  await expect.poll(() => other.requests('/serverinfo')).toHaveLength(1);
});

test('a feature is on when enabled, telephony only when available too, and unknown names do no harm', async () => {
  const feature = (name: string) => ({ name, enabled: 1, available: 0, attributes: {} });
  // All three entries are enabled and none is available, which turns documents on and leaves
  // telephony off.
  await stage.server.knobs.answerWith({ path: '/feature', body: ['telephony', 'nerlo-documents', 'new'].map(feature) });
  stage.render(<Features />);
  await expect.poll(() => stage.page.textContent).toBe('{"isDocumentsEnabled":true,"isTelephonyEnabled":false}');
});

test('a server info with a foreign field type is refused', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  await stage.server.knobs.answerWith({ path: '/serverinfo', body: { ...info('1.11.0'), time: 1 }, times: 2 });
  await expect(systemApi.serverInfoQuery()).rejects.toThrow(ApiValidationError);
});
