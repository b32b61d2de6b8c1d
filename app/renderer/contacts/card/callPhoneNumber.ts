import { loginUserManager } from '../../connection/session';
import { appStateManager } from '../../core/app-state';
import { APP_EVENTS, eventBus } from '../../core/bus';
import { CALL_MEDIA_TYPES, CHAT_TYPES, USER_TYPES } from '../../core/consts';
import { validateCityPhone } from '../../core/helpers';

/** A short number means nothing outside its owner's town or office. */
export function isDialable(phone: string): boolean {
  return validateCityPhone(phone) !== phone;
}

/** One answer for a shared contact in the chat and among the pinned messages. */
export function mayCallContacts(): boolean {
  return !appStateManager.isTelephonyOff() && loginUserManager.getUserType() !== USER_TYPES.EXTERNAL;
}

export function callPhoneNumber(phone: string): void {
  callNumberAsWritten(phone.replace(/\D/g, ''));
}

export function callNumberAsWritten(phone: string): void {
  eventBus.trigger(APP_EVENTS.START_OUTGOING_CALL, {
    userInitiate: loginUserManager.getUserId(),
    typeUnion: CHAT_TYPES.PHONE,
    targetID: phone,
    name: phone,
    isExternal: true,
    typeMedia: CALL_MEDIA_TYPES.AUDIO,
  });
}
