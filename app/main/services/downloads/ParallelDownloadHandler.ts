import { injectable } from '../../shell/container';
import { BaseDownloadHandler } from './BaseDownloadHandler';
import type { DownloadFile } from './downloadTypes';

/** All files at once; the first failure fails the batch, while the others run on to their end. */
@injectable()
export class ParallelDownloadHandler extends BaseDownloadHandler {
  protected downloadEach(files: DownloadFile[], download: (file: DownloadFile) => Promise<void>): Promise<unknown> {
    return Promise.all(files.map(download));
  }
}
