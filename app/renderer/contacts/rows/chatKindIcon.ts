/*
 * Makes the mark before the name of a group or channel. The chat's kind picks an entry of KINDS,
 * and then a warning about guests or else the muted state adds one more class.
 */
import { loginUserManager } from '../../connection/session';
import { CONFERENCE_TYPES, MIN_SERVER_VERSION, USER_TYPES } from '../../core/consts';
import { compareAvailabilityFeatures } from '../../core/helpers';
import type { AnyChat } from '../../records/chats';
import template from './chatKindIcon.hbs';
import './contactsList.css';

const KINDS = {
  channel: { icon: 'channel', hook: 'channel-icon', warning: 'svg-icon__channel--warning' },
  regular: { icon: 'group', hook: 'group-icon', warning: 'svg-icon__group--warning' },
  conference: {
    icon: 'group-call-type-conference',
    hook: 'group-conference-icon',
    warning: 'svg-icon__conference--warning',
  },
};

function kindOf(chat: AnyChat): keyof typeof KINDS {
  // Asked first, so a read-only chat stays a channel whatever calls it supports.
  if (chat.isReadOnlyChatWithout()) return 'channel';
  return chat.getSupportedCallTypes() === CONFERENCE_TYPES.CONFERENCE ? 'conference' : 'regular';
}

/** People from outside may read along. Guests themselves need no warning. */
export function warnsOfGuests(chat: AnyChat): boolean {
  if (!chat.get('room')?.hasGuests || loginUserManager.getUserType() !== USER_TYPES.DEFAULT) return false;
  return compareAvailabilityFeatures(MIN_SERVER_VERSION.GUESTS_DETECTED);
}

/** The markup of the mark before the name of a group or channel. Other chats have none. */
export function chatKindIcon(chat: AnyChat): string {
  if (!chat.isRoomOrChannel()) return '';
  const modifier = kindOf(chat);
  const { icon, hook, warning } = KINDS[modifier];
  // The warning hides the muted look when both apply. A muted group without it gets "group-icon
  // js-group-icon svg-icon--muted"; with neither, the empty string keeps "false" or "undefined"
  // out of the class.
  const state = warnsOfGuests(chat) ? warning : chat.get('isMuted') && 'svg-icon--muted';
  return template({ modifier, icon, iconClass: `${hook} js-${hook} ${state || ''}` });
}
