import { I18nStore } from '../../../core/i18n/I18nStore';

/** Of the package's texts, those that our controls show or say. */
const RUSSIAN = {
  Play: 'Воспроизвести',
  play: 'воспроизвести',
  Pause: 'Пауза',
  pause: 'пауза',
  Mute: 'Выключить звук',
  mute: 'выключить звук',
  Unmute: 'Включить звук',
  unmute: 'включить звук',
  'Enter fullscreen mode': 'Во весь экран',
  'enter fullscreen mode': 'во весь экран',
  'Exit fullscreen mode': 'Выйти из полноэкранного режима',
  'exit fullscreen mode': 'выйти из полноэкранного режима',
  'Playback rate': 'Скорость',
  'Playback rate {playbackRate}': 'Скорость {playbackRate}',
  'video player': 'видеоплеер',
  volume: 'громкость',
  seek: 'перемотка',
  'playback time': 'время воспроизведения',
  'media loading': 'видео загружается',
  hour: 'ч',
  hours: 'ч',
  minute: 'мин',
  minutes: 'мин',
  second: 'с',
  seconds: 'с',
  '{time} remaining': 'осталось {time}',
  '{currentTime} of {totalTime}': '{currentTime} из {totalTime}',
  'video not loaded, unknown time.': 'видео не загружено, время неизвестно',
};

/** Defines the elements of the video controls. They read their texts as they come to life, so those go first. */
export async function loadVideoControls(): Promise<void> {
  const { addTranslation, setLanguage } = await import('media-chrome/dist/utils/i18n.js');
  addTranslation('ru', RUSSIAN as Parameters<typeof addTranslation>[1]);
  setLanguage(I18nStore.getState().language);
  await import('media-chrome');
}
