/*
 * Checks when each notice of the list appears and goes away, against a test server whose version
 * can be set. The facts are put in place first, then the view is shown, and later changes reach it
 * through the app state or the app channel.
 */
import { page } from '@vitest/browser/context';
import { expect, test } from 'vitest';
import { appStateManager } from '../../core/app-state';
import { APP_EVENTS, channel } from '../../core/bus';
import { DeviceTypeProvider } from '../../core/device';
import { injector } from '../../core/injector';
import { localStorageManager } from '../../core/storage';
import { stageWithServerEachTest, watchReload } from '../../testing';
import { InfoMessagesListView } from '.';

const stage = stageWithServerEachTest();

/**
 * Everything is set before the view is created, because it reads the stored call flag just once,
 * in initialize.
 */
async function showBanners({ version = '1.11.0', canCall = true, userAgent = 'Chrome/140' } = {}) {
  await stage.server.knobs.setVersion(version);
  localStorageManager.set('ls_veskoSDK_initialized', canCall);
  injector.set('device.type.provider', new DeviceTypeProvider({}, userAgent));
  return stage.show(new InfoMessagesListView({ tagName: 'ul', className: 'info-messages' })).el;
}

test.each([
  [{ canCall: false, userAgent: 'Firefox/130' }, /^There may be problems with calls$/],
  [{ userAgent: 'Firefox/130' }, /^For working in calls and conferences we recommend/],
])('warns of calls with %j', async (facts, text) => {
  await expect.element(await showBanners(facts)).toHaveTextContent(text);
});

test('warns of an old server once its version is known, and takes no room without a warning', async () => {
  const list = await showBanners({ version: '1.7.3' });
  // The version hasn't arrived yet at this point, so even 1.7.3 gives no warning.
  expect(list).not.toBeVisible();
  await expect.element(list).toHaveTextContent('1.7.4');

  appStateManager.setSystemInfo([{ name: 'ss', instanceList: [{ status: 'UP', version: '1.7.4' }] }]);
  expect(list).not.toBeVisible();
});

test('offers an update while there is one, and reloads on a click', async () => {
  const reload = watchReload();
  const list = await showBanners();

  // A trigger redraws the list at once, which is why the last check needs no waiting.
  channel('app-channel').trigger(APP_EVENTS.APP_FRONTEND_UPDATE_AVAILABLE, true);
  await page.getByRole('button').click();
  // The reload is only watched, so the page lives on and the notice has to go by this event.
  channel('app-channel').trigger(APP_EVENTS.APP_FRONTEND_UPDATE_AVAILABLE, false);

  expect(reload).toHaveBeenCalledOnce();
  expect(list).not.toBeVisible();
});
