/*
 * Holds the Russian and English texts of the conference statistics. The components take t from
 * this module and look texts up by key. Some keys are not written where t is called but arrive as
 * values: the table's columns, the connection types and the failures that useConferenceStatistics
 * names.
 */
import { createI18nModule } from '../../core/i18n';

/**
 * A key renamed here has to be renamed in COLUMNS, CONNECTION_TYPES or the Failure type too, if it
 * is listed there.
 */
export const conferenceInformationTranslations = createI18nModule({
  'conference-information': { ru: 'Информация о конференции', en: 'Conference information' },
  'conference-start-time': { ru: 'Дата и время начала', en: 'Start date and time' },
  'conference-duration': { ru: 'Длительность', en: 'Duration' },
  'conference-participants': { ru: 'Участники', en: 'Participants' },
  'participant-name': { ru: 'Имя', en: 'Name' },
  'connection-type': { ru: 'Тип подключения', en: 'Connection type' },
  'connection-time': { ru: 'Время подключения', en: 'Connection time' },
  'disconnection-time': { ru: 'Время отключения', en: 'Disconnection time' },
  'duration-of-presence': { ru: 'Длительность присутствия', en: 'Duration of presence' },
  'connected-inner': { ru: 'Внутренний', en: 'Internal' },
  'connected-by-link': { ru: 'По ссылке (гости)', en: 'By link (guests)' },
  'connected-by-phone': { ru: 'По телефону', en: 'By phone' },
  'close-conference-information-modal': { ru: 'Закрыть', en: 'Close' },
  'scroll-below-to-load-more': { ru: 'Прокрутите ниже, чтобы загрузить еще', en: 'Scroll down to load more' },
  'conference-information-not-available-description': {
    ru: 'Информация о конференции недоступна для просмотра',
    en: 'Conference information is not available for viewing',
  },
  'no-information-about-the-conference-description': {
    ru: 'Нет информации о конференции',
    en: 'No information about the conference',
  },
  'unknown-error-description': {
    ru: 'Произошла неизвестная ошибка, попробуйте позже',
    en: 'An unknown error occurred, try again later',
  },
});
