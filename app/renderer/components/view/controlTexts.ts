/*
 * Holds the controls' own words in two languages and looks them up by key. The module is asked
 * anew at each call rather than once on import, and values fill placeholders such as {name} in the
 * text for remove.
 */
import { createI18nModule } from '../../core/i18n';

const controlTexts = createI18nModule({
  choosePicture: { ru: 'Выбрать фото', en: 'Choose a picture' },
  clear: { ru: 'Очистить', en: 'Clear' },
  leaveForm: { ru: 'Закрыть без сохранения?', en: 'Close without saving?' },
  leaveFormLoss: { ru: 'Все, что вы здесь ввели, будет потеряно.', en: 'What you have entered here will be lost.' },
  more: { ru: 'Еще', en: 'More' },
  moreInfo: { ru: 'Подробнее', en: 'More details' },
  remove: { ru: 'Убрать: {name}', en: 'Remove {name}' },
  removePicture: { ru: 'Удалить фото', en: 'Remove the picture' },
  search: { ru: 'Поиск', en: 'Search' },
  select: { ru: 'Выбрать', en: 'Select' },
  showFullPath: { ru: 'Показать полный путь', en: 'Show the full path' },
});

/** The few words that controls bring along themselves, mostly as names for screen readers. */
export const controlText: ReturnType<typeof controlTexts>['t'] = (key, values) => controlTexts().t(key, values);
