/*
 * Turns the last conference of a search hit into the words of its row. Calls still going on return
 * first, without a direction, then missed incoming ones, and whatever is left is described as
 * ended, with its length.
 */
import { serverTime } from '../../core/app-state';
import { CALL_DIRECTIONS, conferenceStatus } from '../../core/consts';
import { clockDuration } from '../../core/formats';
import { createI18nModule } from '../../core/i18n';
import type { LastConference } from '../../records/calls';
import { searchResultItemTranslations } from '../../records/chats';
import { talkedMs } from '../talkedMs';

const hitTexts = createI18nModule(searchResultItemTranslations);

interface CallHitLine {
  text: string;
  /** Follows the text, and is never cut. */
  length?: string;
  isMissed?: boolean;
  /** Of a call that is over. */
  direction?: 'incoming' | 'outgoing';
}

/** How the last call with a hit went, or that it still goes on. */
export function callHitLine(last: LastConference | null | undefined): CallHitLine | undefined {
  if (!last) return undefined;
  const { t } = hitTexts();
  const { status, typeDirection, started, ended } = last;
  if (status === conferenceStatus.calling) return { text: t('chat-item-call-search-item') };
  if (status === conferenceStatus.talking) return { text: t('call-is-on-search-item') };
  const direction = typeDirection === CALL_DIRECTIONS.INCOMING ? 'incoming' : 'outgoing';
  // A missed outgoing call falls through and reads as ended.
  if (status === conferenceStatus.missed && direction === 'incoming')
    return { text: t('missed-call-search-item'), isMissed: true, direction };
  // From 1000 to 3_724_000 are 3723 seconds, shown as 01:02:03. Without an end the server's clock
  // closes the span.
  const length = clockDuration(talkedMs({ started, ended: ended ?? serverTime.now() }));
  // The length is returned apart, so its place in the text is left empty and the space before it
  // trimmed.
  return { text: t('call-completed-search-item', { callLength: '' }).trimEnd(), length, direction };
}
