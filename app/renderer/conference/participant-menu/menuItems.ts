/*
 * Decides which entries the menu of a participant has at this moment, and ties each to a callback
 * of the caller. Every entry is built with a flag that says whether it is offered, and menuItems
 * drops the refused ones at the end. Nothing here changes the call: models, session and platform
 * are only read. The check for remote control is exported, because the caller has to repeat it
 * once the user has confirmed.
 */
import { RemoteControlState } from '../../../shared/channels';
import type { ConferenceMemberModel, ConferenceModel, ConferenceStateModel } from '../../call-engine';
import { type ContextMenuItem, MENU_ICON_OPTIONS } from '../../components/context-menu';
import { loginUserManager } from '../../connection/session';
import { PlatformTarget } from '../../core/consts';
import { checkStatusAdmin } from '../../core/helpers';
import { localizationManager } from '../../core/i18n';
import { injector } from '../../core/injector';
import { type Picture, seenPicture, sentPictures } from '../participants/pictures';

export interface MenuSubject {
  model: ConferenceMemberModel;
  conference: ConferenceModel;
  conferenceState: ConferenceStateModel;
}

interface MenuActions {
  setSpotlight(): void;
  setSpeakerMode(): void;
  toggleFullScreen(): void;
  showConnectionQuality(): void;
  reportUserProblem(): void;
  sendRemoteControlRequest(): void;
  switchTo(picture: Picture): void;
}

/**
 * The flag keeps the condition beside the entry it governs, and the order of the array is the
 * order of the menu.
 */
type Entry = ContextMenuItem & { isOffered: boolean };

function isOwn({ model }: MenuSubject): boolean {
  // The user id is compared as well, so a member that is not me but belongs to the signed-in user
  // counts as own: no report and no remote control for them.
  return model.isMe() || model.get('userId') === loginUserManager.getUserId();
}

/** The host can steer another machine only on Windows, one at a time, and only what its owner shows. */
export function canRequestControl(subject: MenuSubject): boolean {
  const { model, conference, conferenceState } = subject;
  // Either may be missing. Without a remote control state or a list of sharing members the answer
  // is no.
  const { remoteControl, screenSharingParticipants } = conferenceState.attributes;
  return (
    injector.get('device.type.provider').platformType === PlatformTarget.Windows &&
    !isOwn(subject) &&
    remoteControl?.status === RemoteControlState.NONE &&
    Boolean(screenSharingParticipants?.some(({ id }) => id === model.id)) &&
    !conference.isCurrentUserAttendees()
  );
}

const PICTURES = {
  camera: { option: 'switch-to-camera', iconType: 'camera-on-indicator', iconNamespace: 'conferenceToolsMini' },
  screen: {
    option: 'switch-to-screen-sharing',
    iconType: 'share-screen-on-indicator',
    iconNamespace: 'conferenceToolsMini',
  },
  document: {
    option: 'switch-to-document-sharing',
    iconType: 'nerlo-document-extension',
    iconNamespace: 'documents',
  },
};

/** Whatever else the member sends than what is seen of them. */
function switchVideoEntry({ model, conferenceState }: MenuSubject, { switchTo }: MenuActions): Entry {
  // What is seen is left out of the submenu. With camera and screen sent and the camera seen, only
  // the screen is offered; with the camera alone the submenu is empty and the whole entry is
  // hidden.
  const seen = seenPicture(model, conferenceState);
  const submenu = sentPictures(model).flatMap((picture) => {
    if (picture === seen) return [];
    // What remains after the option is taken out is the type and namespace of the icon, which is
    // why PICTURES holds nothing else.
    const { option, ...icon } = PICTURES[picture];
    return {
      option,
      title: localizationManager.get(option),
      icon: { ...icon, iconOptions: MENU_ICON_OPTIONS },
      // The picture is fixed when the menu is built and may have ended by the time of the click,
      // so the callback has to check it again.
      action: () => switchTo(picture),
    };
  });
  // Has no action of its own: the choice is made in the submenu.
  return {
    option: 'switch-video-stream',
    title: localizationManager.get('switch-video'),
    icon: { iconType: 'switch-video', iconNamespace: 'participantMedia' },
    isOffered: submenu.length > 0,
    submenu,
  };
}

/** What the menu offers at this moment. */
export function menuItems(subject: MenuSubject, actions: MenuActions): ContextMenuItem[] {
  const { model, conference, conferenceState } = subject;
  // Full video plays two parts below: it allows the speaker mode, as mosaic does, and it turns the
  // full-screen entry into the one that leads back.
  const { isMosaicVideo, isFullVideo } = conferenceState.attributes;
  const text = (key: string) => localizationManager.get(key);

  // All titles and conditions are worked out now. An open menu does not follow later changes; it
  // has to be built again.
  const entries: Entry[] = [
    {
      option: 'spotlight',
      title: text('conference-set-spotlight'),
      icon: { iconType: 'pin', iconNamespace: 'dropMenu' },
      isOffered: checkStatusAdmin(conference.get('userStatus')),
      action: actions.setSpotlight,
    },
    {
      option: 'speaker-mode',
      title: text('conference-set-speaker-mode'),
      icon: { iconType: 'switch-to-full-video', iconNamespace: 'conferenceTools', iconModification: 'stroke' },
      isOffered: Boolean(isMosaicVideo || isFullVideo),
      action: actions.setSpeakerMode,
    },
    {
      option: 'full-screen',
      title: text(isFullVideo ? 'conference-roll-up' : 'conference-tools-tooltip-expand-full-screen'),
      icon: isFullVideo
        ? { iconType: 'reduce', iconNamespace: 'conferenceTools', iconModification: 'stroke' }
        : { iconType: 'switch-to-full-screen', iconNamespace: 'conferenceTools' },
      isOffered: true,
      action: actions.toggleFullScreen,
    },
    {
      option: 'connection-quality',
      title: text('statistics'),
      icon: {
        iconType: 'connection-quality',
        iconNamespace: 'connectionQuality',
        iconClass: 'svg-icon__quality--drop-menu',
      },
      isOffered: true,
      action: actions.showConnectionQuality,
    },
    {
      option: 'report-problem',
      title: text('report-user-problem-short'),
      icon: {
        iconType: 'message-failed',
        iconNamespace: 'chatDetails',
        iconOptions: MENU_ICON_OPTIONS,
      },
      isOffered: !isOwn(subject) && !model.get('isProblemBeginDiagnosed'),
      action: actions.reportUserProblem,
    },
    {
      option: 'remote-control',
      title: text('remote-control-request'),
      icon: { iconType: 'remote-control', iconNamespace: 'conferenceTools' },
      isOffered: canRequestControl(subject),
      action: actions.sendRemoteControlRequest,
    },
    switchVideoEntry(subject, actions),
  ];
  // Full screen and statistics are offered without a condition, so the result is never empty.
  return entries.filter(({ isOffered }) => isOffered);
}
