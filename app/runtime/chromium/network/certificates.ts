import type { Certificate, CertificateError } from '../../api';
import type { Link } from '../engine/Pipe';
import { certificateOf, shakeHands } from './TrustingClient';

const lookUps = new Map<string, Promise<Certificate>>();

/** The browser names only the address, and blocks when asked for more; so the host looks at the server itself. */
function lookUp(url: string): Promise<Certificate> {
  const { host, hostname, port } = new URL(url);
  const lookUp =
    lookUps.get(host) ??
    shakeHands(hostname.replace(/^\[|\]$/g, ''), Number(port || 443))
      .then((socket) => {
        const certificate = certificateOf(socket);
        socket.destroy();
        return certificate;
      })
      .finally(() => lookUps.delete(host));
  lookUps.set(host, lookUp);
  return lookUp;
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
