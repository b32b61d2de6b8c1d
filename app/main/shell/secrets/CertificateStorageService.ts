/*
 * Judges certificate errors raised by the runtime. A verdict comes from the trust store, then from
 * this run's refusals, and failing both from a dialog. Requests with the same question share one
 * pending promise, and questions wait in a chain so that one dialog is open at a time. Judging
 * starts after the app is ready and the store has been opened with the base secret, or with the
 * fallback key when that cannot be had.
 */
import type { Certificate, CertificateError, Contents, DesktopRuntime } from '../../../runtime/api';
import type { Logger } from '../../../shared/logging';
import { type HostServices, inject, injectable, lazyInject, TYPES } from '../container';
import type { PersistentStorageService } from '../settings/PersistentStorageService';
import type { SecretStorageService } from './SecretStorageService';
import { TrustStore } from './TrustStore';

const DEFAULT_ENCRYPTION_KEY = __DEFAULT_ENCRYPTION_KEY__;

/**
 * Decides about certificates that the system does not trust. The user is asked once for each certificate and host,
 * one question at a time; a "yes" outlasts the run, a "no" does not.
 */
@injectable()
export class CertificateStorageService {
  @lazyInject(TYPES.ApplicationStateMediator)
  private readonly applicationStateMediator!: HostServices['ApplicationStateMediator'];
  @lazyInject(TYPES.I18n) private readonly i18nService!: HostServices['I18n'];

  /** Settles when certificates are judged here; until then the runtime refuses them. */
  readonly initialized: Promise<void>;
  private readonly store: TrustStore;
  /**
   * This set and the map below are keyed by fingerprint and host name, joined by a space. Refusals
   * live in memory, which is why a restart asks again.
   */
  private readonly rejectCache = new Set<string>();
  private readonly pendingAnswers = new Map<string, Promise<boolean>>();
  /**
   * The last question asked or waiting; the next one is chained to it.
   */
  private dialogQueue: Promise<unknown> = Promise.resolve();

  constructor(
    @inject(TYPES.Logger) private readonly logger: Logger,
    @inject(TYPES.SecretStorageService) private readonly secrets: SecretStorageService,
    @inject(TYPES.PersistentStorage) private readonly settings: PersistentStorageService,
    @inject(TYPES.Runtime) private readonly runtime: DesktopRuntime,
  ) {
    this.store = new TrustStore(runtime.app.folder('userData'), logger);
    this.initialized = this.initialize();
  }

  isTrustedCertificate(fingerprint: string, host: string): boolean {
    return this.store.has(fingerprint, host);
  }

  addToTrustedCertificates(certificate: Certificate, host: string): void {
    this.store.add(certificate, host);
    this.logger.info(`Added trusted cert: ${certificate.subjectName}, ${certificate.issuerName}`);
  }

  /**
   * Forgetting refusals too lets a turned-down certificate be asked about again. A question still
   * pending is left alone, and its answer counts after the clear.
   */
  clearTrustedCertificates(): void {
    this.store.clear();
    this.rejectCache.clear();
    this.logger.info('Cleared trusted certificates');
  }

  async showTrustCertificateDialog(certificate: Certificate, url: string, page?: Contents): Promise<boolean> {
    const text = (name: string) => this.i18nService.i18n.t(`notify-certificate-warning-${name}`);
    const answer = await this.runtime.dialogs.message({
      parent: page && this.runtime.windows.holding(page),
      kind: 'question',
      title: text('title'),
      message: text('message'),
      detail: [
        text('detail'),
        `• URL: ${url}`,
        `• ${text('subject')}: ${certificate.subjectName}`,
        `• ${text('issuer')}: ${certificate.issuerName}`,
      ].join('\n'),
      buttons: [text('trust-certificate'), text('reject-certificate')],
      defaultButton: 1,
      cancelButton: 1,
      // Any page can bring it up, while the user writes in another.
      isUnasked: true,
    });
    // Index 0 is the trust button; any other answer, cancelButton 1 included, is a refusal.
    return answer === 0;
  }

  private async initialize(): Promise<void> {
    await this.runtime.app.whenReady();
    const secret = await this.secrets.baseSafeSecret.catch((error) => {
      this.logger.error('CertificateStorageService: failed to initialize certificate storage', String(error));
      return DEFAULT_ENCRYPTION_KEY;
    });
    this.store.open(secret);
    this.runtime.app.judgeCertificates((error) => this.judge(error));
  }

  private async judge(error: CertificateError): Promise<boolean> {
    // The port is left out, so a yes for chat.example:8443 also covers chat.example:443.
    const host = new URL(error.url).hostname;
    if (this.isTrustedCertificate(error.certificate.fingerprint, host)) return true;
    const question = `${error.certificate.fingerprint} ${host}`;
    if (this.rejectCache.has(question)) return false;

    // No await lies between this lookup and the set below, so five requests arriving together find
    // the same promise.
    let answer = this.pendingAnswers.get(question);
    if (!answer) {
      answer = this.dialogQueue.then(() => this.ask(error, host, question));
      this.pendingAnswers.set(question, answer);
      this.dialogQueue = answer;
    }
    return answer;
  }

  private async ask({ certificate, url, from }: CertificateError, host: string, question: string): Promise<boolean> {
    // A dialog that fails counts as a refusal, which also keeps the queue moving for the questions
    // behind it.
    const isTrusted = await this.showTrustCertificateDialog(certificate, url, from).catch((error) => {
      this.logger.error('Certificate dialog failed', error);
      return false;
    });
    // From here on nothing is awaited, so no request can slip in between the end of the pending
    // entry and the record of the answer.
    this.pendingAnswers.delete(question);
    if (isTrusted) {
      this.addToTrustedCertificates(certificate, host);
    } else {
      this.rejectCache.add(question);
      // Anybody can send a link whose picture lies on another host: refusing that one must not cost the session.
      if (from && this.isMessagingServer(url)) this.applicationStateMediator.emitLogout(from);
    }
    return isTrusted;
  }

  private isMessagingServer(url: string): boolean {
    const server = this.settings.get('APP_SERVER_ADDRESS');
    // Here the port does count: with chat.example:8443 in the settings, a refusal on chat.example
    // leaves the session alone. A setting that does not parse as an address matches nothing.
    return URL.canParse(server) && new URL(server).host === new URL(url).host;
  }
}
