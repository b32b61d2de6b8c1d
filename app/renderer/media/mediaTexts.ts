/*
 * Holds the Russian and English wording of the media players and viewers, and offers it in two
 * forms. Components call the i18n module and ask for one text at a time, while templates get a
 * plain object with all the texts already translated.
 */
import { createI18nModule } from '../core/i18n';

const texts = {
  play: { ru: 'Воспроизвести', en: 'Play' },
  pause: { ru: 'Пауза', en: 'Pause' },
  position: { ru: 'Позиция воспроизведения', en: 'Playing position' },
  player: { ru: 'Аудиоплеер', en: 'Audio player' },
  closePlayer: { ru: 'Закрыть плеер', en: 'Close the player' },
  sendAgain: { ru: 'Отправить еще раз', en: 'Send again' },
  previousPhoto: { ru: 'Предыдущее фото', en: 'Previous photo' },
  failedToLoadImage: { ru: 'Не удалось загрузить изображение', en: 'Failed to load image' },
  nextPhoto: { ru: 'Следующее фото', en: 'Next photo' },
  clipFailed: { ru: 'Не удалось воспроизвести запись', en: 'The clip could not be played' },
  clipMissing: { ru: 'Возможно, ее файла больше нет на сервере.', en: 'Its file may no longer be on the server.' },
  noConnection: { ru: 'Нет соединения', en: 'No connection' },
};

type TextKey = keyof typeof texts;

export const mediaTexts = createI18nModule(texts);

const readTranslation = mediaTexts;

/** The same texts for templates. */
export function mediaLabels(): Record<TextKey, string> {
  // The strings are read in one go, so an object made before a language change keeps the old
  // wording until this is called again.
  const { t } = readTranslation();
  // `Object.fromEntries` forgets which keys it was given, hence the cast back to the known ones.
  return Object.fromEntries((Object.keys(texts) as TextKey[]).map((key) => [key, t(key)])) as Record<TextKey, string>;
}
