import { createI18nModule } from '../../core/i18n';

/** The notice that a call is being recorded. `count` is how many seconds it stays. */
export const conferenceRecordingTranslations = createI18nModule({
  'conference-record-popup-title': {
    ru: 'Совещание записывается',
    en: 'Current call is being recorded',
    es: 'La llamada actual se está grabando',
    'pt-BR': 'A chamada atual está sendo gravada',
    id: 'Panggilan ini sedang direkam',
  },
  'conference-record-popup-message': {
    ru: 'Запись звонка будет отправлена в чат после его завершения. Оставаясь в звонке, вы даете согласие на запись. Если вы не проявите активности в течение {count} секунд, это будет считаться согласием на запись',
    en: 'The call recording will be sent to the chat after it is completed. By remaining in the call, you give your consent to the recording. If you do not show activity within {count} seconds, it is considered your consent to the recording',
    es: 'La grabación de la llamada se enviará al chat cuando termine. Al permanecer en la llamada, da su consentimiento a la grabación. Si no muestra actividad en {count} segundos, se considerará que da su consentimiento a la grabación',
    'pt-BR':
      'A gravação da chamada será enviada ao chat após o término. Ao permanecer na chamada, você dá seu consentimento para a gravação. Se você não mostrar atividade em {count} segundos, isso será considerado seu consentimento para a gravação',
    id: 'Rekaman panggilan akan dikirim ke obrolan setelah selesai. Dengan tetap berada dalam panggilan, Anda menyetujui perekaman. Jika Anda tidak melakukan apa pun dalam {count} detik, itu dianggap sebagai persetujuan Anda atas perekaman',
  },
  agree: { ru: 'Согласиться', en: 'Agree', es: 'Aceptar', 'pt-BR': 'Concordar', id: 'Setuju' },
  'leave-call': {
    ru: 'Выйти из звонка',
    en: 'Leave the call',
    es: 'Salir de la llamada',
    'pt-BR': 'Sair da chamada',
    id: 'Keluar dari panggilan',
  },
});
