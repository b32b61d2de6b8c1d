/*
 * Fills in department, manager, attributes and last-seen time for the sample people. It reads the
 * users by id from state, so they have to be seeded before it runs.
 */
import { found, idOf, type ServerState } from '../core';

/** Reports to nobody, so she is her own manager. */
const DIRECTOR = 'grace';
const WITH_SECOND_PHONE = 'anna';
const MINUTE_MS = 60_000;

/** The first leads the department. */
const DEPARTMENTS = {
  Management: [DIRECTOR],
  Product: ['anna', 'clara', 'farid', 'tessa', 'timur'],
  Engineering: ['priya', 'benjamin', 'kirill', 'igor', 'meiling', 'roman', 'dmitry'],
  'Sales and support': ['samuel', 'liam', 'jonas', 'yulia'],
  Администрация: ['vera', 'elena', 'maria', 'natalia', 'oleg', 'polina', 'hannah'],
};

export function addSampleDetails(state: ServerState): void {
  const userOf = (login: string) => found(state.users.get(idOf(login)), 'User');
  for (const [department, logins] of Object.entries(DEPARTMENTS)) {
    for (const [index, login] of logins.entries()) {
      // The head of each department reports to the director, the rest to their head: anna to
      // grace, clara to anna.
      const { _id, name } = userOf(index === 0 ? DIRECTOR : (logins[0] as string));
      state.users.save({
        ...userOf(login),
        departmentId: idOf(department),
        manager: { _id, name },
        attributes: [
          { name: 'Team', code: 'team', value: department },
          { name: 'Office', code: 'office', value: `Larkfield House, room ${201 + index}` },
        ],
        ...(login === WITH_SECOND_PHONE && { sip: [...userOf(login).sip, { shortPhone: '+44 20 7946 0123' }] }),
        lastSeen: state.now() - (2 + 4 * index ** 3) * MINUTE_MS,
      });
    }
  }
}
