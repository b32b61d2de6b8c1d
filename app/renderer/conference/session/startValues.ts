import { ConferenceLayout, type ConferenceModel } from '../../call-engine';
import { loginUserManager } from '../../connection/session';
import { VIDEO_BITRATE } from '../../core/consts';
import { remoteControlInitialState } from '../remote-control/RemoteControl';

/** Every call begins like the first: nothing of the one before is left in the state. */
export const startValues = (model: ConferenceModel) => ({
  confId: String(model.id),
  speaker: true,
  layout: ConferenceLayout.SELECTOR,
  microphone: false,
  camera: false,
  fullScreen: false,
  modal: true,
  isScreenShared: false,
  isScreenOpening: false,
  docSharingId: null,
  stageDocument: null,
  isRecording: false,
  screenSharingParticipants: [],
  openNewGroup: false,
  isMosaicVideo: true,
  isFullVideo: false,
  maxVideoBitrate: VIDEO_BITRATE.HD,
  isToolsVisible: true,
  open: false,
  isUserNameVisibility: true,
  tempMicrophoneEnabled: false,
  chatModel: null,
  raisedHands: 0,
  isHandRaised: false,
  remoteControl: remoteControlInitialState,
});

/** Whoever only drops in on a running group call does so silently. */
export function startsWithMicrophone(model: ConferenceModel, isCallAnswer: boolean): boolean {
  return model.isPrivate() || isCallAnswer || model.get('userInitiate') === loginUserManager.getUserId();
}
