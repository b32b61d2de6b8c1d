/*
 * Holds interface texts for devices, the profile, passwords and backgrounds as pairs, one Russian
 * and one English under each key, and passes them to `createI18nModule`, whose result is what
 * other modules import. There is no logic here: a text is found by its key, so renaming a key
 * means changing its users as well.
 */
import { createI18nModule } from '../core/i18n';

/**
 * Both languages of an entry must keep the same placeholders. `chromakey` and `remove` carry
 * `{number}` in each, so one picture can be told from the next.
 */
export const settingsTexts = createI18nModule({
  troubleshooting: {
    ru: 'Что делать, если камера или микрофон не работают',
    en: 'What to do if the camera or microphone does not work',
  },
  noDevices: {
    ru: 'Устройства не найдены. Они появятся здесь, как только вы их подключите',
    en: 'No devices found. They appear here as soon as you connect them',
  },
  editProfile: { ru: 'Изменить профиль', en: 'Edit the profile' },
  noCurrentPassword: { ru: 'Введите текущий пароль', en: 'Enter the current password' },
  showPassword: { ru: 'Показать текущий пароль', en: 'Show the current password' },
  hidePassword: { ru: 'Скрыть текущий пароль', en: 'Hide the current password' },
  showNewPassword: { ru: 'Показать новый пароль', en: 'Show the new password' },
  hideNewPassword: { ru: 'Скрыть новый пароль', en: 'Hide the new password' },
  camera: { ru: 'Изображение с камеры', en: 'Camera picture' },
  level: { ru: 'Уровень микрофона', en: 'Microphone level' },
  playSound: { ru: 'Проверить звук', en: 'Test the sound' },
  stopSound: { ru: 'Остановить проверку звука', en: 'Stop the test sound' },
  noop: { ru: 'Без фона', en: 'No background' },
  bokeh: { ru: 'Размытый фон', en: 'Blurred background' },
  pattern: { ru: 'Узор', en: 'Pattern' },
  chromakey: { ru: 'Фон {number}', en: 'Picture {number}' },
  remove: { ru: 'Удалить фон {number}', en: 'Delete picture {number}' },
  changeLanguage: { ru: 'Изменить язык', en: 'Change the language' },
  changeFormats: { ru: 'Изменить форматы', en: 'Change the formats' },
  add: { ru: 'Добавить свой фон', en: 'Add a picture of your own' },
});
