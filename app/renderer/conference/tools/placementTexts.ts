import { createI18nModule } from '../../core/i18n';

/** The agreed text for this is also that of the full video, and both stand in one bar. */
export const placementTexts = createI18nModule({
  expand: { ru: 'Развернуть звонок', en: 'Expand the call' },
});
