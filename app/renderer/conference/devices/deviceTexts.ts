import { createI18nModule } from '../../core/i18n';

/** Why a device is off that the user has switched on. */
export const deviceTexts = createI18nModule({
  'microphone-missing': { ru: 'Микрофон не подключен', en: 'No microphone is connected' },
  'camera-missing': { ru: 'Камера не подключена', en: 'No camera is connected' },
  'microphone-busy': {
    ru: 'Похоже, микрофон уже используется другим приложением. Закройте другие приложения.',
    en: 'It looks like the microphone is already in use by another app. Please close other applications.',
  },
  'microphone-failed': {
    ru: 'Не удалось включить микрофон. Звонок продолжается без него.',
    en: 'The microphone could not be turned on. The call goes on without it.',
  },
  'camera-failed': {
    ru: 'Не удалось включить камеру. Звонок продолжается без нее.',
    en: 'The camera could not be turned on. The call goes on without it.',
  },
  'screen-failed': { ru: 'Не удалось начать демонстрацию экрана', en: 'The screen could not be shared' },
  'background-failed': {
    ru: 'Камера выключена: не удалось загрузить ее фон.',
    en: 'The camera is off: its background could not be loaded.',
  },
  'without-background': { ru: 'Включить без фона', en: 'Turn on without a background' },
});
