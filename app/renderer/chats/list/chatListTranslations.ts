/*
 * Holds the texts of the chat list in five languages, looked up by key through the `t` that the
 * module hands out. Keys are plain strings shared with the callers, so renaming one means changing
 * `ChatListView` and any other place that asks for it.
 */
import { createI18nModule } from '../../core/i18n';

/**
 * Each entry has all five languages; a new one should too. The empty list has two texts because
 * guests have no search: the ordinary one sends the reader there, the one for guests speaks of an
 * invitation link instead. `page-failed` and `try-again` are used together, as the message and the
 * button of a page that did not load.
 */
export const chatListTranslations = createI18nModule({
  'select-multiple-chats-sidebar': {
    ru: 'Выбрать несколько',
    en: 'Select multiple',
    es: 'Elegir varios',
    'pt-BR': 'Escolher vários',
    id: 'Pilih beberapa',
  },
  'sidebar-chats-chat': { ru: 'Чаты', en: 'Chats', es: 'Chats', 'pt-BR': 'Conversas', id: 'Obrolan' },
  'no-connection-chat-sidebar': {
    ru: 'Нет соединения',
    en: 'No connection',
    es: 'No hay conexión',
    'pt-BR': 'Não há conexão',
    id: 'Tidak ada koneksi',
  },
  'no-chats': {
    ru: 'Чатов пока нет. Найдите коллегу через поиск.',
    en: 'No chats yet. Search for a colleague to start one.',
    es: 'Aún no hay chats. Busca a un colega para empezar.',
    'pt-BR': 'Ainda não há conversas. Procure um colega para começar.',
    id: 'Belum ada obrolan. Cari rekan untuk memulai.',
  },
  'no-chats-for-guest': {
    ru: 'Чатов пока нет. В группу ведет ссылка-приглашение.',
    en: 'No chats yet. An invitation link leads into a group.',
    es: 'Aún no hay chats. Un enlace de invitación lleva a un grupo.',
    'pt-BR': 'Ainda não há conversas. Um link de convite leva a um grupo.',
    id: 'Belum ada obrolan. Tautan undangan membawa ke grup.',
  },
  'page-failed': {
    ru: 'Не удалось загрузить чаты',
    en: 'The chats could not be loaded',
    es: 'No se pudieron cargar los chats',
    'pt-BR': 'Não foi possível carregar as conversas',
    id: 'Obrolan tidak dapat dimuat',
  },
  'chat-failed': {
    ru: 'Не удалось открыть чат',
    en: 'The chat could not be opened',
    es: 'No se pudo abrir el chat',
    'pt-BR': 'Não foi possível abrir a conversa',
    id: 'Obrolan tidak dapat dibuka',
  },
  'try-again': { ru: 'Повторить', en: 'Try again', es: 'Reintentar', 'pt-BR': 'Tentar de novo', id: 'Coba lagi' },
});
