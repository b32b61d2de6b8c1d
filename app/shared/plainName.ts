import { harmlessText } from './harmlessText';

/** Characters that nobody sees and no name needs, among them all that turn "invoice[U+202E]gnp.exe" into "invoiceexe.png". */
const UNSEEN = /[\p{Cc}\p{Zl}\p{Zp}\p{Bidi_Control}\u200b\u2060-\u206f\ufeff\ufff9-\ufffb]/u;
const EVERY_UNSEEN = new RegExp(UNSEEN, 'gu');
const LINE_BREAKS_AND_TABS = /[\t-\r\x85\p{Zl}\p{Zp}]+/gu;
/** The last one is a pattern of no dots. */
const SHOWS_NOTHING = /^[\s\p{Default_Ignorable_Code_Point}\u2800]*$/u;
const MAX_LENGTH = 500;

/**
 * The name of a file, a person, a group or a document, as it is shown and saved. Others choose it, and each name stands
 * on one line and reads in the order of its characters. Joiners stay: Persian words and many emoji are made with them.
 * A name that shows nothing is empty, like one that is missing.
 */
export function plainName(name: string): string {
  const start = name.slice(0, 2 * MAX_LENGTH);
  const plain = UNSEEN.test(start) ? start.replace(LINE_BREAKS_AND_TABS, ' ').replace(EVERY_UNSEEN, '').trim() : start;
  return SHOWS_NOTHING.test(plain) ? '' : harmlessText(plain, MAX_LENGTH);
}
