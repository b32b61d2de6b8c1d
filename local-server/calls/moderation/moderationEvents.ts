/*
 * Binds the names of the moderation events to the functions that carry them out. A payload is
 * checked against its schema, the conference and the sender's place are looked up from it, and the
 * handler passes them on with the state and the sender. No role is checked here: `moderation.ts`
 * does that for its own functions, so a new entry needs a handler that does the same.
 */
import { z } from 'zod';
import { type EventCall, Id, onEvent, Switch } from '../../core';
import { type Conference, ownConference, type Place } from '../Conference';
import { startSharing, stopSharing } from './documents';
import { giveFloor, lowerAllHands, lowerHandOf, raiseHand } from './hands';
import { MediaOffSchema } from './mediaOff';
import { callAgain, disconnect, otherParticipants, record, spotlight, turnOffMedia } from './moderation';
import { moveToRoom } from './moving';

const InCall = z.object({ conferenceId: Id });
/**
 * `toUserId` and `userId` are two names for the person concerned; which one applies depends on the
 * event, so the two schemas cannot be merged.
 */
const ToUser = InCall.extend({ toUserId: Id });
const AboutUser = InCall.extend({ userId: Id });
/** The sender's clock, which nothing here needs. */
const operationId = z.number().optional();

/**
 * Registers an event whose payload carries a `conferenceId`. The bound on `Payload` guarantees
 * that field, whatever else a schema adds.
 */
function onCommand<Payload extends z.infer<typeof InCall>>(
  name: string,
  schema: z.ZodType<Payload>,
  handle: (call: EventCall<Payload>, conference: Conference, place: Place) => void,
) {
  return onEvent(name, schema, (call) => {
    // Looked up by the sender's own id, so `place` is the sender's and not that of the person
    // named in the payload.
    const { conference, place } = ownConference(call.state, call.payload.conferenceId, call.me._id);
    handle(call, conference, place);
  });
}

/**
 * The last two entries use `onEvent` directly because their payload says `confId`, which
 * `onCommand` would not find; they call `ownConference` themselves. The media events extend their
 * schema by the shape of `MediaOffSchema`, so the whole payload can serve as the `MediaOff`
 * argument.
 */
export const moderationEvents = [
  onCommand('conference_raise_hand', InCall, ({ state, me }, conference, place) =>
    raiseHand(state, me, conference, place),
  ),
  onCommand('conference_lower_hand', ToUser, ({ state, me, payload }, conference) =>
    lowerHandOf(state, me, conference, payload.toUserId),
  ),
  onCommand('conference_lower_hand_all', InCall, ({ state, me }, conference) => lowerAllHands(state, me, conference)),
  onCommand('conference_set_temp_speaker', ToUser, ({ state, me, payload }, conference) =>
    giveFloor(state, me, conference, payload.toUserId, true),
  ),
  onCommand('conference_unset_temp_speaker', ToUser, ({ state, me, payload }, conference) =>
    giveFloor(state, me, conference, payload.toUserId, false),
  ),
  onCommand(
    'conference_modify_participant_media',
    AboutUser.extend(MediaOffSchema.shape),
    ({ state, me, payload }, conference) => turnOffMedia(state, me, conference, [payload.userId], payload),
  ),
  onCommand(
    'conference_modify_all_participant_media',
    InCall.extend(MediaOffSchema.shape),
    ({ state, me, payload }, conference) =>
      turnOffMedia(state, me, conference, otherParticipants(state, me, conference), payload),
  ),
  onCommand('conference_disconnect_user', AboutUser, ({ state, me, payload }, conference) =>
    disconnect(state, me, conference, payload.userId),
  ),
  onCommand(
    'conference_spotlite',
    InCall.extend({ operationId, userId: Id.optional(), veskoUserId: Id.optional() }),
    ({ state, me, payload }, conference) => spotlight(state, me, conference, payload),
  ),
  onCommand('conference_repeat_call', AboutUser.extend({ operationId }), ({ state, me, payload }, conference) =>
    callAgain(state, me, conference, payload.userId),
  ),
  onCommand(
    'conference_doc_sharing_start',
    InCall.extend({ messageId: Id, mode: z.enum(['READ', 'EDIT']) }),
    ({ state, me, payload }, conference, place) => startSharing(state, me, conference, place, payload),
  ),
  onCommand('conference_doc_sharing_stop', InCall.extend({ docSharingId: Id }), ({ state, me, payload }, conference) =>
    stopSharing(state, me, conference, payload.docSharingId),
  ),
  onEvent('conference_record', z.object({ confId: Id, status: Switch }), ({ state, me, payload }) =>
    record(state, me, ownConference(state, payload.confId, me._id).conference, payload.status),
  ),
  onEvent('conference_move_to_room', z.object({ confId: Id, roomId: Id }), ({ state, me, payload }) =>
    moveToRoom(state, me, ownConference(state, payload.confId, me._id).conference, payload.roomId),
  ),
];
