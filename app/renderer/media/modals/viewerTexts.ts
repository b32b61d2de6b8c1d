/*
 * Holds the viewers' labels in Russian and English; the names in braces in the counter must be the
 * same in both languages, and with Photo, 3 and 12 filled in the English one reads "Photo 3 of
 * 12".
 */
import { createI18nModule } from '../../core/i18n';

export const viewerTexts = createI18nModule({
  photo: { ru: 'Фото', en: 'Photo' },
  video: { ru: 'Видео', en: 'Video' },
  counter: { ru: '{kind} {position} из {totalCount}', en: '{kind} {position} of {totalCount}' },
  close: { ru: 'Закрыть', en: 'Close' },
  previous: { ru: 'Назад', en: 'Previous' },
  next: { ru: 'Вперед', en: 'Next' },
  failedToLoadVideo: { ru: 'Не удалось загрузить видео', en: 'Failed to load video' },
  goToMessage: { ru: 'Перейти к сообщению', en: 'Go to message' },
  replyMessage: { ru: 'Ответить на сообщение', en: 'Reply to message' },
  download: { ru: 'Скачать', en: 'Download' },
  forwardMessage: { ru: 'Переслать сообщение', en: 'Forward message' },
  deleteMessage: { ru: 'Удалить сообщение', en: 'Delete message' },
});
