/*
 * Lets people reach a room knowing no more than the code of its link: they look the link up, have
 * a one-time code mailed, sign in as a guest or join with the account they have. Every route but
 * the lookup goes through roomBehindValid and so refuses an expired link. Where the link asks for
 * a one-time code, it must be generated before signing in, because the sign-in redeems it from a
 * map kept in memory for each server. Entry ends in admit, or in submitRequest when the link works
 * by approval.
 */
import { randomInt } from 'node:crypto';
import { z } from 'zod';
import { roomChat } from '../chats/Chat';
import {
  CODE,
  forbidden,
  Id,
  ok,
  open,
  organization,
  PlainName,
  perServer,
  Refusal,
  randomId,
  type ServerState,
  signedIn,
  USER_TYPE,
} from '../core';
import { signIn } from '../people/sessions';
import { admit, requestOf, submitRequest } from './joinRequests';
import { hasExpired, roomBehind, roomBehindValid } from './links';
import { roleOf, roomRecord } from './Room';

const CODE_ATTEMPTS = 5;

/**
 * Lower case makes the address given at sign-in match the one the code was mailed to.
 */
const Email = z.string().max(320).toLowerCase();
const GuestSchema = z.object({
  name: PlainName.min(1).max(200),
  email: Email.nullish(),
  password: z.string().nullish(),
});

/**
 * The key is the link's code, a space and the address, so a code mailed for one link does not open
 * another. Generating again replaces the entry and restores all five attempts.
 */
const oneTimeCodesOf = perServer(() => new Map<string, { code: string; attemptsLeft: number }>());

export const linkRoutes = [
  open('GET /api/v2/link/:linkId', ({ state, params }) => {
    // An expired link is still answered here, with hasExpired set, instead of being refused.
    const { link } = roomBehind(state, params.linkId);
    return ok({ hasExpired: hasExpired(state, link), link: { ...link, organizationId: String(organization._id) } });
  }),

  open('POST /api/v2/otp/generate', { body: z.object({ target: Email.min(1), linkUrl: Id }) }, ({ state, body }) => {
    const { link } = roomBehindValid(state, body.linkUrl);
    const to = guestAddress(state, body.target);
    // The upper bound is exclusive, so this gives 100000 to 999999, always six digits.
    const code = String(randomInt(100_000, 1_000_000));
    oneTimeCodesOf(state).set(`${link.url} ${to}`, { code, attemptsLeft: CODE_ATTEMPTS });
    state.sendMail({ to, code });
    return ok();
  }),

  open('POST /api/v2/signin/link/:linkId', { body: GuestSchema }, ({ state, params, body }) => {
    state.noteSecret(body.password ?? undefined);
    const room = roomBehindValid(state, params.linkId);
    const userid = guestAddress(state, body.email ?? '');
    // The one-time code arrives in the password field. Redeeming it before the guest is added
    // means that a wrong code leaves no user behind.
    if (room.link.useOneTimePassword) redeemCode(state, `${room.link.url} ${userid}`, body.password);

    const guest = state.users.add({
      _id: randomId(),
      type: USER_TYPE.guest,
      name: body.name,
      userid,
      created: state.now(),
    });
    if (room.link.byApproveAccess) submitRequest(state, room, guest);
    else admit(state, room, { added: [{ id: guest._id, status: 0 }] });
    return ok(signIn(state, guest));
  }),

  signedIn('GET /api/v2/room/info/:linkId', ({ state, params, me }) => {
    const room = roomBehindValid(state, params.linkId);
    const record = roomRecord(state, room, me._id);
    return ok({
      ...record,
      users: record.users.map((member) => ({ ...member, avatar: state.users.get(member.id)?.avatar })),
      userStatusInRoom: roleOf(state, room._id, me._id) ?? null,
      joinRequest: requestOf(state, room._id, me._id) && { status: 'pending' },
    });
  }),

  signedIn('POST /api/v2/room/join/:linkId', ({ state, params, me }) => {
    const room = roomBehindValid(state, params.linkId);
    // A member passes straight through to the room's ID, so joining twice changes nothing.
    if (roleOf(state, room._id, me._id) === undefined) {
      if (room.link.byApproveAccess) throw forbidden('This link admits by approval only');
      // Else a guest of one room would get past the one-time code of another.
      if (me.type !== USER_TYPE.inner) throw forbidden('Guests sign in with the link');
      admit(state, room, { added: [{ id: me._id, status: 0 }] });
    }
    return ok({ roomID: roomChat(room._id).roomID });
  }),
];

/** The organisation's own people have addresses of the form login@organisation.example. */
function guestAddress(state: ServerState, email: string): string {
  // Text without an "@" has no domain and passes, as does an unknown login at the organisation's
  // domain.
  const [login = '', domain] = email.split('@');
  if (domain === `${organization.organizationId}.example` && state.users.byLogin(login)) {
    throw new Refusal(400, CODE.addressOfInnerUser, 'The address belongs to an inner user');
  }
  return email;
}

/**
 * The fifth wrong guess leaves 0 attempts, so the sixth is answered with 429 even if it is right.
 * A missing entry looks the same as a wrong code, and a successful one is deleted, so it works
 * once.
 */
function redeemCode(state: ServerState, key: string, given: unknown): void {
  const sent = oneTimeCodesOf(state).get(key);
  if (sent?.attemptsLeft === 0) throw new Refusal(429, CODE.tooManyAttempts, 'Too many attempts');
  if (sent) sent.attemptsLeft -= 1;
  if (!sent || sent.code !== given) throw new Refusal(400, CODE.wrongOneTimeCode, 'Wrong one-time code');
  oneTimeCodesOf(state).delete(key);
}
