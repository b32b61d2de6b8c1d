import type { HttpRequest, HttpResponse, Upload } from 'tus-js-client';
import { loggable } from '../../connection/logging';
import { CLIENT_ERROR, type RefreshError, webApiHolder } from '../../connection/rest';
import { loginUserManager } from '../../connection/session';
import { config, withoutLastSlash } from '../../core/config';
import { log } from '../../core/logging';
import { isReadable } from './isReadable';
import { waitForTurn } from './waitForTurn';

const RETRY_DELAYS_MS = [0, 3000, 5000, 10_000, 20_000];
/** A preview never waits for its turn: behind the other photos it would hold up the message of its own. */
const SMALL_BYTES = 300_000;
const NO_ANSWER = 0;
const SERVER_ERROR = 500;
/** The offset has moved, or the request before still holds the file. */
const PASSING_REFUSALS = [409, 423];

/** `status` is the server's, 0 when none came, and absent when the file itself cannot be read. */
export interface UploadFailure {
  status?: number;
}

export interface UploadListener {
  onProgress?(percent: number): void;
  onSuccess(address: string): void;
  onError(failure: UploadFailure): void;
}

/** From one `start` to its end. Whatever an earlier one still reports is ignored. */
interface Attempt extends UploadFailure {
  client?: Upload;
  token?: string | null;
  mayRenewToken: boolean;
  isRetrying?: boolean;
  /** While its bytes are on their way. */
  endTurn?(): void;
}

let uploadCount = 0;
let client: Promise<typeof import('tus-js-client')> | undefined;

/** Whoever imports a file that is still loading gets it in any order, and the first dozen photos went up shuffled. */
function loadClient() {
  client ??= import('tus-js-client').catch((error) => {
    client = undefined;
    throw error;
  });
  return client;
}

/** One file's bytes on their way. Every `start` goes on from the server's offset, and ends once unless it is aborted. */
export class ResumableUpload {
  private readonly number = ++uploadCount;
  private address?: string;
  private attempt?: Attempt;

  constructor(
    private readonly file: File,
    private readonly listener: UploadListener,
  ) {}

  /** A request has failed, and the next one is not due yet. */
  get isRetrying(): boolean {
    return this.attempt?.isRetrying ?? false;
  }

  start(mayRenewToken = true): void {
    this.abort();
    const attempt = { mayRenewToken };
    this.attempt = attempt;
    this.run(attempt).catch((error) => {
      log.error('An upload could not be started:', loggable(error));
      void this.handleError(attempt);
    });
  }

  /** The server keeps what it has received. */
  abort(): void {
    void this.attempt?.client?.abort();
    this.attempt?.endTurn?.();
    this.attempt = undefined;
  }

  private async run(attempt: Attempt): Promise<void> {
    const { Upload } = await loadClient();
    const { file, listener } = this;
    const whileCurrent =
      <Values extends unknown[]>(work: (...values: Values) => unknown) =>
      (...values: Values) =>
        void (attempt === this.attempt && work(...values));

    const endpoint = `${withoutLastSlash(config.APIHost)}/api/upload`;
    const client = new Upload(file, {
      endpoint,
      uploadUrl: this.address,
      metadata: { filename: file.name, filetype: file.type },
      retryDelays: RETRY_DELAYS_MS,
      storeFingerprintForResuming: false,
      onBeforeRequest: (request) => this.prepare(attempt, request),
      onAfterResponse: (request, response) => checkAnswer(attempt, request, response),
      onShouldRetry: () => {
        attempt.endTurn?.();
        attempt.isRetrying = attempt === this.attempt && isWorthRetrying(attempt);
        return attempt.isRetrying;
      },
      onUploadUrlAvailable: whileCurrent(() => {
        // A server behind a gateway need not know the path beneath which that offers it.
        client.url = client.url?.replace(/^.*\/api\/upload(?=\/)/, endpoint) ?? null;
        this.address = client.url ?? undefined;
      }),
      onProgress: whileCurrent((sent, total) => listener.onProgress?.((100 * sent) / total)),
      onSuccess: whileCurrent(() => {
        this.attempt = undefined;
        listener.onSuccess(String(client.url));
      }),
      onError: () => void this.handleError(attempt),
    });
    attempt.client = client;
    client.start();
  }

  private async prepare(attempt: Attempt, request: HttpRequest): Promise<void> {
    attempt.isRetrying = false;
    // To the request, a file that has vanished would look like a lost network.
    attempt.status = undefined;
    if (!(await isReadable(this.file))) throw new Error('The file cannot be read');
    const { size } = this.file;
    if (request.getMethod() === 'PATCH' && size > SMALL_BYTES) attempt.endTurn = await waitForTurn(size, this.number);
    // The client forgets an abort that comes before its first request.
    if (attempt !== this.attempt) {
      attempt.endTurn?.();
      throw new Error('Aborted');
    }
    attempt.status = NO_ANSWER;
    attempt.token = loginUserManager.getTokenFor(request.getURL());
    if (attempt.token) request.setHeader('Authorization', `Bearer ${attempt.token}`);
  }

  private async handleError(attempt: Attempt): Promise<void> {
    attempt.endTurn?.();
    if (attempt !== this.attempt) return;
    const isTokenStale = attempt.status === CLIENT_ERROR.UNAUTHORIZED && attempt.mayRenewToken;
    const failure = isTokenStale ? await renewToken(attempt) : attempt;
    if (attempt !== this.attempt) return;
    if (failure) {
      this.attempt = undefined;
      this.listener.onError({ status: failure.status });
    } else {
      this.start(false);
    }
  }
}

function checkAnswer(attempt: Attempt, request: HttpRequest, response: HttpResponse): void {
  const status = response.getStatus();
  attempt.status = status;
  attempt.endTurn?.();
  if (status < 300) attempt.mayRenewToken = true;
  // The client would take these for a forgotten upload, and begin again at the first byte.
  const saysNothingOfUpload = status === CLIENT_ERROR.UNAUTHORIZED || status >= SERVER_ERROR;
  if (request.getMethod() === 'HEAD' && saysNothingOfUpload) throw new Error(`Status ${status}`);
}

function isWorthRetrying({ status }: UploadFailure): boolean {
  if (status === undefined || !navigator.onLine) return false;
  return status === NO_ANSWER || status >= SERVER_ERROR || PASSING_REFUSALS.includes(status);
}

/** Answers nothing when there is a new token. */
async function renewToken({ token }: Attempt): Promise<UploadFailure | undefined> {
  try {
    if (loginUserManager.getToken() === token) await webApiHolder.requireClient().authApiService.refresh();
    return undefined;
  } catch (error) {
    return { status: (error as RefreshError).status ?? CLIENT_ERROR.UNAUTHORIZED };
  }
}
