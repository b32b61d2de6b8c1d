/*
 * Holds the panel's texts in Russian and English. The keys from smileysEmotion to flags must match
 * the ids in EMOJI_CATEGORIES, and {number} takes a sticker's place in its pack, counted from 1.
 */
import { createI18nModule } from '../../core/i18n';

export const stickerTexts = createI18nModule({
  panel: { ru: 'Смайлики и стикеры', en: 'Emoji and stickers' },
  sticker: { ru: 'Стикер {number}', en: 'Sticker {number}' },
  smileysEmotion: { ru: 'Смайлики и люди', en: 'Smileys and people' },
  animalsNature: { ru: 'Животные и природа', en: 'Animals and nature' },
  foodDrink: { ru: 'Еда и напитки', en: 'Food and drink' },
  travelPlaces: { ru: 'Путешествия и места', en: 'Travel and places' },
  activities: { ru: 'Досуг', en: 'Activities' },
  objects: { ru: 'Предметы', en: 'Objects' },
  symbols: { ru: 'Символы', en: 'Symbols' },
  flags: { ru: 'Флаги', en: 'Flags' },
});
