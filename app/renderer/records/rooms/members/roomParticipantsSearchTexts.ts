import type { FeatureDictionary } from '../../../core/i18n';

export const roomParticipantsSearchTexts = {
  'participants-count': { ru: 'Участники', en: 'Participants' },
  'participants-serach-placeholder': { ru: 'Поиск участника', en: 'Search participant' },
  'room-users-load-more': { ru: 'Загрузить ещё', en: 'Load more' },
} satisfies FeatureDictionary;
