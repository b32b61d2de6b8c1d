import { createPrivateKey, createPublicKey, generateKeyPairSync } from 'node:crypto';
import type { BuildKind } from './BuildKind';
import { madeOnce } from './keys';

type Environment = Record<string, string | undefined>;

/** Signs the update feed. It is no build constant, so that no bundle can ever hold it. */
export function updatePrivateKey(kind: BuildKind, environment: Environment): string {
  if (kind === 'release') return environment.NERLO_UPDATE_PRIVATE_KEY ?? '';
  return madeOnce('update-key.json', () =>
    generateKeyPairSync('ed25519').privateKey.export({ format: 'der', type: 'pkcs8' }).toString('base64'),
  );
}

/** The signing key's other half, unless one is given: that is how a release hands over to a new key. */
export function updatePublicKey(kind: BuildKind, environment: Environment): string {
  if (environment.NERLO_UPDATE_PUBLIC_KEY) return environment.NERLO_UPDATE_PUBLIC_KEY;
  const privateKey = Buffer.from(updatePrivateKey(kind, environment), 'base64');
  const key = createPrivateKey({ key: privateKey, format: 'der', type: 'pkcs8' });
  return createPublicKey(key).export({ format: 'der', type: 'spki' }).toString('base64');
}
