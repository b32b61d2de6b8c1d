/*
 * Holds the wording for pinned messages in Russian and English, and tells a key of that wording
 * from ordinary text. A short entry's message can be either: isPinnedMessageKey decides which, and
 * only a key is then translated, with its placeholders filled in.
 */
import { createI18nModule } from '../../../core/i18n';

/**
 * A null serial selects the bare heading, while 7 gives 'Pinned message #7'.
 */
export const PINNED_MESSAGE_LOCALIZATION = {
  'pinned-message': {
    ru: '{serial, select, null {Закрепленное сообщение} other {Закрепленное сообщение #{serial}}}',
    en: '{serial, select, null {Pinned message} other {Pinned message #{serial}}}',
  },
  'photo-message': { ru: 'Изображение', en: 'Picture' },
  'audio-message': { ru: 'Аудиосообщение', en: 'Audio message' },
  'video-message': { ru: 'Видеофайл', en: 'Video file' },
  'file-message': { ru: 'Файл {fileName}', en: 'File {fileName}' },
  'meeting-record-message': { ru: 'Запись совещания', en: 'Meeting recording' },
  'geolocation-message': { ru: 'Точка на карте', en: 'Location' },
  'contact-message': { ru: 'Контакт', en: 'Contact' },
  'document-message': { ru: 'Документ {documentName}', en: 'Document {documentName}' },
  'unsupported-message': {
    ru: 'Это сообщение не поддерживается в вашей версии приложения',
    en: 'This message is not supported in your version of the app',
  },
} as const;

type PinnedMessageKey = keyof typeof PINNED_MESSAGE_LOCALIZATION;

export const pinnedMessageTexts = createI18nModule(PINNED_MESSAGE_LOCALIZATION);

/**
 * Looks at own keys only, so a message that reads 'constructor' is not mistaken for a key.
 */
export function isPinnedMessageKey(value: unknown): value is PinnedMessageKey {
  return typeof value === 'string' && Object.hasOwn(PINNED_MESSAGE_LOCALIZATION, value);
}
