import { createI18nModule } from '../../core/i18n';

/** What the main dictionaries have no words for. */
export const panelTexts = createI18nModule({
  actions: { ru: 'Действия', en: 'Actions' },
  'has-floor': { ru: 'Может говорить', en: 'Has the floor' },
  'shares-screen': { ru: 'Показывает экран', en: 'Shares the screen' },
  'shares-document': { ru: 'Показывает документ', en: 'Shares a document' },
  'micro-on': { ru: 'Микрофон включен', en: 'The microphone is on' },
  'micro-off': { ru: 'Микрофон выключен', en: 'The microphone is off' },
  'camera-on': { ru: 'Камера включена', en: 'The camera is on' },
  'camera-off': { ru: 'Камера выключена', en: 'The camera is off' },
});
