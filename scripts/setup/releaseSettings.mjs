import { createPrivateKey } from 'node:crypto';
import { feedFolder } from '../../app/main/services/updates/feedFolder.mjs';

const isAddress = (/** @type {string} */ value) => /^https?:\/\/\S+$/.test(value) && URL.canParse(value);

function isFeedAddress(/** @type {string} */ value) {
  try {
    return Boolean(feedFolder(value));
  } catch {
    return false;
  }
}

function isSigningKey(/** @type {string} */ value) {
  try {
    const key = createPrivateKey({ key: Buffer.from(value, 'base64'), format: 'der', type: 'pkcs8' });
    return key.asymmetricKeyType === 'ed25519';
  } catch {
    return false;
  }
}

/** What only the organisation that makes a release can know. @type {[name: string, what: string, isSound?: (value: string) => boolean][]} */
const SETTINGS = [
  ['NERLO_DEFAULT_SERVER_ADDRESS', "the messaging server's address", isAddress],
  ['NERLO_AES_PASSWORD', 'the key that all clients of that server share'],
  ['NERLO_DEFAULT_ENCRYPTION_KEY', 'a key of 32 characters that you make once'],
  ['NERLO_UPDATE_URL', 'the https address of the folder that will serve the packages and their feed', isFeedAddress],
  ['NERLO_UPDATE_PRIVATE_KEY', 'the Ed25519 key that signs the feed', isSigningKey],
  ['NERLO_SUPPORT_MAIL', 'the mail address that users write to for help', (value) => /^\S+@\S+$/.test(value)],
];

/** A sentence for each setting that a release lacks. */
export function missingReleaseSettings(/** @type {Record<string, string | undefined>} */ environment) {
  return SETTINGS.filter(([name, , isSound = Boolean]) => !isSound(environment[name] ?? '')).map(
    ([name, what]) => `A release needs ${name}: ${what}.`,
  );
}
