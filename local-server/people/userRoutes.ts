/*
 * Lets signed-in users read records and change their own. Profile, avatar and do-not-disturb
 * changes pass through updateUser, which tells everybody. Answers about the caller go through
 * ownRecord, which adds the muted chats; other people's records come without them.
 */
import { z } from 'zod';
import { DrawableText, found, ok, Switch, signedIn } from '../core';
import { readPicture, storeAvatar } from './avatars';
import { changePassword } from './passwords';
import { ownRecord } from './sessions';
import { setDoNotDisturb, updateUser } from './updateUser';

/**
 * Fields left out stay absent after partial(), so updateUser keeps their old values. A mood of
 * null is different: it resets the mood to type 0 with no text.
 */
const ProfileSchema = z
  .object({
    description: DrawableText.max(2000),
    mood: z
      .object({ type: z.int().min(0).max(6), text: DrawableText.max(2000).default('') })
      .nullable()
      .transform((mood) => mood ?? { type: 0, text: '' }),
    showCallStatus: Switch,
  })
  .partial();

export const userRoutes = [
  signedIn('GET /api/v2/user/info', ({ state, me }) => ok(ownRecord(state, me))),

  signedIn('GET /api/v2/user/detail/:userId', ({ state, params: { userId }, me }) =>
    ok(userId === me._id ? ownRecord(state, me) : found(state.users.get(userId), 'User')),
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

  signedIn(
    'POST /api/v2/user/avatar',
    { body: z.object({ file: z.union([z.file(), z.string()]) }) },
    async ({ state, body, me }) => {
      const picture = await readPicture(body.file);
      // Read again: the profile may have changed while the picture was read.
      const user = found(state.users.get(me._id), 'User');
      // storeAvatar is an argument, so it runs before updateUser sends anything, and the announced
      // name already has its row. A text or an empty file leads to the default avatar.
      const changed = state.store.change(() => updateUser(state, user, { avatar: storeAvatar(state, picture) }));
      return ok({ user: ownRecord(state, changed) });
    },
  ),

  signedIn(
    'POST /api/v2/user/updatepassword',
    { body: z.object({ currentPassword: z.string(), newPassword: z.string() }) },
    ({ state, body: { currentPassword, newPassword }, me }) => {
      // Both are noted before changePassword, which throws on a refusal.
      state.noteSecret(currentPassword);
      state.noteSecret(newPassword);
      changePassword(state, me, currentPassword, newPassword);
      return ok();
    },
  ),
];
