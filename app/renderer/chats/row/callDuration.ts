import type Backbone from 'backbone';
import { CONFERENCE_STATE } from '../../core/consts';
import { clockDuration } from '../../core/formats';
import { runningMs } from '../../records/calls';

/** For how long a conference has run; nothing while it only rings. */
export function callDuration(conference: Backbone.Model | undefined): string {
  if (conference?.get('status') !== CONFERENCE_STATE.talking) return '';
  return clockDuration(runningMs(conference.attributes));
}
