/**
 * Picks, from the types on a contact card, the first one that has a label of its own.
 */
export const PHONE_DESCRIPTIONS = { WORK: 'work', HOME: 'home', CELL: 'cell' } as const;

export const MAIL_DESCRIPTIONS = { WORK: 'work', HOME: 'home' } as const;

export function firstKindOf<Kind extends string>(metaTypes: readonly string[], known: Record<string, Kind>) {
  // Compares with the values, so 'work' is found and 'WORK' is not; ['home', 'work'] gives 'home'.
  return metaTypes.find((kind): kind is Kind => Object.values<string>(known).includes(kind));
}
