/*
 * Combines the order of day, month and year and their separator, from the regional settings, with
 * placeholder letters in the user's language. Placeholders are keyed by part, so a caller walks
 * `dateParts` and looks each one up.
 */
import { type DateComponent, type DateFieldFormatting, RegionalSettingsStore } from '../formats';
import { createI18nModule } from './createI18nModule';

const dateFieldTexts = createI18nModule({
  day: { ru: 'ДД', en: 'DD' },
  month: { ru: 'ММ', en: 'MM' },
  year: { ru: 'ГГГГ', en: 'YYYY' },
});

interface RegionalDateField extends DateFieldFormatting {
  placeholders: Record<DateComponent, string>;
}

/** How a date input lays out its three parts for this user. */
export function useRegionalDateField(): RegionalDateField {
  const { dateParts, separator } = RegionalSettingsStore.use.dateFieldFormatting();
  const { t } = dateFieldTexts();
  return { dateParts, separator, placeholders: { day: t('day'), month: t('month'), year: t('year') } };
}
