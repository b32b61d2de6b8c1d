/*
 * Answers requests that start from a room's link: describing it, letting a guest sign in through
 * it, and showing or joining its room as a signed-in user. Links are looked up in the directory by
 * their whole url. A one-time code is stored under url and address by the generate route and
 * redeemed under the same key at guest sign-in, so for links that ask for one the generate call
 * must come first.
 */
import { randomBytes, randomInt } from 'node:crypto';
import { CODE } from '../codes';
import { found, ok, Refusal } from '../http/answers';
import { open, signedIn } from '../http/routing';
import { organization } from '../organization/Directory';
import type { Link } from '../organization/records';
import type { ServerState } from '../ServerState';
import { roomRecord } from './rooms';

const CODE_ATTEMPTS = 5;

export const linkRoutes = [
  open('GET /api/v2/link/:linkId', ({ state, params }) => {
    // Uses findLink, not findValidLink, so that an expired link is still described, with
    // hasExpired set, instead of being refused.
    const { url, hasExpired, byApproveAccess, useOneTimePassword } = findLink(state, params.linkId);
    const organizationId = String(organization._id);
    return ok({ hasExpired, link: { url, organizationId, byApproveAccess, useOneTimePassword } });
  }),

  open('POST /api/v2/otp/generate', ({ state, body }) => {
    const link = findValidLink(state, body.linkUrl);
    const to = guestAddress(state, body.target);
    if (!to) throw new Refusal(400, CODE.invalidInput, 'An e-mail address is required');
    // The upper bound is exclusive, so codes run from 100000 to 999999 and have six digits without
    // padding.
    const code = String(randomInt(100_000, 1_000_000));
    state.oneTimeCodes.set(`${link.url} ${to}`, { code, attemptsLeft: CODE_ATTEMPTS });
    state.sendMail({ to, code });
    return ok();
  }),

  open('POST /api/v2/signin/link/:linkId', ({ state, params, body }) => {
    const link = findValidLink(state, params.linkId);
    const email = guestAddress(state, body.email);
    // An empty address passes here, unlike in the generate route. With a one-time password it
    // still fails, since no code is ever stored for an empty address.
    if (typeof body.name !== 'string' || !body.name) throw new Refusal(400, CODE.invalidInput, 'A name is required');
    // Stands before the guest is made, so that a wrong code leaves no guest behind.
    if (link.useOneTimePassword) redeemCode(state, `${link.url} ${email}`, body.password);

    const guest = {
      id: randomBytes(12).toString('hex'),
      name: body.name,
      email,
      roomId: link.roomId,
      created: Date.now(),
    };
    state.file.state.guests.push(guest);
    return ok(state.signIn(state.directory.addGuest(guest)));
  }),

  signedIn('GET /api/v2/room/info/:linkId', ({ state, params, me }) => {
    const room = found(state.directory.room(findValidLink(state, params.linkId).roomId), 'Room');
    // Null means not in the room. A plain member has status 0, which "||" would turn into null as
    // well.
    const userStatusInRoom = room.users.find(({ id }) => id === me._id)?.status ?? null;
    return ok({ ...roomRecord(state, room, me), userStatusInRoom });
  }),

  signedIn('POST /api/v2/room/join/:linkId', ({ state, params, me }) => {
    const link = findValidLink(state, params.linkId);
    if (link.byApproveAccess) throw new Refusal(403, CODE.forbidden, 'This link admits by approval only');
    const room = found(state.directory.room(link.roomId), 'Room');
    // Joining twice adds no second entry and leaves an existing member's role as it was.
    if (!room.users.some(({ id }) => id === me._id)) room.users.push({ id: me._id, status: 0 });
    return ok({ roomID: roomRecord(state, room, me).roomID });
  }),
];

function findLink(state: ServerState, linkId: unknown): Link {
  const link = state.directory.links.find(({ url }) => url === linkId);
  if (!link) throw new Refusal(404, CODE.linkNotFound, 'Link not found');
  return link;
}

function findValidLink(state: ServerState, linkId: unknown): Link {
  const link = findLink(state, linkId);
  if (link.hasExpired) throw new Refusal(400, CODE.linkExpired, 'The link has expired');
  return link;
}

/** The organisation's own people have addresses of the form login@organisation.example. */
function guestAddress(state: ServerState, given: unknown): string {
  // Lower case on both routes keeps the key the same however the guest types the address. Anything
  // but a string becomes an empty address.
  const email = typeof given === 'string' ? given.toLowerCase() : '';
  const [login, domain] = email.split('@');
  if (domain === `${organization.organizationId}.example` && state.directory.innerUser(login)) {
    throw new Refusal(400, CODE.addressOfInnerUser, 'The address belongs to an inner user');
  }
  return email;
}

/**
 * An attempt is spent before the code is compared. After five wrong ones the counter stands at 0,
 * and the sixth try gets 429 even with the right code. A right code is deleted, so it works once.
 */
function redeemCode(state: ServerState, key: string, given: unknown): void {
  const sent = state.oneTimeCodes.get(key);
  if (sent?.attemptsLeft === 0) throw new Refusal(429, CODE.tooManyAttempts, 'Too many attempts');
  if (sent) sent.attemptsLeft -= 1;
  if (!sent || sent.code !== given) throw new Refusal(400, CODE.wrongOneTimeCode, 'Wrong one-time code');
  state.oneTimeCodes.delete(key);
}
