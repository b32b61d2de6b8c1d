/*
 * Lets participants show the document of a message to the others in a call. A sharing lives in two
 * spots: its id on the sharer's place in the store, and the announcement in a map in memory, kept
 * for those who come later. `startSharing` and `endSharing` change both together, and
 * `showRunning` joins them again by that id.
 */
import { forbidden, invalid, perServer, randomId, type ServerState, type User } from '../../core';
import { visibleMessage } from '../../messages/Message';
import {
  type Conference,
  changePlace,
  isInCall,
  mediaRoleOf,
  type Place,
  participantOf,
  placesIn,
  requireAdmin,
  runningConferences,
  sendToParticipants,
} from '../Conference';

interface Wish {
  messageId: string;
  mode: 'READ' | 'EDIT';
}

/** By `docSharingId`: what everybody was told, for those who come later. */
const announcementsOf = perServer(() => new Map<string, object>());

/** Shows everybody in the call the document of a message. Who shares another takes the former one back. */
export function startSharing(state: ServerState, me: User, conference: Conference, place: Place, wish: Wish): void {
  participantOf(state, conference, me._id);
  if (mediaRoleOf(state, conference, place) === 'attendee') throw forbidden('Only who has the floor shows something');
  const { nerloDocument } = visibleMessage(state, me._id, wish.messageId).content;
  if (!nerloDocument) throw invalid('The message holds no document');
  // Comes before the new id is written, so the participants hear the former sharing stop before
  // the next one starts, and its announcement leaves the map.
  endSharing(state, conference, place);
  const docSharingId = randomId();
  changePlace(state, place, { docSharingId });
  const announcement = {
    ...{ conferenceId: conference.id, userId: me._id, veskoUserId: place.mediaId },
    ...{ docSharingId, nerloDocument, mode: wish.mode },
  };
  announcementsOf(state).set(docSharingId, announcement);
  sendToParticipants(state, conference, 'conference_doc_sharing_started', announcement);
}

/** Whoever comes into a call, or comes back, sees what the others see. */
export function showRunning(state: ServerState, userId: string): void {
  for (const conference of runningConferences(state)) {
    const participants = placesIn(state, conference.id).filter(isInCall);
    // This runs for each arrival, also of people who are in no call, and a place that still rings
    // does not count.
    if (!participants.some((place) => place.userId === userId)) continue;
    for (const { docSharingId } of participants) {
      const announcement = announcementsOf(state).get(docSharingId ?? '');
      // Goes to the user, not only to the device that has just arrived.
      if (announcement) state.sendTo(userId, 'conference_doc_sharing_started', announcement);
    }
  }
}

/** One's own, or as an administrator. */
export function stopSharing(state: ServerState, me: User, conference: Conference, docSharingId: string): void {
  const place = placesIn(state, conference.id).find((each) => isInCall(each) && each.docSharingId === docSharingId);
  // If nobody shares under this id, `place` is undefined and the comparison fails: others are then
  // refused as non-administrators, while for an administrator nothing happens.
  if (place?.userId !== me._id) requireAdmin(state, conference, me._id);
  if (place) endSharing(state, conference, place);
}

/**
 * Checks no rights, which is up to the caller. Without a running sharing it does nothing and sends
 * nothing.
 */
export function endSharing(state: ServerState, conference: Conference, place: Place): void {
  const { docSharingId, userId } = place;
  if (!docSharingId) return;
  changePlace(state, place, { docSharingId: null });
  announcementsOf(state).delete(docSharingId);
  sendToParticipants(state, conference, 'conference_doc_sharing_stopped', {
    ...{ conferenceId: conference.id, docSharingId, userId },
  });
}
