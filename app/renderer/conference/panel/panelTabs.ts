/*
 * Gathers what a panel needs to draw its three tabs: title keys, icons, counts, and two
 * permissions for each tab. The models are read once and plain values come back, so the result is
 * a snapshot, and a caller has to ask again after a change in the call. Being allowed and having a
 * count are worked out apart: a tab can be refused and still carry a count above zero.
 */
import type { ConferenceModel, ConferenceStateModel } from '../../call-engine';
import type { TabIcon } from '../../components/controls/tabs';
import { MIN_SERVER_VERSION } from '../../core/consts';
import { checkStatusAdmin, checkStatusSpeaker, compareAvailabilityFeatures } from '../../core/helpers';
import type { AccessRequestCountModel } from '../../records/rooms';

export type PanelTab = 'members' | 'requests' | 'hand-rising';

interface Subject {
  conference: ConferenceModel;
  state: ConferenceStateModel;
  requests: AccessRequestCountModel;
}

interface TabFacts {
  titleKey: string;
  icon: TabIcon;
  activeIcon: TabIcon;
  /**
   * Says nothing about the list being empty: the members tab is allowed to everybody, whatever its
   * count.
   */
  isAllowed: boolean;
  count: number;
  /** The button above the list has something to offer. */
  hasActions: boolean;
}

/**
 * Without a modification the field is there but undefined. The raised hands use that for their
 * active icon, and mark the idle one instead.
 */
const iconOf = (namespace: string, name: string, modification?: string): TabIcon => ({ namespace, name, modification });

/** The panel's tabs as they are at this moment, in their order. */
export function panelTabs({ conference, state, requests }: Subject): Record<PanelTab, TabFacts> {
  const { userStatus } = conference.attributes;
  const isAdmin = checkStatusAdmin(userStatus);
  // May be missing. Then the requests tab is refused, and the raised hands are left to admins and
  // speakers.
  const chat = state.get('chatModel');
  // A count that is not set yet reads as 0, so the comparisons below turn the actions off.
  const [requestsCount, handsCount] = [requests.get('count') ?? 0, state.get('raisedHands') ?? 0];
  return {
    members: {
      titleKey: 'conference-meeting-participants',
      icon: iconOf('infoPanel', 'conference-members'),
      activeIcon: iconOf('infoPanel', 'conference-members', 'active'),
      isAllowed: true,
      count: conference.peopleCount,
      hasActions: isAdmin && compareAvailabilityFeatures(MIN_SERVER_VERSION.MODIFY_ALL_PARTICIPANT_MEDIA),
    },
    requests: {
      titleKey: 'access-requests',
      icon: iconOf('infoPanel', 'conference-requests'),
      activeIcon: iconOf('infoPanel', 'conference-requests', 'active'),
      isAllowed: Boolean(chat?.isWaitingRoomAvailable()),
      count: requestsCount,
      hasActions: requestsCount > 0,
    },
    'hand-rising': {
      titleKey: 'raised-hands',
      icon: iconOf('conferenceToolsMini', 'hand-rising-on-indicator', 'stroke'),
      activeIcon: iconOf('conferenceToolsMini', 'hand-rising-on-indicator'),
      isAllowed: isAdmin || checkStatusSpeaker(userStatus) || Boolean(chat?.checkShowHandRaisedUsersToAll()),
      count: handsCount,
      hasActions:
        handsCount > 0 && isAdmin && compareAvailabilityFeatures(MIN_SERVER_VERSION.SHOW_HAND_RAISED_USER_TO_ALL),
    },
  };
}
