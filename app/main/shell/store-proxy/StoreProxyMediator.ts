import { randomUUID } from 'node:crypto';
import { buildSettings } from '../../../shared/buildSettings';
import { IpcStoreProxyEvent } from '../../../shared/channels';
import { createDeferred, type Deferred } from '../../../shared/createDeferred';
import type { Logger } from '../../../shared/logging';
import { type StoreRequest, type StoreResponse, Window } from '../../../shared/records';
import type { StoreInitializer } from '../../../shared/stores';
import { IpcMainMediator, sendToPage } from '../channels';
import { lazyInject, TYPES } from '../container';
import { withinTime } from '../timing/withinTime';
import type { WindowManagementService } from '../windows/WindowManagementService';

/**
 * A field of type `boolean` becomes `Promise<boolean>`. A method keeps its arguments, and a result
 * that was a promise already isn't wrapped twice.
 */
type AsyncStoreProxy<State> = {
  readonly [Key in keyof State]: State[Key] extends (...args: infer Args) => infer Result
    ? (...args: Args) => Promise<Awaited<Result>>
    : Promise<State[Key]>;
};

/** Reaches stores that live in a page as if they were local. Every request ends in an answer or a failure. */
export abstract class StoreProxyMediator extends IpcMainMediator {
  /**
   * Shared by the instances of all subclasses, so whichever of them hears a response can settle
   * it. The random ids keep their requests apart.
   */
  private static readonly pendingResponses = new Map<string, Deferred<unknown>>();

  @lazyInject(TYPES.WindowManagementService) private readonly windowManagementService!: WindowManagementService;
  private readonly storesMap = new Map<string, unknown>();

  constructor(logger: Logger) {
    super(logger, []);
    this.registerEventHandler({
      name: IpcStoreProxyEvent.response,
      handler: (_from, response) => this.settle(response),
    });
  }

  registerStoreListener<State extends object>(
    initializer: StoreInitializer<State>,
    storeName: string,
    windowTokens: Window[] = [Window.Main],
  ): AsyncStoreProxy<State> {
    // The first registration of a name decides: a later call gets the same proxy, and its
    // initializer and windows are ignored.
    if (!this.storesMap.has(storeName)) {
      const { methodNames, fieldNames } = this.getMethodNames(initializer);
      this.storesMap.set(storeName, this.createAsyncStoreProxy(storeName, methodNames, fieldNames, windowTokens));
    }
    return this.storesMap.get(storeName) as AsyncStoreProxy<State>;
  }

  initializeStoreListener(storeName: string, callback: (state: Record<string, unknown>) => unknown): void {
    this.registerEventHandler({
      name: IpcStoreProxyEvent.stateChanged,
      handler: (_from, report) => report.storeName === storeName && callback(report.state),
    });
  }

  /** The initializer runs here, in the host, so it must need neither a real store nor a page. */
  getMethodNames<State extends object>(
    initializer: StoreInitializer<State>,
  ): { methodNames: string[]; fieldNames: string[] } {
    // Setting does nothing and getting yields an empty object, so an initializer that reads a
    // field while it builds the state finds `undefined`.
    const state = initializer(
      () => {},
      () => ({}) as State,
      {} as never,
    );
    const isMethod = (name: string) => typeof Reflect.get(state, name) === 'function';
    const names = Object.keys(state);
    return { methodNames: names.filter(isMethod), fieldNames: names.filter((name) => !isMethod(name)) };
  }

  createAsyncStoreProxy<State>(
    storeName: string,
    methodNames: string[],
    fieldNames: string[],
    windowTokens: Window[],
  ): AsyncStoreProxy<State> {
    const ask = (request: Pick<StoreRequest, 'type' | 'property' | 'args'>) =>
      this.sendIpcRequest({ storeName, ...request, requestId: randomUUID() }, windowTokens);
    // Without a prototype, names such as `constructor` yield nothing instead of something
    // inherited.
    const proxy = Object.create(null);
    for (const property of methodNames) proxy[property] = (...args: unknown[]) => ask({ type: 'set', property, args });
    // Not enumerable: printing the proxy must not send requests.
    for (const property of fieldNames)
      Object.defineProperty(proxy, property, { get: () => ask({ type: 'get', property }) });
    return proxy;
  }

  /**
   * Each open window among the tokens gets the same request with the same id, so the first answer
   * counts and later ones are dropped.
   */
  async sendIpcRequest(request: StoreRequest, windowTokens: Window[]): Promise<unknown> {
    const subject = `${request.storeName}.${request.property}`;
    // A token without a window adds nothing to the list.
    const windows = windowTokens.flatMap((token) => this.windowManagementService.getWindow(token) ?? []);
    if (windows.length === 0) throw new Error(`No window is open to answer ${subject}`);

    const response = createDeferred<unknown>();
    // Parked before the sending, so that no answer can come too early to be matched.
    StoreProxyMediator.pendingResponses.set(request.requestId, response);
    try {
      for (const window of windows) sendToPage(window.contents, IpcStoreProxyEvent.request, request);
      return await withinTime(response, buildSettings.pageAnswerLimitMs, `No page answered ${subject} in time`);
    } finally {
      // Runs after a timeout or a failed sending, too. An answer that comes later finds no entry
      // and is ignored.
      StoreProxyMediator.pendingResponses.delete(request.requestId);
    }
  }

  private settle({ requestId, result, error }: StoreResponse): void {
    const response = StoreProxyMediator.pendingResponses.get(requestId);
    // Only `undefined` means success: an empty error text still rejects.
    if (error === undefined) response?.resolve(result);
    else response?.reject(new Error(error));
  }
}
