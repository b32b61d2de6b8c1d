/**
 * Reads engine names and major versions from the user agent; a product not named there has version
 * 0.
 */
function majorVersionOf(product: string): number {
  return Number(new RegExp(`${product}/(\\d+)`).exec(navigator.userAgent)?.[1] ?? 0);
}

/** 0 on any other engine. */
export const chromiumVersion = () => majorVersionOf('Chrome');
export const firefoxVersion = () => majorVersionOf('Firefox');

/**
 * Chromium's user agent names Safari too, so that word alone proves nothing.
 */
export function isSafari(): boolean {
  return navigator.userAgent.includes('Safari') && !navigator.userAgent.includes('Chrome');
}
