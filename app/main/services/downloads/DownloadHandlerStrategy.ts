import type { Logger } from '../../../shared/logging';
import type { DownloadRequest } from '../../../shared/records';
import { inject, injectable, TYPES } from '../../shell/container';
import type { BaseDownloadHandler } from './BaseDownloadHandler';
import { FileSize } from './downloadTypes';

const SMALL_SET = { fileCount: 10, sizeBytes: 200 * FileSize.MB };

@injectable()
export class DownloadHandlerStrategy {
  constructor(
    @inject(TYPES.Logger) private readonly logger: Logger,
    @inject(TYPES.QueuedDownloadHandler) private readonly queued: BaseDownloadHandler,
    @inject(TYPES.ParallelDownloadHandler) private readonly parallel: BaseDownloadHandler,
  ) {}

  getSingleFileDownloadHandler(): BaseDownloadHandler {
    return this.queued;
  }

  getSuitableFileDownloadHandler({ files, size }: DownloadRequest): BaseDownloadHandler {
    const isSmallSet = files.length <= SMALL_SET.fileCount && size <= SMALL_SET.sizeBytes;
    const handler = isSmallSet ? this.parallel : this.queued;
    this.logger.debug(`Start using ${handler.constructor.name}`);
    return handler;
  }
}
