/*
 * Picks the words for a message's status by the language held at the moment of the call. Any
 * language but "ru" gets the English ones.
 */
import { I18nStore } from '../../core/i18n';

const LABELS = {
  en: {
    changed: 'changed',
    pinned: 'Pinned',
    sending: 'Sending',
    sent: 'Sent',
    read: 'Read',
    failed: 'Not sent. Send again',
  },
  ru: {
    changed: 'изменено',
    pinned: 'Закреплено',
    sending: 'Отправляется',
    sent: 'Отправлено',
    read: 'Прочитано',
    failed: 'Не отправлено. Повторить',
  },
};

export const statusLabels = () => (I18nStore.getState().language === 'ru' ? LABELS.ru : LABELS.en);
