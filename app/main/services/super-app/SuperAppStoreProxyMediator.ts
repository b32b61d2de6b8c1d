/*
 * Links two stores of the messenger page to the embedded services. Changes reported by the page
 * arrive at the listeners, which pass on a chosen service or end them all at a sign-out. In the
 * other direction a choice is written to the page's store, so that the page stays the one place
 * that decides which service is active.
 */
import * as z from 'zod/mini';
import type { Logger } from '../../../shared/logging';
import { sessionStoreName, sesstionStoreInitializer } from '../../../shared/stores/sessionState';
import {
  type ActiveService,
  activeServiceSchema,
  superAppStoreInitializer,
  superAppStoreName,
} from '../../../shared/stores/superAppState';
import { inject, injectable, lazyInject, TYPES } from '../../shell/container';
import { StoreProxyMediator } from '../../shell/store-proxy';
import type { SuperAppService } from './SuperAppService';

/** Keeps the embedded services in step with the messenger page: with its choice of one, and with its sign-out. */
@injectable()
export class SuperAppStoreProxyMediator extends StoreProxyMediator {
  /**
   * The two classes need each other, so this one is looked up on first use and not while either is
   * being built.
   */
  @lazyInject(TYPES.SuperAppService) private static readonly superAppService: SuperAppService;

  /**
   * Field initializers run right after super(), so both stores are registered before the
   * constructor attaches their listeners.
   */
  readonly superAppStore = this.registerStoreListener(superAppStoreInitializer, superAppStoreName);
  readonly sessionStore = this.registerStoreListener(sesstionStoreInitializer, sessionStoreName);

  constructor(@inject(TYPES.Logger) logger: Logger) {
    super(logger);
    this.initializeStoreListener(superAppStoreName, (state) => this.handleActiveServiceChanged(state));
    this.initializeStoreListener(sessionStoreName, (state) => this.handleSessionStoreChanged(state));
  }

  handleActiveServiceChanged({ activeService }: Record<string, unknown>): void {
    if (!activeService) return;
    // Throws on a malformed choice, so the service sees only what fits the schema.
    const service = z.parse(activeServiceSchema, activeService);
    // The service has logged its failure, and no page waits for an answer.
    SuperAppStoreProxyMediator.superAppService.setActiveService(service).catch(() => {});
  }

  handleSessionStoreChanged({ isAuthorized }: Record<string, unknown>): void {
    // A state without the field is no sign-out, hence the strict comparison.
    if (isAuthorized === false) SuperAppStoreProxyMediator.superAppService.shutdownActiveServices();
  }

  /**
   * Changes nothing in the window by itself; the views follow when the page reports its new state.
   */
  handleSetActiveService(service: ActiveService): Promise<void> {
    return this.superAppStore.setActiveService(service);
  }
}
