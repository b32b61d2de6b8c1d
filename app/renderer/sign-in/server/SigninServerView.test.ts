/*
 * Drives the server page in a real browser against test servers and a fake host. Most tests show
 * the view, save an address and then look at three things: what was sent to the host, which routes
 * were taken and whether an error is visible. A handover to the host is not yet a change of page,
 * so the tests check the two separately.
 */
import { page, userEvent } from '@vitest/browser/context';
import { expect, test } from 'vitest';
import { startTestServer } from '../../../../tests/support/page/testServer';
import { IpcDeeplinkEvent, IpcEntryEvent } from '../../../shared/channels/names';
import { appStateManager } from '../../core/app-state';
import { APP_EVENTS, eventBus } from '../../core/bus';
import { pageReload } from '../../core/connectivity';
import { BROADCAST_CHANNEL_MESSAGE } from '../../core/consts';
import { changeServer } from '../../startup/connectToServer';
import { watchReload } from '../../testing';
import { button, field, sees, signInStageEachTest } from '../../testing/signInStage';
import { SigninServerView } from './SigninServerView';

const stage = signInStageEachTest();
const address = field('Server URL');
/**
 * Read anew at each call, as polling needs. Each message is a list of its arguments, so a single
 * handover reads [[address]].
 */
const handedOver = () => stage.host.sentOn(IpcEntryEvent.changeServer);

async function save(text: string): Promise<void> {
  await address.fill(text);
  await userEvent.keyboard('{Enter}');
}

test('a server that answers goes to the host without query and fragment, and gets no token', async () => {
  const other = await startTestServer();
  const { newToken } = await stage.signIn();
  stage.show(new SigninServerView());
  await expect.element(address).toHaveFocus();
  await expect.element(address).toHaveValue(stage.server.address);
  expect(stage.host.sentOn(IpcDeeplinkEvent.signInByLinkReadyToHandle)).toHaveLength(1);

  // The blanks, the last slash, the query and the fragment must all go: only the bare address of
  // the other server may reach the host.
  await save(` ${other.address}/?from=mail#chats`);
  await expect.poll(handedOver).toEqual([[other.address]]);
  await expect.element(page.getByRole('progressbar')).toBeVisible();
  // The view still waits for the host here. The call of changeServer() below plays the host's
  // answer, and only its event leads to the sign-in page.
  expect(stage.routes).toEqual([]);
  expect(JSON.stringify((await other.record()).requests)).not.toContain(newToken);

  changeServer(other.address);
  expect(stage.routes).toEqual(['login']);
});

test('an address is tried with its path', async () => {
  stage.show(new SigninServerView());
  // The path stays and its last slash goes, so the check asks for /messenger/api/v2/test/. Nothing
  // suitable answers there until the knob below is set.
  await save(`${stage.server.address}/messenger/`);
  await sees('The server is unavailable');

  await stage.server.knobs.answerWith({ path: '/messenger/api/v2/test/', body: { code: 1 } });
  await button('Save').click();
  await expect.poll(handedOver).toEqual([[`${stage.server.address}/messenger`]]);
});

// Not all of these are malformed: 'localhost:8080' parses as a URL with the scheme "localhost:",
// and port 9 is one that fetch refuses to contact.
test.for(['', 'larkfield', 'localhost:8080', 'data:application/json,{}', 'http://127.0.0.1:9'])(
  '"%s" is no server',
  async (text) => {
    stage.show(new SigninServerView());
    await save(text);
    await sees('The server is unavailable');
    await expect.element(address).toHaveFocus();
    expect([handedOver(), page.getByRole('progressbar').query()]).toEqual([[], null]);

    await userEvent.keyboard('x');
    expect(page.getByRole('alert').query()).toBeNull();
  },
);

test('a web site that answers everything with a page is no server', async () => {
  // A page is not JSON, so the check fails while it parses the body, even if the status is fine.
  await stage.server.knobs.answerWith({ path: '/test/', body: '<html></html>', contentType: 'text/html' });
  stage.show(new SigninServerView());
  await button('Save').click();
  await sees('The server is unavailable');
  expect(handedOver()).toEqual([]);
});

test('"Default values" puts the default address back and clears the error', async () => {
  stage.host.settings.APP_DEFAULT_SERVER_ADDRESS = 'https://im.example';
  stage.show(new SigninServerView());
  await save('larkfield');
  await button('Default values').click();

  await expect.element(address).toHaveValue('https://im.example');
  expect(page.getByRole('alert').query()).toBeNull();
});

test('Enter does not get past a lock, which is handed over only once', async () => {
  appStateManager.setBlockAuthInterval(12);
  stage.show(new SigninServerView());
  await save('larkfield');
  // Had Enter got through, 'larkfield' would have raised the alert. The 0 shows that the view took
  // the 12 seconds over and left none for the next one.
  expect([page.getByRole('alert').query(), appStateManager.getBlockAuthInterval()]).toEqual([null, 0]);
});

test('the return of the server that is being left reloads the page only once this one has gone', async () => {
  const reload = watchReload();
  const view = stage.show(new SigninServerView());
  await address.fill('https://im.example');
  // Requested while the view holds reloads back. The request is kept and carried out after
  // remove() lets go.
  pageReload.request();
  expect(reload).not.toHaveBeenCalled();

  view.remove();
  await expect.poll(() => reload.mock.calls).toHaveLength(1);
});

test('a corporate sign-in that ends here leads on, until another server is chosen', async () => {
  const other = await startTestServer();
  const report = () =>
    eventBus.trigger(APP_EVENTS.BROADCAST_CHANNEL_MESSAGE, BROADCAST_CHANNEL_MESSAGE.SIGN_IN_BY_OMBRA_2024);
  await stage.signIn();
  stage.show(new SigninServerView());
  report();
  await expect.poll(() => stage.routes).toEqual(['chats']);

  await save(other.address);
  await expect.poll(handedOver).toHaveLength(1);
  report();
  // A round trip to the server gives a wrong navigation time to show up before the routes are
  // compared.
  await fetch(stage.server.address);
  expect(stage.routes).toEqual(['chats']);
});
