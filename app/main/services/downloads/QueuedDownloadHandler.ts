import { injectable } from '../../shell/container';
import { BaseDownloadHandler } from './BaseDownloadHandler';
import type { DownloadFile } from './downloadTypes';

/** File by file; the first failure ends the batch. */
@injectable()
export class QueuedDownloadHandler extends BaseDownloadHandler {
  protected async downloadEach(files: DownloadFile[], download: (file: DownloadFile) => Promise<void>): Promise<void> {
    for (const file of files) await download(file);
  }
}
