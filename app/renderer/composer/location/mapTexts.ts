/*
 * Holds the map's own texts in Russian and English.
 */
import { createI18nModule } from '../../core/i18n';

export const mapTexts = createI18nModule({
  'about-map': { ru: 'О карте', en: 'About the map' },
  marker: { ru: 'Выбранная точка', en: 'Chosen point' },
});
