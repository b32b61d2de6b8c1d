import { z } from 'zod';
import { forbidden, found, IdList, limitsOf, ok, open, Switch, signedIn, USER_TYPE } from '../core';
import { drawPicture } from './pictures';
import { ownRecord } from './sessions';
import { setDoNotDisturb, updateUser } from './updateUser';

const USERS_PER_PAGE = 50;

const ProfileSchema = z
  .object({
    description: z.string().max(2000),
    mood: z
      .object({ type: z.int().min(0).max(6), text: z.string().max(2000).default('') })
      .nullable()
      .transform((mood) => mood ?? { type: 0, text: '' }),
    showCallStatus: Switch,
  })
  .partial();

export const userRoutes = [
  signedIn('GET /api/v2/user/info', ({ state, me }) => ok(ownRecord(state, me))),

  signedIn('GET /api/v2/user/detail/:userId', ({ state, params }) => ok(found(state.users.get(params.userId), 'User'))),

  signedIn(
    'GET /api/v2/user/list/:page',
    { query: z.object({ excludeIds: IdList }) },
    ({ state, params, query, me }) => {
      if (me.type !== USER_TYPE.inner) throw forbidden('Guests have no contacts');
      const where = 'WHERE type = 1 AND id NOT IN (SELECT value FROM json_each(?))';
      const excluded = JSON.stringify([me._id, ...query.excludeIds]);
      return ok({
        list: state.users.select(
          `${where} ORDER BY sortName LIMIT ? OFFSET ?`,
          excluded,
          ...limitsOf(params.page, USERS_PER_PAGE),
        ),
        total: state.store.value(`SELECT count(*) FROM users ${where}`, excluded),
      });
    },
  ),

  signedIn('POST /api/v2/user/status', { body: z.object({ status: Switch }) }, ({ state, me }) => {
    state.users.save({ ...me, lastSeen: state.now() });
    return ok();
  }),

  signedIn('POST /api/v2/user/dnd', { body: z.object({ state: Switch }) }, ({ state, body, me }) =>
    ok(ownRecord(state, setDoNotDisturb(state, me, body.state === 1))),
  ),

  signedIn('POST /api/v2/user/profile', { body: ProfileSchema }, ({ state, body, me }) =>
    ok({ user: ownRecord(state, updateUser(state, me, body)) }),
  ),

  open('GET /api/v2/avatar/:kind/:name', ({ params }) => ({
    status: 200,
    contentType: 'image/svg+xml',
    body: drawPicture(params.name, params.kind === 'user' ? 'user' : 'room'),
  })),
];
