import { IpcDownloadEvent } from '../../../shared/channels';
import type { Logger } from '../../../shared/logging';
import { IpcMainMediator } from '../../shell/channels';
import { inject, injectable, TYPES } from '../../shell/container';
import type { DownloadService } from './DownloadService';

@injectable()
export class DownloadIpcMainMediator extends IpcMainMediator {
  constructor(@inject(TYPES.Logger) logger: Logger, @inject(TYPES.DownloadService) downloads: DownloadService) {
    super(logger, [
      { name: IpcDownloadEvent.downloadMultiple, handler: (_from, batch) => downloads.downloadMultiple(batch) },
    ]);
  }
}
