/** What takes no place of its own is drawn with the letter before it. Thousands in a row stop the engine, more end it. */
const CLINGING = '[\\p{M}\\p{Default_Ignorable_Code_Point}\\p{Emoji_Modifier}]';
/** No letter, flag or family needs more. */
const MOST_IN_A_ROW = 8;

const OVERLOADED = new RegExp(`${CLINGING}{${MOST_IN_A_ROW + 1}}`, 'u');
const EVERY_LOAD = new RegExp(`(${CLINGING}{${MOST_IN_A_ROW}})(${CLINGING}+)`, 'gu');

/** Tells whether the last character is whole. */
const LOOK_AHEAD = 50;

/**
 * A text of somebody else as it can be drawn. Blanks take the place of what is too much, so that formats and links keep
 * their positions.
 */
export function harmlessText(text: string, maxLength = Number.POSITIVE_INFINITY): string {
  const start = text.slice(0, maxLength + LOOK_AHEAD);
  const harmless = OVERLOADED.test(start)
    ? start.replace(EVERY_LOAD, (_load, kept: string, rest: string) => kept + ' '.repeat(rest.length))
    : start;
  return cutText(harmless, maxLength);
}

/** Never through the middle of a letter or an emoji. */
export function cutText(text: string, maxLength: number): string {
  if (text.length <= maxLength) return text;
  const characters = new Intl.Segmenter().segment(text.slice(0, maxLength + LOOK_AHEAD));
  return text.slice(0, characters.containing(maxLength)?.index);
}
