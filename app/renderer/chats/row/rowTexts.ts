/*
 * Holds the short texts of a chat's row in five languages. Calling rowTexts gives a t function
 * that turns a key into its text.
 */
import { createI18nModule } from '../../core/i18n';

/**
 * Some keys are put together where they are used, so a search for the whole key does not find that
 * place: rowStatus joins mark- with the name of a mark, and rowPreview ends the key of the join
 * request with channel or group. With the mark failed, for example, t gets mark-failed and gives
 * 'Not sent' in English. Rename such a key only together with the code that builds it. The row's
 * tests compare the English texts word for word, so they follow a change here too.
 */
export const rowTexts = createI18nModule({
  'draft-last-message': { ru: 'Черновик', en: 'Draft', es: 'Borrador', 'pt-BR': 'Rascunho', id: 'Draf' },
  'draft-reply': { ru: 'Ответ', en: 'Reply', es: 'Respuesta', 'pt-BR': 'Resposta', id: 'Balasan' },
  'draft-forward': { ru: 'Пересылка', en: 'Forward', es: 'Reenvío', 'pt-BR': 'Encaminhamento', id: 'Terusan' },
  'message-not-valid-last-message': {
    ru: 'Не удалось загрузить сообщение',
    en: 'Failed to load message',
    es: 'No se pudo descargar el mensaje',
    'pt-BR': 'Falha ao baixar a mensagem',
    id: 'Gagal mengunduh pesan',
  },
  'request-submit-modal-success-message-channel': {
    ru: 'Заявка на вступление в канал подана',
    en: 'Channel join request submitted',
    es: 'Solicitud de unión al canal enviada',
    'pt-BR': 'Solicitação de entrada no canal enviada',
    id: 'Permintaan bergabung dengan saluran diajukan',
  },
  'request-submit-modal-success-message-group': {
    ru: 'Заявка на вступление в группу подана',
    en: 'Group join request submitted',
    es: 'Solicitud de unión al grupo enviada',
    'pt-BR': 'Solicitação de entrada no grupo enviada',
    id: 'Permintaan bergabung dengan grup diajukan',
  },
  'mark-read': { ru: 'Прочитано', en: 'Read', es: 'Leído', 'pt-BR': 'Lida', id: 'Dibaca' },
  'mark-unread': { ru: 'Доставлено', en: 'Delivered', es: 'Entregado', 'pt-BR': 'Entregue', id: 'Terkirim' },
  'mark-sending': { ru: 'Отправляется', en: 'Sending', es: 'Enviando', 'pt-BR': 'Enviando', id: 'Mengirim' },
  'mark-failed': {
    ru: 'Не отправлено',
    en: 'Not sent',
    es: 'No enviado',
    'pt-BR': 'Não enviada',
    id: 'Tidak terkirim',
  },
  'mark-mention': {
    ru: 'Вас упомянули',
    en: 'You were mentioned',
    es: 'Te mencionaron',
    'pt-BR': 'Você foi mencionado',
    id: 'Anda disebut',
  },
  'mark-muted': { ru: 'Без уведомлений', en: 'Muted', es: 'Silenciado', 'pt-BR': 'Silenciada', id: 'Dibisukan' },
  'mark-pinned': { ru: 'Закреплен', en: 'Pinned', es: 'Fijado', 'pt-BR': 'Fixada', id: 'Disematkan' },
});
