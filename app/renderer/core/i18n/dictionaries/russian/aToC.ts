/*
 * Holds the Russian texts for one range of dictionary keys, checked against the English table of
 * the same range. TranslationOf demands exactly the same keys and, for a list, the same number of
 * forms, so a key or a form has to be added or removed in both tables together. A list is read by
 * position, which makes the order of its forms part of the meaning, and %n marks the place for a
 * value.
 */
import type { englishAToC } from '../english/aToC';
import type { TranslationOf } from '../entry';

/**
 * Three forms stand in the order of 1, 3 and 5: звонок, звонка, звонков. Six forms are the cases
 * from nominative to prepositional; "channel-case" repeats канал because the accusative equals the
 * nominative, and dropping the repeat would shift the later cases. A noun put in for %n must
 * already be in the case its sentence needs: "Участники %n" takes канала, "Доступ к %n" takes
 * каналу. For the same reason заявка and заявку have separate entries.
 */
export const russianAToC: TranslationOf<typeof englishAToC> = {
  'access-by-request': 'Доступ к %n по заявкам',
  'access-by-request-description':
    'Новые участники смогут присоединиться к %n только после одобрения заявки на вступление администраторами',
  'access-request-all-requests-wil-be-removed': 'Все заявки на вступление в %n по ссылке будут отклонены',
  'access-requests-accept': ['Принять заявку', 'Принять заявки'],
  'access-requests-change-link-message':
    'Если вы отключите доступ по заявкам, то все заявки на вступление в %n по ссылке будут одобрены',
  'access-requests-plural': ['заявка', 'заявки', 'заявок'],
  'access-requests-plural-declination': ['заявку', 'заявки', 'заявок'],
  'access-requests-reject': ['Отклонить заявку', 'Отклонить заявки'],
  'access-requests-remove-link-message':
    'Если вы удалите ссылку, то все заявки на вступление в %n по ссылке будут отклонены',
  'access-to-the-link-no-time-limit': 'Доступ по ссылке не ограничен',
  'access-to-the-link-until': 'Доступ по ссылке будет предоставлен до',
  'all-entities': 'Все участники беседы',
  'app-title': 'Quillo',
  'app-title-nerlo': 'Nerlo-Cordo',
  'app-version': 'Версия клиента',
  'audio-file': 'Аудиофайл',
  'audiofile-plural': ['аудиофайл', 'аудиофайла', 'аудиофайлов'],
  'auth-correctly-message': 'Для работы в звонках и конференциях рекомендуем',
  'auto-login-data-has-been-autofilled': 'Сервер и организация заполнены автоматически',
  browser: 'Браузер',
  'call-plural': ['звонок', 'звонка', 'звонков'],
  cancel: 'Отменить',
  'channel-case': ['канал', 'канала', 'каналу', 'канал', 'каналом', 'канале'],
  'chat-links-not-found': 'Чат по данной ссылке не найден',
  'chat-members': 'Участники %n',
  'chat-model-added-to-the-chat': 'Вы были добавлены в %n',
  'chat-model-appointed-as-admin': 'назначен(а) администратором %n',
  'chat-model-changed-avatar': 'изменил(а) аватар %n',
  'chat-model-changed-name': 'изменил(а) название %n на',
  'chat-model-from-the-chat': 'из %n',
  'chat-model-left-the-chat': 'покинул(а) %n',
  'chat-model-revoke-admin': 'снят(а) с роли администратора %n',
  'chat-model-to-the-chat': 'в %n',
  'chat-plural': ['чат', 'чата', 'чатов'],
  close: 'Закрыть',
  'conference-connect-recorded-popup-message':
    'Запись звонка будет отправлена в группу после завершения конференции.\nОставаясь в этой конференции, вы подтверждаете своё согласие на запись.',
  'confirmation-delete-calls': [
    'Вы действительно хотите удалить этот звонок?',
    'Вы действительно хотите удалить эти звонки?',
  ],
  'confirmation-delete-calls-in-chats': [
    'Если вы удалите историю звонков в выбранном чате, она больше не будет отображаться в истории звонков',
    'Если вы удалите историю звонков в выбранных чатах, она больше не будет отображаться в истории звонков',
  ],
  'confirmation-delete-calls-in-history': [
    'Если вы удалите этот звонок, то он больше не будет отображаться в истории звонков',
    'Если вы удалите эти звонки, то они больше не будет отображаться в истории звонков',
  ],
  contact: 'Контакт',
  'created-chat': 'создал(а) %n',
};
