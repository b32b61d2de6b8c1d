import { createI18nModule } from '../core/i18n';

/** What the main dictionaries have no words for. */
export const groupTexts = createI18nModule({
  more: { ru: 'Ещё', en: 'More' },
  'no-people': { ru: 'Здесь никого нет', en: 'There is nobody here' },
  'list-failed': { ru: 'Не удалось загрузить список', en: 'The list could not be loaded' },
  retry: { ru: 'Повторить', en: 'Try again' },
  'change-lifetime': { ru: 'Изменить срок действия', en: 'Change the validity' },
  dialling: { ru: 'Тел.: {phone}, доб. {number}', en: '{phone}, {number}' },
});
