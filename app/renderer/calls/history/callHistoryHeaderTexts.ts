/*
 * Supplies the short texts for choosing participants, cancelling, going to the chat and calling,
 * each in five languages. The keys are what callers look up, so a renamed key has to be changed
 * there as well.
 */
import { createI18nModule } from '../../core/i18n';

export const callHistoryHeaderTexts = createI18nModule({
  'select-call-members-history-header': {
    ru: 'Выберите участников звонка',
    en: 'Select call participants',
    es: 'Seleccione a los participantes de la llamada',
    'pt-BR': 'Selecione os participantes da chamada',
    id: 'Pilih peserta panggilan',
  },
  'cancel-call-history-header': { ru: 'Отмена', en: 'Cancel', es: 'Cancelar', 'pt-BR': 'Cancelar', id: 'Batal' },
  'chat-heading-tooltip-go-to-chat-call-history-header': {
    ru: 'Перейти в чат',
    en: 'Go to the chat',
    es: 'Ir al chat',
    'pt-BR': 'Ir para o chat',
    id: 'Buka obrolan',
  },
  'call-up-call-history-header': { ru: 'Позвонить', en: 'Call', es: 'Llamar', 'pt-BR': 'Ligar', id: 'Panggil' },
});
