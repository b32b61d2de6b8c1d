/*
 * A table of situations against the menu each should give. A row names only what differs from
 * USUAL and from a plain text message, and the entries are compared as one string, so their order
 * counts as much as their presence.
 */
import { expect, test } from 'vitest';
import { CHAT_TYPES, USER_TYPES, userStatus } from '../../../core/consts';
import { type LocalUserMessage, MESSAGE_TYPE, transformMessageToLocalTypes } from '../../../records/messages';
import { DOCUMENT, FORWARDED, messageAt, withFile } from '../../../records/messages/messages.fixture';
import { type MenuSituation, menuEntriesOf } from './menuEntries';

/**
 * The user in USUAL is anna too, so this makes the message her own. Without it the sender is
 * someone else, and edit is missing.
 */
const MINE = { userID: 'anna' };
const FILE = withFile('application/pdf');
const inRoom = (room: object) => ({ chat: { chatType: CHAT_TYPES.ROOM, room } });
/**
 * Merged one level deep: a row that gives a chat or a user replaces that whole object, and must
 * repeat the chat type or the id.
 */
const USUAL = {
  ...inRoom({}),
  user: { _id: 'anna', type: USER_TYPES.DEFAULT },
  isDrawerOpen: true,
  isPinMessageAvailable: true,
};

test.each<[string, object, Partial<MenuSituation>, string]>([
  ["somebody's text", {}, {}, 'add-to-favorites reply forward pin copy delete'],
  [
    'an own pinned file',
    { ...MINE, ...FILE, pinnedForSelf: 1 },
    {},
    'add-to-favorites reply forward unpin copy edit download delete',
  ],
  [
    'a document',
    { ...MINE, type: MESSAGE_TYPE.NERLODOCUMENT, nerloDocument: DOCUMENT },
    {},
    'reply pin copy edit delete',
  ],
  [
    'a saved copy',
    { ...MINE, ...FORWARDED },
    { chat: { chatType: CHAT_TYPES.PERSONAL } },
    'go-to-message reply forward pin copy delete',
  ],
  ['a file in a safe chat', FILE, inRoom({ safeChat: 1 }), 'reply pin delete'],
  [
    "a channel's reader",
    MINE,
    inRoom({ readOnly: 1, userStatus: userStatus.speaker }),
    'add-to-favorites forward copy',
  ],
  [
    "a channel's admin",
    MINE,
    inRoom({ readOnly: 1, userStatus: 3 }),
    'add-to-favorites reply forward pin copy edit delete',
  ],
  ['a guest', {}, { user: { _id: 'anna', type: USER_TYPES.EXTERNAL } }, 'reply forward copy delete'],
  [
    'an old server, no drawer',
    {},
    { isPinMessageAvailable: false, isDrawerOpen: false },
    'add-to-favorites reply forward copy select delete',
  ],
])('the menu for %s', (_name, fields, situation, entries) => {
  const message = transformMessageToLocalTypes(messageAt(1, fields)) as LocalUserMessage;
  expect(menuEntriesOf(message, { ...USUAL, ...situation }).join(' ')).toBe(entries);
});
