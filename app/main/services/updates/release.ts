import { createHash, createPrivateKey, createPublicKey, sign, verify } from 'node:crypto';
import { createReadStream } from 'node:fs';
import * as z from 'zod/mini';

/** Beside the application's folder; its one line names the feed's address. */
export const FEED_ADDRESS_FILE = 'app-update.yml';
export const FEED_FILE = 'latest.json';
export const VERSION_FORM = /^\d+\.\d+\.\d+$/;

const feedSchema = z.object({
  version: z.string().check(z.regex(VERSION_FORM)),
  file: z.string().check(z.regex(/^\w[\w.-]*$/)),
  size: z.int(),
  sha512: z.string(),
  signature: z.string(),
});

type Feed = z.infer<typeof feedSchema>;
export type Release = Omit<Feed, 'signature'>;

/** What the user is told besides the message, which is for whoever helps them: the key of a sentence. */
export class UpdateFailure extends Error {
  constructor(
    readonly reason: 'update_server_unreachable' | 'update_unusable',
    message: string,
  ) {
    super(message);
  }
}

function signedBytes({ version, file, size, sha512 }: Release): Buffer {
  return Buffer.from(JSON.stringify([version, file, size, sha512]));
}

/** Keys are Ed25519, as the Base64 text of their DER form. */
export function signRelease(release: Release, privateKey: string): Feed {
  const key = createPrivateKey({ key: Buffer.from(privateKey, 'base64'), format: 'der', type: 'pkcs8' });
  return { ...release, signature: sign(null, signedBytes(release), key).toString('base64') };
}

/** Throws unless the text is a feed that the holder of the private key has signed. */
export function readFeed(text: string, publicKey: string): Release {
  let feed: Feed;
  try {
    feed = z.parse(feedSchema, JSON.parse(text));
  } catch {
    throw new UpdateFailure('update_unusable', 'The update feed is not valid');
  }
  const { signature, ...release } = feed;
  const key = createPublicKey({ key: Buffer.from(publicKey, 'base64'), format: 'der', type: 'spki' });
  if (!verify(null, signedBytes(release), key, Buffer.from(signature, 'base64'))) {
    throw new UpdateFailure('update_unusable', 'The signature of the update feed does not hold');
  }
  return release;
}

export async function sha512Of(path: string): Promise<string> {
  const hash = createHash('sha512');
  for await (const chunk of createReadStream(path)) hash.update(chunk);
  return hash.digest('base64');
}

export function isHigher(version: string, than: string): boolean {
  return version.localeCompare(than, 'en', { numeric: true }) > 0;
}
