/*
 * Checks which presets the service accepts from a configuration file and from environment
 * variables, and what using them does. Each case prepares the file and the variables first and
 * starts a host after that, because the service reads both while it is being built. The page's
 * synchronous messages then show the result.
 */
import { readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { afterEach, expect, test, vi } from 'vitest';
import { AutoLogin } from '../../../shared/records';
import { TYPES } from '../../shell/container';
import { TestHost, temporaryFolder } from '../../testing/startHost';

const {
  ByConfigFileWithServerAndOrganization: FILE_BOTH,
  ByConfigFileWithServerWithSingleOrganization: FILE_SERVER,
  ByEnvironmentVariableWithServerAndOrganization: VARIABLES_BOTH,
  ByEnvironmentVariableWithServerWithSingleOrganization: VARIABLES_SERVER,
} = AutoLogin;
const server = 'https://im.example';
const both = { server, organization: 'acme' };

interface Presets {
  file?: object | string;
  variables?: { server?: string; organization?: string };
}

async function startWith({ file, variables }: Presets) {
  const folder = temporaryFolder();
  const configFile = join(folder, 'nerlo-tenant-config.json');
  if (file) writeFileSync(configFile, typeof file === 'string' ? file : JSON.stringify(file));
  // An undefined value removes the variable, so one that is set on the machine cannot leak into a
  // case.
  vi.stubEnv('NERLO_TENANT_SERVER_NAME', variables?.server);
  vi.stubEnv('NERLO_TENANT_ORGANIZATION_NAME', variables?.organization);
  // The flag starts as true so that the last test can see it being reset.
  const host = await new TestHost({ settings: { APP_HAS_USER_EVER_LOGGED_IN: true } }, folder).start();
  return { host, configFile, service: host.container.get(TYPES.AutoLoginService) };
}

afterEach(() => void vi.unstubAllEnvs());

// Each source is tried twice, with and without a required organisation. A file with a server alone
// therefore fails the first method and passes the second, while an organisation without a server
// is not tried at all and leaves no error. An empty organisation variable still counts as given,
// which is why "no scheme" fails twice.
test.for<[string, Presets, available: string[], failed: string[]]>([
  ['nothing', {}, [], []],
  ['file and variables', { file: both, variables: both }, Object.values(AutoLogin), []],
  ['a file with a server alone', { file: { server } }, [FILE_SERVER], [FILE_BOTH]],
  ['a file with a byte order mark', { file: `\uFEFF${JSON.stringify(both)}` }, [FILE_BOTH, FILE_SERVER], []],
  ['a file with a further member', { file: { ...both, port: 1 } }, [], [FILE_BOTH, FILE_SERVER]],
  ['a file that is no JSON', { file: '<html>', variables: { server } }, [VARIABLES_SERVER], [FILE_BOTH, FILE_SERVER]],
  ['an organisation alone', { variables: { organization: 'acme' } }, [], []],
  ['no scheme', { variables: { server: 'im.example', organization: '' } }, [], [VARIABLES_BOTH, VARIABLES_SERVER]],
  ['a port but no scheme', { file: { ...both, server: 'im.example:8443' } }, [], [FILE_BOTH, FILE_SERVER]],
])('%s: the page learns the methods in their order, and the failures', async ([, presets, available, failed]) => {
  const { page } = (await startWith(presets)).host;
  // Arrays must match in length and order, so a surplus or misplaced method fails the case.
  expect(page.sendSync('auto-login-get-all-available-methods')).toMatchObject(
    available.map((type) => ({ type, server })),
  );
  expect(page.sendSync('auto-login-get-all-method-errors')).toEqual(
    failed.map((type) => ({ type, error: expect.any(String) })),
  );
});

test('a method is found by its key and stores its server; an unknown key changes nothing', async () => {
  const { host, service } = await startWith({
    file: { server: 'https://file.example', organization: '' },
    variables: both,
  });
  // Both file methods are valid but carry an empty organisation, so the search passes over them to
  // the first one from the variables.
  expect(service.handleGetFirstAvailableMethodDataWithServerAndOrganization()).toEqual({
    type: VARIABLES_BOTH,
    ...both,
  });
  expect(host.page.sendSync('use-method-by-key', VARIABLES_SERVER)).toBe(true);
  expect(host.page.sendSync('use-method-by-key', 'by-magic')).toBe(true);
  // The variables' server is stored, not the file's, and the unknown key sent after it has not
  // overwritten it.
  expect(host.savedSettings()).toMatchObject({ APP_SERVER_ADDRESS: server, APP_DEFAULT_SERVER_ADDRESS: server });
  expect(host.log()).toContain('Method by-magic not exist in available methods');
});

test('the file is created once, opened each time, and makes the next start a first one', async () => {
  const { host, configFile, service } = await startWith({});
  service.createConfigFile();
  expect(JSON.parse(readFileSync(configFile, 'utf8'))).toEqual({ server: expect.any(String), organization: '' });
  expect(host.savedSettings().APP_HAS_USER_EVER_LOGGED_IN).toBe(false);

  // Text that the defaults could never produce shows whether the second call writes the file
  // again.
  writeFileSync(configFile, 'edited');
  service.createConfigFile();
  expect([readFileSync(configFile, 'utf8'), host.runtime.desktop.opened]).toEqual(['edited', [configFile, configFile]]);
});
