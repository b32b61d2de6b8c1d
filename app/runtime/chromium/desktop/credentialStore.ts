import type { Secrets } from '../../api';

async function entryOf(service: string, account: string) {
  const { AsyncEntry } = await import('@napi-rs/keyring');
  // Unpinned, it may fall back to a store that forgets everything at the next restart.
  return new AsyncEntry(service, account, { linux: { store: 'secret-service' } });
}

export const credentialStore: Secrets = {
  get: async (service, account) => (await (await entryOf(service, account)).getPassword()) ?? undefined,
  set: async (service, account, secret) => (await entryOf(service, account)).setPassword(secret),
};
