/**
 * A forward that moves on to another chat takes its comment along, and never what had waited here for somebody else.
 * When that text has been changed since, nobody can tell the two apart, and everything stays.
 */
export function splitComment(markup: string, markupBefore?: string): { comment: string; markupBefore?: string } {
  if (!markupBefore) return { comment: markup };
  const comment = markup.startsWith(`${markupBefore}\n`) ? markup.slice(markupBefore.length + 1) : '';
  return { comment, markupBefore: comment ? markupBefore : markup };
}
