/*
 * Russian and English texts for the message rows and for the dialog of a contact card, each found
 * by its key.
 */
import { createI18nModule } from '../../core/i18n';

/**
 * The two descriptions with metaType choose their wording by the type given in the card, and any
 * type without a branch falls to "other". So "cell" gives "Cell phone number" for a phone, but
 * plain "Email" for an address, which has no such branch. Both languages need the same branches.
 */
export const messageTexts = createI18nModule({
  download: { ru: 'Скачать', en: 'Download' },
  open: { ru: 'Открыть', en: 'Open' },
  call: { ru: 'Позвонить', en: 'Call' },
  details: { ru: 'Подробнее', en: 'More details' },
  'message-not-valid': { ru: 'Не удалось загрузить сообщение', en: 'Failed to load message' },
  'message-not-supported': {
    ru: 'Это сообщение не поддерживается в вашей версии приложения',
    en: 'This message is not supported in your version of the app',
  },
  'message-deleted': { ru: 'Удаленное сообщение', en: 'Deleted message' },
  'forwarded-from': { ru: 'Пересланное сообщение от:', en: 'Forwarded from:' },
  'message-modal-contact-title': { ru: 'Контакт', en: 'Contact' },
  'message-modal-contact-description-name': { ru: 'Имя', en: 'Name' },
  'message-modal-contact-description-phone': {
    ru: '{metaType, select, work {Рабочий телефон} home {Домашний телефон} cell {Мобильный телефон} other {Телефон}}',
    en: '{metaType, select, work {Work phone number} home {Home phone number} cell {Cell phone number} other {Phone number}}',
  },
  'message-modal-contact-description-email': {
    ru: '{metaType, select, work {Рабочая почта} home {Домашняя почта} other {Почта}}',
    en: '{metaType, select, work {Work email} home {Home email} other {Email}}',
  },
  'modal-close': { ru: 'Закрыть', en: 'Close' },
});
