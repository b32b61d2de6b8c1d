import { config } from '../config';
import { decryptText, encryptText } from './messageText';

const ALGORITHM = 'AES-GCM';
const VECTOR_BYTES = 12;
const TAG_BYTES = 16;
/** A video in one piece would lie in memory twice. */
const PIECE_BYTES = 8 * 1024 * 1024;

async function importKey(): Promise<CryptoKey> {
  const secret = await crypto.subtle.digest('SHA-256', new TextEncoder().encode(config.AESPassword));
  return crypto.subtle.importKey('raw', secret, ALGORITHM, false, ['encrypt', 'decrypt']);
}

async function transform(
  content: Blob,
  pieceBytes: number,
  change: (key: CryptoKey, piece: ArrayBuffer) => Promise<BlobPart[]>,
): Promise<Blob> {
  const key = await importKey();
  const pieces: Blob[] = [];
  for (let at = 0; at < content.size; at += pieceBytes) {
    const piece = await content.slice(at, at + pieceBytes).arrayBuffer();
    pieces.push(new Blob(await change(key, piece)));
  }
  return new Blob(pieces);
}

/** For a file that lies on this machine only. No other client reads it, so the engine's own quick cipher will do. */
export function encryptContent(content: Blob): Promise<Blob> {
  return transform(content, PIECE_BYTES, async (key, piece) => {
    const iv = crypto.getRandomValues(new Uint8Array(VECTOR_BYTES));
    return [iv, await crypto.subtle.encrypt({ name: ALGORITHM, iv }, key, piece)];
  });
}

/** Fails for whatever `encryptContent` has not made. */
export function decryptContent(content: Blob): Promise<Blob> {
  return transform(content, VECTOR_BYTES + PIECE_BYTES + TAG_BYTES, async (key, piece) => {
    const iv = piece.slice(0, VECTOR_BYTES);
    return [await crypto.subtle.decrypt({ name: ALGORITHM, iv }, key, piece.slice(VECTOR_BYTES))];
  });
}

export interface EncryptedFile {
  /** Its name, type and time. */
  facts: string;
  content: Blob;
}

export async function encryptFile(file: File): Promise<EncryptedFile> {
  const { name, type, lastModified } = file;
  return { facts: encryptText(JSON.stringify({ name, type, lastModified })), content: await encryptContent(file) };
}

export async function decryptFile({ facts, content }: EncryptedFile): Promise<File> {
  const { name, ...more } = JSON.parse(decryptText(facts));
  return new File([await decryptContent(content)], name, more);
}
