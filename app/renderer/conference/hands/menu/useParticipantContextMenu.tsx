/*
 * Turns the actions allowed on a participant into menu entries. The hook takes the handlers from
 * `useMenuActions` and returns a function; given a user, it asks `offeredActions` for the ids and
 * joins each to its text, its icon and a click bound to that user. The ids are the keys of all
 * these tables, so a new action needs its place in each.
 */
import type { ReactNode } from 'react';
import type { RaisedHand } from '../../../calls';
import { useEvent } from '../../../components/islands';
import type { MenuEntry } from '../../../components/kit/context-menu';
import { Icon } from '../../../components/kit/icons';
import { createI18nModule } from '../../../core/i18n';
import { participantMenuTranslations } from '../../participant-menu';
import { type MenuUser, offeredActions, type ParticipantAction } from './offeredActions';
import { useMenuActions } from './useMenuActions';

const participantMenuTexts = createI18nModule(participantMenuTranslations);

/**
 * Functions instead of elements, so whoever draws the menu can choose the class name.
 */
const ICONS: Record<ParticipantAction, (className?: string) => ReactNode> = {
  'micro-off': (className) => <Icon.MicroCrossed className={className} />,
  'camera-off': (className) => <Icon.CameraCrossed className={className} />,
  'share-screen-off': (className) => <Icon.ScreenSharingCrossed className={className} />,
  'lower-hand': (className) => <Icon.HandCrossed className={className} />,
  'make-admin': (className) => <Icon.Admin className={className} />,
  'demoted-admin': (className) => <Icon.AdminCrossed className={className} />,
  'make-speaker': (className) => <Icon.Speaker className={className} />,
  'demoted-speaker': (className) => <Icon.SpeakerCrossed className={className} />,
  'make-temp-speaker': (className) => <Icon.TempSpeaker className={className} />,
  'demoted-temp-speaker': (className) => <Icon.TempSpeakerCrossed className={className} />,
  'participant-disconnect': (className) => <Icon.CallEnd className={className} />,
  'delete-member': (className) => <Icon.Dumpster className={className} />,
};

export interface MenuCircumstances {
  /**
   * The viewer, not the person whose menu is opened.
   */
  currentUserInfo: MenuUser;
  conferenceId: string;
  /**
   * Role changes and removal are addressed to the room, the other actions to the conference.
   */
  roomId: string;
  /** A moderated one, not a regular call. */
  isConference: boolean;
}

/** One for the whole list: it works out a participant's entries when they are asked for. */
export function useParticipantContextMenu({ currentUserInfo, conferenceId, roomId, isConference }: MenuCircumstances) {
  const { t } = participantMenuTexts();
  const actions = useMenuActions(conferenceId, roomId);
  return useEvent((user: RaisedHand): MenuEntry[] =>
    offeredActions(user, currentUserInfo, isConference).map((id) => {
      // These two put somebody out, of the call or of the room, and are marked for it.
      const isDanger = id === 'participant-disconnect' || id === 'delete-member';
      return { id, label: t(id), icon: ICONS[id], onClick: () => actions[id](user), isDanger };
    }),
  );
}
