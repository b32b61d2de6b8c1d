/*
 * Asks whether to join the room behind an invitation link, then either requests access or adds the
 * user directly. Joining and cancelling both clear the pending invitation from loginByLinkState.
 * How the join went is told later, from the callbacks of the request: success in a confirm modal,
 * failure through showRequestFailure.
 */
import { ConfirmModalView } from '../components/popup';
import { View } from '../components/view';
import { userApiService } from '../connection/rest';
import { APP_EVENTS, channel } from '../core/bus';
import { CASES, MIN_SERVER_VERSION } from '../core/consts';
import { compareAvailabilityFeatures, getFormattedStrWithChatTypeCase } from '../core/helpers';
import { localizationManager } from '../core/i18n';
import { loginByLinkState, RoomService, type RoomSummary, showRequestFailure } from '../records/rooms';

interface JoinOptions {
  chat: RoomSummary;
  link: string;
  isAccessByRequest?: boolean | null;
}

/** Asks whether to join the room behind a link. Until it is answered it comes back at every start. */
@View({ className: 'popup-layout', escapeEvent: 'joinGroupModal', enterSubmittedEvent: 'joinGroupModal' })
export class JoinGroupModalView extends ConfirmModalView {
  constructor({ chat, link, isAccessByRequest }: JoinOptions) {
    // Part of the text keys: a read-only room takes 'join-to-channel-title', another one
    // 'join-to-group-title'.
    const kind = chat.readOnly ? 'channel' : 'group';
    // Both must hold. If isAccessByRequest is null or absent, or the version check fails, the user
    // is added through the link without a request.
    const needsApproval = isAccessByRequest && compareAvailabilityFeatures(MIN_SERVER_VERSION.ACCESS_BY_REQUEST);
    const join = () => {
      if (needsApproval) RoomService.requestGroupAccess(chat._id, () => reportRequest(chat), showRequestFailure);
      else userApiService.addUserViaLink(link, () => reportSuccess(), showRequestFailure);
      // Runs as soon as the call is made and not in its callbacks, so a join that the server
      // refuses counts as answered too.
      markAnswered();
    };
    super({
      title: localizationManager.get(`join-to-${kind}-title`),
      subtitle: chat.name,
      message: needsApproval ? localizationManager.get(`join-to-${kind}-desc`) : undefined,
      cancelBtn: localizationManager.get('cancel'),
      cancel: markAnswered,
      submits: [{ title: localizationManager.get('join'), action: join }],
    });
  }
}

function markAnswered(): void {
  // The chat and the link go together with the flag, so that no earlier invitation is left in the
  // state.
  loginByLinkState.merge({ isJoinGroupByLinkCompleted: true, chatModel: undefined, linkUrl: undefined });
}

function reportRequest({ readOnly }: RoomSummary): void {
  reportSuccess(getFormattedStrWithChatTypeCase(readOnly, 'request-submit-modal-success-message', CASES.ACCUSATIVE));
}

/**
 * A direct join passes no message and shows the title alone; a request for access adds its own
 * text.
 */
function reportSuccess(message?: string): void {
  channel('app-channel').trigger(APP_EVENTS.APP_OPEN_CONFIRM_MODAL, {
    title: localizationManager.get('successfully'),
    message,
    cancelBtn: localizationManager.get('close'),
  });
}
