import { selfSignedCertificate } from '../../app/runtime/testing/selfSignedCertificate';
import { expect, type RunningApp, test } from '../support';
import { openSettings } from '../support/openSettings';
import type { HostScope } from '../support/storyHost';

test.scoped({ reusesPrograms: true });

const TRUST = 0;
const REJECT = 1;

function leaveQuestionsOpen({ desktop }: HostScope): void {
  desktop.dialogs.script.message = () => new Promise((click) => Object.assign(globalThis, { click }));
}

const questionsOf = (app: RunningApp) =>
  app.inHost(({ desktop }) => desktop.dialogs.messages.map(({ detail }) => detail));

async function answerQuestion(app: RunningApp, button: number): Promise<void> {
  await expect.poll(() => questionsOf(app)).toEqual([expect.stringContaining('• Subject: Home-made')]);
  await app.inHost((_scope, button) => Reflect.get(globalThis, 'click')(button), button);
}

const reach = (url: string) => fetch(url, { mode: 'no-cors', cache: 'no-store' }).then(() => 'reached', String);

test('five requests from two windows share one question, also while their page changes its route', async ({
  launch,
  startServer,
}) => {
  const url = `${(await startServer({ tls: selfSignedCertificate() })).address}/api/v2/test`;
  const app = await launch();
  await app.inHost(leaveQuestionsOpen);
  await app.inHost(async ({ container, TYPES }) => {
    await container.get(TYPES.WindowManagementService).createWindow('splash.html');
  });
  const [one, two] = [app.page, await app.window('splash.html')];

  const answers = [one, one, one, two, two].map((page, n) => page.evaluate(reach, `${url}?${n}`));
  await expect.poll(() => questionsOf(app)).toHaveLength(1);
  for (const page of [one, two]) await page.evaluate(() => history.pushState(null, '', '?elsewhere'));
  await answerQuestion(app, TRUST);
  expect(await Promise.all(answers)).toEqual(Array(5).fill('reached'));
  expect(await questionsOf(app)).toHaveLength(1);
});

test('an organisation with its own certificate is asked once, and every restart goes through', async ({
  world,
  startServer,
}) => {
  const server = await startServer({ tls: selfSignedCertificate() });
  const logins = () => server.record.events.filter(({ name }) => name === 'logined');
  const app = world.install({ server: server.address, prepare: leaveQuestionsOpen });

  // The page takes its server for lost when the question stays open for ten seconds.
  const start = app.start();
  await app.host.reported('engine');
  await Promise.all([start, answerQuestion(app, TRUST)]);
  await app.signIn(server.accounts[0]);
  await expect.poll(logins).toHaveLength(1);
  expect(await questionsOf(app)).toHaveLength(1);

  for (const run of [2, 3, 4]) {
    await app.restart();
    await expect.poll(logins).toHaveLength(run);
    await app.page.getByRole('navigation').first().waitFor();
    expect(await questionsOf(app)).toEqual([]);
    // The first try of a request is refused until the browser has been taught the certificate, and the chat list drops a
    // page that is on its way when the socket logs in. Each try has a number of its own.
    const lastStatuses = () =>
      app.page.evaluate(() => {
        const tries = (performance.getEntriesByType('resource') as PerformanceResourceTiming[]).filter(
          ({ name, initiatorType }) => name.startsWith('https:') && initiatorType === 'xmlhttprequest',
        );
        const lastStatus = new Map(
          tries.map(({ name, responseStatus }) => [name.replace(/[?&]_=\d+$/, ''), responseStatus]),
        );
        return [...new Set(lastStatus.values())];
      });
    await expect.poll(lastStatuses).toEqual([200]);
  }
  expect(app.log().match(/.*(\[main\] \[error\]|AxiosError|status: 0).*/g)).toBeNull();
  // A page that had lost its server would load anew on finding it.
  expect(app.log().match(/did-finish-load/g)).toHaveLength(4);

  // A host that the user has not been asked about yet, as after a move of the server.
  const address = server.address.replace('127.0.0.1', 'localhost');
  await app.inHost(({ container, TYPES }, to) => {
    container.get(TYPES.PersistentStorage).set('APP_SERVER_ADDRESS', to);
  }, address);
  const settings = await openSettings(app, 'Localization');
  const moved = app.page.evaluate(reach, address);
  await answerQuestion(app, REJECT);
  expect(await moved).toContain('Failed to fetch');
  await app.button('Sign in').waitFor();
  await settings.waitFor({ state: 'detached' });
});

test('on the server page, an address whose certificate is rejected is not taken, and one that is trusted is', async ({
  launch,
  server,
  startServer,
}) => {
  const app = await launch();
  for (const { button, sight, isTaken } of [
    { button: REJECT, sight: 'The server is unavailable', isTaken: false },
    { button: TRUST, sight: 'Change server', isTaken: true },
  ]) {
    const { address } = await startServer({ tls: selfSignedCertificate() });
    await app.inHost(leaveQuestionsOpen);
    await app.button('Change server').click();
    await app.page.getByPlaceholder('Server URL').fill(address);
    await app.button('Save').click();
    await answerQuestion(app, button);
    await app.sees(sight);

    await app.restart();
    await app.sees(isTaken ? address : server.address);
  }
});
