/*
 * Connects the cookie channels to the cookie service. Each handler drops the sender, hands the
 * remaining arguments on and returns the service's promise as its result.
 */
import type { Off } from '../../../runtime/api';
import { CookiesEvent } from '../../../shared/channels';
import type { Logger } from '../../../shared/logging';
import { EventMediator } from '../channels';
import { inject, injectable, TYPES } from '../container';
import type { CookiesService } from './CookiesService';

@injectable()
export class CookiesMediator extends EventMediator {
  constructor(
    @inject(TYPES.Logger) logger: Logger,
    @inject(TYPES.CookiesService) private readonly service: CookiesService,
  ) {
    super(logger, 'Cookies');
    // TypeScript assigns this.service only after super() has returned, so handlers registered from
    // here on find the service in place.
    this.initialize();
  }

  protected listen(): Off[] {
    return [
      this.channels.handle(CookiesEvent.Get, (_from, filter) => this.service.get(filter)),
      this.channels.handle(CookiesEvent.Set, (_from, cookie) => this.service.set(cookie)),
      this.channels.handle(CookiesEvent.Delete, (_from, name, url) => this.service.delete(name, url)),
      this.channels.handle(CookiesEvent.ClearSpecific, (_from, url) => this.service.clearSpecific(url)),
      this.channels.handle(CookiesEvent.ClearAll, () => this.service.clearAll()),
      this.channels.handle(CookiesEvent.Flush, () => this.service.flush()),
    ];
  }
}
