import { dayjs, type LongDateFormats } from '../formats';
import type { PageLanguage } from './language';

const DATE_LOCALES = {
  ru: {
    calendar: { sameDay: '[Сегодня]', lastDay: '[Вчера]' },
    formats: { L: 'DD-MM-YYYY' },
    relativeTime: { m: '%d минута', h: '%d час', d: '%d день', w: '%d неделя', M: '%d месяц', y: '%d год' },
    monthsShort: ['Янв.', 'Фев.', 'Мар.', 'Апр.', 'Мая', 'Июн.', 'Июл.', 'Авг.', 'Сен.', 'Окт.', 'Ноя.', 'Дек.'],
  },
  en: {
    calendar: { sameDay: '[Today]', lastDay: '[Yesterday]' },
    formats: { L: 'MM-DD-YYYY' },
    relativeTime: {
      future: 'in %s',
      past: '%s ago',
      s: 'a few seconds',
      ss: '%d seconds',
      m: '%d minute',
      mm: '%d minutes',
      h: '%d hour',
      hh: '%d hours',
      d: '%d day',
      dd: '%d days',
      w: '%d week',
      ww: '%d weeks',
      M: '%d month',
      MM: '%d months',
      y: '%d year',
      yy: '%d years',
    },
    monthsShort: ['Jan.', 'Feb.', 'Mar.', 'Apr.', 'May', 'June', 'July', 'Aug.', 'Sept.', 'Oct.', 'Nov.', 'Dec.'],
  },
};

/** Lays our words and the user's patterns over the date library's own locale and makes it the current one. */
export function applyDateLocale(language: PageLanguage, patterns: LongDateFormats): void {
  const locale = DATE_LOCALES[language];
  dayjs.updateLocale(language, { ...locale, formats: { ...locale.formats, ...patterns } });
  dayjs.locale(language);
}
