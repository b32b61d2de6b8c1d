export const MASK = '***';

const HEADER = 'authorization|cookie';
const FIELD = String.raw`(?:token|password|asc[_-]?key|link(?:Url|Id))[\w-]{0,40}`;
/** Quotes may stand behind any number of backslashes: frames and bodies are JSON inside JSON. */
const QUOTE = String.raw`\\{0,31}["']`;
const SECRET_NAME = new RegExp(
  String.raw`(?:(?<header>${HEADER})|${FIELD})(?:${QUOTE})?(?:(?<query>=(?!>)|%3D)| ?(?::|=>)\s{0,40})` +
    // A room's link record, and a change of it, hold the code under several names.
    String.raw`|\blink(?:${QUOTE})?: ?(?=\{)` +
    String.raw`|(?<=["'])AUTH${QUOTE},\s{0,40}`,
  'gi',
);
const SECRET_WITHOUT_NAME = /(join(?:\/|%2F)|(?:\/|%2F)link(?:\/|%2F)|room\/info\/|\bBearer )[^\s"'\\<>)]+/gi;
const ADDRESS_PASSWORD = /(:\/\/[^\s/:@"']{1,200}:)[^\s/@"']{1,200}@/g;

const OPENING_QUOTE = /\\{0,31}["'`]/y;
const REST_OF_LINE = /[^\n]*/y;
const NO_SECRET = /(?:null|undefined|true|false)\b/y;
const BARE_HEADER_VALUE = /(?:[^\r\n\\"]+|(?<==)"[^"\r\n]*")*/y;
const BARE_QUERY_VALUE = /[^\s&"\\]*/y;
const BARE_VALUE = /(?:Bearer )?[^\s,"'\\}\])]*/y;

function matchAt(pattern: RegExp, text: string, position: number): string | undefined {
  pattern.lastIndex = position;
  return pattern.exec(text)?.[0];
}

/**
 * Each level of JSON doubles the backslashes and adds one, which tells a closing quote from an inner one. A printed
 * record only doubles them, so a quote behind further backslashes may be either: then the rest of the line goes too.
 */
function endOfQuoted(text: string, start: number, quote: string): number {
  const depth = quote.length - 1;
  let backslashes = 0;
  for (let position = start + quote.length; position < text.length; position++) {
    if (text[position] === quote[depth] && backslashes % (2 * depth + 2) === depth) {
      const doubtful = backslashes > depth ? (matchAt(REST_OF_LINE, text, position + 1) ?? '') : '';
      return position + 1 + doubtful.length;
    }
    backslashes = text[position] === '\\' ? backslashes + 1 : 0;
  }
  return text.length;
}

function endOfBracketed(text: string, start: number): number {
  let depth = 0;
  let position = start;
  do {
    const quote = matchAt(OPENING_QUOTE, text, position);
    if ('{['.includes(text.charAt(position))) depth++;
    else if ('}]'.includes(text.charAt(position))) depth--;
    position = quote ? endOfQuoted(text, position, quote) : position + 1;
  } while (depth > 0 && position < text.length);
  return position;
}

function maskValue(text: string, start: number, name: RegExpExecArray): { end: number; masked: string } {
  const bare = (pattern: RegExp) => {
    const value = matchAt(pattern, text, start) ?? '';
    return { end: start + value.length, masked: value && MASK };
  };
  const quote = matchAt(OPENING_QUOTE, text, start);
  // After "token=" a quote that no word follows closes the address that the empty parameter stands in.
  if (name.groups?.query && !(quote && /\w/.test(text.charAt(start + quote.length)))) return bare(BARE_QUERY_VALUE);
  if (quote) return { end: endOfQuoted(text, start, quote), masked: quote + MASK + quote };
  if (text[start] === '{' || text[start] === '[') return { end: endOfBracketed(text, start), masked: MASK };
  if (matchAt(NO_SECRET, text, start)) return { end: start, masked: '' };
  return bare(name.groups?.header ? BARE_HEADER_VALUE : BARE_VALUE);
}

function maskNamedValues(text: string): string {
  let result = '';
  let copiedUpTo = 0;
  for (const name of text.matchAll(SECRET_NAME)) {
    if (name.index < copiedUpTo) continue;
    const start = name.index + name[0].length;
    const { end, masked } = maskValue(text, start, name);
    result += text.slice(copiedUpTo, start) + masked;
    copiedUpTo = end;
  }
  return result + text.slice(copiedUpTo);
}

/**
 * Replaces credentials in a finished log line: authorization and cookie headers, parameters and fields named
 * after a token, password or sign-in key, the socket's "AUTH" argument, and the codes of invitation links.
 * It works on text, so it is the same for JSON at any depth of quoting, printed records and plain addresses.
 */
export function maskSecrets(text: string): string {
  return maskNamedValues(text).replace(SECRET_WITHOUT_NAME, `$1${MASK}`).replace(ADDRESS_PASSWORD, `$1${MASK}@`);
}
