/*
 * Reads a text with marks and gives back the text that people see, with a list of entities that
 * point into it. The text is split at the marks, readMark turns each mark into its visible words
 * and a type, and the pieces are joined again. Offsets count in the finished text, not in the
 * marked one.
 */
import type { User } from '../core';
import type { Written } from '../messages/content';

const ENTITY_TYPE = { mention: 1, hashtag: 2, address: 3, link: 12 };
const STYLES: Record<string, number> = { '*': 8, _: 9, '^': 10, '~': 11 };
/**
 * The single group around the whole pattern makes split() keep the marks. An address must end in a
 * letter, digit or underscore, so a full stop after it stays outside.
 */
const MARK = /(https?:\/\/\S*\w|@\w+|#[a-z]+|\[.+?\]\(\S+?\)|\*.+?\*|_.+?_|\^.+?\^|~.+?~)/;

/**
 * Turns "@login", "@all", "#tag", "[words](address)", "*bold*", "_italic_", "^underlined^" and "~struck~" into a plain
 * text and its entities, as a composer would. It marks bare addresses, too.
 */
export function withEntities(marked: string, roomID: string, userOf: (login: string) => User) {
  const entities: NonNullable<Written['entities']> = [];
  let text = '';
  for (const [index, piece] of marked.split(MARK).entries()) {
    // Pieces alternate, beginning with plain text, which may be empty: "Hi *Ben*!" gives "Hi ",
    // "*Ben*" and "!", so marks have odd indexes.
    const isMarked = index % 2 === 1;
    const { shown, ...entity } = isMarked ? readMark(piece, roomID, userOf) : { shown: piece };
    // Must run before the text grows: for "Hi *Ben*!" the offset is 3 and the length 3, without
    // the asterisks.
    if ('type' in entity) entities.push({ ...entity, offset: text.length, length: shown.length });
    text += shown;
  }
  return { text, entities };
}

function readMark(mark: string, roomID: string, userOf: (login: string) => User) {
  // Tested before other mentions, or "all" would be looked up as a login.
  if (mark === '@all') return { shown: mark, type: ENTITY_TYPE.mention, roomID };
  if (mark.startsWith('@')) {
    const { _id, name } = userOf(mark.slice(1));
    return { shown: `@${name}`, type: ENTITY_TYPE.mention, roomID, userId: _id, userName: name };
  }
  if (mark.startsWith('http')) return { shown: mark, type: ENTITY_TYPE.address };
  if (mark.startsWith('#')) return { shown: mark, type: ENTITY_TYPE.hashtag };
  // "[a](b)" loses its outer signs and splits into "a" and "b". "*a*" has nothing to split, so its
  // url is undefined. A "[" is not among the styles and so falls back to a link.
  const [shown = '', url] = mark.slice(1, -1).split('](');
  return { shown, type: STYLES[mark.charAt(0)] ?? ENTITY_TYPE.link, url };
}
