import { container, TYPES } from '../container';

export function isWebAddress(url: string): boolean {
  return URL.canParse(url) && ['http:', 'https:'].includes(new URL(url).protocol);
}

/** Only outside web addresses: any other scheme would let a page choose a program to start. */
export function openInBrowser(url: string): void {
  const { app } = container.get(TYPES.Runtime);
  const logger = container.get(TYPES.Logger);
  if (isWebAddress(url) && new URL(url).origin !== new URL(app.pageUrl('')).origin) {
    app.openAddress(url).catch((error) => logger.error(`Failed to open ${url}: ${error}`));
  } else {
    logger.warn(`Not opened, as it is no outside web address: ${url}`);
  }
}
