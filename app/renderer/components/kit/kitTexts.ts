import { createI18nModule } from '../../core/i18n/createI18nModule';

/** Names of the kit's controls that show only an icon. */
export const kitTexts = createI18nModule({
  back: { ru: 'Назад', en: 'Back' },
  clear: { ru: 'Очистить', en: 'Clear' },
  close: { ru: 'Закрыть', en: 'Close' },
  loading: { ru: 'Загрузка', en: 'Loading' },
  'go-to': { ru: 'Перейти', en: 'Go to' },
  'go-up': { ru: 'К началу', en: 'Go to the top' },
  'go-down': { ru: 'В конец', en: 'Go to the bottom' },
  previous: { ru: 'Назад', en: 'Previous' },
  next: { ru: 'Вперед', en: 'Next' },
  'video-failed': { ru: 'Не удалось загрузить видео', en: 'Failed to load video' },
  today: { ru: 'Сегодня', en: 'Today' },
  day: { ru: 'День', en: 'Day' },
  month: { ru: 'Месяц', en: 'Month' },
  year: { ru: 'Год', en: 'Year' },
});
