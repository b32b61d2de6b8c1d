/*
 * Feeds small vCard texts to `parseVcard` and checks the contact that comes out. The cases cover
 * the spellings of versions 3.0 and 2.1, names whose bytes do not decode, and texts that must give
 * an empty contact.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { parseVcard } from './parseVcard';

/**
 * Wraps the given lines in BEGIN and END, so a test names only the properties it is about.
 */
const card = (...lines: string[]) => parseVcard(['BEGIN:VCARD', ...lines, 'END:VCARD'].join('\r\n'));

afterEach(() => void vi.restoreAllMocks());

test('reads a card of version 3.0 with groups, escapes and folded lines', () => {
  expect(
    card(
      'VERSION:3.0',
      'N:Stone\\;Hill;ben;;;',
      'FN:ben Stone\\, Jr, ',
      ' MD',
      'item1.TEL;type=CELL;TYPE=voice;TYPE=work:+7 900',
      'TEL;TYPE=HOME:',
      'EMAIL;TYPE=WORK:b@a.ru',
    ),
  ).toEqual({
    fullName: 'ben Stone, Jr, MD',
    name: ['Stone;Hill', 'ben'],
    initials: 'bSJM',
    phones: [{ number: '+7 900', metaTypes: ['cell', 'work'] }],
    mails: [{ email: 'b@a.ru', metaTypes: ['work'] }],
    color: expect.stringMatching(/^#[\da-f]{6}$/),
  });
});

// In 2.1 the kinds come back in the reader's own order, so CELL before WORK still gives work,
// cell.
test('reads a card of version 2.1 with bare kinds and quoted-printable names across lines', () => {
  expect(
    card(
      'VERSION:2.1',
      'N;ENCODING=QUOTED-PRINTABLE:=D0=9B=D0=B8;=D0=AF=D0=BD',
      'FN;CHARSET=UTF-8;ENCODING=QUOTED-PRINTABLE:=D0=AF=D0=',
      '=BD=20=D0=9B=D0=B8 100%',
      'TEL;CELL;WORK:1',
      'EMAIL;WORK;HOME;CELL:y@a.ru',
    ),
  ).toMatchObject({
    fullName: 'Ян Ли 100%',
    name: ['Ли', 'Ян'],
    phones: [{ number: '1', metaTypes: ['work', 'cell'] }],
    mails: [{ email: 'y@a.ru', metaTypes: ['home', 'work'] }],
  });
});

test('a name that cannot be decoded falls back to its parts', () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const broken = 'FN;ENCODING=QUOTED-PRINTABLE:=D0';
  // The lone byte FF is not UTF-8, so that part is dropped while the other three stay.
  expect(card('N;ENCODING=QUOTED-PRINTABLE:Stone;Ben;Lee;=FF', broken)).toMatchObject({
    fullName: 'Ben Lee Stone',
    name: ['Stone', 'Ben', 'Lee'],
  });
  expect(card(broken).fullName).toBe('Invalid vcard');
});

// Without a known version even well-formed phones and mails are left out.
test.each(['TEL:1\nEMAIL:a@a.ru', 'VERSION:5.0\nTEL:1', 'no card at all', ''])('%j gives an empty contact', (text) => {
  expect(parseVcard(text)).toMatchObject({ fullName: '', name: [], initials: '', phones: [], mails: [] });
});
