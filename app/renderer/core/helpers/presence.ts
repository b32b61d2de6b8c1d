/*
 * Works out the one status to show for a user, as a text with a type and a colour. The user's
 * flags and mood are first reduced to a single type, which is then looked up for its label and
 * colour. The server version decides whether calls and moods count at all. Null means that there
 * is nothing to show.
 */
import { MIN_SERVER_VERSION, USER_MOOD_COLORS, USER_MOOD_TYPES } from '../consts';
import { localizationManager } from '../i18n';
import { getCssPropertyValue } from './colors';
import { compareAvailabilityFeatures } from './compareAvailabilityFeatures';

type Flag = boolean | number | null;

export interface UserPresence {
  doNotDisturb?: Flag;
  inCall?: Flag;
  showCallStatus?: Flag;
  onlineStatus?: Flag;
  mood?: { type?: number | null; text?: string | null } | null;
}

interface StatusText {
  text: string;
  type: number;
  /**
   * A getter in the objects made here, so the style is read at each access and not when the status
   * is made.
   */
  readonly color: string;
}

const MOOD_LABELS: Readonly<Record<number, string>> = {
  [USER_MOOD_TYPES.VACATION]: 'user-status-vacation',
  [USER_MOOD_TYPES.BUSINESS_TRIP]: 'user-status-business-trip',
  [USER_MOOD_TYPES.SICK]: 'user-status-sick',
  [USER_MOOD_TYPES.WEEKEND]: 'user-status-weekend',
  [USER_MOOD_TYPES.BUSY]: 'user-status-busy',
};

const PRESENCES: Readonly<Record<number, { label: string; color: string }>> = {
  [USER_MOOD_TYPES.DO_NOT_DISTURB]: { label: 'do-not-disturb', color: USER_MOOD_COLORS.DO_NOT_DISTURB },
  [USER_MOOD_TYPES.ONLINE]: { label: 'online', color: USER_MOOD_COLORS.ONLINE },
  [USER_MOOD_TYPES.IN_CALL]: { label: 'in-call', color: USER_MOOD_COLORS.IN_CALL },
};

/** Lists name the colour by its variable. To read its value has the page bring all its styles up to date. */
const statusText = (text: string, type: number, color: string): StatusText => ({
  text,
  type,
  get color() {
    return getCssPropertyValue(color);
  },
});

export function getTextAndColorForStatus(type: number | null | undefined, moodText?: string | null): StatusText | null {
  if (!type) return null;
  const presence = PRESENCES[type];
  // A presence has a fixed text, so a mood text that came along is ignored.
  if (presence) return statusText(localizationManager.get(presence.label), type, presence.color);
  const label = MOOD_LABELS[type];
  // A type without a label shows the user's words alone: "Lunch", but "On vacation till May".
  const beginning = label ? `${localizationManager.get(label)} ` : '';
  return statusText(beginning + (moodText ?? ''), type, USER_MOOD_COLORS.OTHER);
}

/**
 * The first match wins: do not disturb, then a call the user lets others see, then the mood, then
 * being online.
 */
function getStatusType(user: UserPresence, ignoresCall: boolean): number {
  if (user.doNotDisturb) return USER_MOOD_TYPES.DO_NOT_DISTURB;
  const showsCall = user.inCall && user.showCallStatus && !ignoresCall;
  if (showsCall && compareAvailabilityFeatures(MIN_SERVER_VERSION.IN_CALL_STATUS)) return USER_MOOD_TYPES.IN_CALL;
  // `||` and not `??`, so that a mood that is not set falls through to the online flag as a
  // missing one does.
  return user.mood?.type || (user.onlineStatus ? USER_MOOD_TYPES.ONLINE : USER_MOOD_TYPES.NOT_SET);
}

export function getUserMood(user: UserPresence | null | undefined, ignoresCall = false): StatusText | null {
  return user ? getTextAndColorForStatus(getStatusType(user, ignoresCall), user.mood?.text) : null;
}

/** The status as a server without moods knows it. */
export function getUserStatus(user: UserPresence | null | undefined): StatusText | null {
  // Spreading null or undefined adds nothing, so a missing user becomes one without flags and ends
  // as null.
  return getUserMood({ ...user, mood: null });
}

export function getPossibleUserStatus(user: UserPresence | null | undefined, fallsBack = true): StatusText | null {
  // Server support is asked at each call, so the answer follows the version known at that moment.
  if (compareAvailabilityFeatures(MIN_SERVER_VERSION.SUPPORT_USER_MOOD)) return getUserMood(user);
  return fallsBack ? getUserStatus(user) : null;
}
