/*
 * Reads roles for the member menu: roleOf gives a record's role bits, and standingOf compares
 * viewer and member afresh on every call.
 */
import type Backbone from 'backbone';
import { loginUserManager } from '../../connection/session';
import { checkStatusAdmin, checkStatusSpeaker } from '../../core/helpers';
import type { MemberMenuOptions } from './MemberMenuEntry';

/**
 * A status of 0 falls through to userStatus: 0 and 2 give 2, and a missing record gives 0.
 */
export const roleOf = (member?: Backbone.Model): number => member?.get('status') || member?.get('userStatus') || 0;

/** How the viewer stands to the member at this moment. */
export function standingOf({ model, checkCurrentUserAdmin, checkCurrentUserSpeaker }: MemberMenuOptions) {
  return {
    isOwn: String(model.get('_id')) === loginUserManager.getUserId(),
    isAdmin: checkCurrentUserAdmin(),
    isSpeaker: Boolean(checkCurrentUserSpeaker?.()),
    isMemberAdmin: checkStatusAdmin(roleOf(model)),
    isMemberSpeaker: checkStatusSpeaker(roleOf(model)),
  };
}
