import { createHmac } from 'node:crypto';
import { mutedChatsOf } from '../chats/entries';
import { organization, type ServerState, type User } from '../core';
import { samplePeople } from './samplePeople';

export type SignInAnswer = ReturnType<typeof signIn>;

export function signIn(state: ServerState, user: User) {
  const { accessToken, ...rest } = state.tokens.issue(user._id);
  // Everybody has the chat of saved messages, or the room of the invitation.
  return { user: ownRecord(state, user), newToken: accessToken, ...rest, organization, hasChats: true };
}

export function ownRecord(state: ServerState, user: User) {
  return { ...user, muted: mutedChatsOf(state, user._id) };
}

/** The sample people: those whom a person can sign in as. */
export function accountHolders(state: ServerState): User[] {
  return samplePeople.flatMap(([login]) => state.users.byLogin(login) ?? []);
}

export function signInKeyOf(state: ServerState, user: User): string {
  return createHmac('sha256', state.password).update(user._id).digest('hex').slice(0, 32);
}
