/*
 * Turns the text of a vCard into one contact record. `readVcardProperties` splits the text into
 * properties, and `parseVcard` takes the first version, name and full name from them, and up to a
 * limit of mails and phones. The version decides whether mails and phones are read and how their
 * kinds are spelled. The name parts are read before the full name, because they replace one that
 * cannot be decoded.
 */
import { plainName } from '../../../shared/plainName';
import { log } from '../logging';
import { readVcardProperties, type VcardProperty } from './readVcardProperties';

type ContactKind = 'work' | 'home' | 'cell';

export interface ContactCard {
  fullName: string;
  /** The parts that are there, in the order family, given, additional, prefix, suffix. */
  name: string[];
  mails: { email: string; metaTypes: ContactKind[] }[];
  phones: { number: string; metaTypes: ContactKind[] }[];
  /**
   * The first character of each word of `fullName`, in its own case: "ben Stone, Jr, MD" gives
   * "bSJM".
   */
  initials: string;
  color: string;
}

// Part of the contact record, the same in every theme.
const CARD_COLORS = [
  '#83d5fa',
  '#ffa887',
  '#afe474',
  '#b594ea',
  '#62b5f6',
  '#81c784',
  '#68d5e5',
  '#ffd181',
  '#ee756e',
  '#7884cb',
  '#548be3',
  '#a285b8',
  '#f281a7',
  '#7a8bee',
  '#a7a9b4',
  '#fe9596',
] as const;

const KNOWN_VERSIONS = ['2.1', '3.0', '4.0'];
const ALL_KINDS: readonly ContactKind[] = ['work', 'home', 'cell'];
/**
 * Has no cell, so a 2.1 mail marked WORK, HOME and CELL gets home and work.
 */
const BARE_MAIL_KINDS: readonly ContactKind[] = ['home', 'work'];
const INVALID_CARD = 'Invalid vcard';
/** Of mails, and of phones. Each gets a row, and no person has as many. */
const MAX_ENTRIES = 100;

/** Throws when the bytes are not UTF-8. */
function decode(property: VcardProperty, text: string): string {
  if (!property.isQuotedPrintable) return text;
  // A run of bytes is decoded as a whole, because one letter may take several: "=D0=9B" becomes
  // "%D0%9B" and then "Л". A plain "%" outside such a run is never handed to the decoder, which
  // would throw on "100%".
  return text.replace(/(?:=[\da-f]{2})+/gi, (bytes) => decodeURIComponent(bytes.replaceAll('=', '%')));
}

function readName(property: VcardProperty | undefined): string[] {
  if (!property || property.parts.length < 2) return [];
  return property.parts.filter(Boolean).flatMap((part) => {
    // Caught for each part, so one broken part does not cost the others.
    try {
      return decode(property, part);
    } catch (error) {
      log.error(error);
      return [];
    }
  });
}

function readFullName(property: VcardProperty | undefined, name: string[]): string {
  if (!property) return '';
  try {
    // A semicolon has no meaning in a full name, so the split is undone.
    return decode(property, property.parts.join(';'));
  } catch {
    log.warn(INVALID_CARD);
    const [family, given = '', additional = ''] = name;
    return family === undefined ? INVALID_CARD : `${given} ${additional} ${family}`;
  }
}

function readKinds({ parameters }: VcardProperty, version: string, bareKinds: readonly ContactKind[]): ContactKind[] {
  // Version 2.1 writes kinds as bare parameter names, later ones as values of "type", where
  // unknown values such as "voice" drop out.
  if (version === '2.1') return bareKinds.filter((kind) => parameters.some(([name]) => name === kind));
  return parameters.flatMap(([name, value]) =>
    name === 'type' ? ALL_KINDS.filter((kind) => kind === value.toLowerCase()) : [],
  );
}

export function parseVcard(text: string): ContactCard {
  const properties = readVcardProperties(text);
  const first = (name: string) => properties.find((property) => property.name === name);
  const version = first('version')?.parts[0]?.trim() ?? '';
  // Blank values go before the limit is applied, so they take no places from real ones.
  const readEntries = (name: string, bareKinds: readonly ContactKind[]) =>
    properties
      .filter((property) => property.name === name && KNOWN_VERSIONS.includes(version))
      .map((property) => ({
        value: plainName(property.parts.join(';')),
        metaTypes: readKinds(property, version, bareKinds),
      }))
      .filter(({ value }) => value)
      .slice(0, MAX_ENTRIES);

  const name = readName(first('n')).map(plainName);
  const fullName = plainName(readFullName(first('fn'), name));
  return {
    fullName,
    name,
    mails: readEntries('email', BARE_MAIL_KINDS).map(({ value, metaTypes }) => ({ email: value, metaTypes })),
    phones: readEntries('tel', ALL_KINDS).map(({ value, metaTypes }) => ({ number: value, metaTypes })),
    initials: fullName
      .split(' ')
      .map(([initial]) => initial ?? '')
      .join(''),
    color: CARD_COLORS[Math.floor(Math.random() * CARD_COLORS.length)] ?? CARD_COLORS[0],
  };
}
