import { createI18nModule } from '../../core/i18n';

export const externalCallDeleteTexts = createI18nModule({
  'delete-calls-in-chats-one-external-delete': {
    ru: 'Удалить всю историю звонков в выбранном чате?',
    en: 'Delete all call history in the selected chat?',
    es: '¿Eliminar todo el historial de llamadas del chat seleccionado?',
    'pt-BR': 'Excluir todo o histórico de chamadas do chat selecionado?',
    id: 'Hapus semua riwayat panggilan di obrolan yang dipilih?',
  },
  'delete-calls-in-chats-many-external-delete': {
    ru: 'Удалить всю историю звонков в выбранных чатах?',
    en: 'Delete all call history in the selected chats?',
    es: '¿Eliminar todo el historial de llamadas de los chats seleccionados?',
    'pt-BR': 'Excluir todo o histórico de chamadas dos chats selecionados?',
    id: 'Hapus semua riwayat panggilan di obrolan-obrolan yang dipilih?',
  },
  'confirmation-delete-calls-in-chats-one-external-delete': {
    ru: 'Если вы удалите историю звонков в выбранном чате, она больше не будет отображаться в истории звонков',
    en: 'If you delete the call history in the selected chat, it will no longer appear in the call history',
    es: 'Si elimina el historial de llamadas del chat seleccionado, ya no aparecerá en el historial de llamadas',
    'pt-BR': 'Se você excluir o histórico de chamadas do chat selecionado, ele não aparecerá mais no histórico',
    id: 'Jika Anda menghapus riwayat panggilan di obrolan yang dipilih, riwayat itu tidak akan muncul lagi',
  },
  'confirmation-delete-calls-in-chats-many-external-delete': {
    ru: 'Если вы удалите историю звонков в выбранных чатах, она больше не будет отображаться в истории звонков',
    en: 'If you delete the call history in the selected chats, it will no longer appear in the call history',
    es: 'Si elimina el historial de llamadas de los chats seleccionados, ya no aparecerá en el historial de llamadas',
    'pt-BR': 'Se você excluir o histórico de chamadas dos chats selecionados, ele não aparecerá mais no histórico',
    id: 'Jika Anda menghapus riwayat panggilan di obrolan-obrolan yang dipilih, riwayat itu tidak akan muncul lagi',
  },
  'cancel-call-external-delete': { ru: 'Отмена', en: 'Cancel', es: 'Cancelar', 'pt-BR': 'Cancelar', id: 'Batal' },
  'delete-call-external-delete': { ru: 'Удалить', en: 'Delete', es: 'Eliminar', 'pt-BR': 'Excluir', id: 'Hapus' },
});
