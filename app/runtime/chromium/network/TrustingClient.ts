/*
 * Makes HTTP and HTTPS requests in the host, handing out a new TLS connection only if its
 * certificate verifies or the given callback accepts it. An https request goes through one agent
 * whose connection factory is replaced: it first finishes the handshake, then judges, and only
 * then gives the socket to the request. The agent keeps connections alive, so a request on a
 * reused socket causes no second judgement.
 */
import { createHash, type X509Certificate } from 'node:crypto';
import { type ClientRequest, request as httpRequest, type RequestOptions } from 'node:http';
import { Agent, request as httpsRequest } from 'node:https';
import { isIP } from 'node:net';
import { connect, type TLSSocket } from 'node:tls';
import type { Certificate, CertificateError } from '../../api';

const CONNECT_LIMIT_MS = 30_000;

/** Connects without judging; nothing may be written before the caller has. */
function shakeHands(host: string, port: number): Promise<TLSSocket> {
  return new Promise((resolve, reject) => {
    const servername = isIP(host) ? undefined : host;
    const socket = connect({ host, port, servername, rejectUnauthorized: false }, () => {
      // The limit is for the handshake; left on, it would also destroy a connection that merely
      // idles in the agent.
      socket.setTimeout(0);
      resolve(socket);
    });
    socket.setTimeout(CONNECT_LIMIT_MS, () => socket.destroy(new Error('The server does not answer')));
    // The listener stays after the promise has settled, so an error while the judge deliberates
    // does not go unhandled; the late reject does nothing.
    socket.on('error', reject);
  });
}

export function describeCertificate(certificate: X509Certificate): Certificate {
  const { subject, issuer } = certificate.toLegacyObject();
  return {
    fingerprint: `sha256/${createHash('sha256').update(certificate.raw).digest('base64')}`,
    subjectName: String(subject?.CN ?? subject?.O ?? ''),
    issuerName: String(issuer?.CN ?? issuer?.O ?? ''),
    validExpiry: Date.parse(certificate.validTo) / 1000,
  };
}

/** The host's own requests, under the same judge of certificates as those of the pages. */
export class TrustingClient {
  private readonly agent = new Agent({ keepAlive: true });

  constructor(private readonly trusts: (error: CertificateError) => Promise<boolean>) {
    // The factory returns undefined, so the agent waits for `done`, which gets either the socket
    // or the failure.
    Object.assign(this.agent, {
      createConnection: (to: RequestOptions, done: (error: unknown, socket?: TLSSocket) => void) =>
        void this.connect(String(to.host), Number(to.port)).then((socket) => done(null, socket), done),
    });
  }

  private async connect(host: string, port: number): Promise<TLSSocket> {
    const socket = await shakeHands(host, port);
    if (socket.authorized) return socket;
    const error = String(socket.authorizationError);
    const url = new URL(`https://${isIP(host) === 6 ? `[${host}]` : host}:${port}`).href;
    const shown = socket.getPeerX509Certificate();
    if (shown && (await this.trusts({ url, error, certificate: describeCertificate(shown) }))) return socket;
    socket.destroy();
    throw new Error(`The certificate of ${host} is not trusted (${error})`);
  }

  request(url: URL, options: RequestOptions): ClientRequest {
    return url.protocol === 'https:' ? httpsRequest(url, { ...options, agent: this.agent }) : httpRequest(url, options);
  }

  close(): void {
    this.agent.destroy();
  }
}
