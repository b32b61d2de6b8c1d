/**
 * Runs, as source, in the own world of an application page. The first requests to a server that is trusted by hand fail
 * before anything is sent; this keeps a failure from the page until the host has said whether to make the request again.
 */
export function resendAfterTrust(eventName: string): void {
  if (window !== window.top) return;
  const { now } = Date;
  // Gives the absolute address if it is an HTTPS one. Otherwise it is undefined, and the callers
  // leave the request alone.
  const secureUrl = (url: string | URL) => URL.parse(url, document.baseURI)?.href.match(/^https:.*/)?.[0];

  // Asks by an event and takes the answer from a second one whose name ends in `id`, so that
  // several questions can be open at once. An abort meanwhile rejects with the signal's reason.
  function mayResend(url: string, sentTime: number, signal?: AbortSignal | null): Promise<boolean> {
    return new Promise((resolve, reject) => {
      const id = crypto.randomUUID();
      signal?.addEventListener('abort', () => reject(signal.reason), { once: true });
      // Listens before asking, because `dispatchEvent` runs its listeners at once and the answer
      // may come within that call.
      addEventListener(`${eventName}-${id}`, (event) => resolve((event as CustomEvent).detail), { once: true });
      dispatchEvent(new CustomEvent(eventName, { detail: JSON.stringify(['requestFailed', url, sentTime, id]) }));
    });
  }

  const plainFetch = window.fetch.bind(window);
  window.fetch = (input, init) => {
    const request = input instanceof Request ? input : undefined;
    const url = secureUrl(request?.url ?? String(input));
    if (!url || request?.bodyUsed) return plainFetch(input, init);
    // The copy has to be made before the first attempt, which uses up the body of the request.
    const [again, signal, sentTime] = [request?.clone() ?? input, init?.signal ?? request?.signal, now()];
    return plainFetch(input, init).catch(async (error) => {
      // A refusal gives the page the original error, as if nobody had been asked.
      if (signal?.aborted || !(await mayResend(url, sentTime, signal))) throw error;
      return plainFetch(again, init);
    });
  };

  type Opening = [method: string, url: string | URL];
  interface Attempt {
    opening: Opening;
    headers: [string, string][];
    body?: Parameters<XMLHttpRequest['send']>[0];
    sentTime: number;
    isHeld?: boolean;
  }
  const attempts = new WeakMap<XMLHttpRequest, Attempt>();

  async function holdFailure(request: XMLHttpRequest, event: Event): Promise<void> {
    const attempt = attempts.get(request);
    const url = attempt && secureUrl(attempt.opening[1]);
    if (!url) return;
    event.stopImmediatePropagation();
    // Lets the `loadend` that directly follows this error be stopped as well. All up to the first
    // `await` runs while the event is still being delivered, or stopping it would come too late.
    attempt.isHeld = true;
    const isAllowed = await mayResend(url, attempt.sentTime);
    // The page may have aborted the request meanwhile, or used it for another.
    if (attempts.get(request) !== attempt) return;
    attempts.delete(request);
    if (isAllowed && request.readyState === request.DONE) {
      request.open(...attempt.opening);
      // `open` has just recorded a new attempt. Without it a second failure goes straight to the
      // page and is not held again.
      attempts.delete(request);
      for (const header of attempt.headers) request.setRequestHeader(...header);
      request.send(attempt.body);
    } else {
      // An `abort()` on a finished request sets `readyState` back to 0 and raises no event, so the
      // page is told of it here.
      const outcome = request.readyState === request.DONE ? 'error' : 'abort';
      for (const type of [outcome, 'loadend']) request.dispatchEvent(new ProgressEvent(type));
    }
  }

  window.XMLHttpRequest = class extends XMLHttpRequest {
    constructor() {
      super();
      // Added in the constructor, hence ahead of any listener of the page, which
      // `stopImmediatePropagation` can then hold back.
      this.addEventListener('error', (event) => void holdFailure(this, event));
      this.addEventListener('loadend', (event) => attempts.get(this)?.isHeld && event.stopImmediatePropagation());
    }

    override open(...opening: Opening): void {
      super.open(...opening);
      // A new object for every `open`, by which `holdFailure` notices that the request has been
      // used again.
      attempts.set(this, { opening, headers: [], sentTime: 0 });
    }

    override setRequestHeader(name: string, value: string): void {
      super.setRequestHeader(name, value);
      attempts.get(this)?.headers.push([name, value]);
    }

    override send(body?: Attempt['body']): void {
      Object.assign(attempts.get(this) ?? {}, { body, sentTime: now() });
      super.send(body);
    }
  };
}
