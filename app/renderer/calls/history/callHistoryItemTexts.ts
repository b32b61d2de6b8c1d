/*
 * Supplies the words for a missed, busy, incoming or outgoing call in five languages. The Spanish
 * and Portuguese "Perdida" is feminine because it agrees with their word for a call.
 */
import { createI18nModule } from '../../core/i18n';

export const callHistoryItemTexts = createI18nModule({
  'missed-call-history-item': {
    ru: 'Пропущенный',
    en: 'Missed',
    es: 'Perdida',
    'pt-BR': 'Perdida',
    id: 'Tak terjawab',
  },
  'busy-call-history-item': { ru: 'Занято', en: 'Busy', es: 'Ocupado', 'pt-BR': 'Ocupado', id: 'Sibuk' },
  'incoming-call-history-item': {
    ru: 'Входящий',
    en: 'Incoming',
    es: 'Entrante',
    'pt-BR': 'Recebida',
    id: 'Masuk',
  },
  'outgoing-call-history-item': {
    ru: 'Исходящий',
    en: 'Outgoing',
    es: 'Saliente',
    'pt-BR': 'Efetuada',
    id: 'Keluar',
  },
});
