import { z } from 'zod';
import { type EventCall, forbidden, Id, onEvent } from '../core';
import { administersCall, CALL_STATUS, changePlace, findConference, isPrivate, ownConference } from './Conference';
import { endConference } from './ending';
import { takeFarewell } from './followRoom';
import { ring } from './starting';
import { join, leave, REJECT_TYPE, refuse } from './takingPart';

const InCall = z.object({ confId: Id });

type OwnConference = ReturnType<typeof ownConference>;

/**
 * Whoever acts on a call that has just ended hears so once more, in place of an error: the two had crossed. So does
 * who leaves a call after being taken out of it with its room.
 */
function onCall<Payload extends z.infer<typeof InCall>>(
  name: string,
  schema: z.ZodType<Payload>,
  handle: (call: EventCall<Payload>, own: OwnConference) => void,
) {
  return onEvent(name, schema, (call) => {
    const { state, me, line, payload } = call;
    const { confId } = payload;
    if (line && !findConference(state, confId)) state.sendToLines([line], 'conference_cancel_participant', { confId });
    else if (line && name === 'conference_exit' && takeFarewell(state, confId, me._id))
      state.sendToLines([line], 'conference_exit_mine', { confId });
    else handle(call, ownConference(state, confId, me._id));
  });
}

export const callEvents = [
  onCall('conference_create', InCall, ({ state, me, line }, { conference, place }) => {
    if (conference.userInitiate !== me._id) throw forbidden('Somebody else started this call');
    changePlace(state, place, { device: line?.processId ?? null });
    ring(state, conference);
  }),
  // It changes nothing: whom the call has reached is no business of the others.
  onCall('conference_received', InCall, () => {}),
  onCall('conference_answer', InCall, ({ state, me, line }, own) => join(state, me, own, line)),
  onCall(
    'conference_reject',
    InCall.extend({ rejectType: z.literal(Object.values(REJECT_TYPE)) }),
    ({ state, me, line, payload }, own) => refuse(state, me, own, payload.rejectType, line),
  ),
  onCall('conference_exit', InCall, ({ state, me, line }, { conference }) => leave(state, conference, me._id, line)),
  onCall('conference_cancel', InCall, ({ state, me, line }, { conference, place }) => {
    const isRinging = place.status === CALL_STATUS.calling;
    const isCaller = conference.userInitiate === me._id;
    if (isPrivate(conference) || (isCaller && isRinging) || administersCall(state, conference, me._id)) {
      endConference(state, conference, { userId: me._id, line });
    } else if (isCaller) {
      // Somebody has answered in the very moment in which the caller gave up.
      leave(state, conference, me._id, line);
    } else {
      throw forbidden('Only an administrator ends the call for all');
    }
  }),
];
