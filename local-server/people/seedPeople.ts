/*
 * Adds the sample people to state.users in row order, deriving what the rows lack from the index:
 * dmitry, at index 3, gets 18 January 2024, extension 104 and colour 0x9b7be8.
 */
import { avatarNamed, idOf, type ServerState } from '../core';
import { PERSON_COLORS, pick } from './pictures';
import { sampleDepartments, samplePeople } from './samplePeople';

export const DAY_MS = 86_400_000;
export const FOUNDED = Date.UTC(2024, 0, 15);

/**
 * The first list with the login wins; a login in none gives an empty text.
 */
const departmentOf = (login: string) =>
  Object.entries(sampleDepartments).find(([, logins]) => logins.includes(login))?.[0] ?? '';

export function seedPeople(state: ServerState): void {
  for (const [index, [login, name, position, , type = 0, text = '']] of samplePeople.entries()) {
    state.users.add({
      _id: idOf(login),
      name,
      userid: login,
      created: FOUNDED + index * DAY_MS,
      avatar: avatarNamed(login),
      color: `0x${pick(PERSON_COLORS, index)}`,
      mood: { type, text },
      position,
      companyName: departmentOf(login),
      extensionNumber: String(101 + index),
      sip: [{ shortPhone: String(101 + index) }],
    });
  }
}
