/*
 * Builds the page's WebApi client and hands it out. init equips the client with its interceptors
 * before storing it and resolving ready, so nobody gets one without them. requireClient throws
 * until then; early callers await waitUntilReady first.
 */
import { createDeferred } from '../../../shared/createDeferred';
import type { WebLogger } from '../../core/logging';
import { loginUserManager } from '../session';
import { ResponseHandlerInterceptor } from './ResponseHandlerInterceptor';
import { TokenInterceptor } from './TokenInterceptor';
import { WebApi, type WebApiOptions } from './WebApi';

/** Keeps the page's one legacy client, which a change of server replaces. */
export class WebApiHolder {
  client?: WebApi;
  private readonly ready = createDeferred();

  init(options: WebApiOptions, log: WebLogger): void {
    const client = new WebApi(options, log);
    // Looks the client up at each refresh, so it uses the one that is current by then.
    const refresh = () => this.requireClient().authApiService.refresh();
    client.setInterceptors([new TokenInterceptor(loginUserManager, refresh), new ResponseHandlerInterceptor()]);
    this.client = client;
    this.ready.resolve();
  }

  waitUntilReady(): Promise<void> {
    return this.ready;
  }

  requireClient(): WebApi {
    if (!this.client) throw new Error('Legacy WebApi client is not initialized');
    return this.client;
  }
}

export const webApiHolder = new WebApiHolder();
