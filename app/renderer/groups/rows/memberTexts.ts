/*
 * Chooses the line that describes a member, by the kind of member and of viewer, and searches
 * among members. `getDisplayedUserStatus` first settles what a guest may see and leaves the rest
 * to `getUserStatus`.
 */
import { loginUserManager } from '../../connection/session';
import { formatPhoneNumber } from '../../core/helpers';
import { localizationManager } from '../../core/i18n';
import { describePresence } from '../../records/chats';
import { type PersonModel, USER_TYPE, type UserFields } from '../../records/users';

export function isViewerGuest(): boolean {
  return loginUserManager.getUserType() === USER_TYPE.EXTERNAL;
}

function getUserStatus(member: UserFields): string {
  const number = member.sip?.[0]?.shortPhone;
  // Of several numbers the first one counts. A `PHONE` without a number ends here with an empty
  // text.
  if (member.type === USER_TYPE.PHONE || (member.type === USER_TYPE.EXTERNAL_PHONE && number)) return number ?? '';
  return (member.type === USER_TYPE.EXTERNAL ? member.userid : describePresence({ ...member })) ?? '';
}

/** The line under a member's name. A guest learns no number, and no other guest's login. */
export function getDisplayedUserStatus(member: UserFields): string {
  const isPhone = member.type === USER_TYPE.PHONE || member.type === USER_TYPE.EXTERNAL_PHONE;
  // These two checks come before any number or login is read, so a guest gets a general word
  // instead.
  if (isViewerGuest() && isPhone) return localizationManager.get('phone-number');
  if (isViewerGuest() && member.type === USER_TYPE.EXTERNAL) return localizationManager.get('external-user');
  return isPhone ? (formatPhoneNumber(getUserStatus(member)) ?? '') : getUserStatus(member);
}

/** Those whose name or login holds the text, the viewer first. */
export function findMembers<Member extends PersonModel>(members: readonly Member[], searchStr = ''): Member[] {
  // " (Qa " becomes "(qa" and is compared as plain text, so brackets have no special meaning. A
  // blank search keeps everyone.
  const text = searchStr.trim().toLowerCase();
  const holdsText = (field: unknown) => typeof field === 'string' && field.toLowerCase().includes(text);
  const found = members.filter(({ attributes }) => !text || holdsText(attributes.name) || holdsText(attributes.userid));
  const ownId = loginUserManager.getUserId();
  const ownPlace = found.findIndex(({ id }) => id === ownId);
  // Place 0 needs no move, and -1 means that the viewer was not found. With ben, vera, anna and
  // anna as viewer, place 2 gives anna, ben, vera. `filter` made a new array, so the caller's
  // order stays.
  if (ownPlace > 0) found.unshift(...found.splice(ownPlace, 1));
  return found;
}
