/*
 * Holds the Russian and English names of the weekdays and months. The keys must match the strings
 * in CALENDAR_WEEKDAY and CALENDAR_MONTH, because the views and the header pass those to t().
 * Those arrays, not the order here, decide the order on screen. The day view also takes its
 * language for spoken dates from this module.
 */
import { createI18nModule } from '../../../core/i18n';

export const calendarTexts = createI18nModule({
  'calendar.day.monday': { ru: 'Пн', en: 'Mo' },
  'calendar.day.tuesday': { ru: 'Вт', en: 'Tu' },
  'calendar.day.wednesday': { ru: 'Ср', en: 'We' },
  'calendar.day.thursday': { ru: 'Чт', en: 'Th' },
  'calendar.day.friday': { ru: 'Пт', en: 'Fr' },
  'calendar.day.saturday': { ru: 'Сб', en: 'Sa' },
  'calendar.day.sunday': { ru: 'Вс', en: 'Su' },
  'calendar.month.january': { ru: 'Январь', en: 'January' },
  'calendar.month.february': { ru: 'Февраль', en: 'February' },
  'calendar.month.march': { ru: 'Март', en: 'March' },
  'calendar.month.april': { ru: 'Апрель', en: 'April' },
  'calendar.month.may': { ru: 'Май', en: 'May' },
  'calendar.month.june': { ru: 'Июнь', en: 'June' },
  'calendar.month.july': { ru: 'Июль', en: 'July' },
  'calendar.month.august': { ru: 'Август', en: 'August' },
  'calendar.month.september': { ru: 'Сентябрь', en: 'September' },
  'calendar.month.october': { ru: 'Октябрь', en: 'October' },
  'calendar.month.november': { ru: 'Ноябрь', en: 'November' },
  'calendar.month.december': { ru: 'Декабрь', en: 'December' },
});
