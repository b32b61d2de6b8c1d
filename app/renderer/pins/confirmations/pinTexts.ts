/*
 * Holds the Russian and English wording of three questions: pinning a message, unpinning one and
 * unpinning all. Each export is a module of its own, and the constants above them keep a shared
 * title or button alike in those that use it. Names in braces, such as {userName}, are filled in
 * by the caller, so both languages must use the same ones.
 */
import { createI18nModule } from '../../core/i18n';

const CANCEL = { ru: 'Отмена', en: 'Cancel' };
const UNPIN = { ru: 'Открепить', en: 'Unpin' };
const UNPINNING = { ru: 'Открепление сообщения', en: 'Unpinning a message' };

export const pinTexts = createI18nModule({
  'modal-title': { ru: 'Закрепление сообщения', en: 'Pinning a message' },
  'modal-message-private': { ru: 'Закрепить это сообщение в чате?', en: 'Pin this message in the chat?' },
  'modal-message-room': {
    ru: 'Закрепить это сообщение для всех участников группы?',
    en: 'Pin this message for everyone in the group?',
  },
  'modal-message-room-read-only': { ru: 'Закрепить это сообщение в канале?', en: 'Pin this message in the channel?' },
  'modal-message-personal': { ru: 'Закрепить это сообщение?', en: 'Pin this message?' },
  'modal-message-older': {
    ru: 'Закрепить это более раннее сообщение, оставив закрепленным более новое?',
    en: 'Pin this older message while keeping the newer one pinned?',
  },
  'modal-checkbox-private': { ru: 'Также закрепить для {userName}', en: 'Also pin for {userName}' },
  'modal-checkbox-room': { ru: 'Уведомить всех участников', en: 'Notify all participants' },
  close: CANCEL,
  pin: { ru: 'Закрепить', en: 'Pin' },
});

/**
 * The select form compares the value as text: isPinnedForAll as true gives the wording with
 * {userName}, and anything else falls to other. Likewise isReadOnly chooses between channel and
 * group within one entry, where the pinning texts have a separate entry for each.
 */
export const unpinTexts = createI18nModule({
  'modal-title': UNPINNING,
  'modal-message-private': {
    ru: '{isPinnedForAll, select, true {Открепить это сообщение для себя и для {userName}?} other {Открепить это сообщение для себя?}}',
    en: '{isPinnedForAll, select, true {Unpin this message for yourself and for {userName}?} other {Unpin this message for yourself?}}',
  },
  'modal-message-room': {
    ru: '{isReadOnly, select, true {Открепить это сообщение для всех в канале?} other {Открепить это сообщение для всех в группе?}}',
    en: '{isReadOnly, select, true {Unpin this message for everyone in the channel?} other {Unpin this message for everyone in the group?}}',
  },
  'modal-message-personal': { ru: 'Открепить это сообщение?', en: 'Unpin this message?' },
  close: CANCEL,
  unpin: UNPIN,
});

export const unpinAllTexts = createI18nModule({
  title: UNPINNING,
  message: { ru: 'Открепить все сообщения?', en: 'Unpin all messages?' },
  cancel: CANCEL,
  unpin: UNPIN,
});
