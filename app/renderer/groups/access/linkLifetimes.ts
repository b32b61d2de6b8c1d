import _ from 'underscore';
import { serverTime } from '../../core/app-state';
import { COUNT_HOURS_IN_DAY, COUNT_MINUTE_IN_HOUR, MIN_SERVER_VERSION, TIME_EQUAL_ZERO } from '../../core/consts';
import { dayjs } from '../../core/formats';
import { compareAvailabilityFeatures } from '../../core/helpers';
import { localizationManager } from '../../core/i18n';
import { LINK_SETTINGS, type RoomLink } from '../../records/rooms';

const MINUTE_MS = 60_000;
const LIMITS = [2, 24, 168, 2160].map((hours) => hours * COUNT_MINUTE_IN_HOUR);

const knowsUnlimitedLinks = () => compareAvailabilityFeatures(MIN_SERVER_VERSION.INFINITE_DURATION_LINK);

/** In the place of a former link, it admits people as that one did. */
export function newLink(former?: RoomLink | null): RoomLink {
  const duration = knowsUnlimitedLinks() ? TIME_EQUAL_ZERO : COUNT_HOURS_IN_DAY * COUNT_MINUTE_IN_HOUR;
  return { duration, ..._.pick(former ?? {}, ...LINK_SETTINGS), new: true };
}

/** A link without a limit has none, and neither has one that is still to be created. */
export function endOf({ createdAt, duration }: RoomLink): number | undefined {
  return createdAt && duration ? Number(createdAt) + duration * MINUTE_MS : undefined;
}

export function isValid(link: RoomLink): boolean {
  return serverTime.now() <= (endOf(link) ?? Number.POSITIVE_INFINITY);
}

/** In minutes. The link's own lifetime is among them, also when another client chose one that is not offered here. */
export function lifetimeChoices(link: RoomLink): number[] {
  const limits = [...new Set([...LIMITS, link.duration || []].flat())].sort((one, other) => one - other);
  const unlimited = knowsUnlimitedLinks() || !link.duration ? [TIME_EQUAL_ZERO] : [];
  return [...limits.filter((duration) => isValid({ ...link, duration })), ...unlimited];
}

export function describeLifetime(minutes: number | undefined): string {
  return minutes ? dayjs.duration(minutes, 'minutes').humanize() : localizationManager.get('no-time-limit');
}
