import { dayjs, type LongDateFormats } from '../formats';
import type { PageLanguage } from './language';

// The singular forms spell out their 1: the date library would fill a "%d" there from the unit below ("60 hour").
const DATE_LOCALES = {
  ru: {
    calendar: { sameDay: '[Сегодня]', lastDay: '[Вчера]' },
    formats: { L: 'DD-MM-YYYY' },
    relativeTime: { m: '1 минута', h: '1 час', d: '1 день', w: '1 неделя', M: '1 месяц', y: '1 год' },
    monthsShort: ['янв.', 'фев.', 'мар.', 'апр.', 'мая', 'июн.', 'июл.', 'авг.', 'сен.', 'окт.', 'ноя.', 'дек.'],
  },
  en: {
    calendar: { sameDay: '[Today]', lastDay: '[Yesterday]' },
    formats: { L: 'MM-DD-YYYY' },
    relativeTime: {
      future: 'in %s',
      past: '%s ago',
      s: 'a few seconds',
      ss: '%d seconds',
      m: '1 minute',
      mm: '%d minutes',
      h: '1 hour',
      hh: '%d hours',
      d: '1 day',
      dd: '%d days',
      w: '1 week',
      ww: '%d weeks',
      M: '1 month',
      MM: '%d months',
      y: '1 year',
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
