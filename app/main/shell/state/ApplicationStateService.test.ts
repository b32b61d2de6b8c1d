/*
 * Follows sign-in, sign-out, session clearing, reset and relaunch through a started test host.
 * Most tests send the page's messages, let the work settle, and then look at what the fake runtime
 * recorded: cleared sessions, closed windows, and whether the program quits or relaunches.
 * Restarts show which facts outlive a run, and rejected clearings show what must not happen after
 * a failure.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { sentTo, settle, startHost } from '../../testing/startHost';
import { TYPES } from '../container';

const certificate = { fingerprint: 'sha256/one', subjectName: 's', issuerName: 'i', validExpiry: 1 };

test("each of the page's reports of sign-in and sign-out is passed on", async () => {
  const { container, page } = await startHost();
  const state = container.get(TYPES.ApplicationStateService);
  const heard: [string, boolean][] = [];
  for (const event of ['user-logged-in', 'user-logged-out'] as const) {
    // The state is read inside the listener, which proves that it was already updated when the
    // event went out. Two sign-ins in a row must give two events, so repeats are not swallowed.
    container.get(TYPES.Channels).on(event, () => heard.push([event, state.getIsUserLoggedIn()]));
  }
  for (const channel of ['ipc-user-logged-in', 'ipc-user-logged-in', 'ipc-user-logged-out']) page.send(channel);
  expect(heard).toEqual([
    ['user-logged-in', true],
    ['user-logged-in', true],
    ['user-logged-out', false],
  ]);
});

test("a server's partition is kept for the same user and emptied for the next, also after a restart", async () => {
  const partition = 'persist:https://one.example';
  const first = await startHost({ settings: { APP_SERVER_ADDRESS: 'https://one.example' } });
  // Returns the running total of clearings, not the number caused by this message, so an unchanged
  // number means that nothing was cleared.
  async function clearingsAfter(host: typeof first, ...message: [channel: string, userId?: string]) {
    host.page.send(...message);
    await settle();
    return host.runtime.sessions.partition(partition).cleared.data;
  }
  expect(await clearingsAfter(first, 'ipc-user-logged-in', 'anna')).toBe(0);
  expect(await clearingsAfter(first, 'ipc-user-logged-out')).toBe(0);
  expect(await clearingsAfter(first, 'ipc-user-logged-in', 'anna')).toBe(0);

  const host = await first.restart();
  // Only the first clearing after the restart fails. The second sign-in of `ben` must therefore
  // try again and bring the total to 1; had the failed attempt recorded him as the owner, it would
  // stay 0. The third finds him recorded and clears nothing.
  vi.spyOn(host.runtime.sessions.partition(partition), 'clearData').mockRejectedValueOnce(new Error('busy'));
  expect(await clearingsAfter(host, 'ipc-user-logged-in', 'ben')).toBe(0);
  expect(await clearingsAfter(host, 'ipc-user-logged-in', 'ben')).toBe(1);
  expect(await clearingsAfter(host, 'ipc-user-logged-in', 'ben')).toBe(1);
  expect(await clearingsAfter(host, 'ipc-reset-application-data-to-default-and-relaunch')).toBe(2);
});

test('documents stay open for the same user, and close when somebody else signs in, on another server too', async () => {
  const host = await startHost({ settings: { APP_SERVER_ADDRESS: 'https://one.example' } });
  const windows = host.container.get(TYPES.WindowManagementService);
  const signIn = async (userId: string) => {
    host.page.send('ipc-user-logged-in', userId);
    await settle();
  };
  await signIn('anna');
  const { parent } = await windows.createExternalWindow('external-window', { url: 'https://docs.example/1' });
  host.page.send('ipc-user-logged-out');
  await signIn('anna');
  expect(parent.state.isClosed).toBe(false);

  host.page.send('change-server-message', 'https://two.example');
  // The user changes together with the server, so a comparison limited to the users of one server
  // would miss that `anna` was here before.
  await signIn('vera');
  expect(parent.state.isClosed).toBe(true);
});

test('a reset relaunches with default settings, no trust and no page storage', async () => {
  const first = await startHost({ settings: { APP_THEME: 'dark' } });
  // Trust is added directly through the service, so the check after the restart can show that the
  // reset removed it from disk and not just from memory.
  first.container.get(TYPES.CertificateStorageService).addToTrustedCertificates(certificate, 'chat.example');
  first.page.send('ipc-reset-application-data-to-default-and-relaunch');
  await settle();
  expect(first.runtime.app).toMatchObject({ hasQuit: true, willRelaunch: true });
  expect(first.runtime.sessions.default.cleared.data).toBe(1);

  const { container } = await first.restart();
  expect(container.get(TYPES.PersistentStorage).get('APP_THEME')).toBe('classic');
  expect(container.get(TYPES.CertificateStorageService).isTrustedCertificate('sha256/one', 'chat.example')).toBe(false);
});

test('a reset that cannot clear the page storage does not relaunch into the same trouble', async () => {
  const host = await startHost();
  // Fails on every call, so the reset cannot succeed by trying again. The program must keep
  // running and log the error.
  vi.spyOn(host.runtime.sessions.default, 'clearData').mockRejectedValue(new Error('busy'));
  host.page.send('ipc-reset-application-data-to-default-and-relaunch');
  await settle();
  expect(host.runtime.app).toMatchObject({ hasQuit: false, willRelaunch: false });
  expect(host.log()).toContain('Error: busy');
});

test('a program whose engine has ended starts again as it was seen, unless it had only just begun', async () => {
  const { runtime, main } = await startHost({ args: ['--hidden', '--other', 'nerlo-cordo://link?url=x'] });
  // The two uptimes lie on either side of one minute: at 59 seconds a lost engine brings no
  // relaunch, at 61 it does. This keeps a program that fails right after its start from
  // relaunching over and over.
  const uptime = vi.spyOn(process, 'uptime').mockReturnValue(59);
  // `process` is shared beyond this test, so the real uptime is put back even when an expectation
  // fails.
  onTestFinished(() => uptime.mockRestore());
  runtime.app.emit('engineLost');
  expect(runtime.app.willRelaunch).toBe(false);

  uptime.mockReturnValue(61);
  runtime.app.emit('engineLost');
  // The link and `--hidden` are dropped from the first arguments, while `--other` is kept. After
  // the main window is closed, `--hidden` is added anew, so the flag follows the window's present
  // state and not how the program was started.
  expect(runtime.app.relaunchArgs).toEqual(['--other']);
  main.close();
  runtime.app.emit('engineLost');
  expect(runtime.app.relaunchArgs).toEqual(['--other', '--hidden']);
});

test("clearing the session signs the page out and empties the current server's partition", async () => {
  const host = await startHost();
  const state = host.container.get(TYPES.ApplicationStateService);
  // Taken for the second server before the page switches to it; the counts below then show that
  // clearing goes by the current address.
  const partition = host.runtime.sessions.partition('persist:https://two.example');
  host.page.send('change-server-message', 'https://two.example');
  await state.handleClearCurrentSession();
  expect(sentTo(host.main, 'ipc-logout')).toHaveLength(1);
  expect(partition.cleared).toEqual({ data: 1, cache: 1 });

  // A failed clearing has to reach the caller as well as the log, so the promise must reject.
  vi.spyOn(partition, 'clearCache').mockRejectedValue(new Error('busy'));
  await expect(state.handleClearCurrentSession()).rejects.toThrow('busy');
  expect(host.log()).toContain('Failed to clear current session: Error: busy');
});
