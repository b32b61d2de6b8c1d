/*
 * Supplies the texts of the call list in five languages: its label, the empty state, the failed
 * page with its retry button, and an error notice. CallHistoryView calls the export inside render
 * and onGoToMessage and takes t from the result, so the texts are fetched at the time of use. The
 * two error texts belong together, as title and message of one notice.
 */
import { createI18nModule } from '../../core/i18n';

export const callHistoryViewTexts = createI18nModule({
  'edit-user-profile-saving-error-call-history': {
    ru: 'Ошибка сохранения. Попробуйте еще раз',
    en: 'Saving error. Try again',
    es: 'Error al guardar. Inténtelo de nuevo',
    'pt-BR': 'Erro ao salvar. Tente novamente',
    id: 'Gagal menyimpan. Coba lagi',
  },
  'API-error-call-history': {
    ru: 'Ошибка API',
    en: 'API error',
    es: 'Error de API',
    'pt-BR': 'Erro de API',
    id: 'Kesalahan API',
  },
  'calls-of-chat': {
    ru: 'Звонки этого чата',
    en: 'Calls of this chat',
    es: 'Llamadas de este chat',
    'pt-BR': 'Chamadas deste chat',
    id: 'Panggilan obrolan ini',
  },
  'no-calls': {
    ru: 'Здесь нет звонков',
    en: 'There are no calls here',
    es: 'Aquí no hay llamadas',
    'pt-BR': 'Não há chamadas aqui',
    id: 'Tidak ada panggilan di sini',
  },
  'page-failed': {
    ru: 'Не удалось загрузить звонки',
    en: 'The calls could not be loaded',
    es: 'No se pudieron cargar las llamadas',
    'pt-BR': 'Não foi possível carregar as chamadas',
    id: 'Panggilan tidak dapat dimuat',
  },
  'try-again': { ru: 'Повторить', en: 'Try again', es: 'Reintentar', 'pt-BR': 'Tentar de novo', id: 'Coba lagi' },
});
