import { beforeEach, expect, test, vi } from 'vitest';
import { startTestServer } from '../../../../tests/support/page/testServer';
import { IpcAutoLoginEvent, IpcEntryEvent } from '../../../shared/channels/names';
import type { AutoLoginMethod } from '../../../shared/records';
import { listenToHost } from '../../core/host';
import { log } from '../../core/logging';
import { changeServer } from '../../startup/connectToServer';
import { button, sees, signInStageEachTest } from '../../testing/signInStage';
import { AutoLoginView } from './AutoLoginView';

const stage = signInStageEachTest();
const FILE = 'by-config-file-with-server-and-organization';
const FILE_SINGLE = 'by-config-file-with-server-with-single-organization';
const ENVIRONMENT = 'by-environment-variables-with-server-and-organization';
const ALERT = 'Something went wrong when trying to sign in automatically';

const logged = () => vi.mocked(log.error).mock.calls.flat();

beforeEach(() => {
  vi.spyOn(log, 'error').mockImplementation(() => {});
  return listenToHost(IpcEntryEvent.setUpdateSettings, changeServer);
});

function startWith(...methods: AutoLoginMethod[]): void {
  stage.host.answer(IpcAutoLoginEvent.getAllAvailableMethods, () => methods);
  stage.show(new AutoLoginView());
}

test('without presets it leads straight to the sign-in page', async () => {
  startWith();
  await expect.poll(() => stage.routes).toEqual(['login']);
});

test('the first preset that its server confirms becomes server, default and organisation', async () => {
  const { address, accounts, requests } = await startTestServer();
  const { organization } = accounts[0];
  startWith(
    { type: 'by-carrier-pigeon' as never, server: address },
    { type: FILE, server: address, organization: `${organization}&D` },
    { type: ENVIRONMENT, server: `${address}/`, organization },
  );

  await expect.poll(() => stage.routes).toEqual([`login?isAutoLogged=true?autoLoginType=${ENVIRONMENT}`]);
  expect(stage.host.settings).toMatchObject({ APP_SERVER_ADDRESS: address, APP_DEFAULT_SERVER_ADDRESS: address });
  expect(localStorage.getItem('ls_organization')).toBe(organization);
  expect((await requests('/test/organization'))[0]?.search).toBe(`?name=${organization}%26D`);
  expect(logged()).toEqual([
    'Unsupported auto login method: "by-carrier-pigeon"',
    'Error: checkOrganization - Network response was not ok',
  ]);
});

test('a server with a single organisation is taken without the organisation', async () => {
  const { address: server, accounts, knobs } = stage.server;
  await knobs.setFeature('singleorg', true);
  startWith({ type: FILE, server, organization: accounts[0].organization }, { type: FILE_SINGLE, server });

  await expect.poll(() => stage.routes).toEqual([`login?isAutoLogged=true?autoLoginType=${FILE_SINGLE}`]);
  expect(localStorage.getItem('ls_organization')).toBeNull();
});

test.for([
  { what: 'does not answer', method: { type: FILE, server: 'http://127.0.0.1:9', organization: 'larkfield' } },
  { what: 'is no web address', method: { type: FILE_SINGLE, server: 'data:application/json,{}#' } },
  { what: 'is of an unknown kind', method: { type: 'by-carrier-pigeon' as never, server: 'http://127.0.0.1:9' } },
] as const)('a preset that $what ends in one alert and the choice of server', async ({ method }) => {
  startWith(method, method);
  await sees(ALERT);
  expect(stage.routes).toEqual([]);

  await button('Close').click();
  expect([stage.routes, stage.host.sentOn(IpcEntryEvent.changeServer)]).toEqual([['login/server'], []]);
});

test('presets that the host could not read are logged, and the alert leads to the sign-in page', async () => {
  stage.host.answer(IpcAutoLoginEvent.getAllMethodErrors, () => [{ type: FILE, error: 'Unexpected token' } as const]);
  startWith();
  await sees(ALERT);
  await button('Close').click();

  expect([logged(), stage.routes]).toEqual([[`${FILE}: Unexpected token`], ['login']]);
});
