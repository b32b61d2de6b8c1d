/*
 * Serves users' records, the contact list and pictures, and lets signed-in users change their own
 * mood, presence and do-not-disturb mark. Changes go through state.updateUser, except lastSeen,
 * which is set on the record directly. Answers about oneself are built by ownRecord.
 */
import { z } from 'zod';
import { CODE } from '../codes';
import { found, ok, Refusal } from '../http/answers';
import { open, pageOf, signedIn } from '../http/routing';
import { organization } from '../organization/Directory';
import { drawPicture } from '../organization/pictures';
import { INNER_USER } from '../organization/records';
import { ownRecord } from '../ServerState';

const USERS_PER_PAGE = 20;

/**
 * Any field may be left out, and a mood without text gets an empty one. Unknown keys are dropped
 * in parsing, so a client can change nothing but these three through the profile route.
 */
const ProfileSchema = z
  .object({
    description: z.string(),
    mood: z.object({ type: z.int().min(0).max(6), text: z.string().default('') }),
    showCallStatus: z.literal([0, 1]),
  })
  .partial();

export const userRoutes = [
  signedIn('GET /api/v2/user/info', ({ me }) => ok({ ...ownRecord(me), organization })),

  signedIn('GET /api/v2/user/detail/:id', ({ state, params }) => ok(found(state.directory.user(params.id), 'User'))),

  signedIn('GET /api/v2/user/list/:page', ({ state, params, query, me }) => {
    if (me.type !== INNER_USER) throw new Refusal(403, CODE.forbidden, 'Guests have no contacts');
    const excluded = [me._id, ...(query.get('excludeIds')?.split(',') ?? [])];
    // The filter makes a new array, so sorting it leaves the directory's own order alone.
    const users = state.directory.users
      .filter(({ _id, type }) => type === INNER_USER && !excluded.includes(_id))
      .sort((first, second) => first.name.localeCompare(second.name, 'en'));
    return ok({ list: pageOf(users, params.page, USERS_PER_PAGE), total: users.length });
  }),

  signedIn('POST /api/v2/user/status', ({ me }) => {
    me.lastSeen = Date.now();
    return ok();
  }),

  signedIn('POST /api/v2/user/dnd', ({ state, body, me }) => {
    // Only the number 1 switches it on; true, "1" or nothing switch it off. The event and the
    // answer come after the update because they read the new value.
    state.updateUser(me, { doNotDisturb: body.state === 1 });
    state.sendTo(me._id, 'set_donotdisturb_self', { state: me.doNotDisturb });
    return ok(ownRecord(me));
  }),

  signedIn('POST /api/v2/user/profile', ({ state, body, me }) => {
    const fields = ProfileSchema.safeParse(body);
    if (!fields.success) throw new Refusal(400, CODE.invalidInput, 'Invalid profile');
    state.updateUser(me, fields.data);
    return ok({ user: ownRecord(me) });
  }),

  open('GET /api/v2/avatar/:kind/:name', ({ params }) => ({
    status: 200,
    contentType: 'image/svg+xml',
    body: drawPicture(params.name ?? '', params.kind === 'user' ? 'user' : 'room'),
  })),
];
