/*
 * Lets people without a client call and join by the same steps as others, and then makes them
 * appear in the media. The appearance itself is applied after the commit.
 */
import type { z } from 'zod';
import { checked, found, type ServerState } from '../../core';
import { attendantOf } from '../attendance';
import { type Conference, ownConference } from '../Conference';
import { CallWishSchema, openConference, ring } from '../starting';
import { join } from '../takingPart';
import { type Appearance, appear } from './appearance';

/** Somebody without a client calls, and is in the call from then on. */
export function callAsActor(
  state: ServerState,
  userId: string,
  wish: z.input<typeof CallWishSchema>,
  appearance?: Appearance,
): Conference {
  const { conference } = openConference(state, found(state.users.get(userId), 'User'), checked(CallWishSchema, wish));
  ring(state, conference);
  // The place can be looked up only now, since the conference is known only once `openConference`
  // has returned.
  appear(state, conference, ownConference(state, conference.id, userId).place, appearance);
  attendantOf(state).wake();
  return conference;
}

/** Somebody without a client answers or joins. */
export function joinAsActor(state: ServerState, confId: string, userId: string, appearance?: Appearance): void {
  // Supplies both the conference and the place that `join` and `appear` work on.
  const own = ownConference(state, confId, userId);
  join(state, found(state.users.get(userId), 'User'), own);
  appear(state, own.conference, own.place, appearance);
}
