/*
 * Runs the whole host against a scripted desktop and compares three things: the log-in entry, the
 * stored setting and what the page is told. Writing to desktop.logInEntry directly plays a change
 * made outside the application.
 */
import { expect, test } from 'vitest';
import { ScriptedDesktop } from '../../../runtime/testing/ScriptedDesktop';
import { IpcAutoLaunchEvent } from '../../../shared/channels';
import { startHost, type TestHost } from '../../testing/startHost';

const installed = { record: { packaged: true } };
const isOn = (host: TestHost) => host.page.invoke(IpcAutoLaunchEvent.getIsAutoLaunchEnabled);
const toggle = (host: TestHost) => host.page.invoke(IpcAutoLaunchEvent.toggleAutoLaunch);

test('an installed application registers at its first start, and the entry follows the setting from then on', async () => {
  const host = await startHost(installed);
  const { desktop } = host.runtime;
  expect([desktop.logInEntry, await isOn(host)]).toEqual([['--hidden'], true]);

  expect([await toggle(host), desktop.logInEntry]).toEqual([false, undefined]);
  // The entry comes back behind the application's back; as the setting is false, the next start
  // removes it again.
  desktop.logInEntry = ['--hidden'];
  const next = await host.restart();
  expect([desktop.logInEntry, await isOn(next)]).toEqual([undefined, false]);

  expect([await toggle(next), next.savedSettings().APP_AUTO_LAUNCH]).toEqual([true, true]);
  // Now the setting is true and the entry is gone. The page reads false, and toggling asks the
  // entry, not the setting, so it registers again.
  desktop.logInEntry = undefined;
  expect([await isOn(next), await toggle(next)]).toEqual([false, true]);
});

test('a registration that fails costs the start nothing, fails the request and leaves the setting', async () => {
  const desktop = new ScriptedDesktop();
  desktop.logInEntry = ['--hidden'];
  desktop.logInStart.set = () => Promise.reject(new Error('read-only'));
  const host = await startHost({ ...installed, desktop, settings: { APP_AUTO_LAUNCH: false } });
  expect(host.log()).toContain('read-only');

  // Without an entry the toggle takes the enabling path, whose set() rejects before the setting is
  // written.
  desktop.logInEntry = undefined;
  await expect(toggle(host)).rejects.toThrow('read-only');
  expect(host.savedSettings().APP_AUTO_LAUNCH).toBe(false);
});

test('"--hidden" keeps the window of an installed application away; a checkout knows no log-in start', async () => {
  const hidden = await startHost({ ...installed, args: ['--hidden'] });
  expect(hidden.main.state.isVisible).toBe(false);

  const checkout = await startHost({ args: ['--hidden'] });
  expect(checkout.main.state.isVisible).toBe(true);
  // Enabling returns early here, so the toggle still answers false.
  expect([await toggle(checkout), checkout.runtime.desktop.logInEntry]).toEqual([false, undefined]);
});
