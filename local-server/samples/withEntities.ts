import type { User } from '../core';
import type { Written } from '../messages/content';

const ENTITY_TYPE = { mention: 1, bold: 8, italic: 9 };

/** Turns "@login", "@all", "*bold*" and "_italic_" into a plain text and its entities, as a composer would. */
export function withEntities(marked: string, roomID: string, userOf: (login: string) => User) {
  const entities: NonNullable<Written['entities']> = [];
  let text = '';
  for (const [index, piece] of marked.split(/(@\w+|\*.+?\*|_.+?_)/).entries()) {
    const isMarked = index % 2 === 1;
    const { shown, ...entity } = isMarked ? readMark(piece, roomID, userOf) : { shown: piece };
    if ('type' in entity) entities.push({ ...entity, offset: text.length, length: shown.length });
    text += shown;
  }
  return { text, entities };
}

function readMark(mark: string, roomID: string, userOf: (login: string) => User) {
  if (mark === '@all') return { shown: mark, type: ENTITY_TYPE.mention, roomID };
  if (mark.startsWith('@')) {
    const { _id, name } = userOf(mark.slice(1));
    return { shown: `@${name}`, type: ENTITY_TYPE.mention, roomID, userId: _id, userName: name };
  }
  return { shown: mark.slice(1, -1), type: mark.startsWith('*') ? ENTITY_TYPE.bold : ENTITY_TYPE.italic };
}
