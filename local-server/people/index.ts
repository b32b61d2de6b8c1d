import { z } from 'zod';
import { type Area, found, onEvent, type User } from '../core';
import { avatarRoutes, avatarTables } from './avatars';
import { passwordTable } from './passwords';
import { addSampleDetails } from './sampleDetails';
import { seedPeople } from './seedPeople';
import { signInRoutes } from './signInRoutes';
import { setDoNotDisturb, updateUser } from './updateUser';
import { userRoutes } from './userRoutes';

export const people = {
  tables: avatarTables + passwordTable,
  seed: seedPeople,
  samples: addSampleDetails,
  routes: [...signInRoutes, ...userRoutes, ...avatarRoutes],
  events: [
    onEvent('set_donotdisturb', z.object({ state: z.boolean() }), ({ state, me, payload }) =>
      setDoNotDisturb(state, me, payload.state),
    ),
  ],
  onPresence(state, userId, isOnline) {
    const { lastSeen } = state.users.save({ ...found(state.users.get(userId), 'User'), lastSeen: state.now() });
    const others = state.lines.onlineUserIds().filter((id) => id !== userId);
    state.sendTo(others, 'onlinestatus', { userId, status: Number(isOnline), lastSeen });
  },
  knobs: (state) => ({
    /** For tokens issued from now on. */
    setTokenLifetime(seconds: number): void {
      state.tokenLifetimeSeconds = seconds;
    },
    /** Every access token dies; refresh tokens and logged-in sockets live on. */
    expireTokens: (): void => state.tokens.expireAll(),
    /** The user's access and refresh tokens die, without a word to the client. */
    revokeTokens: (userId: string): void => state.tokens.revokeAllOf(userId),
    /** Changes a user record, the name for instance, and tells everybody. */
    updateUser(userId: string, fields: Partial<User>): void {
      updateUser(state, found(state.users.get(userId), 'User'), fields);
    },
  }),
} satisfies Area;
