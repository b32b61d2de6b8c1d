import { createI18nModule } from '../../core/i18n';

export const forwardOptionsDictionary = createI18nModule({
  'do-show-label': {
    ru: 'Показать подпись',
    en: 'Show caption',
    es: 'Mostrar la firma',
    'pt-BR': 'Mostre a assinatura',
    id: 'Tunjukkan tanda tangannya',
  },
  'do-hide-label': {
    ru: 'Скрыть подпись',
    en: 'Hide caption',
    es: 'Esconder la firma',
    'pt-BR': 'Ocultar a assinatura',
    id: 'Sembunyikan tanda tangannya',
  },
  'do-show-name-sender': {
    ru: 'Показать имя отправителя',
    en: 'Show sender name',
    es: 'Mostrar nombre del remitente',
    'pt-BR': 'Mostrar nome do remetente',
    id: 'Tampilkan nama pengirim',
  },
  'do-hide-name-sender': {
    ru: 'Скрыть имя отправителя',
    en: 'Hide sender name',
    es: 'Ocultar nombre del remitente',
    'pt-BR': 'Ocultar nome do remetente',
    id: 'Sembunyikan nama pengirim',
  },
});
