import { expect, test } from 'vitest';
import { buildConstants, definesFor } from './buildConstants';

const deployment = { NERLO_AES_PASSWORD: 'message-password', NERLO_DEFAULT_ENCRYPTION_KEY: 'trust-store-key' };

test.each(Object.keys(deployment))('a release build without %s stops', (name) => {
  expect(() => buildConstants('release', { ...deployment, [name]: undefined })).toThrow(name);
});

test("the page gets the deployment's message password and not the host's key", () => {
  const defines = JSON.stringify(definesFor('page', buildConstants('release', deployment)));
  expect(defines).toContain('message-password');
  expect(defines).not.toContain('trust-store-key');
});
