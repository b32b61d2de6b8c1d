/** The page's records whose keys don't begin with "ls_". A store that persists under a plain name belongs here. */
const OWN_RECORDS = new Set(['_enc', 'session', 'sidebar', 'localTimeAndDateFormat']);

/** An invitation link's id comes from outside and names a stored record: it must not name one of the page's own. */
export function canKeyLinkRecord(linkId: unknown): linkId is string {
  return typeof linkId === 'string' && linkId !== '' && !linkId.startsWith('ls_') && !OWN_RECORDS.has(linkId);
}
