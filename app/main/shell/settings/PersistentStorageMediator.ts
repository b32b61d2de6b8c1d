/*
 * Lets pages read and write persistent settings by passing two channels on to the service. Reading
 * a name that is not a setting gives `undefined`, while writing an unknown name or an unfit value
 * makes the service throw inside the handler.
 */
import type { Off } from '../../../runtime/api';
import { IpcPersistentStorageEvent } from '../../../shared/channels';
import type { Logger } from '../../../shared/logging';
import { EventMediator } from '../channels';
import { inject, injectable, TYPES } from '../container';
import type { PersistentStorageService } from './PersistentStorageService';

@injectable()
export class PersistentStorageMediator extends EventMediator {
  constructor(
    @inject(TYPES.Logger) logger: Logger,
    @inject(TYPES.PersistentStorage) private readonly service: PersistentStorageService,
  ) {
    super(logger, 'Persistent storage');
    this.initialize();
  }

  protected listen(): Off[] {
    return [
      this.channels.on(IpcPersistentStorageEvent.getValue, (_from, key) => this.service.get(key)),
      this.channels.on(IpcPersistentStorageEvent.setValue, (_from, key, value) => this.service.set(key, value)),
    ];
  }
}
