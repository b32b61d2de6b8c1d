/*
 * Holds the Russian and English texts of the reactions; names in braces must match the values
 * given to `t`.
 */
import { createI18nModule } from '../core/i18n';

export const reactionTexts = createI18nModule({
  'reading-details': { ru: 'Подробности прочтения', en: 'Reading details' },
  close: { ru: 'Закрыть', en: 'Close' },
  'read-at': { ru: '{date} в {time}', en: '{date} at {time}' },
  'seen-by': { ru: 'Прочитали', en: 'Read by' },
  reactions: { ru: 'Реакции', en: 'Reactions' },
  'see-more': { ru: 'Все реакции', en: 'All reactions' },
});
