import { CALL_DIRECTIONS, conferenceStatus } from '../../core/consts';
import { formatClock } from '../../core/formats';
import { toHMS } from '../../core/helpers';
import { localizationManager } from '../../core/i18n';
import type { ActiveConferenceStatus, LastConference } from '../../records/calls';
import { callsListItemTranslations } from './callsListItemTranslations';

interface CallLine {
  text: string;
  /** Follows the text, and is never cut. */
  length?: string;
  tone?: 'missed' | 'running';
  /** The running duration stands behind the text. */
  hasDuration?: boolean;
}

/** How a chat's last call went. Nothing for one that was refused, or that still runs without a record of it. */
export function lastCallLine(last: LastConference | null | undefined): CallLine | undefined {
  const { status, typeDirection, started, ended } = last ?? {};
  if (!last || status === conferenceStatus.talking || status === conferenceStatus.rejected) return undefined;
  const { t } = callsListItemTranslations();
  const isIncoming = typeDirection === CALL_DIRECTIONS.INCOMING;
  if (status === conferenceStatus.missed)
    return isIncoming ? { text: t('missed-call'), tone: 'missed' } : { text: t('outgoing-call-busy-item') };

  const lengthMs = Math.max(0, Number(ended) - Number(started)) || 0;
  const { hours, minutes, seconds } = toHMS(lengthMs / 1000);
  const text = t(isIncoming ? 'incoming-call-item' : 'outgoing-call-item', { duration: '' }).trimEnd();
  return { text, length: formatClock(hours, minutes, seconds) };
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
