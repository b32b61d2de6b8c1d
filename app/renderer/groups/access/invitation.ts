import Backbone from 'backbone';
import { loginUserManager } from '../../connection/session';
import { getInvitationByLinkText } from '../../core/helpers';
import type { RoomAttributes, RoomLink } from '../../records/rooms';

export type Invitation = Pick<RoomAttributes, '_id' | 'id' | 'name' | 'readOnly' | 'link' | 'extensionNumber'>;

export function joinAddress(link: RoomLink | null | undefined): string | undefined {
  return link?.url ? `${loginUserManager.getServer()}/#join/${link.url}` : undefined;
}

/** The number that a room has. While one is only asked for or given up, the field holds the switch's 1 or 0. */
export function assignedNumber({ extensionNumber }: Invitation): string | number | undefined {
  return extensionNumber && extensionNumber !== 1 ? extensionNumber : undefined;
}

/** Names no way in that is still to be created. */
export function invitationText(room: Invitation): string {
  const { name, readOnly, link } = room;
  const known = { name, readOnly, link: link?.url ? link : null, extensionNumber: assignedNumber(room) };
  return getInvitationByLinkText(new Backbone.Model(known));
}
