import { injectable } from '../../shell/container';
import { JobQueue } from '../../shell/timing/JobQueue';
import { BaseDownloadHandler } from './BaseDownloadHandler';
import type { DownloadFile } from './downloadTypes';

/** The browser opens no more to one server. A file that waited in it for one would pass for a silent server. */
const LINES = 6;

/** All files at once, as far as there are lines; the first failure fails the batch, while the others run on to their end. */
@injectable()
export class ParallelDownloadHandler extends BaseDownloadHandler {
  protected downloadEach(files: DownloadFile[], download: (file: DownloadFile) => Promise<void>): Promise<unknown> {
    const lines = Array.from({ length: LINES }, () => new JobQueue());
    return Promise.all(files.map((file, index) => lines[index % LINES]?.add(() => download(file))));
  }
}
