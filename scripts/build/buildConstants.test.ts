import { expect, test } from 'vitest';
import { buildConstants, definesFor } from './buildConstants';
import { updatePrivateKey } from './updateKeys';

const deployment = { NERLO_AES_PASSWORD: 'message-password', NERLO_DEFAULT_ENCRYPTION_KEY: 'trust-store-key' };

test.each(Object.keys(deployment))('a release build without %s stops', (name) => {
  expect(() => buildConstants('release', { ...deployment, [name]: undefined })).toThrow(name);
});

test('no bundle gets the key that signs updates, and the host gets its other half', () => {
  const NERLO_UPDATE_PRIVATE_KEY = updatePrivateKey('local', {}) ?? '';
  const constants = buildConstants('release', { ...deployment, NERLO_UPDATE_PRIVATE_KEY });
  expect(JSON.stringify(constants)).not.toContain(NERLO_UPDATE_PRIVATE_KEY);
  expect(constants.settings.updatePublicKey).toBe(buildConstants('local', {}).settings.updatePublicKey);
});

test("the page gets the deployment's message password and not the host's key", () => {
  const defines = JSON.stringify(definesFor('page', buildConstants('release', deployment)));
  expect(defines).toContain('message-password');
  expect(defines).not.toContain('trust-store-key');
});
