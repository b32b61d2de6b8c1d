/*
 * Builds repeatable sample people and the small components that lay them out. A person's number
 * picks the name, the picture's colour, the extension and whether a note follows. PersonRow wraps
 * PersonContent, and ManyPeople hands such rows to the virtual list.
 */
import type { CSSProperties, ReactNode } from 'react';
import { List, VirtualRows } from '../lists';

/** Sample data and scaffolding for the kit's gallery pages, tests and benchmark. */

export const LONG_TEXT =
  'Quarterly planning of the regional sales and customer support teams, with guests from the design office';

const NAMES = ['Anna Larsen', 'Ben Okafor', 'Clara Weiss', 'Dmitri Sokolov', 'Elena Ruiz', 'Farid Haddad'];

/**
 * Six names go round, so person 6 is Anna Larsen again; every third person from 1 on (1, 4, 7) has
 * a note, which makes the row heights uneven.
 */
export const samplePeople = (count: number) =>
  Array.from({ length: count }, (_, id) => ({ id, name: NAMES[id % NAMES.length] ?? '', hasNote: id % 3 === 1 }));

export function samplePicture(seed: number): string {
  // Steps of 5 through 18 theme colours keep neighbours apart: seeds 0, 1, 2, 3 and 4 take colours
  // 1, 6, 11, 16 and 3.
  const color = getComputedStyle(document.documentElement).getPropertyValue(
    `--contact-avatar-icon-${((seed * 5) % 18) + 1}`,
  );
  const shapes = `<rect width="4" height="4" fill="${color}"/><path d="m0 4 1.5-2 1 1.2.6-.6L4 4z" opacity=".3"/>`;
  // Encoded because a colour such as #abc would otherwise end the address at its #.
  return `data:image/svg+xml,${encodeURIComponent(`<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 4 4">${shapes}</svg>`)}`;
}

export function Row({ children, ...style }: CSSProperties & { children?: ReactNode }) {
  return (
    <div style={{ display: 'flex', flexFlow: 'row wrap', alignItems: 'center', gap: 'var(--space-12)', ...style }}>
      {children}
    </div>
  );
}

export function Box({ children, ...style }: CSSProperties & { children?: ReactNode }) {
  const look: CSSProperties = {
    position: 'relative',
    display: 'flex',
    flexDirection: 'column',
    overflow: 'hidden',
    outline: '1px solid var(--main-border)',
  };
  // The caller's style comes last, so a given width or height replaces the default.
  return <div style={{ ...look, width: 236, height: 180, ...style }}>{children}</div>;
}

type Person = ReturnType<typeof samplePeople>[number];

export const PersonContent = ({ id, name }: Person) => (
  <List.Content img={samplePicture(id)} title={name} description={`Extension ${100 + id}`} />
);

export const PersonRow = (person: Person) => (
  <div style={{ padding: 'var(--space-8) var(--space-12)' }}>
    <PersonContent {...person} />
    {person.hasNote && <p style={{ paddingLeft: 56, color: 'var(--color-service)' }}>{LONG_TEXT}</p>}
  </div>
);

export const ManyPeople = ({ people }: { people: Person[] }) => (
  <VirtualRows
    aria-label="People"
    items={people}
    getKey={(person) => person.id}
    renderItem={(person) => <PersonRow {...person} />}
  />
);
