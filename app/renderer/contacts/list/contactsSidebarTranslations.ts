/*
 * Holds the sidebar's own texts in five languages: its title, and what it says without a
 * connection, without contacts or after a failed page.
 */
import { createI18nModule } from '../../core/i18n';

/**
 * ContactsSidebarView looks these up in render, so a change of language needs a new render to
 * show. The tests in contacts.test.ts find the title and the failure by their English words.
 */
export const contactsSidebarTranslations = createI18nModule({
  'sidebar-contacts': { ru: 'Контакты', en: 'Contacts', es: 'Contactos', 'pt-BR': 'Contatos', id: 'Kontak' },
  'no-connection-contacts': {
    ru: 'Нет соединения',
    en: 'No connection',
    es: 'No hay conexión',
    'pt-BR': 'Não há conexão',
    id: 'Tidak ada koneksi',
  },
  'no-contacts': {
    ru: 'Кроме вас здесь пока никого нет',
    en: 'There is nobody here but you so far',
    es: 'Aún no hay nadie más aquí',
    'pt-BR': 'Ainda não há mais ninguém aqui',
    id: 'Belum ada orang lain di sini',
  },
  'page-failed': {
    ru: 'Не удалось загрузить контакты',
    en: 'The contacts could not be loaded',
    es: 'No se pudieron cargar los contactos',
    'pt-BR': 'Não foi possível carregar os contatos',
    id: 'Kontak tidak dapat dimuat',
  },
  'try-again': { ru: 'Повторить', en: 'Try again', es: 'Reintentar', 'pt-BR': 'Tentar de novo', id: 'Coba lagi' },
});
