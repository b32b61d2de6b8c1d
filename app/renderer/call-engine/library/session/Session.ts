import { attempt } from '../../../core/logging';
import { ClosedError } from '../ClosedError';
import { WebRtcConnection } from '../connection/WebRtcConnection';
import { SessionState } from '../constants';
import { SessionListener } from '../SessionListener';
import { SessionOptions } from '../SessionOptions';
import type { StatsReport } from '../streams/counters';
import { UnopenedError } from '../UnopenedError';
import { Conference } from './Conference';
import { ConnectionStatistics } from './ConnectionStatistics';
import { type HttpRequest, HttpStatusError, httpRequest } from './httpRequest';
import { CONFERENCE_LOCATION, ModelUpkeep, MY_LOCATION } from './ModelUpkeep';
import { detailedConferenceResource } from './resources';

const LONGEST_RECOVERY_DELAY = 10;
/** The engine's checks of its path are answered every 2.5 s. One of them may get lost. */
const SILENT_TICKS = 4;
/** Whom a device has thrown out by its return is back within that time. */
const LASTING_MS = 10_000;
const DELETED_BY_CLOSE_CODE: Record<number, string> = { 4000: CONFERENCE_LOCATION, 4001: MY_LOCATION };

type OnCreated = (request: HttpRequest) => void;

/** One participant's membership in one conference. Once it has opened, it reopens itself after every failure. */
export class Session {
  private static LAST_SESSION_ID = 0;

  /** Null until the first full fetch, and again after `close`. */
  conference: Conference | null = null;
  /** For the records, which can still be asked about their media when the session has closed. */
  readonly connection: WebRtcConnection;
  private readonly id = ++Session.LAST_SESSION_ID;
  private readonly uri: string;
  // Out of reach of whatever prints or serialises a record of the conference.
  readonly #token: string;
  private readonly options: SessionOptions;
  private readonly upkeep = new ModelUpkeep(this);
  private state = SessionState.NORMAL;
  private statistics = new ConnectionStatistics();
  /** What has come from the service in all, by the engine's count, and for how many seconds nothing was added. */
  private received = 0;
  private silentTicks = 0;
  private opening?: { resolve(session: Session): void; reject(error: unknown): void };
  private fullFetch?: HttpRequest;
  /** Seconds. */
  private recoveryDelay = 0;
  private recoveryTimeoutId?: number;
  private openedAt = 0;
  private isClosed = false;

  constructor(
    uri: string,
    token: string,
    private listener: Partial<SessionListener> | null,
    options: SessionOptions,
  ) {
    this.uri = uri.replace(/\/+$/, '');
    this.#token = token;
    this.options = new SessionOptions(options);
    this.connection = new WebRtcConnection(this);
  }

  /** Whether the service has an open way to the one whose token this is, here or on another device. */
  static async isOnline(uri: string, token: string): Promise<boolean> {
    const answer = await httpRequest({ method: 'GET', url: `${uri}/?detailed=true`, token });
    return detailedConferenceResource.safeParse(answer).data?.participants[0].online ?? false;
  }

  /** Resolves once the conference is known. A failure before that closes the session. */
  open(): Promise<Session> {
    return new Promise((resolve, reject) => {
      const { connection } = this;
      this.opening = { resolve, reject };
      connection.onOpened = () => {
        this.openedAt = performance.now();
        void this.fetchConference();
      };
      connection.onStartedLagging = () => this.setState(SessionState.LAGGING);
      connection.onStoppedLagging = () => this.setState(SessionState.NORMAL);
      connection.onMessageReceived = (text) => this.upkeep.receive(text);
      connection.onFailed = (error) => this.handleFailure(error);
      connection.onClosed = (code) => this.handleCloseCode(code);
      connection.open();
    });
  }

  close(): void {
    const { conference } = this;
    this.isClosed = true;
    this.statistics = new ConnectionStatistics();
    this.conference = null;
    this.stopRecovery();
    // First, or each stream that loses its supplier would ask for another offer.
    this.connection.close();
    conference?.destroy();
  }

  getId(): number {
    return this.id;
  }

  getState(): SessionState {
    return this.state;
  }

  getStatistics(): ConnectionStatistics {
    return this.statistics;
  }

  getConference(): Conference | null {
    return this.conference;
  }

  setListener(listener: Partial<SessionListener> | null): void {
    this.listener = listener;
  }

  getApplicationId(): string {
    return this.uri.split('/')[3] ?? '';
  }

  getConferenceId(): string {
    return this.uri.split('/')[4] ?? '';
  }

  /** It holds the participant token: never log it. */
  getRecordingURL(): string {
    return `${this.uri}/recording?access_token=${this.#token}`;
  }

  getOptions(): SessionOptions {
    return this.options;
  }

  getWebRtcConnection(): WebRtcConnection | null {
    return this.isClosed ? null : this.connection;
  }

  newHttpGet(path: string, onCreated?: OnCreated): Promise<unknown> {
    return this.newHttpRequest('GET', this.uri + path, undefined, onCreated);
  }

  newHttpPost(path: string, body: object, onCreated?: OnCreated): Promise<unknown> {
    return this.newHttpRequest('POST', this.uri + path, body, onCreated);
  }

  newHttpPatch(path: string, body: object, onCreated?: OnCreated): Promise<unknown> {
    return this.newHttpRequest('PATCH', this.uri + path, body, onCreated);
  }

  /** To a participant who has joined, "not found" means that he has been expelled. */
  async newHttpRequest(method: string, url: string, body?: object, onCreated?: OnCreated): Promise<unknown> {
    try {
      return await httpRequest({ method, url, token: this.#token, body, onCreated });
    } catch (error) {
      const isExpelled = this.conference && error instanceof HttpStatusError && error.status === 404;
      if (isExpelled) this.upkeep.receiveDeletion(MY_LOCATION);
      throw error;
    }
  }

  /** Calls the listener's method, or the default one if it has none. What it throws leaves the session unharmed. */
  fire<Name extends keyof SessionListener>(name: Name, ...values: Parameters<SessionListener[Name]>): void {
    const { listener } = this;
    if (!listener) return;
    const method = listener[name] ?? SessionListener.prototype[name];
    attempt(`The session's listener failed in ${name}`, () => Reflect.apply(method, listener, values));
  }

  setState(state: SessionState): void {
    if (state === this.state) return;
    this.state = state;
    this.fire('onSessionStateChanged', this);
  }

  updateStatistics(reports: StatsReport[] | null): void {
    const [pair, local, remote] = ['candidate-pair', 'local-candidate', 'remote-candidate'].map((type) =>
      reports?.findLast((report) => report.type === type),
    );
    if (pair && local && remote) this.statistics = new ConnectionStatistics(local, remote);
    this.noteSilence(pair);
  }

  private noteSilence({ bytesReceived = 0, responsesReceived = 0 }: Partial<StatsReport> = {}): void {
    const wasSilent = this.silentTicks >= SILENT_TICKS;
    const received = bytesReceived + responsesReceived;
    this.silentTicks = received > 0 && received !== this.received ? 0 : this.silentTicks + 1;
    this.received = received;
    const isSilent = this.silentTicks >= SILENT_TICKS;
    if (isSilent !== wasSilent) this.fire('onConnectionSilenceChanged', isSilent);
  }

  private async fetchConference(): Promise<void> {
    let request: HttpRequest | undefined;
    this.upkeep.expectFullFetch();
    try {
      const answer = await this.newHttpGet('/?detailed=true', (created) => {
        request = this.fullFetch = created;
      });
      if (request === this.fullFetch) this.adopt(answer);
    } catch (error) {
      if (request !== this.fullFetch) return;
      // Only a new connection asks again.
      this.connection.abort();
      this.handleFailure(error);
    }
  }

  private adopt(answer: unknown): void {
    const { data: resource } = detailedConferenceResource.safeParse(answer);
    if (!resource) throw new Error('The answer holds no conference with participants');
    if (this.conference) this.upkeep.updateEntireModel(this.conference, resource);
    else this.conference = Conference.fromDTO(this, resource);
    this.upkeep.processNotifications();
    if (this.isClosed) {
      this.opening?.reject(new Error('The session was closed while it was opening'));
      return;
    }
    this.stopRecovery();
    this.recoveryDelay = 0;
    this.setState(SessionState.NORMAL);
    this.opening?.resolve(this);
  }

  private handleCloseCode(code: number): void {
    const location = DELETED_BY_CLOSE_CODE[code];
    if (location) this.upkeep.receiveDeletion(location);
    else this.handleFailure(new Error(`WebRTC connection closed: ${code}`));
  }

  private handleFailure(error: unknown): void {
    this.stopRecovery();
    this.setState(SessionState.FAILED);
    if (!this.conference) {
      this.close();
      this.opening?.reject(error);
      return;
    }
    const isRival = error instanceof ClosedError && performance.now() - this.openedAt < LASTING_MS;
    // By then, the other device has opened its way again.
    if (isRival) this.recoveryDelay = Math.max(this.recoveryDelay, 1);
    const reopen = () => void this.reopen(isRival || error instanceof UnopenedError);
    console.warn(`Conference session will be reopened in ${this.recoveryDelay} seconds after a failure:`, error);
    this.upkeep.forgetNotifications();
    this.recoveryTimeoutId = window.setTimeout(reopen, this.recoveryDelay * 1000);
    this.recoveryDelay = Math.min(this.recoveryDelay + 1, LONGEST_RECOVERY_DELAY);
  }

  /** There is one place for all devices of a user: two that both want it back would throw each other out for ever. */
  private async reopen(mayBeTaken: boolean): Promise<void> {
    const { recoveryTimeoutId } = this;
    // What was open before is closed by now, so it is no way of this device's that the service takes for open.
    const isTaken = mayBeTaken && (await Session.isOnline(this.uri, this.#token).catch(() => false));
    // That has failed since which a change of the media had opened. It is reopened in its own time.
    if (recoveryTimeoutId !== this.recoveryTimeoutId) return;
    if (isTaken && !this.connection.isUnderWay) this.fire('onTakenElsewhere');
    this.connection.open();
  }

  /** A pending reopen and a fetch under way both belong to a connection that is gone. */
  private stopRecovery(): void {
    clearTimeout(this.recoveryTimeoutId);
    this.fullFetch?.abort();
    this.fullFetch = undefined;
  }
}
