import { createI18nModule } from '../../core/i18n';

/** Why a device is off that the user has switched on. */
export const deviceTexts = createI18nModule({
  'microphone-missing': { ru: 'Микрофон не подключён', en: 'No microphone is connected' },
  'camera-missing': { ru: 'Камера не подключена', en: 'No camera is connected' },
  'microphone-busy': {
    ru: 'Похоже, микрофон уже используется другим приложением. Закройте другие приложения.',
    en: 'It looks like the microphone is already in use by another app. Please close other applications.',
  },
  'microphone-failed': {
    ru: 'Не удалось включить микрофон. Звонок продолжается без него.',
    en: 'The microphone cannot be turned on. The call goes on without it.',
  },
  'camera-failed': {
    ru: 'Не удалось включить камеру. Звонок продолжается без неё.',
    en: 'The camera cannot be turned on. The call goes on without it.',
  },
  'screen-failed': { ru: 'Не удалось начать демонстрацию экрана', en: 'The screen cannot be shared' },
  'background-failed': {
    ru: 'Камера выключена: не удалось загрузить её фон.',
    en: 'The camera is off: its background cannot be loaded.',
  },
  'without-background': { ru: 'Включить без фона', en: 'Turn on without a background' },
});
