/*
 * Finds the mentions among a message's entities and tells whether one of them concerns the
 * signed-in user in a given group.
 */
import { loginUserManager } from '../../connection/session';
import { CHAT_TYPES } from '../../core/consts';
import { getFormattedChatType } from '../../core/helpers';
import { ENTITY_TYPE } from './kinds';
import type { MessageEntity } from './wire/MessageRecord';

type Entities = readonly MessageEntity[] | null | undefined;

/**
 * Anything but an array counts as empty, and empty entries are dropped because the callbacks below
 * destructure each entity.
 */
const listOf = (entities: Entities): readonly MessageEntity[] =>
  Array.isArray(entities) ? entities.filter(Boolean) : [];

export function getMentionsFromEntities(entities: Entities): MessageEntity[] {
  return listOf(entities).filter(({ type }) => type === ENTITY_TYPE.MENTION);
}

/** Whether a text calls on the signed-in user, or on everybody, in that group. Only mentions carry a room. */
export function checkMention(entities: Entities, chatId: string | null | undefined): boolean {
  if (!chatId) return false;
  const groupRoomID = getFormattedChatType(CHAT_TYPES.ROOM, chatId);
  const ownId = loginUserManager.getUserId();
  // A mention without a userId addresses everybody in the room.
  return listOf(entities).some(({ userId, roomID }) => roomID === groupRoomID && (!userId || userId === ownId));
}
