import { createI18nModule } from '../core/i18n';

/** What the main dictionaries have no words for. */
export const groupTexts = createI18nModule({
  more: { ru: 'Еще', en: 'More' },
  total: { ru: 'Всего: {count}', en: 'Total: {count}' },
  'no-people': { ru: 'Здесь никого нет', en: 'There is nobody here' },
  'list-failed': { ru: 'Не удалось загрузить список', en: 'The list could not be loaded' },
  retry: { ru: 'Повторить', en: 'Try again' },
  'change-lifetime': { ru: 'Изменить срок действия', en: 'Change the validity' },
  picture: { ru: 'фото', en: 'picture' },
  description: { ru: 'описание', en: 'description' },
  'changed-by-both': {
    ru: 'Другой администратор тоже изменил: {what}. При сохранении останется ваш вариант.',
    en: 'Another administrator has changed this too: {what}. Saving keeps your version.',
  },
  'no-longer-admin': { ru: 'Вы больше не администратор', en: 'You are no longer an administrator' },
  'chat-gone': { ru: 'Этот чат вам больше не доступен', en: 'You no longer have access to this chat' },
  'changes-not-saved': { ru: 'Изменения не сохранены.', en: 'Your changes were not saved.' },
  dialling: { ru: 'Тел.: {phone}, доб. {number}', en: '{phone}, {number}' },
});
