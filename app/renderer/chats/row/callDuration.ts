import type Backbone from 'backbone';
import { CONFERENCE_STATE } from '../../core/consts';
import { dayjs } from '../../core/formats';
import { toHMS } from '../../core/helpers';

/** For how long a conference has run; nothing while it only rings. */
export function callDuration(conference: Backbone.Model | undefined): string {
  if (conference?.get('status') !== CONFERENCE_STATE.talking) return '';
  const { hours, minutes, seconds } = toHMS(Math.max(0, dayjs().diff(conference.get('created'), 'second')));
  return dayjs(new Date(2000, 0, 1, hours, minutes, seconds)).format(hours > 0 ? 'LT:ss' : 'mm:ss');
}
