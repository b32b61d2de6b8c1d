import { perServer, type ServerState } from '../core';
import { decipher } from './cipher';

/** In memory only: the store holds no text in the clear that came enciphered. */
const plainTextsOf = perServer(() => new Map<string, string>());

/** `keyword` is in lower case. */
export function saysKeyword(state: ServerState, enciphered: string, keyword: string): boolean {
  const plainTexts = plainTextsOf(state);
  const plain = plainTexts.get(enciphered) ?? decipher(enciphered).toLowerCase();
  plainTexts.set(enciphered, plain);
  return plain.includes(keyword);
}
