import type { Secrets } from '../../api';
import { oneAtATime } from './oneAtATime';

async function entryOf(service: string, account: string) {
  const { AsyncEntry } = await import('@napi-rs/keyring');
  // Unpinned, it may fall back to a store that forgets everything at the next restart.
  return new AsyncEntry(service, account, { linux: { store: 'secret-service' } });
}

/** An orderly exit waits for the thread that holds the password prompt. By then all else has been shut down. */
async function withoutHoldingExit<Value>(call: Promise<Value>): Promise<Value> {
  const end = () => process.kill(process.pid, 'SIGKILL');
  process.once('exit', end);
  return call.finally(() => process.off('exit', end));
}

const inTurn = oneAtATime();

export const credentialStore: Secrets = {
  get: (service, account) =>
    inTurn(async () => (await withoutHoldingExit((await entryOf(service, account)).getPassword())) ?? undefined),
  set: (service, account, secret) =>
    inTurn(async () => withoutHoldingExit((await entryOf(service, account)).setPassword(secret))),
};
