import { APP_EVENTS, channel, eventBus } from '../../core/bus';
import { pauseSound } from '../../core/sounds';
import { getCallManager } from '../../records/calls';
import { route } from '../../records/living';
import { type Deletion, deletedId } from '../../records/messages';
import { closeMediaPopups } from '../closeWithMessage';
import { MediaImageModalStore, MediaVideoModalStore } from '../modals/viewerStores';
import { AudioPlaylist } from './AudioPlaylist';
import { SoundPlayerStore } from './SoundPlayerStore';

function followCallWindow(): void {
  SoundPlayerStore.getState().setSmallView(getCallManager().isCallingSmallModal());
}

function handleDeletion(deletion: Deletion): void {
  const messageId = deletedId(deletion);
  const { soundSource, stop } = SoundPlayerStore.getState();
  AudioPlaylist.handleDeleteAudioFromCollection(messageId);
  if (soundSource?.messageId === messageId) stop();
}

/** Who takes a call wants to see it, and would not find it beneath a photo. */
function uncoverCall(): void {
  followCallWindow();
  closeMediaPopups();
  for (const viewer of [MediaImageModalStore, MediaVideoModalStore]) viewer.getState().closeModal();
}

let stops: (() => void)[] = [];

/** Makes clips, videos and photos give way to calls, and stops the player when its clip is deleted. */
export const GroupMediaAudioService = {
  init(): void {
    GroupMediaAudioService.destroy();
    stops = [
      route(channel('group-media'), { [APP_EVENTS.CHATS_MEDIA_VIEW_UPDATE]: followCallWindow }),
      // A call that the user makes needs the quiet as much as one that comes in.
      route(channel('call-radio'), { change: () => getCallManager().isCalling && pauseSound() }),
      route(eventBus, {
        [APP_EVENTS.CONFERENCE_EXIT]: followCallWindow,
        [APP_EVENTS.CONFERENCE_END]: followCallWindow,
        [APP_EVENTS.CONFERENCE_ANSWER_MINE]: uncoverCall,
        [APP_EVENTS.CONFERENCE_CANCEL_PARTICIPANT]: followCallWindow,
        [APP_EVENTS.CONFERENCE_CANCEL_MINE]: followCallWindow,
        [APP_EVENTS.START_INCOMING_CALL]: pauseSound,
        [APP_EVENTS.DELETE_MESSAGE]: handleDeletion,
      }),
    ];
  },

  destroy(): void {
    for (const stop of stops.splice(0)) stop();
  },
};
