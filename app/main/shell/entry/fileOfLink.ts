import { plainName } from '../../../shared/plainName';

const FILE_MARKER = '##isfile##';
const UNNAMED = 'download';

export interface LinkedFile {
  url: string;
  name: string;
  extension: string | undefined;
}

/** One character in UTF-8, by its first byte. */
const ESCAPED_CHARACTER =
  /%[0-7][\da-f]|%[cd][\da-f]%[\da-f]{2}|%e[\da-f](?:%[\da-f]{2}){2}|%f[0-7](?:%[\da-f]{2}){3}/gi;

/** A name such as "100% a.pdf" holds a percent sign that is no escape. */
function decodeValidEscapes(text: string): string {
  return text.replace(ESCAPED_CHARACTER, (escaped) => {
    try {
      return decodeURIComponent(escaped);
    } catch {
      return escaped;
    }
  });
}

/** Whoever uploaded the file chose its name, so it must not be able to choose a folder. */
export function plainFileName(name: string): string {
  const last = plainName(name).replace(/^.*[/\\]/s, '');
  return /^[.\s]*$/.test(last) ? UNNAMED : last;
}

/** The messenger writes a file's link as its address, the marker and its name. Any other link gives nothing. */
export function fileOfLink(link: string): LinkedFile | undefined {
  const markerAt = link.indexOf(FILE_MARKER);
  if (markerAt < 0) return undefined;
  const url = link.slice(0, markerAt);
  return namedFile(url, decodeValidEscapes(link.slice(markerAt + FILE_MARKER.length) || url.replace(/[?#].*/, '')));
}

export function namedFile(url: string, givenName: string): LinkedFile {
  const name = plainFileName(givenName);
  return { url, name, extension: /\.([^.]+)$/.exec(name)?.[1] };
}
