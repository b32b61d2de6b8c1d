/*
 * Builds the call part of a member's menu: one entry for each thing that can be done to a
 * participant, whether or not it applies now. Roles come from standingOf and handlers from
 * participantActions; the connection and media state are then added to form a few shared
 * conditions, from which the isOffered values are put together. Nothing is left out of the list
 * here: an entry that doesn't apply just carries a falsy isOffered. The conditions are fixed when
 * the list is built, so a later change in the call shows only in a newly built list.
 */
import { MENU_ICON_OPTIONS } from '../../components/context-menu';
import { MEMBERS_MENU_OPTIONS } from '../../core/consts';
import { localizationManager } from '../../core/i18n';
import type { MemberMenuEntry, MemberMenuOptions } from './MemberMenuEntry';
import { participantActions } from './participantActions';
import { standingOf } from './standingOf';

/**
 * For the entries that switch something off: 'micro' gives the icon type 'micro-off-indicator'.
 */
const offIcon = (what: string) => ({
  iconType: `${what}-off-indicator`,
  iconNamespace: 'conferenceToolsMini',
  iconOptions: MENU_ICON_OPTIONS,
});

export function conferenceEntries(options: MemberMenuOptions): MemberMenuEntry[] {
  const { model: member, isConference, conferenceState, mediaState = {} } = options;
  const { isOwn, isAdmin, isSpeaker, isMemberAdmin, isMemberSpeaker } = standingOf(options);
  const actions = participantActions(options);
  // Only the exact value 'notConnected' counts as absent, so an undefined state is taken as
  // connected.
  const isConnected = options.userConnectionState !== 'notConnected';
  // The viewer's own entry counts as present whatever the connection state says.
  const isPresent = isConnected || isOwn;
  const isFullVideo = conferenceState?.get('isFullVideo');
  // A conference shows only those who can be seen or heard; a regular call shows everybody.
  const hasTile = isPresent && (mediaState.camera || mediaState.micro || !isConference);
  // Gates disconnecting and taking media away: the viewer must be an administrator, and the member
  // someone else who is connected.
  const isModerated = !isOwn && isConnected && isAdmin;
  // An administrator leads everyone, a speaker everyone but administrators. So a speaker isn't
  // offered to lower an administrator's hand.
  const isLed = isAdmin || (isSpeaker && !isMemberAdmin);
  // The member's admin role is tested again because isLed is also true for an administrator
  // looking at another administrator. Of the two floor entries, isTempSpeaker then picks one,
  // never both.
  const needsFloor = isConnected && !isOwn && isConference && isLed && !isMemberAdmin && !isMemberSpeaker;

  // The two full-screen entries share one toggle and exclude each other through isFullVideo.
  // Leaving asks only for isPresent, so it stays on offer in a conference after camera and
  // microphone have both gone off, while entering needs hasTile. Some isOffered values are not
  // booleans, such as docSharingId or handRaisedAt, and count by truthiness.
  return [
    {
      option: MEMBERS_MENU_OPTIONS.SPOTLIGHT,
      title: localizationManager.get('conference-set-spotlight'),
      icon: { iconType: 'pin', iconNamespace: 'dropMenu' },
      isOffered: isAdmin && isPresent,
      action: actions.setSpotlight,
    },
    {
      option: MEMBERS_MENU_OPTIONS.SPEAKER_MODE,
      title: localizationManager.get('conference-set-speaker-mode'),
      icon: { iconType: 'switch-to-full-video', iconNamespace: 'conferenceTools', iconModification: 'stroke' },
      isOffered: hasTile && isAdmin && conferenceState?.get('isMosaicVideo'),
      action: actions.setSpeakerMode,
    },
    {
      option: MEMBERS_MENU_OPTIONS.FULL_SCREEN,
      title: localizationManager.get('conference-roll-up'),
      icon: { iconType: 'reduce', iconNamespace: 'conferenceTools' },
      isOffered: isPresent && isFullVideo,
      action: actions.toggleFullScreen,
    },
    {
      option: MEMBERS_MENU_OPTIONS.EXPAND_FULL_SCREEN,
      title: localizationManager.get('conference-tools-tooltip-expand-full-screen'),
      icon: { iconType: 'switch-to-full-screen', iconNamespace: 'conferenceTools' },
      isOffered: hasTile && !isFullVideo,
      action: actions.toggleFullScreen,
    },
    {
      option: MEMBERS_MENU_OPTIONS.STOP_SHARE_SCREEN,
      title: localizationManager.get('conference-tools-tooltip-stop-screen-sharing'),
      icon: offIcon('share-screen'),
      isOffered: isModerated && mediaState.screenShared,
      action: actions.stopScreenSharing,
    },
    {
      option: MEMBERS_MENU_OPTIONS.STOP_SHARE_DOCUMENT,
      title: localizationManager.get('stop-sharing-document'),
      icon: offIcon('share-document'),
      isOffered: isModerated && mediaState.docSharingId,
      action: actions.stopDocumentSharing,
    },
    {
      option: MEMBERS_MENU_OPTIONS.MICRO_OFF,
      title: localizationManager.get('conference-tools-tooltip-disable-microphone'),
      icon: offIcon('micro'),
      isOffered: isModerated && mediaState.micro,
      action: actions.turnOffMicrophone,
    },
    {
      option: MEMBERS_MENU_OPTIONS.CAMERA_OFF,
      title: localizationManager.get('conference-tools-tooltip-disable-camera'),
      icon: offIcon('camera'),
      isOffered: isModerated && mediaState.camera,
      action: actions.turnOffCamera,
    },
    {
      option: MEMBERS_MENU_OPTIONS.PARTICIPANT_DISCONNECT,
      title: localizationManager.get('participant-disconnect'),
      icon: { iconType: 'finish-call-mini', iconNamespace: 'conferenceToolsMini', iconClass: 'disabled' },
      isDanger: true,
      isOffered: isModerated,
      action: actions.handleParticipantDisconnect,
    },
    {
      option: MEMBERS_MENU_OPTIONS.CALL_REPEAT,
      title: localizationManager.get('conference-repeat'),
      icon: { iconType: 'audio-call-mini', iconNamespace: 'conferenceToolsMini', iconClass: 'disabled' },
      isOffered: !isOwn && (isAdmin || !isConference) && !isConnected && !options.isCallRepeated,
      action: actions.callBack,
    },
    {
      option: MEMBERS_MENU_OPTIONS.LOWER_HAND,
      title: localizationManager.get('lower-hand'),
      icon: { iconType: 'hand-rising-off-indicator', iconNamespace: 'conferenceToolsMini' },
      isOffered: isConnected && (isOwn || isLed) && member.get('handRaisedAt'),
      action: actions.handleLowerHand,
    },
    {
      option: MEMBERS_MENU_OPTIONS.MAKE_TEMP_SPEAKER,
      title: localizationManager.get('provide-the-floor'),
      icon: { iconType: 'temp-speaker-indicator', iconNamespace: 'memberRole' },
      isOffered: needsFloor && !member.get('isTempSpeaker'),
      action: actions.handleSetTempSpeaker,
    },
    {
      option: MEMBERS_MENU_OPTIONS.DEMOTED_TEMP_SPEAKER,
      title: localizationManager.get('forbid-talking'),
      icon: { iconType: 'demoted-temp-speaker-indicator', iconNamespace: 'memberRole' },
      isOffered: needsFloor && member.get('isTempSpeaker'),
      action: actions.handleUnsetTempSpeaker,
    },
  ];
}
