/*
 * Builds a forward in two parts: a short payload that names the source message by id, and a local
 * record that copies its content. Both carry the same local id.
 */
import { pick } from 'underscore';
import { offlineManager } from '../../connection/offline';
import { MESSAGE_SENDER_TYPE, type MessageModel } from '../../records/messages';
import type { OutgoingForward } from './OutgoingMessage';
import { previewRecord } from './previewRecord';

/** A forward of a forward still names the first author. */
export function buildForward(roomID: string, { id, attributes }: MessageModel): OutgoingForward {
  const { userID, user, created, forwardFromUserId, forwardFromUser, forwardFromCreatedAt } = attributes;
  // If B forwards A's message and C forwards that copy, `forwardFromUserId` is already A and is
  // kept. On A's own message it is unset, so `userID` is taken.
  const isForward = Boolean(forwardFromUserId);
  const local = previewRecord({
    ...pick(attributes, 'type', 'message', 'entities', 'file', 'location', 'nerloDocument'),
    roomID,
    senderType: MESSAGE_SENDER_TYPE.FORWARD,
    forwardFromUserId: isForward ? forwardFromUserId : userID,
    forwardFromUser: isForward ? forwardFromUser : user,
    forwardFromCreatedAt: isForward ? forwardFromCreatedAt : created,
    isFailed: offlineManager.showStatus,
  });
  // The preview's id serves as `_id` too, which ties the shown record to the payload.
  const localID = String(local.localID);
  return { socket: { roomID, messageId: id, localID }, local: { ...local, _id: localID } };
}
