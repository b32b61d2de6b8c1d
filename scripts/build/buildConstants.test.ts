/*
 * Checks what buildConstants demands of a release, how it normalises the server address, and which
 * secrets reach which bundle. Environments are passed in as plain objects, so the variables of the
 * machine that runs the tests play no part.
 */
import { expect, test } from 'vitest';
import { buildConstants, definesFor } from './buildConstants';
import { updatePrivateKey } from './updateKeys';

const deployment = {
  NERLO_DEFAULT_SERVER_ADDRESS: 'https://chat.example.org',
  NERLO_AES_PASSWORD: 'message-password',
  NERLO_DEFAULT_ENCRYPTION_KEY: 'trust-store-key',
  NERLO_UPDATE_URL: 'https://chat.example.org/updates/',
  NERLO_UPDATE_PRIVATE_KEY: updatePrivateKey('local', {}),
  NERLO_SUPPORT_MAIL: 'help@example.org',
};

test('a release stops with a sentence for each setting that it lacks', () => {
  for (const name of Object.keys(deployment)) {
    const lacking = { ...deployment, [name]: undefined };
    // The pattern is anchored at both ends and its dot does not cross a line break, so one lacking
    // setting must give exactly one sentence.
    expect(() => buildConstants('release', lacking)).toThrow(new RegExp(`^A release needs ${name}: .+\\.$`));
  }
  const wrong = {
    NERLO_UPDATE_URL: 'http://chat.example.org/updates/',
    NERLO_UPDATE_PRIVATE_KEY: 'a password',
    NERLO_SUPPORT_MAIL: 'nobody',
  };
  // All the faults arrive in a single error, one to a line, so that a deployment can be mended in
  // one go.
  expect(() => buildConstants('release', { ...deployment, ...wrong })).toThrow(
    /UPDATE_URL.+\n.+PRIVATE_KEY.+\n.+SUPPORT_MAIL/,
  );
});

test('a default server address is written as the sign-in page would store it', () => {
  const written = (address: string) =>
    buildConstants('release', { ...deployment, NERLO_DEFAULT_SERVER_ADDRESS: address }).settings.defaultServerAddress;
  expect(written('https://Chat.Example.org/')).toBe('https://chat.example.org');
  expect(() => buildConstants('local', { NERLO_DEFAULT_SERVER_ADDRESS: 'chat.example.org:8443' })).toThrow(
    'web address',
  );
});

test('no bundle gets the key that signs updates, and the host gets its other half', () => {
  const constants = buildConstants('release', deployment);
  expect(JSON.stringify(constants)).not.toContain(deployment.NERLO_UPDATE_PRIVATE_KEY);
  // The deployment above borrows the local build's private key, so the public half that a release
  // derives from it must equal the local one.
  expect(constants.settings.updatePublicKey).toBe(buildConstants('local', {}).settings.updatePublicKey);
});

test("the page gets the deployment's message password and not the host's key", () => {
  const defines = JSON.stringify(definesFor('page', buildConstants('release', deployment)));
  expect(defines).toContain('message-password');
  expect(defines).not.toContain('trust-store-key');
});
