const JAR_KEY = 'ls_cookies';

interface Cookie {
  name: string;
  value: string;
  expiresAt: number | null;
}

/**
 * Puts a jar in page storage behind `document.cookie`: its cookies outlive a restart, are enciphered like every
 * stored value, and never travel to a server. The jar stands for the root of one secure site. Returns the undo.
 */
export function cookieJarShim(): () => void {
  Object.defineProperty(document, 'cookie', {
    configurable: true,
    get: () =>
      readJar()
        .map(({ name, value }) => (name ? `${name}=${value}` : value))
        .join('; '),
    set: storeCookie,
  });
  return () => Reflect.deleteProperty(document, 'cookie');
}

const isAlive = ({ expiresAt }: Cookie) => expiresAt === null || expiresAt > Date.now();

function readJar(): Cookie[] {
  try {
    return (JSON.parse(localStorage.getItem(JAR_KEY) ?? '[]') as Cookie[]).filter(isAlive);
  } catch {
    return [];
  }
}

function storeCookie(text: string): void {
  const [pair = '', ...attributeTexts] = text.split(';');
  const [name, value] = pair.includes('=') ? splitPair(pair) : ['', pair.trim()];
  const attributes = new Map(attributeTexts.map(splitPair).map(([key, setting]) => [key.toLowerCase(), setting]));
  // A cookie for a deeper path would never be returned for the root.
  if (/^\/./.test(attributes.get('path') ?? '')) return;

  const jar = new Map(readJar().map((cookie) => [cookie.name, cookie]));
  const cookie = { name, value, expiresAt: expiryOf(attributes) };
  if (isMuchTheSame(jar.get(name), cookie)) return;
  jar.set(name, cookie);
  try {
    localStorage.setItem(JAR_KEY, JSON.stringify([...jar.values()].filter(isAlive)));
  } catch {
    // Like the real property, the jar drops what it can't keep: the page must start without storage too.
  }
}

/** A start sets its cookies again, for years from now. Each write stops the page until the host has enciphered it. */
function isMuchTheSame(kept: Cookie | undefined, { value, expiresAt }: Cookie): boolean {
  if (kept?.value !== value || !kept.expiresAt || !expiresAt) return false;
  return Math.abs(expiresAt - kept.expiresAt) < (kept.expiresAt - Date.now()) / 1000;
}

function splitPair(text: string): [string, string] {
  const [key = '', ...rest] = text.split('=');
  return [key.trim(), rest.join('=').trim()];
}

function expiryOf(attributes: Map<string, string>): number | null {
  const maxAgeSeconds = Number.parseInt(attributes.get('max-age') ?? '', 10);
  if (!Number.isNaN(maxAgeSeconds)) return Date.now() + maxAgeSeconds * 1000;
  const expires = Date.parse(attributes.get('expires') ?? '');
  return Number.isNaN(expires) ? null : expires;
}
