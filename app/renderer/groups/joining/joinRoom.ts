/*
 * Sends a direct join or a request for access, and opens the room's chat when it succeeds. Both
 * functions remember the session they started in and drop an answer that arrives in another one.
 * Refusals go to showRequestFailure, and the greeting of a first sign-in is given only as the chat
 * opens.
 */
import { userApiService } from '../../connection/rest';
import { loginUserManager } from '../../connection/session';
import { handleAPIErrors, tell } from '../../core/alerts';
import { CASES } from '../../core/consts';
import { getFormattedStrWithChatTypeCase } from '../../core/helpers';
import { localizationManager } from '../../core/i18n';
import { openChatOfRoom } from '../../message-actions';
import { greetFirstSignIn, RoomService, type RoomSummary, showRequestFailure } from '../../records/rooms';

export function joinByLinkCode(room: RoomSummary, link: string): void {
  // Taken before the request leaves, so that the answer is judged by the session that sent it.
  const isSameSession = loginUserManager.watchSession();
  userApiService.addUserViaLink(
    link,
    (answer) => isSameSession() && openRoom(answer?.roomID ?? room.roomID),
    showRequestFailure,
  );
}

/** The chat opens when the notice is closed, and shows that the request waits. */
export function askToJoin(room: RoomSummary): void {
  const isSameSession = loginUserManager.watchSession();
  RoomService.requestGroupAccess(
    room._id,
    async (answer) => {
      // Checked before the notice, so that another session does not see it.
      if (!isSameSession()) return;
      const isClosed = await tell({
        title: localizationManager.get('successfully'),
        message: getFormattedStrWithChatTypeCase(
          room.readOnly,
          'request-submit-modal-success-message',
          CASES.ACCUSATIVE,
        ),
        cancelBtn: localizationManager.get('close'),
      });
      // The room id in the answer is preferred; the summary's is used when the answer has none.
      if (isClosed) openRoom(answer?.roomID ?? room.roomID);
    },
    showRequestFailure,
  );
}

function openRoom(roomID: string): void {
  openChatOfRoom(roomID, { onOpening: greetFirstSignIn, onMissing: handleAPIErrors, onError: handleAPIErrors });
}
