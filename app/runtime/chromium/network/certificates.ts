import { createHash, type X509Certificate } from 'node:crypto';
import type { Certificate, CertificateError, Contents } from '../../api';
import { messageOf } from '../../common/promises';
import type { Engine } from '../engine/Engine';
import type { Link } from '../engine/Pipe';
import { passWarningPage } from '../engine/warningPage';

/** A page asks about a failed request at once; most refusals (sockets, pictures) are never asked about. */
const REFUSAL_LIFE_MS = 60_000;

export interface Judge {
  trusts(error: CertificateError): Promise<boolean>;
  trouble(sentence: string): void;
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

const examinations = new WeakMap<Engine, Map<string, Promise<boolean>>>();

/** Every new connection fails by itself, and a start opens many: those to one server share one examination. */
function examine(engine: Engine, { trusts, trouble }: Judge, failure: Omit<CertificateError, 'certificate'>) {
  const underWay = examinations.get(engine) ?? new Map<string, Promise<boolean>>();
  examinations.set(engine, underWay);
  const origin = `https://${new URL(failure.url).host}`;
  const visit = (page: Link) =>
    passWarningPage(page, origin, (shown) => trusts({ ...failure, certificate: describeCertificate(shown) }));
  const verdict =
    underWay.get(origin) ??
    engine
      .withHiddenPage(visit)
      .catch((error) => {
        if (!engine.browser.isClosed) trouble(`The certificate of ${origin} could not be read: ${messageOf(error)}`);
        return false;
      })
      .finally(() => underWay.delete(origin));
  underWay.set(origin, verdict);
  return verdict;
}

/**
 * The requests of one page that the browser refused for their certificate. The protocol could let such a request go on,
 * but does not say which certificate it met, and a server can show each connection another. So none ever goes on: the
 * browser is taught the certificate that the judge accepts, and the request, of which nothing was sent, is made again.
 */
export class CertificateRefusals {
  private readonly refusals = new Set<{ url: string; time: number; verdict: Promise<boolean> }>();

  constructor(private readonly link: Link) {}

  watch(engine: Engine, from: Contents | undefined, judge: Judge): Promise<unknown> {
    this.link.on('Security.certificateError', ({ errorType: error, requestURL: url }) => {
      const verdict = examine(engine, judge, { url, error, from });
      const refusal = { url: withoutFragment(url), time: Date.now(), verdict };
      this.refusals.add(refusal);
      setTimeout(() => this.refusals.delete(refusal), REFUSAL_LIFE_MS).unref();
    });
    return this.link.send('Security.enable');
  }

  /** Whether a failed request may be made again; nothing if it failed for another reason and may well have arrived. */
  takeVerdict(url: string, sentTime: number): Promise<boolean> | undefined {
    const refusal = [...this.refusals].find((other) => other.url === withoutFragment(url) && other.time >= sentTime);
    if (refusal) this.refusals.delete(refusal);
    return refusal?.verdict;
  }
}

function withoutFragment(url: string): string {
  return url.replace(/#.*/, '');
}
