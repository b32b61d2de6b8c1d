import { container, TYPES } from '../container';

const SYSTEM_SCHEMES = ['http:', 'https:', 'ftp:', 'mailto:'];

export function isWebAddress(url: string): boolean {
  return URL.canParse(url) && ['http:', 'https:'].includes(new URL(url).protocol);
}

/** Only outside web and mail addresses: any other scheme would let a page choose a program to start. */
export function openInBrowser(url: string): void {
  const { app } = container.get(TYPES.Runtime);
  const logger = container.get(TYPES.Logger);
  const address = URL.parse(url);
  if (address && SYSTEM_SCHEMES.includes(address.protocol) && address.origin !== new URL(app.pageUrl('')).origin) {
    app.openAddress(url).catch((error) => logger.error(`Failed to open ${url}: ${error}`));
  } else {
    logger.warn(`Not opened, as it is no outside web or mail address: ${url}`);
  }
}
