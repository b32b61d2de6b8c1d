/*
 * Turns an outside phone number into a user whom a room can hold as a member, with an id derived
 * from the number so that it is found again.
 */
import { z } from 'zod';
import { idOf, PlainName, type ServerState, USER_TYPE, type User } from '../core';

export const PhoneSchema = z.object({
  name: PlainName.max(200).optional(),
  phone: z.string().regex(/^[\d*# ()+-]{1,40}$/),
});

/**
 * The number is used as written: 15550100 and 1555-0100 are different texts.
 */
export function phoneUserId(phone: string): string {
  return idOf(`phone ${phone}`);
}

/** The member that stands for an outside number. */
export function phoneUser(state: ServerState, { name, phone }: z.infer<typeof PhoneSchema>): User {
  const _id = phoneUserId(phone);
  const fields = { _id, name: name || phone, userid: phone, sip: [{ shortPhone: phone }], created: state.now() };
  // A known number keeps its first name, whatever name comes now.
  return state.users.get(_id) ?? state.users.add({ ...fields, type: USER_TYPE.externalPhone });
}
