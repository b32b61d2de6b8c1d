import { createI18nModule } from '../../core/i18n';

export const callsListItemTranslations = createI18nModule({
  'call-item-context-menu-select': { ru: 'Выделить', en: 'Select', es: 'Marcar', 'pt-BR': 'Marcar', id: 'Tandai' },
  'remove-call-item': {
    ru: 'Удалить звонок',
    en: 'Delete call',
    es: 'Eliminar llamada',
    'pt-BR': 'Remover chamada',
    id: 'Hapus panggilan',
  },
  'missed-call': {
    ru: 'Пропущенный звонок',
    en: 'Missed call',
    es: 'Llamada perdida',
    'pt-BR': 'Chamada perdida',
    id: 'Panggilan tak terjawab',
  },
  'outgoing-call-busy-item': {
    ru: 'Исходящий звонок',
    en: 'Outgoing call',
    es: 'Llamada saliente',
    'pt-BR': 'Chamada efetuada',
    id: 'Panggilan keluar',
  },
  'incoming-call-item': {
    ru: 'Входящий звонок – {duration}',
    en: 'Incoming call – {duration}',
    es: 'Llamada entrante - {duration}',
    'pt-BR': 'Chamada recebida - {duration}',
    id: 'Panggilan masuk - {duration}',
  },
  'outgoing-call-item': {
    ru: 'Исходящий звонок – {duration}',
    en: 'Outgoing call – {duration}',
    es: 'Llamada saliente - {duration}',
    'pt-BR': 'Chamada efetuada - {duration}',
    id: 'Panggilan keluar - {duration}',
  },
  'call-is-on-item': {
    ru: 'Идет звонок',
    en: 'Ongoing call',
    es: 'Hay una llamada',
    'pt-BR': 'Há uma chamada',
    id: 'Ada panggilan',
  },
  'call-end-item': {
    ru: 'Завершение звонка',
    en: 'Ending the call',
    es: 'Fin de la llamada',
    'pt-BR': 'Fim da chamada',
    id: 'Akhir panggilan',
  },
  'missed-calls-count': {
    ru: 'Пропущенных звонков: {count}',
    en: 'Missed calls: {count}',
    es: 'Llamadas perdidas: {count}',
    'pt-BR': 'Chamadas perdidas: {count}',
    id: 'Panggilan tak terjawab: {count}',
  },
});
