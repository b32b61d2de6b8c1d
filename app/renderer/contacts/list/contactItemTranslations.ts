/*
 * Holds the wording of a contact row's presence line in five languages. ContactsListItemView
 * builds each key from the line's name plus '-contact-item', so a key renamed here alone would no
 * longer be found.
 */
import { createI18nModule } from '../../core/i18n';

/**
 * The 'today' line serves older days too: `dateChat` then holds the date, while for today it is
 * empty and leaves two spaces in a row. The 'yesterday' line takes its time as `chatDate`, so the
 * placeholders cannot be swapped between them.
 */
export const contactItemTranslations = createI18nModule({
  'not-yet-online-contact-item': {
    ru: 'пока не был(а) в сети',
    en: 'never been seen',
    es: 'aún no se ha conectado',
    'pt-BR': 'ainda não esteve on-line',
    id: 'belum pernah daring',
  },
  'in-call-contact-item': {
    ru: 'В звонке',
    en: 'In call',
    es: 'En una llamada',
    'pt-BR': 'Em uma chamada',
    id: 'Dalam panggilan',
  },
  'online-contact-item': { ru: 'онлайн', en: 'online', es: 'en línea', 'pt-BR': 'on-line', id: 'daring' },
  'last-seen-today-contact-item': {
    ru: 'был(а) {dateChat} в {timeChat}',
    en: 'last seen {dateChat} at {timeChat}',
    es: 'última vez {dateChat} a las {timeChat}',
    'pt-BR': 'visto por último {dateChat} às {timeChat}',
    id: 'terakhir dilihat {dateChat} pukul {timeChat}',
  },
  'last-seen-yesterday-contact-item': {
    ru: 'был(а) вчера в {chatDate}',
    en: 'last seen yesterday at {chatDate}',
    es: 'última vez ayer a las {chatDate}',
    'pt-BR': 'visto ontem às {chatDate}',
    id: 'dilihat kemarin pukul {chatDate}',
  },
});
