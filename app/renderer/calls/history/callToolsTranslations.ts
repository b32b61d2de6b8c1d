/*
 * Supplies the texts for acting on chosen calls in five languages: the count, the buttons and the
 * questions before a deletion. Texts that depend on a number use ICU plural syntax, in which the
 * caller passes count and # prints it. Each plural needs an "other" branch, which takes whatever
 * the named branches leave.
 */
import { createI18nModule } from '../../core/i18n';

/**
 * Russian "one" covers 1, 21 and 31, and "few" covers 2 to 4 and 22 to 24, while 5 or 11 falls
 * through to "other". The count may use "one", since 21 takes the singular noun too. The questions
 * use =1 instead: they say "this call", which would be wrong for 21 calls.
 */
export const callToolsTranslations = createI18nModule({
  'selected-plural-call-tools': {
    ru: '{count, plural, one {Выбран # звонок} few {Выбрано # звонка} other {Выбрано # звонков}}',
    en: '{count, plural, one {Selected # call} other {Selected # calls}}',
    es: '{count, plural, one {# llamada seleccionada} other {# llamadas seleccionadas}}',
    'pt-BR': '{count, plural, one {# chamada selecionada} other {# chamadas selecionadas}}',
    id: '{count} panggilan dipilih',
  },
  'cancel-action-call-tools': {
    ru: 'Отменить действие',
    en: 'Cancel the action',
    es: 'Cancelar la acción',
    'pt-BR': 'Cancelar a ação',
    id: 'Batalkan tindakan',
  },
  'information-call-tools': {
    ru: 'Информация',
    en: 'Information',
    es: 'Información',
    'pt-BR': 'Informações',
    id: 'Informasi',
  },
  'delete-call-tools': { ru: 'Удалить', en: 'Delete', es: 'Eliminar', 'pt-BR': 'Excluir', id: 'Hapus' },
  'confirmation-delete-calls-plural-call-tools': {
    ru: '{count, plural, =1 {Вы действительно хотите удалить этот звонок?} other {Вы действительно хотите удалить эти звонки?}}',
    en: '{count, plural, one {Do you really want to delete this call?} other {Do you really want to delete these calls?}}',
    es: '{count, plural, one {¿Seguro que desea eliminar esta llamada?} other {¿Seguro que desea eliminar estas llamadas?}}',
    'pt-BR': '{count, plural, one {Deseja mesmo excluir esta chamada?} other {Deseja mesmo excluir estas chamadas?}}',
    id: '{count, plural, one {Yakin ingin menghapus panggilan ini?} other {Yakin ingin menghapus panggilan-panggilan ini?}}',
  },
  'confirmation-delete-calls-in-history-plural-call-tools': {
    ru: '{count, plural, =1 {Если вы удалите этот звонок, он больше не будет отображаться в истории звонков} other {Если вы удалите эти звонки, они больше не будут отображаться в истории звонков}}',
    en: '{count, plural, one {If you delete this call, it will no longer appear in the call history} other {If you delete these calls, they will no longer appear in the call history}}',
    es: '{count, plural, one {Si elimina esta llamada, ya no aparecerá en el historial de llamadas} other {Si elimina estas llamadas, ya no aparecerán en el historial de llamadas}}',
    'pt-BR':
      '{count, plural, one {Se você excluir esta chamada, ela não aparecerá mais no histórico} other {Se você excluir estas chamadas, elas não aparecerão mais no histórico}}',
    id: '{count, plural, one {Jika dihapus, panggilan ini tidak akan muncul lagi di riwayat} other {Jika dihapus, panggilan-panggilan ini tidak akan muncul lagi di riwayat}}',
  },
  'yes-call-tools': { ru: 'Да', en: 'Yes', es: 'Sí', 'pt-BR': 'Sim', id: 'Ya' },
  'cancel-call-tools': { ru: 'Отмена', en: 'Cancel', es: 'Cancelar', 'pt-BR': 'Cancelar', id: 'Batal' },
});
