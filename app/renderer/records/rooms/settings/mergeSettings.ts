import _ from 'underscore';
import type { RoomLink } from '../records';
import type { RoomAttributes } from './RoomAttributes';
import { LINK_SETTINGS, ROOM_SETTINGS, type RoomSetting } from './settingChanges';

interface Merged<Value> {
  value: Value;
  /** The server and the user have changed it, each to something else. */
  isContested: boolean;
}

const NEW_LINK = 'new';

/** An absent text or switch is an empty one. */
const isSame = (one: unknown, other: unknown) => _.isEqual(one || 0, other || 0);

/** What nobody has touched here follows the server; the user's own change stays. */
function merge<Value>(base: Value, own: Value, held: Value, areSame = isSame): Merged<Value> {
  if (areSame(own, base) || areSame(own, held)) return { value: held, isContested: false };
  return { value: own, isContested: !areSame(base, held) };
}

/** Which link it is, and each of its settings, change by themselves. */
function mergeLink(base?: RoomLink | null, own?: RoomLink | null, held?: RoomLink | null): Merged<typeof held> {
  // Whoever asks for a new link has it, once somebody else has made one.
  const isMade = own?.new && held && held.url !== base?.url;
  const code = merge(base?.url, isMade ? held.url : own?.new ? NEW_LINK : own?.url, held?.url);
  if (!held) {
    const isWanted = own && (code.value || LINK_SETTINGS.some((name) => !isSame(own[name], base?.[name])));
    // Its own settings need a link, and the old one is gone.
    const value = isWanted ? { ..._.pick(own, ...LINK_SETTINGS), new: true } : held;
    return { value, isContested: Boolean(isWanted && base) };
  }
  if (!code.value) return { value: null, isContested: code.isContested };

  const settings = LINK_SETTINGS.map((name) => [name, merge(base?.[name], own?.[name], held[name])] as const);
  const values = Object.fromEntries(settings.map(([name, { value }]) => [name, value]));
  return {
    value: { ...(code.value === NEW_LINK ? { new: true } : held), ..._.omit(values, _.isUndefined) },
    isContested: settings.some(([, { isContested }]) => isContested),
  };
}

/** While it is asked for or given up, a number is only a switch. */
const isSameNumber = (one: unknown, other: unknown) => Boolean(one) === Boolean(other);

function mergeSetting(name: RoomSetting, base: RoomAttributes, own: RoomAttributes, held: RoomAttributes) {
  if (name === 'link') return mergeLink(base.link, own.link, held.link);
  return merge<unknown>(base[name], own[name], held[name], name === 'extensionNumber' ? isSameNumber : isSame);
}

/**
 * A room that is being edited, once the server holds other settings than when the editing began. `held` may leave out
 * what is not known.
 */
export function mergeSettings(base: RoomAttributes, own: RoomAttributes, held: RoomAttributes) {
  const names = ROOM_SETTINGS.filter((name) => name in held);
  const merged = names.map((name) => [name, mergeSetting(name, base, own, held)] as const);
  return {
    settings: Object.fromEntries(merged.map(([name, { value }]) => [name, value])) as RoomAttributes,
    contested: merged.filter(([, { isContested }]) => isContested).map(([name]) => name),
  };
}
