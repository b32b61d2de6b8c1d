import { createI18nModule } from '../../core/i18n';

/** What the main dictionaries have no words for. */
export const participantsTexts = createI18nModule({
  'micro-is-off': { ru: 'Микрофон выключен', en: 'The microphone is off' },
  'participant-menu': { ru: 'Меню участника', en: 'Participant menu' },
  participants: { ru: 'Участники', en: 'Participants' },
  'previous-page': { ru: 'Предыдущие участники', en: 'Previous participants' },
  'next-page': { ru: 'Следующие участники', en: 'Next participants' },
});
