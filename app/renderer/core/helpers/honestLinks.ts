import { MESSAGE_ENTITY_TYPE } from '../consts';
import { isTLDSValid } from './addresses';
import {
  getEntityHref,
  getLinkEntitiesFromText,
  getStretch,
  isLink,
  type TextEntity,
  withoutRepeats,
} from './entities';
import { type DrawnEntity, putInPlace } from './putInPlace';

/** Thin blanks belong to a word: hardly anybody sees them. */
const WORD = /[^ \t-\r\u00a0\u2028\u2029\u2800\u3000]+/g;
const UNSEEN = /[\s\p{Cc}\p{Cf}\p{Default_Ignorable_Code_Point}]/gu;
const SLASHES = /[\\\u2044\u2215\u2571\u29f8]/g;
const BACKWARDS = /[\u202d\u202e]/;
const LABEL = '[\\p{L}\\p{M}\\p{N}_·-]+';
/** What may be a host, with what stands before it and what follows it and its port. */
const NAME = new RegExp(`(:?/+|(?<=[\\p{L}\\p{N}])@)?(${LABEL}(?:\\.${LABEL})*)\\.?(?=(?::\\d+)?([/?#@]?))`, 'gu');
const IP_ADDRESS = /^\d+(?:\.\d+){3}$/;
/** Characters. Nobody sees where in a word a link begins, and no host is longer. */
const HOST_LIMIT = 300;
const PATH_SHOWN = 100;

/** One name for all ways to write a host: in capitals, in its own alphabet, with "www." or a dot at its end. */
function siteOf(address: string): string {
  if (!URL.canParse(address)) return '';
  const { protocol, hostname, pathname } = new URL(address);
  if (protocol === 'mailto:') return siteOf(`http://${pathname.split('@').at(-1)}`);
  return hostname.replace(/^www\.|\.$/g, '');
}

function readsAsHost(before: string, name: string, after: string): boolean {
  if (before.startsWith('://')) return true;
  const ending = name.split('.').slice(1).at(-1);
  // "main.ts" in "src/main.ts" is no host, nor is the first half of "anna.ru@example.com".
  if (!ending || before === '/' || after === '@') return false;
  return IP_ADDRESS.test(name) || isTLDSValid(ending) || (/\p{L}/u.test(ending) && Boolean(before || after === '/'));
}

/** Whoever reads the text expects to get to another site. */
function namesOtherSite(text: string, site: string): boolean {
  if (BACKWARDS.test(text)) return true;
  const seen = text.normalize('NFKC').replace(UNSEEN, '').replace(SLASHES, '/').toLowerCase();
  for (const { 1: before = '', 2: name = '', 3: after = '' } of seen.matchAll(NAME)) {
    if (!readsAsHost(before, name, after)) continue;
    if (siteOf(`http://${name}`) !== site) return true;
    // The rest is a path, which may hold any address.
    if (after && after !== '@') return false;
  }
  return false;
}

/** With its own letters again, but none that nobody sees. */
function readablePath({ pathname, search, hash }: URL): string {
  const path = pathname + search + hash;
  try {
    return decodeURI(path).replace(UNSEEN, encodeURIComponent);
  } catch {
    return path;
  }
}

/** Where a link leads, for people: with its whole host, and without the user's name, which may look like one. */
export function trueAddress(href: string): string {
  const url = new URL(href);
  const { protocol, host, hostname, pathname } = url;
  // The host of a mail address stands at its end.
  if (!host) return protocol + (pathname.length > HOST_LIMIT ? `...${pathname.slice(-HOST_LIMIT)}` : pathname);
  // In one alphabet from end to end it cannot be taken for another.
  const [, readable = hostname] = /^\w+:\/\/([\p{Script=Cyrillic}\d.-]+)(?:[:/?#]|$)/u.exec(href) ?? [];
  const path = readablePath(url);
  const shown = path.length > PATH_SHOWN ? `${path.slice(0, PATH_SHOWN)}...` : path;
  return `${protocol}//${host.replace(hostname, readable)}${shown}`;
}

/** What is left of a link when the words that name another site are taken out of it. */
function withoutOtherSites(text: string, link: DrawnEntity, site: string): DrawnEntity[] {
  const end = link.offset + link.length;
  const from = Math.max(0, link.offset - HOST_LIMIT);
  const rest: DrawnEntity[] = [];
  let offset = link.offset;
  for (const { 0: word, index } of text.slice(from, end + HOST_LIMIT).matchAll(WORD)) {
    const [wordStart, wordEnd] = [from + index, from + index + word.length];
    if (wordStart >= end || wordEnd <= link.offset || !namesOtherSite(word, site)) continue;
    rest.push({ ...link, offset, length: wordStart - offset });
    offset = wordEnd;
  }
  if (rest.length === 0) return [link];
  rest.push({ ...link, offset, length: end - offset });
  return rest.filter((piece) => piece.length > 0 && /[\p{L}\p{N}]/u.test(getStretch(text, piece)));
}

/**
 * No link reads like the address of another site than the one it opens: such a text gives way to the true address. Within
 * a sentence, the address that is named there is no part of the link.
 */
export function honestLinks(text: string, link: DrawnEntity): DrawnEntity[] {
  const href = isLink(link) && getEntityHref(text, link);
  if (!href) return [link];
  const site = siteOf(href);
  const shown = [{ ...link, shown: trueAddress(href) }];
  // "https://good.example@other.example", typed as it is.
  if (link.type === MESSAGE_ENTITY_TYPE.URL) return namesOtherSite(getStretch(text, link), site) ? shown : [link];
  const rest = withoutOtherSites(text, link, site);
  return rest.length > 0 ? rest : shown;
}

/** The text of a message as it is read, and its links. */
export function withTrueAddresses(text: string, entities: readonly TextEntity[]) {
  const links = withoutRepeats(getLinkEntitiesFromText(text, [...entities]).filter(isLink));
  return putInPlace(
    text,
    links.map((link) => ({ ...link, shown: honestLinks(text, { ...link, shown: undefined })[0]?.shown })),
  );
}

const wholeLink = (text: string, url: string) => ({
  type: MESSAGE_ENTITY_TYPE.TEXT_URL,
  offset: 0,
  length: text.length,
  url,
});

/** What the links read that stand for one link in a list. */
export function honestLinkTexts(text: string, href: string): string[] {
  return honestLinks(text, wholeLink(text, href)).map((link) => link.shown ?? getStretch(text, link));
}

/** What a page says about itself. Its title may name other sites, but not be nothing but one. */
export function honestPageText(text: string | undefined, href: string): string | undefined {
  return text && (honestLinks(text, wholeLink(text, href))[0]?.shown ?? text);
}
