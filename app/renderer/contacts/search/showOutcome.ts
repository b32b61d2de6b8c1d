import { offlineManager } from '../../connection/offline';
import { APP_EVENTS, channel } from '../../core/bus';
import { createI18nModule, localizationManager } from '../../core/i18n';
import { searchResultsTranslations } from '../../records/chats';
import template from './searchNotice.hbs';

/** "lost": there was no answer, and the request is repeated by itself until one comes. */
export type SearchOutcome = 'pending' | 'lost' | 'answered' | 'failed';

const searchTexts = createI18nModule(searchResultsTranslations);

/** What every search panel says beside its hits: that it waits, for an answer or for the line; that it failed; that there are none. */
export function showOutcome($panel: JQuery, outcome: SearchOutcome, hasHits: boolean): void {
  const hasFailed = outcome === 'failed';
  const text = localizationManager.get(hasFailed ? 'something-went-wrong' : 'nothing');
  $panel.find('.show-status--load').css('display', outcome === 'pending' ? 'flex' : 'none');
  const isLost = outcome === 'lost' || offlineManager.hasNoConnection;
  $panel.find('.offline-network').css('display', isLost ? 'flex' : 'none');
  const $notice = $panel.find('.js-search-notice');
  // "Try again" goes with the keyboard, which the open chat would get.
  if ($notice.has(':focus').length > 0) channel('search-channel').trigger(APP_EVENTS.HEADER_INPUT_FOCUS);
  $notice
    .html(template({ text, retryLabel: hasFailed && searchTexts().t('try-again') }))
    .prop('hidden', !hasFailed && (outcome !== 'answered' || hasHits));
}
