/*
 * Gives the raised-hands list its Russian and English texts, looked up by key through `t`.
 */
import { createI18nModule } from '../../core/i18n';

export const handRaisingTranslations = createI18nModule({
  'hand-raised-search-placeholder': { ru: 'Поиск', en: 'Search' },
  'hand-raised-load-more': { ru: 'Загрузить еще', en: 'Load more' },
  'no-raised-hands': { ru: 'Пока нет поднятых рук', en: 'No raised hands yet' },
  me: { ru: 'я', en: 'me' },
});
