import type { FeatureDictionary } from '../../../core/i18n';

/** The texts of a search panel: of the chats, the contacts and the calls. */
export const searchResultsTranslations = {
  contacts: { ru: 'Контакты', en: 'Contacts', es: 'Contactos', 'pt-BR': 'Contatos', id: 'Kontak' },
  groups: { ru: 'Группы', en: 'Groups', es: 'Grupos', 'pt-BR': 'Grupos', id: 'Grup' },
  phones: { ru: 'Телефоны', en: 'Phones', es: 'Teléfonos', 'pt-BR': 'Telefones', id: 'Telepon' },
  'chats-search-result-all': { ru: 'Все', en: 'All', es: 'TODOS', 'pt-BR': 'TODOS', id: 'SEMUA' },
  favorites: { ru: 'Избранное', en: 'Saved Messages', es: 'Favoritos', 'pt-BR': 'Favoritos', id: 'Favorit' },
  users: { ru: 'Пользователи', en: 'Users', es: 'Usuarios', 'pt-BR': 'Usuários', id: 'Pengguna' },
  messages: { ru: 'Сообщения', en: 'Messages', es: 'Mensajes', 'pt-BR': 'Mensagens', id: 'Pesan' },
  'searching-results': {
    ru: 'Результаты поиска',
    en: 'Search results',
    es: 'Resultados de búsqueda',
    'pt-BR': 'Resultados da pesquisa',
    id: 'Hasil pencarian',
  },
  'no-connection-search-results': {
    ru: 'Нет соединения',
    en: 'No connection',
    es: 'No hay conexión',
    'pt-BR': 'Não há conexão',
    id: 'Tidak ada koneksi',
  },
  'hide-search-results': { ru: 'Скрыть', en: 'Hide', es: 'Esconder', 'pt-BR': 'Esconder', id: 'Bersembunyi' },
  'try-again': { ru: 'Повторить', en: 'Try again', es: 'Reintentar', 'pt-BR': 'Tentar de novo', id: 'Coba lagi' },
} satisfies FeatureDictionary;
