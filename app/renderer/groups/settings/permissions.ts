/*
 * Describes the switches of a room's permissions as data, and reads and writes them by that
 * description. `visiblePermissions` picks those to show, `isSwitchedOn` turns a stored field into
 * the switch's position, and `setPermission` turns a position back into a field. The last two must
 * mirror each other in where a field lives, on the room or on its link, and in whether it is
 * inverted.
 */
import { MIN_SERVER_VERSION } from '../../core/consts';
import { compareAvailabilityFeatures } from '../../core/helpers';
import type { RoomAttributes, RoomModel, RoomSwitches } from '../../records/rooms';

type LinkSwitch = 'byApproveAccess' | 'useOneTimePassword';

export interface Permission {
  id: LinkSwitch | keyof RoomSwitches;
  since: string;
  titleKey: string;
  descriptionKey: string;
  /** For a description that changes with the switch. */
  offDescriptionKey?: string;
  /** The switch is on while the field is 0. */
  isInverted?: boolean;
  /**
   * Only the truth of the result counts; a permission without this method applies to every room.
   */
  appliesTo?(room: RoomAttributes): unknown;
}

const hasLink = ({ link }: RoomAttributes) => link;

const PERMISSIONS: Permission[] = [
  {
    id: 'byApproveAccess',
    since: MIN_SERVER_VERSION.ACCESS_BY_REQUEST,
    titleKey: 'access-by-request',
    descriptionKey: 'access-by-request-description',
    appliesTo: hasLink,
  },
  {
    id: 'useOneTimePassword',
    since: MIN_SERVER_VERSION.SIGN_IN_EMAIL_ACCESS,
    titleKey: 'email-confirmation',
    descriptionKey: 'email-confirmation-desc',
    appliesTo: hasLink,
  },
  {
    id: 'guestMessageAccessForbidden',
    since: MIN_SERVER_VERSION.GUEST_ACCESS_FORBIDDEN,
    titleKey: 'guest-restrictions',
    descriptionKey: 'guest-restrictions-desc',
    isInverted: true,
    appliesTo: hasLink,
  },
  { id: 'safeChat', since: MIN_SERVER_VERSION.SAFE_ACCESS, titleKey: 'safe-chat', descriptionKey: 'safe-chat-desc' },
  {
    id: 'mobileOnlyMessageAccess',
    since: MIN_SERVER_VERSION.MOBILE_ONLY_ACCESS,
    titleKey: 'only-mobile',
    descriptionKey: 'only-mobile-desc',
  },
  {
    id: 'allowReactions',
    since: MIN_SERVER_VERSION.REACTIONS,
    titleKey: 'reactions',
    descriptionKey: 'reactions-desc',
  },
  {
    id: 'showHandRaisedUsersToAll',
    since: MIN_SERVER_VERSION.SHOW_HAND_RAISED_USER_TO_ALL,
    titleKey: 'indication-raised-hands-for-all',
    descriptionKey: 'raised-hands-for-all-enabled-desc',
    offDescriptionKey: 'raised-hands-for-all-disabled-desc',
    // A room without `supportedCallTypes` doesn't get this switch.
    appliesTo: ({ readOnly, supportedCallTypes }) => !readOnly && supportedCallTypes?.conference,
  },
  {
    id: 'showCallStatisticsAdminsOnly',
    since: MIN_SERVER_VERSION.CONFERENCE_STATISTICS,
    titleKey: 'conference-statistics-admin-only',
    descriptionKey: 'conference-statistics-admin-only-desc',
    isInverted: true,
    appliesTo: ({ readOnly }) => !readOnly,
  },
];

/**
 * Tells the fields kept on the link from those kept on the room. A new member of `LinkSwitch` has
 * to be named here too, or it would be read from and written to the room.
 */
const isInLink = (id: Permission['id']): id is LinkSwitch => id === 'byApproveAccess' || id === 'useOneTimePassword';

/** Those that the server knows and that mean something for this room. */
export function visiblePermissions(room: RoomAttributes): Permission[] {
  return PERMISSIONS.filter(
    ({ since, appliesTo }) => compareAvailabilityFeatures(since) && (!appliesTo || appliesTo(room)),
  );
}

export function isSwitchedOn({ id, isInverted = false }: Permission, room: RoomAttributes): boolean {
  // An inverted field of 1 gives true !== true, so the switch is off; 0 or a missing field gives
  // false !== true, so it is on. Without inversion a missing link or field reads as off.
  return Boolean(isInLink(id) ? room.link?.[id] : room[id]) !== isInverted;
}

export function setPermission({ id, isInverted = false }: Permission, record: RoomModel, isOn: boolean): void {
  // The same comparison backwards: switching an inverted permission on stores 0, switching it off
  // stores 1.
  const value = Number(isOn !== isInverted);
  // The link is set as a whole, so its other fields are copied along. On the room, `safeChat`
  // takes `mobileOnlyMessageAccess` with it in both directions, while changing the latter alone
  // leaves `safeChat` as it was.
  if (isInLink(id)) record.set({ link: { ...record.getLink(), [id]: value } });
  else record.set({ [id]: value, ...(id === 'safeChat' && { mobileOnlyMessageAccess: value }) });
}
