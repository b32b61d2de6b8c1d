/*
 * Lets pages use the in-memory store over four channels: reading, setting, removing and clearing.
 * The three that change something answer with a value, which a page that sends synchronously gets
 * back.
 */
import type { Off } from '../../../runtime/api';
import { IpcTemporaryStorageEvent } from '../../../shared/channels';
import type { Logger } from '../../../shared/logging';
import { EventMediator } from '../channels';
import { inject, injectable, TYPES } from '../container';
import type { TemporaryStorageService } from './TemporaryStorageService';

@injectable()
export class TemporaryStorageMediator extends EventMediator {
  constructor(
    @inject(TYPES.Logger) logger: Logger,
    @inject(TYPES.TemporaryStorage) private readonly service: TemporaryStorageService,
  ) {
    super(logger, 'Temporary storage');
    this.initialize();
  }

  protected listen(): Off[] {
    return [
      this.channels.on(IpcTemporaryStorageEvent.getValue, (_from, key) => this.service.get(key)),
      this.channels.on(IpcTemporaryStorageEvent.setValue, (_from, key, value) => {
        this.service.set(key, value);
        // Answers with the value just stored, so setting `{ n: 1 }` returns `{ n: 1 }`.
        return value;
      }),
      this.channels.on(IpcTemporaryStorageEvent.removeValue, (_from, key) => {
        this.service.remove(key);
        // Says that the request was handled, not that the key existed: removing an unknown key
        // gives `true` as well.
        return true;
      }),
      this.channels.on(IpcTemporaryStorageEvent.clearAllData, () => {
        this.service.clear();
        return true;
      }),
    ];
  }
}
