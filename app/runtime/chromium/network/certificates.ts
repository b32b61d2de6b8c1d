import type { Certificate, CertificateError, Contents } from '../../api';
import type { Link } from '../engine/Pipe';
import { certificateOf, shakeHands } from './TrustingClient';

/** Every new connection asks, and a start opens many: a burst of them shares one look. */
const LOOK_UP_LIFE_MS = 5000;

const lookUps = new Map<string, Promise<Certificate>>();

async function readCertificate({ hostname, port }: URL): Promise<Certificate> {
  const socket = await shakeHands(hostname.replace(/^\[|\]$/g, ''), Number(port || 443));
  const certificate = certificateOf(socket);
  socket.destroy();
  return certificate;
}

/** The browser names only the address, and blocks when asked for more; so the host looks at the server itself. */
function lookUp(address: string): Promise<Certificate> {
  const url = new URL(address);
  const known = lookUps.get(url.host);
  if (known) return known;
  const reading = readCertificate(url);
  const forget = () => lookUps.delete(url.host);
  lookUps.set(url.host, reading);
  reading.then(() => setTimeout(forget, LOOK_UP_LIFE_MS).unref(), forget);
  return reading;
}

type Judge = (error: CertificateError) => Promise<boolean>;

/**
 * Gives the verdicts of one browser. They go over the browser's own link, because a page's link cancels every request
 * that still waits as soon as the page changes its address, even by a hash. A page's link only tells whose request it
 * is, just before the browser asks. The protocol marks these commands as deprecated and offers no others.
 */
class CertificateDesk {
  readonly opened: Promise<unknown>;
  private lastAsker: { url: string; from: Contents } | undefined;

  constructor(browser: Link, trusts: Judge) {
    browser.on('Security.certificateError', async ({ eventId, errorType, requestURL: url }) => {
      const from = this.lastAsker?.url === url ? this.lastAsker.from : undefined;
      this.lastAsker = undefined;
      const isTrusted = await lookUp(url)
        .then((certificate) => trusts({ url, error: errorType, certificate, from }))
        .catch(() => false);
      browser.tell('Security.handleCertificateError', { eventId, action: isTrusted ? 'continue' : 'cancel' });
    });
    this.opened = Promise.all([
      browser.send('Security.enable'),
      browser.send('Security.setOverrideCertificateErrors', { override: true }),
    ]);
  }

  watch(page: Link, from: Contents): Promise<unknown> {
    page.on('Security.certificateError', ({ requestURL: url }) => {
      this.lastAsker = { url, from };
    });
    return page.send('Security.enable');
  }
}

const desks = new WeakMap<Link, CertificateDesk>();

export function judgeCertificatesOf(contents: Contents & { link: Link }, browser: Link, trusts: Judge) {
  const desk = desks.get(browser) ?? new CertificateDesk(browser, trusts);
  desks.set(browser, desk);
  return Promise.all([desk.opened, desk.watch(contents.link, contents)]);
}
