/*
 * Gives the composer its interface strings in Russian and English, looked up by key through one
 * function that passes its arguments on to the i18n module.
 */
import { createI18nModule } from '../core/i18n';

/**
 * In `send-waits`, `=0` matches exactly zero, while the named cases follow each language's plural
 * rules: 21 is `one` in Russian but `other` in English.
 */
const composerTexts = createI18nModule({
  attach: { ru: 'Прикрепить', en: 'Attach' },
  'bad-address': { ru: 'Введите адрес, например example.org', en: 'Enter an address such as example.org' },
  'forward-options': { ru: 'Параметры пересылки', en: 'Forwarding options' },
  mentions: { ru: 'Кого упомянуть', en: 'People to mention' },
  'not-kept': { ru: 'Прикрепите эти файлы еще раз', en: 'Attach these files again' },
  'send-in-parts': { ru: 'Отправьте его частями или файлом', en: 'Send it in parts, or as a file' },
  'send-waits': {
    ru: '{count, plural, =0 {Отправляется…} one {Отправится, когда будет готов # файл} few {Отправится, когда будут готовы # файла} other {Отправится, когда будут готовы # файлов}}',
    en: '{count, plural, =0 {Sending…} one {Will be sent as soon as # file is ready} other {Will be sent as soon as # files are ready}}',
  },
  'too-long': { ru: 'Сообщение слишком длинное', en: 'The message is too long' },
  stickers: { ru: 'Смайлики и стикеры', en: 'Emoji and stickers' },
});

/**
 * The module is asked anew at each call, so no `t` is held from import time.
 */
export const composerText: ReturnType<typeof composerTexts>['t'] = (...given) => composerTexts().t(...given);
