import { sha1 } from '@noble/hashes/legacy.js';

const BLOCK_BYTES = 64;
const DIGEST_WORDS = 5;
const KEY_WORDS = 8;

/** Few, but fixed: every other client and every stored message counts on exactly these. */
const KEY_ROUNDS = 3;

/** What SHA-1 has come to after the blocks so far. */
type Digest = [number, number, number, number, number];

/** Both halves of an HMAC, with the password's block behind them. */
interface Keyed {
  password: string;
  inner: Digest;
  outer: Digest;
}

const START: Digest = [0x67452301, 0xefcdab89, 0x98badcfe, 0x10325476, 0xc3d2e1f0];

/** The next block with the words that it is stretched to, and afterwards its digest. */
const words = new Int32Array(80);
/** All texts of a server have the same password. */
let latest: Keyed | undefined;

/** Plain steps: nothing here is compiled yet when the first chats are shown. */
function digestBlock(before: Digest): void {
  const block = words;
  for (let at = 16; at < 80; at++) {
    const word =
      (block[at - 3] as number) ^ (block[at - 8] as number) ^ (block[at - 14] as number) ^ (block[at - 16] as number);
    block[at] = (word << 1) | (word >>> 31);
  }
  let a = before[0];
  let b = before[1];
  let c = before[2];
  let d = before[3];
  let e = before[4];
  for (let at = 0; at < 80; at++) {
    let next = ((a << 5) | (a >>> 27)) + e + (block[at] as number);
    if (at < 20) next += (d ^ (b & (c ^ d))) + 0x5a827999;
    else if (at < 40) next += (b ^ c ^ d) + 0x6ed9eba1;
    else if (at < 60) next += ((b & c) | (d & (b | c))) + 0x8f1bbcdc;
    else next += (b ^ c ^ d) + 0xca62c1d6;
    e = d;
    d = c;
    c = (b << 30) | (b >>> 2);
    b = a;
    a = next | 0;
  }
  block[0] = before[0] + a;
  block[1] = before[1] + b;
  block[2] = before[2] + c;
  block[3] = before[3] + d;
  block[4] = before[4] + e;
}

/** The digest of the first words, behind the password's block, takes their place. */
function digestWords(count: number, before: Digest): void {
  words[count] = 0x80000000;
  words.fill(0, count + 1, 15);
  words[15] = (BLOCK_BYTES + 4 * count) * 8;
  digestBlock(before);
}

function authenticate(count: number, { inner, outer }: Keyed): void {
  digestWords(count, inner);
  digestWords(DIGEST_WORDS, outer);
}

function keyedWith(password: string): Keyed {
  if (latest?.password === password) return latest;
  const bytes = new TextEncoder().encode(password);
  const key = new Uint8Array(BLOCK_BYTES);
  key.set(bytes.length > BLOCK_BYTES ? sha1(bytes) : bytes);
  const view = new DataView(key.buffer);
  const digestMasked = (mask: number) => {
    for (let at = 0; at < 16; at++) words[at] = view.getInt32(4 * at) ^ mask;
    digestBlock(START);
    return [...words.subarray(0, DIGEST_WORDS)] as Digest;
  };
  latest = { password, inner: digestMasked(0x36363636), outer: digestMasked(0x5c5c5c5c) };
  return latest;
}

/**
 * PBKDF2 with SHA-1, for a salt of eight bytes. Each text of the first chats needs two keys before it can be shown: there
 * the library's general form took three times as long.
 */
export function deriveKey(password: string, salt: Uint8Array): Uint8Array {
  const keyed = keyedWith(password);
  const saltView = new DataView(salt.buffer, salt.byteOffset);
  const key = new DataView(new ArrayBuffer(4 * KEY_WORDS));
  for (let start = 0, part = 1; start < KEY_WORDS; start += DIGEST_WORDS, part++) {
    words[0] = saltView.getInt32(0);
    words[1] = saltView.getInt32(4);
    words[2] = part;
    authenticate(3, keyed);
    for (let round = 1; ; round++) {
      for (let at = start; at < Math.min(start + DIGEST_WORDS, KEY_WORDS); at++) {
        key.setInt32(4 * at, key.getInt32(4 * at) ^ (words[at - start] as number));
      }
      if (round === KEY_ROUNDS) break;
      authenticate(DIGEST_WORDS, keyed);
    }
  }
  return new Uint8Array(key.buffer);
}
