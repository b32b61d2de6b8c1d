/*
 * Maps a message kind to its template's name; a kind outside the table, or undefined, gives
 * undefined, which callers must handle.
 */
import { MESSAGE_TYPE } from '../kinds';

const TEMPLATES = new Map<unknown, string>([
  [MESSAGE_TYPE.TEXT, 'textMessage'],
  [MESSAGE_TYPE.FILE, 'fileMessage'],
  [MESSAGE_TYPE.STICKER, 'stickerMessage'],
  [MESSAGE_TYPE.LOCATION, 'locationMessage'],
  [MESSAGE_TYPE.CONTACT, 'contactMessage'],
]);

export function templateOfKind(type: number | undefined): string | undefined {
  return TEMPLATES.get(type);
}
