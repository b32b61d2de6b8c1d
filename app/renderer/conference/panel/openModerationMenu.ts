/*
 * Opens a menu with four orders that concern everybody in the call. The items share emit, which
 * puts the call's id into the message, and those for devices get their action from turnOff. The
 * rights and the id are read from the models when an item is chosen, so changes made while the
 * menu is open count.
 */
import type { ConferenceModel, ConferenceStateModel } from '../../call-engine';
import { HAND_RAISING_SOCKET } from '../../calls';
import {
  CONTEXT_MENU_POSITION,
  CONTEXT_MENU_WIDTH,
  ContextMenuComponent,
  type ContextMenuItem,
  ContextMenuModel,
  MENU_ICON_OPTIONS,
} from '../../components/context-menu';
import { socketIOManager } from '../../connection/socket';
import { checkStatusAdmin } from '../../core/helpers';
import { localizationManager } from '../../core/i18n';

/**
 * For example, "micro" gives the icon "micro-off-indicator".
 */
const offIcon = (what: string) => ({
  iconType: `${what}-off-indicator`,
  iconNamespace: 'conferenceToolsMini',
  iconOptions: MENU_ICON_OPTIONS,
});

/** What an administrator can do to everybody at once. Nothing changes here: the server tells each client. */
export function openModerationMenu(
  conference: ConferenceModel,
  state: ConferenceStateModel,
  $targetEl: JQuery,
): ContextMenuComponent {
  const emit = (name: string, fields?: object) =>
    socketIOManager.emit(name, { conferenceId: state.get('confId'), ...fields });
  // Returns the action instead of running it, so building the items sends nothing. With audio 0
  // the message holds the conferenceId and media { audio: 0 }, and leaves the video out.
  const turnOff = (media: object) => () => {
    // The right may have gone while the menu was open.
    if (checkStatusAdmin(conference.get('userStatus'))) emit('conference_modify_all_participant_media', media);
  };
  const items: ContextMenuItem[] = [
    {
      option: 'audio',
      title: localizationManager.get('conference-disabled-all-micro'),
      icon: offIcon('micro'),
      action: turnOff({ media: { audio: 0 } }),
    },
    {
      option: 'video',
      title: localizationManager.get('conference-disabled-all-camera'),
      icon: offIcon('camera'),
      action: turnOff({ media: { video: 0 } }),
    },
    {
      option: 'sharingScreen',
      title: localizationManager.get('conference-disabled-all-screen-sharing'),
      icon: offIcon('share-screen'),
      action: turnOff({ secondaryMedia: { audio: 0, video: 0 } }),
    },
    {
      option: 'handRising',
      title: localizationManager.get('lower-all-hand'),
      icon: offIcon('hand-rising'),
      // Needs no further fields: the call's id from emit is the whole message.
      action: () => emit(HAND_RAISING_SOCKET.LOWER_HAND_ALL),
    },
  ];
  const [position, width] = [CONTEXT_MENU_POSITION.BOTTOM, CONTEXT_MENU_WIDTH.MIDDLE];
  // The opened menu is returned, so the caller can hold on to it.
  return new ContextMenuComponent({ model: new ContextMenuModel({ items, $targetEl, position, width }) }).open();
}
