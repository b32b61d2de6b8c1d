/*
 * Enciphers and opens text with AES-256-GCM under a key from the credential store, which is made
 * there on first use. A successful prepare has to come before encrypt and decrypt, which otherwise
 * throw.
 */
import { createCipheriv, createDecipheriv, randomBytes } from 'node:crypto';
import type { Encryption, Secrets } from '../api';

const ACCOUNT = 'storage-key';
const CIPHER = 'aes-256-gcm';
const FORMAT = 1;
/**
 * Byte 0 is the format, 1 to 12 the nonce, 13 to 28 the tag; the text starts at 29.
 */
const NONCE_END = 13;
const TAG_END = 29;

/** A key in the credential store, never replaced once it is there. Bytes: format, nonce, tag, enciphered text. */
export class KeyedEncryption implements Encryption {
  private key: Buffer | undefined;
  private fetching: Promise<Buffer> | undefined;

  constructor(
    private readonly secrets: Secrets,
    private readonly service: () => string,
  ) {}

  async prepare(): Promise<boolean> {
    // Overlapping calls share one fetch. It is forgotten once settled, so a later call can try
    // again after a failure.
    this.fetching ??= this.fetchKey().finally(() => {
      this.fetching = undefined;
    });
    try {
      this.key = await this.fetching;
    } catch {
      // A key that was fetched earlier stays good.
    }
    return this.key !== undefined;
  }

  private async fetchKey(): Promise<Buffer> {
    if (this.key) return this.key;
    const read = () => this.secrets.get(this.service(), ACCOUNT);
    let stored = await read();
    if (!stored) {
      await this.secrets.set(this.service(), ACCOUNT, randomBytes(32).toString('hex'));
      // Only what the store gives back will be there at the next start.
      stored = await read();
    }
    // 64 hex digits make the 32 bytes that the cipher needs. A non-empty value of another form
    // stays in the store, and prepare gives false.
    if (!stored || !/^[0-9a-f]{64}$/.test(stored)) throw new Error('The credential store holds no usable key');
    return Buffer.from(stored, 'hex');
  }

  private get preparedKey(): Buffer {
    if (!this.key) throw new Error('Encryption is not available');
    return this.key;
  }

  encrypt(text: string): Uint8Array {
    // GCM loses its protection when a nonce is used twice under one key, so each text gets a new
    // one.
    const nonce = randomBytes(NONCE_END - 1);
    const cipher = createCipheriv(CIPHER, this.preparedKey, nonce);
    const body = Buffer.concat([cipher.update(text, 'utf8'), cipher.final()]);
    return Buffer.concat([Buffer.of(FORMAT), nonce, cipher.getAuthTag(), body]);
  }

  decrypt(bytes: Uint8Array): string {
    if (bytes[0] !== FORMAT || bytes.length < TAG_END) throw new Error('These bytes were not enciphered here');
    const decipher = createDecipheriv(CIPHER, this.preparedKey, bytes.subarray(1, NONCE_END));
    decipher.setAuthTag(bytes.subarray(NONCE_END, TAG_END));
    // The call to final throws if the tag does not fit, so altered text is never returned.
    return Buffer.concat([decipher.update(bytes.subarray(TAG_END)), decipher.final()]).toString('utf8');
  }
}
