/*
 * Holds the Russian and English texts of the search, its filters and the sender dialogs. The code
 * looks them up by key, and some keys are put together at run time, so a search for the full key
 * may not find its use.
 */
import { createI18nModule } from '../core/i18n';

const SEARCH = { ru: 'Поиск', en: 'Search' };
const CANCEL = { ru: 'Отмена', en: 'Cancel' };
/**
 * Used as the title of both sender dialogs, so an edit here changes the two together.
 */
const SEARCH_FROM = { ru: 'Поиск сообщений от', en: 'Search messages from' };

/**
 * In the text for found messages, a `count` of null means that nothing has been searched for yet,
 * while undefined and 0 both say that nothing was found. Numbers follow the plural rules of each
 * language: 1 gives 'Found 1 message' and 45 'Found 45 messages', while in Russian 21 takes the
 * same form as 1.
 */
export const messageSearchTexts = createI18nModule({
  'search-chat-message-in': { ru: 'Поиск сообщений в', en: 'Search messages in' },
  'search-chat-messages-found': {
    ru: '{count, select, null {Поиск сообщений} undefined {Сообщения не найдены} other {{count, plural, =0{Сообщения не найдены} one{Найдено # сообщение} few{Найдено # сообщения} other{Найдено # сообщений}}}}',
    en: '{count, select, null {Search messages} undefined {No messages found} other {{count, plural, =0{No messages found} one{Found # message} other{Found # messages}}}}',
  },
  'search-chat-message-from': { ru: 'От: {name}', en: 'From: {name}' },
  'search-chat-message-date-range': { ru: 'с {startDate} по {endDate}', en: 'From {startDate} to {endDate}' },
  'search-chat-message-personal-chat': { ru: 'Избранное', en: 'Saved Messages' },

  'no-connection': { ru: 'Нет соединения', en: 'No connection' },
  'message-search-load-more': { ru: 'Загрузить еще', en: 'Load more' },
  'unsupported-found-chat-message': {
    ru: 'Это сообщение не поддерживается в вашей версии приложения',
    en: 'This message is not supported in your version of the app',
  },
  'invalid-found-chat-message': { ru: 'Сообщение', en: 'Message' },

  'search-input-placeholder': SEARCH,
  'select-participant-for-search-modal-title': SEARCH_FROM,
  'select-participant-for-search-modal-cancel': CANCEL,
  'select-participant-in-personal-chat-modal-title': SEARCH_FROM,
  'select-participant-in-personal-chat-modal-cancel': CANCEL,

  'choose-sender': { ru: 'Выбрать отправителя', en: 'Choose a sender' },
  'choose-dates': { ru: 'Выбрать даты', en: 'Choose dates' },
  'close-search': { ru: 'Закрыть поиск', en: 'Close the search' },
  'clear-sender': { ru: 'Искать у всех отправителей', en: 'Any sender' },
  'clear-dates': { ru: 'Искать за всё время', en: 'Any date' },
});
