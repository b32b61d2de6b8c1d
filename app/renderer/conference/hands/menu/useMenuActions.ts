/*
 * Maps each menu action to what it sends. Media, hands, temporary speakers and disconnecting go
 * out as socket events with the conference's id; roles and membership go through mutations on the
 * room, which report a failure to the user. `turnOff`, `grant` and `revoke` take what differs
 * between actions and return the handler for one user.
 */
import { useMutation } from '@tanstack/react-query';
import { untilCallEnds } from '../../../call-engine';
import { HAND_RAISING_SOCKET, type RaisedHand } from '../../../calls';
import { socketIOManager } from '../../../connection/socket';
import { ask } from '../../../core/alerts';
import { deleteStatus } from '../../../core/helpers';
import { localizationManager } from '../../../core/i18n';
import { roomQueries } from '../../../records/rooms';
import { USER_STATUS } from '../../../records/users';
import { showFailure } from '../showFailure';
import type { ParticipantAction } from './offeredActions';

const { ADMIN, SPEAKER } = USER_STATUS;

const CONFERENCE_PARTICIPANT_ACTION = {
  MODIFY_MEDIA: 'conference_modify_participant_media',
  DISCONNECT_PARTICIPANT: 'conference_disconnect_user',
} as const;

/** Nothing changes here: the server's events bring what came of it. */
export function useMenuActions(
  conferenceId: string,
  roomId: string,
): Record<ParticipantAction, (user: RaisedHand) => void> {
  // `onError` stands after the spread, so it wins over a handler that the shared options may
  // bring.
  const { mutate: updateUserRole } = useMutation({ ...roomQueries.roomUsersSetRole(roomId), onError: showFailure });
  const { mutate: deleteUser } = useMutation({ ...roomQueries.roomDeleteUserQuery(roomId), onError: showFailure });

  type User = RaisedHand;
  const emit = (name: string, fields: object) => socketIOManager.emit(name, { conferenceId, ...fields });
  const turnOff =
    (media: object) =>
    ({ _id }: User) =>
      emit(CONFERENCE_PARTICIPANT_ACTION.MODIFY_MEDIA, { userId: _id, ...media });
  const lowerHand = ({ _id }: User) => emit(HAND_RAISING_SOCKET.LOWER_HAND, { toUserId: _id });
  // The whole status is sent, not just the new bit: 2 with role 4 granted becomes 6. It builds on
  // the `userStatus` handed in, so that has to be current.
  const grant =
    (role: number) =>
    ({ _id, userStatus }: User) =>
      updateUserRole({ roomId, statusUpdates: [{ id: _id, status: userStatus | role }] });
  const revoke =
    (role: number) =>
    ({ _id, userStatus }: User) =>
      updateUserRole({ roomId, statusUpdates: [{ id: _id, status: deleteStatus(userStatus, role) }] });

  // The keys come from the menu's texts, so a new text there does not compile until it has a
  // handler here.
  return {
    'micro-off': turnOff({ media: { audio: 0 } }),
    'camera-off': turnOff({ media: { video: 0 } }),
    'share-screen-off': turnOff({ secondaryMedia: { audio: 0, video: 0 } }),
    'lower-hand': lowerHand,
    'make-admin': grant(ADMIN),
    'demoted-admin': revoke(ADMIN),
    'make-speaker': grant(SPEAKER),
    'demoted-speaker': revoke(SPEAKER),
    'make-temp-speaker': ({ _id }) => emit(HAND_RAISING_SOCKET.SET_TEMP_SPEAKER, { toUserId: _id }),
    'demoted-temp-speaker'(user) {
      emit(HAND_RAISING_SOCKET.UNSET_TEMP_SPEAKER, { toUserId: user._id });
      // The event above says nothing of the hand, so one that is still up is lowered by a second
      // event.
      if (user.handRaisedAt) lowerHand(user);
    },
    'participant-disconnect': ({ _id }) => emit(CONFERENCE_PARTICIPANT_ACTION.DISCONNECT_PARTICIPANT, { userId: _id }),
    'delete-member': ({ _id, name }) => confirmRemoval(name, () => deleteUser({ roomId, ids: [_id] })),
  };
}

/** The question that every other list of members asks. */
async function confirmRemoval(name: string | undefined, remove: () => void): Promise<void> {
  const isSure = await ask({
    title: localizationManager.get('remove-user-from-chat-modal-title'),
    subtitle: name,
    message: localizationManager.get('remove-user-from-chat-modal-message'),
    answers: [{ title: localizationManager.get('yes'), isDanger: true }],
    until: [untilCallEnds],
  });
  // Closing the question without a yes must leave the member in the room, so the mutation waits
  // for a truthy answer.
  if (isSure) remove();
}
