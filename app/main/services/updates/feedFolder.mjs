// Plain JavaScript: a release's settings are judged before any package is installed.

/** The folder that holds the feed and its files. Throws for an address that others on the way could read. */
export function feedFolder(/** @type {string} */ address) {
  const url = new URL(address.replace(/\/*$/, '/'));
  const isLoopback = /^(localhost|127(\.\d+){3}|\[::1\])$/.test(url.hostname);
  if (url.protocol === 'https:' || (url.protocol === 'http:' && isLoopback)) return url;
  throw new Error('The update feed needs https, or http on the loopback address');
}
