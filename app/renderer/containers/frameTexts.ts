/*
 * Holds the frame's own labels in Russian and English; `frameTexts()` gives the `t` that looks
 * them up, as the header does for its module menu.
 */
import { createI18nModule } from '../core/i18n';

export const frameTexts = createI18nModule({
  sections: { ru: 'Разделы', en: 'Sections' },
  'hide-sidebar': { ru: 'Скрыть боковое меню', en: 'Hide the sidebar' },
  'show-sidebar': { ru: 'Показать боковое меню', en: 'Show the sidebar' },
  'suite-modules': { ru: 'Приложения', en: 'Applications' },
  'has-unread': { ru: 'Есть непрочитанные сообщения', en: 'There are unread messages' },
  'has-missed-calls': { ru: 'Есть пропущенные или идущие звонки', en: 'There are missed or ongoing calls' },
});
