import { localizationManager } from '../../core/i18n';

/** The ring's radius is 9, so 100 divided by this closes it. */
const PERCENT_PER_RING_UNIT = 1.75;
const PROGRESS_TEXTS =
  '.media-videos__download-progress, .media-list__download-progress, .media-audios__download-progress';

/** Puts the ring and the percentage in the place of an item's usual controls. */
export function showUploadProgress($item: JQuery, percent: number): void {
  const share = (percent / 100).toLocaleString(localizationManager.getLanguage(), { style: 'percent' });
  $item.find('.media-list__download').prop('hidden', false);
  $item.find('.loader-icon-upload').css('stroke-dasharray', `${percent / PERCENT_PER_RING_UNIT}, 500`);
  $item
    .find(PROGRESS_TEXTS)
    .prop('hidden', false)
    .text(localizationManager.dictionaryFormatting(localizationManager.get('message-view-uploaded-percents'), share));
}
