import { createI18nModule } from '../core/i18n';

const composerTexts = createI18nModule({
  attach: { ru: 'Прикрепить', en: 'Attach' },
  'bad-address': { ru: 'Введите адрес, например example.org', en: 'Enter an address such as example.org' },
  'forward-options': { ru: 'Параметры пересылки', en: 'Forwarding options' },
  mentions: { ru: 'Кого упомянуть', en: 'People to mention' },
  stickers: { ru: 'Эмодзи и стикеры', en: 'Emoji and stickers' },
});

export const composerText: ReturnType<typeof composerTexts>['t'] = (key) => composerTexts().t(key);
