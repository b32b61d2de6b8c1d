import { ConferenceLayout, type ConferenceModel } from '../../call-engine';
import { loginUserManager } from '../../connection/session';
import { CONFERENCE_TYPES, VIDEO_BITRATE } from '../../core/consts';
import { checkStatusAdmin, checkStatusSpeaker } from '../../core/helpers';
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
  const { callType, userStatus, userInitiate } = model.attributes;
  const canSpeak =
    callType !== CONFERENCE_TYPES.CONFERENCE || checkStatusSpeaker(userStatus) || checkStatusAdmin(userStatus);
  const isExpected = model.isPrivate() || userInitiate === loginUserManager.getUserId() || isCallAnswer;
  return canSpeak && isExpected;
}
