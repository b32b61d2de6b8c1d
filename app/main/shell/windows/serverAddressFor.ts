const SERVER_PATH = /^\/(?:api|webdav)(?:[/?]|$)/;

/**
 * Where the messenger's request for one of its own addresses goes: to the same path beneath the server's address when the
 * first segment is "api" or "webdav", otherwise nowhere. Throws when the server's address is not a valid one.
 */
export function serverAddressFor(path: string, server: string): string | undefined {
  // With two slashes in front, the first segment would be taken for a host.
  const folded = path.replace(/^[/\\]+/, '/');
  return SERVER_PATH.test(folded) ? new URL(server + folded).href : undefined;
}
