import { IpcApplicationStateEvent, IpcPlatformEvent, MAX_STORAGE_TEXT_LENGTH } from '../../../shared/channels';
import { hostIpc } from '../host';
import { plainStorage, routePageStorage } from './plainStorage';

export const ENCRYPTION_METADATA_KEY = '_enc';

let isEncryptionAvailable = false;

/**
 * Each key's last known pair. It counts only while the store still holds that very cipher text, so another window's
 * write is never missed. Measured: half of a start's blocking calls to the host asked for what was known already.
 */
const knownTexts = new Map<string, { cipherText: string; text: string }>();

function knownText(key: string): string | undefined {
  const known = knownTexts.get(key);
  return known?.cipherText === plainStorage.getItem(key) ? known?.text : undefined;
}

function getEncryptedKeys(): Set<string> {
  return new Set(JSON.parse(plainStorage.getItem(ENCRYPTION_METADATA_KEY) ?? '[]'));
}

function updateEncryptedKeys(keys: Set<string>): void {
  plainStorage.setItem(ENCRYPTION_METADATA_KEY, JSON.stringify([...keys]));
}

function showMessageAndRelaunch(message: string): void {
  console.error(message);
  hostIpc.send(IpcApplicationStateEvent.resetApplicationDataToDefaultAndRelaunch);
}

/**
 * A reset costs the user everything, so it needs the host's own "no". While a page is being left no synchronous
 * request gets through at all, which says nothing about the cipher: the caller gets that as a plain failure.
 */
function resetAfter(prefix: string, error: unknown): void {
  if (error instanceof Error && error.name === 'HostUnreachableError') throw error;
  showMessageAndRelaunch(prefix + (error instanceof Error ? error.message : String(error)));
}

function answeredText(answer: unknown): string {
  if (typeof answer !== 'string') throw new Error('The host gave no answer');
  return answer;
}

function decipher(key: string, cipherText: string): string {
  const text = answeredText(hostIpc.sendSync(IpcPlatformEvent.decrypt, cipherText));
  knownTexts.set(key, { cipherText, text });
  return text;
}

/** In one call. Measured: one for each record took a fifth of the page's start. Answers whether there was any. */
function decipherAll(): boolean {
  const stored = [...getEncryptedKeys()].flatMap((key) => {
    const cipherText = plainStorage.getItem(key);
    return cipherText === null ? [] : [{ key, cipherText }];
  });
  if (stored.length === 0) return false;
  const texts = hostIpc.sendSync(
    IpcPlatformEvent.decryptAll,
    stored.map(({ cipherText }) => cipherText),
  );
  for (const [index, { key, cipherText }] of stored.entries()) {
    knownTexts.set(key, { cipherText, text: answeredText(texts?.[index]) });
  }
  return true;
}

const canHostEncipher = () => hostIpc.sendSync(IpcPlatformEvent.isEncryptionAvailable) === true;

function isEncryptedKeysValid(): boolean {
  try {
    decipherAll();
    return true;
  } catch (error) {
    resetAfter('Corrupted data, resetting: ', error);
    return false;
  }
}

/** The value and its entry in the list change together or not at all. */
function storeEnciphered(key: string, cipherText: string): void {
  const keys = getEncryptedKeys();
  const previous = plainStorage.getItem(key);
  plainStorage.setItem(key, cipherText);
  if (keys.has(key)) return;
  try {
    updateEncryptedKeys(keys.add(key));
  } catch (error) {
    if (previous === null) plainStorage.removeItem(key);
    else plainStorage.setItem(key, previous);
    throw error;
  }
}

/** Throws when the storage is full, as the store itself does. */
function setItem(key: unknown, value: unknown): void {
  const name = String(key);
  if (name === ENCRYPTION_METADATA_KEY) throw new Error(`"${name}" is reserved`);
  if (typeof value !== 'string') console.warn(`Value for "${name}" is ${typeof value}, will stringify.`);
  const text = typeof value === 'string' ? value : String(JSON.stringify(value));
  if (!isEncryptionAvailable) {
    plainStorage.setItem(name, text);
    return;
  }
  // The host would refuse it, and that must not pass for broken encryption.
  if (text.length > MAX_STORAGE_TEXT_LENGTH) throw new DOMException(`"${name}" is too large`, 'QuotaExceededError');
  if (knownText(name) === text) return;

  let cipherText: string;
  try {
    cipherText = answeredText(hostIpc.sendSync(IpcPlatformEvent.encrypt, text));
  } catch (error) {
    resetAfter('Encryption error: ', error);
    return;
  }
  storeEnciphered(name, cipherText);
  knownTexts.set(name, { cipherText, text });
}

function getItem(key: unknown): string | null {
  if (typeof key !== 'string') console.warn(`Key type is ${typeof key}, converting to string.`);
  const name = String(key);
  const stored = plainStorage.getItem(name);
  if (stored === null || !isEncryptionAvailable || !getEncryptedKeys().has(name)) return stored;
  try {
    return knownText(name) ?? decipher(name, stored);
  } catch (error) {
    resetAfter('Decryption error: ', error);
    return null;
  }
}

function removeItem(key: unknown): void {
  const name = String(key);
  if (name === ENCRYPTION_METADATA_KEY) return;
  plainStorage.removeItem(name);
  knownTexts.delete(name);
  if (!isEncryptionAvailable) return;
  const keys = getEncryptedKeys();
  if (keys.delete(name)) updateEncryptedKeys(keys);
}

/** False when the stored data is unreadable: nothing is installed, and the host resets the application or asks. */
function initialize(): boolean {
  knownTexts.clear();
  try {
    // What could be deciphered answers the question, and each question holds up the start.
    isEncryptionAvailable = decipherAll() || canHostEncipher();
  } catch (error) {
    isEncryptionAvailable = canHostEncipher();
    if (isEncryptionAvailable) {
      resetAfter('Corrupted data, resetting: ', error);
      return false;
    }
  }
  if (!isEncryptionAvailable) {
    console.error('Encryption not supported, using plain storage instead.');
    if (plainStorage.getItem(ENCRYPTION_METADATA_KEY) !== null) {
      // The key may be there again at the next start, so only the user may give the data up.
      console.error('Encrypted data found but encryption unavailable.');
      hostIpc.send(IpcApplicationStateEvent.encipheredDataOutOfReach);
      return false;
    }
  }
  routePageStorage(StorageMiddleware);
  return true;
}

/** Keeps what the page stores enciphered by the operating system. "_enc" lists exactly the enciphered values. */
export const StorageMiddleware = {
  get isEncryptionAvailable(): boolean {
    return isEncryptionAvailable;
  },
  initialize,
  setItem,
  getItem,
  removeItem,
  getEncryptedKeys,
  updateEncryptedKeys,
  isEncryptedKeysValid,
  showMessageAndRelaunch,
};
