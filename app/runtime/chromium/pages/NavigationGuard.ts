import type { Protocol } from 'devtools-protocol';
import type { Download, NavigationKind } from '../../api';
import { APP_ORIGIN } from '../../common/BaseApplication';
import type { Page } from '../engine/Engine';

type Paused = Protocol.Fetch.RequestPausedEvent;

interface NavigationRules {
  allows(url: string, kind: NavigationKind): boolean;
  /** Nothing unless the request failed for its certificate; else whether that is trusted now. */
  certificateVerdict(url: string): Promise<boolean> | undefined;
  /** Set for pages of the default session, whose top document is never a foreign one. */
  keepsToApplication?: { download(download: Download): void; refused(url: string): void };
}

export function isApplicationUrl(url: string): boolean {
  return url.startsWith(`${APP_ORIGIN}/`);
}

function headerOf({ responseHeaders }: Paused, name: string): string | undefined {
  return responseHeaders?.find((header) => header.name.toLowerCase() === name)?.value;
}

/** Holds every request for a top document until the host has had its say. */
export class NavigationGuard {
  /** Loads that the host began and that have no document yet. */
  hostLoads = 0;
  lastError = 'Failed';
  private isHistoryOrReload = false;
  private repeatedUrl: string | undefined;
  private owedLoad: string | undefined;

  constructor(
    private readonly page: Page,
    private readonly rules: NavigationRules,
  ) {
    const { link, targetId } = page;
    link.on('Page.frameStartedNavigating', ({ frameId, navigationType }) => {
      if (frameId !== targetId || /samedocument/i.test(navigationType)) return;
      this.isHistoryOrReload = navigationType !== 'differentDocument';
    });
    link.on('Fetch.requestPaused', (paused) => {
      if (paused.resourceType !== 'Document') return;
      const verdict = paused.responseErrorReason && rules.certificateVerdict(paused.request.url);
      if (verdict) void verdict.then((isTrusted) => this.repeatOrFail(paused, isTrusted));
      else this.decide(paused);
    });
  }

  install(): Promise<unknown> {
    const patterns: Protocol.Fetch.RequestPattern[] = [
      { resourceType: 'Document', requestStage: 'Request' },
      { resourceType: 'Document', requestStage: 'Response' },
    ];
    // For `guardDrawings`. Uploads and other requests never come by: held, they would take many times as long.
    if (this.rules.keepsToApplication) patterns.push({ resourceType: 'Image', requestStage: 'Response' });
    return this.page.link.send('Fetch.enable', { patterns });
  }

  /** A load of the host's own, of which the routes are not asked. */
  async navigate(url: string): Promise<Protocol.Page.NavigateResponse> {
    this.hostLoads++;
    try {
      const outcome = await this.page.link.send('Page.navigate', { url });
      const { owedLoad } = this;
      this.owedLoad = undefined;
      return owedLoad ? await this.navigate(owedLoad) : outcome;
    } finally {
      this.hostLoads--;
    }
  }

  /** Never passed on as it is: the browser's warning page would offer a way around the judge. */
  private repeatOrFail({ requestId, request, frameId }: Paused, isTrusted: boolean): void {
    const { link, targetId } = this.page;
    const url = request.url + (request.urlFragment ?? '');
    // Only once: a server that keeps changing its certificate would be visited for ever.
    const repeats = isTrusted && request.method === 'GET' && url !== this.repeatedUrl;
    this.repeatedUrl = repeats ? url : undefined;
    link.tell('Fetch.failRequest', { requestId, errorReason: repeats ? 'Aborted' : 'Failed' });
    if (!repeats) return;
    if (frameId === targetId && this.hostLoads > 0) this.owedLoad = url;
    else link.tell('Page.navigate', { url, frameId });
  }

  private decide(paused: Paused): void {
    const { link, targetId } = this.page;
    const { requestId } = paused;
    let mayPass = false;
    try {
      const isAnswer = paused.responseStatusCode !== undefined || paused.responseErrorReason !== undefined;
      mayPass = paused.frameId !== targetId || (isAnswer ? this.acceptsAnswer(paused) : this.acceptsRequest(paused));
    } finally {
      // "Aborted" leaves the old document in place.
      if (mayPass) link.tell('Fetch.continueRequest', { requestId });
      else link.tell('Fetch.failRequest', { requestId, errorReason: 'Aborted' });
    }
  }

  private acceptsRequest({ request, redirectedRequestId }: Paused): boolean {
    if (redirectedRequestId || this.isHistoryOrReload || this.hostLoads > 0) return true;
    // The browser sends this wish with every document's request. A link marked as a download leaves the document alone.
    if (!this.rules.keepsToApplication && !request.headers['Upgrade-Insecure-Requests']) return true;
    const url = request.url + (request.urlFragment ?? '');
    if (this.rules.allows(url, request.method === 'GET' ? 'navigate' : 'submit')) return true;
    if (isApplicationUrl(url)) this.rules.keepsToApplication?.refused(url);
    return false;
  }

  private acceptsAnswer(paused: Paused): boolean {
    const { request, responseStatusCode: status = 0, responseErrorReason } = paused;
    const location = status >= 300 && status < 400 && headerOf(paused, 'location');
    if (location) {
      const { href } = new URL(location, request.url);
      // For another scheme the browser would put a question of its own into the window.
      return this.rules.allows(href, 'redirect') && /^https?:/.test(href);
    }
    this.lastError = responseErrorReason ?? `HTTP ${status}`;
    const isFile = headerOf(paused, 'content-disposition')?.startsWith('attachment');
    // The browser would put an error page in the place of the page that asked for the file.
    if (isFile && status >= 400 && this.hostLoads === 0) return false;
    const { keepsToApplication } = this.rules;
    if (!keepsToApplication || isApplicationUrl(request.url)) return true;
    const isWebPage = headerOf(paused, 'content-type')?.startsWith('text/html');
    if (status === 200 && (!isWebPage || isFile)) {
      const sizeBytes = Number(headerOf(paused, 'content-length')) || 0;
      keepsToApplication.download({ url: request.url + (request.urlFragment ?? ''), sizeBytes });
    }
    return false;
  }
}
