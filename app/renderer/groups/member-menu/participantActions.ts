/*
 * Turns menu choices about a call participant into socket messages and into changes of the local
 * call view. Messages go through emit, which adds the conference id; stopping media or a shared
 * document also has to pass emitAsAdmin. View changes are set on the conferenceState model, and
 * bringToFront then names the participant to show on the app channel.
 */
import { socketIOManager } from '../../connection/socket';
import { APP_EVENTS, channel } from '../../core/bus';
import { checkStatusAdmin } from '../../core/helpers';
import { log } from '../../core/logging';
import type { MemberMenuOptions } from './MemberMenuEntry';
import { roleOf } from './standingOf';

/** What can be done to a participant. Nothing here is answered: the window follows the conference's events. */
export function participantActions(options: MemberMenuOptions) {
  const { model: member, confId: conferenceId, conferenceState: state, $targetEl } = options;
  const userId: string = member.get('_id');

  const emit = (name: string, fields: object) => socketIOManager.emit(name, { conferenceId, ...fields });
  // The role is looked up on the click, not when the menu opened, so a viewer demoted in between
  // sends nothing. A viewer without a record has role 0.
  const emitAsAdmin = (name: string, fields: object) => {
    if (checkStatusAdmin(roleOf(options.getCurrentUser?.()))) emit(name, fields);
  };
  const turnOff = (media: object) => emitAsAdmin('conference_modify_participant_media', { userId, ...media });
  const handleLowerHand = () => emit('conference_lower_hand', { toUserId: userId });
  const bringToFront = () =>
    channel('app-channel').trigger(APP_EVENTS.CONFERENCE_ACTIVE_PARTICIPANT, {
      conferenceId,
      userId,
      veskoUserId: member.get('veskoUserId'),
    });

  return {
    setSpotlight(): void {
      if (!conferenceId) return;
      emit('conference_spotlite', { operationId: Date.now(), userId });
      bringToFront();
    },
    setSpeakerMode(): void {
      if (!conferenceId || !(state?.get('isMosaicVideo') || state?.get('isFullVideo'))) return;
      $targetEl
        .closest('.conference-modal')
        .find('.conference-window__container')
        .removeClass('conference-window__container--mosaic-video');
      // Both flags go into one set, so listeners to either see the final pair. isFullVideo is
      // touched only if it was on.
      state.set({ isMosaicVideo: false, ...(state.get('isFullVideo') && { isFullVideo: false }) });
      bringToFront();
    },
    // Without a conferenceState there is nothing to toggle, but the participant is still brought
    // to the front.
    toggleFullScreen(): void {
      state?.set({ isFullVideo: !state.get('isFullVideo') });
      bringToFront();
    },
    turnOffMicrophone: () => turnOff({ media: { audio: 0 } }),
    turnOffCamera: () => turnOff({ media: { video: 0 } }),
    stopScreenSharing: () => turnOff({ secondaryMedia: { audio: 0, video: 0 } }),
    stopDocumentSharing: () =>
      emitAsAdmin('conference_doc_sharing_stop', { docSharingId: options.mediaState?.docSharingId }),
    handleParticipantDisconnect(): void {
      log.debug(`Disconnect participant ${userId} (${member.get('name')}) from conference ${conferenceId}`);
      emit('conference_disconnect_user', { userId });
    },
    callBack: () => emit('conference_repeat_call', { operationId: Date.now(), userId }),
    handleLowerHand,
    handleSetTempSpeaker: () => emit('conference_set_temp_speaker', { toUserId: userId }),
    handleUnsetTempSpeaker(): void {
      emit('conference_unset_temp_speaker', { toUserId: userId });
      // A hand still raised would otherwise stay up after the floor is taken back.
      if (member.get('handRaisedAt')) handleLowerHand();
    },
  };
}
