import { createI18nModule } from '../core/i18n';

const texts = {
  play: { ru: 'Воспроизвести', en: 'Play' },
  pause: { ru: 'Пауза', en: 'Pause' },
  position: { ru: 'Позиция воспроизведения', en: 'Playing position' },
  player: { ru: 'Аудиоплеер', en: 'Audio player' },
  closePlayer: { ru: 'Закрыть плеер', en: 'Close the player' },
  sendAgain: { ru: 'Отправить ещё раз', en: 'Send again' },
  previousPhoto: { ru: 'Предыдущее фото', en: 'Previous photo' },
  nextPhoto: { ru: 'Следующее фото', en: 'Next photo' },
};

export const useMediaTexts = createI18nModule(texts);

const readTranslation = useMediaTexts;

/** The same texts for templates. */
export function mediaLabels(): Record<string, string> {
  const { t } = readTranslation();
  return Object.fromEntries((Object.keys(texts) as (keyof typeof texts)[]).map((key) => [key, t(key)]));
}
