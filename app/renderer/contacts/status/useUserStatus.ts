/*
 * Works out the line under a person's name from the type, phone, call and presence fields.
 * `formatTimestampToStatus` first decides what the viewer may learn: a guest gets fixed words in
 * place of numbers and of other guests' logins. What is left goes to `describe`, which picks one
 * line by precedence, and to `describeLastSeen` when only a time remains. The hook has to be
 * called while a component renders, but the function it returns may be used for a whole list.
 */
import { loginUserManager } from '../../connection/session';
import { dayjs } from '../../core/formats';
import { formatPhoneNumber } from '../../core/helpers';
import { createI18nModule, useDateTimeFormat } from '../../core/i18n';
import { IN_CALL, ONLINE_STATUS, SHOW_CALL_STATUS, USER_TYPE, type UserFields } from '../../records/users';

const statusTexts = createI18nModule({
  'not-yet-online': { ru: 'пока не был(а) в сети', en: 'never been seen' },
  'in-call': { ru: 'В звонке', en: 'In call' },
  online: { ru: 'онлайн', en: 'online' },
  'last-seen-same-day': { ru: 'был(а) в {time}', en: 'last seen at {time}' },
  'last-seen-yesterday': { ru: 'был(а) вчера в {time}', en: 'last seen yesterday at {time}' },
  'last-seen-other-day': { ru: 'был(а) {date} в {time}', en: 'last seen {date} at {time}' },
  'phone-number': { ru: 'Номер телефона', en: 'Phone number' },
  'external-user': { ru: 'Внешний пользователь', en: 'External user' },
  'guest-user': { ru: 'Гостевой пользователь', en: 'Guest user' },
});

export type StatusFields = Pick<
  UserFields,
  'type' | 'userid' | 'sip' | 'lastSeen' | 'onlineStatus' | 'inCall' | 'showCallStatus'
>;

/** The line under a person's name. A guest learns no number, and reads `guestLabel` for another guest's login. */
export function useUserStatus(guestLabel: 'external-user' | 'guest-user' = 'external-user') {
  const { t } = statusTexts();
  const { formatDate, formatTime } = useDateTimeFormat();
  const isViewerGuest = loginUserManager.getUserType() === USER_TYPE.EXTERNAL;

  function describeLastSeen(lastSeen: number): string {
    const time = formatTime(lastSeen);
    // Calendar days are compared, not hours. At 00:10 somebody last seen at 23:50 was there 20
    // minutes ago, yet fails this check and reads "last seen yesterday at 23:50".
    if (dayjs().isSame(lastSeen, 'day')) return t('last-seen-same-day', { time });
    if (dayjs().subtract(1, 'day').isSame(lastSeen, 'day')) return t('last-seen-yesterday', { time });
    return t('last-seen-other-day', { date: formatDate(lastSeen), time });
  }

  function describe({ type, userid, sip, lastSeen, onlineStatus, inCall, showCallStatus }: StatusFields): string {
    // Only the first entry counts. A missing or empty list gives undefined.
    const number = sip?.[0]?.shortPhone;
    if (type === USER_TYPE.PHONE || (type === USER_TYPE.EXTERNAL_PHONE && number)) return number ?? '';
    if (type === USER_TYPE.EXTERNAL) return userid ?? '';
    // `lastSeen` may be null or absent. This must come before the checks below, which would leave
    // a person without any trace of presence with an empty line.
    if (!lastSeen && !onlineStatus && !inCall) return t('not-yet-online');
    // A call that is not to be shown falls through, so the person reads as online, or as last seen
    // if a time is known.
    if (inCall === IN_CALL.YES && showCallStatus === SHOW_CALL_STATUS.ON) return t('in-call');
    if (onlineStatus === ONLINE_STATUS.ONLINE) return t('online');
    return lastSeen ? describeLastSeen(lastSeen) : '';
  }

  function formatTimestampToStatus(user: StatusFields): string {
    const isPhone = user.type === USER_TYPE.PHONE || user.type === USER_TYPE.EXTERNAL_PHONE;
    // The guest's answer is chosen before `describe` runs, so the number never gets into the text.
    if (isPhone) return isViewerGuest ? t('phone-number') : (formatPhoneNumber(describe(user)) ?? '');
    return isViewerGuest && user.type === USER_TYPE.EXTERNAL ? t(guestLabel) : describe(user);
  }

  return { formatTimestampToStatus };
}
