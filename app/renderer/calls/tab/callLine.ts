import { CALL_DIRECTIONS, conferenceStatus } from '../../core/consts';
import { formatClock } from '../../core/formats';
import { toHMS } from '../../core/helpers';
import { localizationManager } from '../../core/i18n';
import type { ActiveConferenceStatus, LastConference } from '../../records/calls';
import { talkedMs } from '../talkedMs';
import { callsListItemTranslations } from './callsListItemTranslations';

interface CallLine {
  text: string;
  /** Of a call that is over. */
  direction?: 'incoming' | 'outgoing';
  /** Follows the text, and is never cut. The dash between them shows where both stand on one line. */
  length?: string;
  dash?: string;
  tone?: 'missed' | 'running';
  /** The running duration stands behind the text. */
  hasDuration?: boolean;
}

/** How a chat's last call went. Nothing for one that was refused, or that still runs without a record of it. */
export function lastCallLine(last: LastConference | null | undefined): CallLine | undefined {
  const { status, typeDirection } = last ?? {};
  if (!last || status === conferenceStatus.talking || status === conferenceStatus.rejected) return undefined;
  const { t } = callsListItemTranslations();
  const isIncoming = typeDirection === CALL_DIRECTIONS.INCOMING;
  const direction = isIncoming ? 'incoming' : 'outgoing';
  if (status === conferenceStatus.missed)
    return {
      direction,
      ...(isIncoming ? { text: t('missed-call'), tone: 'missed' } : { text: t('outgoing-call-busy-item') }),
    };

  const { hours, minutes, seconds } = toHMS(talkedMs(last) / 1000);
  const sentence = t(isIncoming ? 'incoming-call-item' : 'outgoing-call-item', { duration: '' }).trimEnd();
  const [text, dash] = [sentence.slice(0, -1).trimEnd(), sentence.slice(-1)];
  return { text, dash, direction, length: formatClock(hours, minutes, seconds) };
}

/** What goes on in the chat now. */
export function runningCallLine(call: Partial<ActiveConferenceStatus>): CallLine {
  const { t } = callsListItemTranslations();
  const running = (text: string, hasDuration = false): CallLine => ({ text, tone: 'running', hasDuration });
  if (call.isCalling) return running(localizationManager.get('chat-item-call'));
  if (call.isFinishing) return running(t('call-end-item'));
  if (call.isWaiting) return running(t('call-is-on-item'));
  return running(localizationManager.get('chat-item-current-call'), true);
}
