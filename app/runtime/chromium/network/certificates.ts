import type { Certificate, CertificateError } from '../../api';
import type { Link } from '../engine/Pipe';
import { certificateOf, shakeHands } from './TrustingClient';

/** The browser drops a waiting request when its page's address changes, so a burst of them shares one look. */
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

/** The protocol marks these commands as deprecated and offers no others; they stand in this module alone. */
export function judgeCertificatesOf(link: Link, trusts: (error: CertificateError) => Promise<boolean>) {
  link.on('Security.certificateError', async ({ eventId, errorType, requestURL }) => {
    const isTrusted = await lookUp(requestURL).then(
      (certificate) => trusts({ url: requestURL, error: errorType, certificate }),
      () => false,
    );
    link.tell('Security.handleCertificateError', { eventId, action: isTrusted ? 'continue' : 'cancel' });
  });
  return Promise.all([
    link.send('Security.enable'),
    link.send('Security.setOverrideCertificateErrors', { override: true }),
  ]);
}
