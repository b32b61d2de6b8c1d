/*
 * Holds the Russian and English wording of the member list, which `useRoomUsers` reads through
 * `createI18nModule`.
 */
import type { FeatureDictionary } from '../../../core/i18n';

export const roomParticipantsSearchTexts = {
  'participants-count': { ru: 'Участники', en: 'Participants' },
  'participants-serach-placeholder': { ru: 'Поиск участников', en: 'Search participants' },
  'room-users-load-more': { ru: 'Загрузить еще', en: 'Load more' },
} satisfies FeatureDictionary;
