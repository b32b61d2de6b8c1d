/** The letters of a domain name, as the inside of a character class. */
export const ALPHA_CHARS_REGEXP = [
  'a-z',
  '\\u00C0-\\u00D6\\u00D8-\\u00F6\\u00F8-\\u00FF\\u0100-\\u024F\\u0253\\u0254\\u0256',
  '\\u0257\\u0259\\u025B\\u0263\\u0268\\u026F\\u0272',
  '\\u0289\\u028B\\u02BB\\u0300-\\u036F\\u1E00-\\u1EFF\\u0400-\\u04FF\\u0500-\\u0527',
  '\\u2DE0-\\u2DFF\\uA640-\\uA69F\\u0591-\\u05BF\\u05C1-\\u05C2\\u05C4-\\u05C5\\u05C7\\u05D0-\\u05EA',
  '\\u05F0-\\u05F4\\uFB1D-\\uFB28\\uFB2A-\\uFB36\\uFB38-\\uFB3C\\uFB3E\\uFB40-\\uFB41\\uFB43-\\uFB44',
  '\\uFB46-\\uFB4F\\u0610-\\u061A\\u0620-\\u065F\\u066E-\\u06D3\\u06D5-\\u06DC\\u06DE-\\u06E8\\u06EA-\\u06EF',
  '\\u06FA-\\u06FC\\u06FF\\u0750-\\u077F\\u08A0\\u08A2-\\u08AC\\u08E4-\\u08FE\\uFB50-\\uFBB1',
  '\\uFBD3-\\uFD3D\\uFD50-\\uFD8F\\uFD92-\\uFDC7\\uFDF0-\\uFDFB\\uFE70-\\uFE74\\uFE76-\\uFEFC\\u200C',
  '\\u0E01-\\u0E3A\\u0E40-\\u0E4E\\u1100-\\u11FF\\u3130-\\u3185\\uA960-\\uA97F\\uAC00-\\uD7AF\\uD7B0-\\uD7FF',
  '\\u3003\\u3005\\u303B\\uFF21-\\uFF3A\\uFF41-\\uFF5A\\uFF66-\\uFF9F\\uFFA1-\\uFFDC',
].join('');

export const DOMAIN_ADD_CHAR = '·';

const scheme = '((?:https?|ftp)://|mailto:)?';
const octet = '(?:25[0-5]|2[0-4]\\d|1\\d\\d|[1-9]?\\d)';
const ipAddress = `${octet}(?:\\.${octet}){3}`;
const label = `[${ALPHA_CHARS_REGEXP}\\d][${ALPHA_CHARS_REGEXP}\\d${DOMAIN_ADD_CHAR}-]{0,64}`;
const labels = `${label}(?:\\.${label}){0,10}\\.`;
// Within a word no host begins: else each letter of a very long word is tried as the first one, for 100 ms.
const wordStart = `(?<![${ALPHA_CHARS_REGEXP}\\d])`;
const topLevelDomain = `xn--[\\da-z]{2,16}|[${ALPHA_CHARS_REGEXP}]{2,24}`;
// A host is looked for first. Without one, every start in a long word would try 4,000 ways to divide a user from a password.
const userInfo = `(?:${wordStart}(?=\\S{1,129}?@(?:${ipAddress}|${labels}(?:${topLevelDomain})))\\S{1,64}(?::\\S{0,64})?@)?`;
const port = '(?::\\d{2,5})?';
const path = `(?:/(?:\\S{0,2000}[^\\s.;,(\\[\\]{}<>"'])?)?`;

/** Source of a pattern for the flags "gi". Group 1 is the scheme, group 2 the top-level domain (none for an IP address). */
export const URL_REGEXP = `${scheme}${userInfo}(?:${ipAddress}|${wordStart}${labels}(${topLevelDomain}))${port}${path}`;
