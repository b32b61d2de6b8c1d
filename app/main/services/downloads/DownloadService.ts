import type { Logger } from '../../../shared/logging';
import { inject, injectable, TYPES } from '../../shell/container';

export interface SingleDownload {
  name: string;
  extension: string | undefined;
  url: string;
  /** In bytes. */
  size: number;
}

/** Saving files is not built yet. */
@injectable()
export class DownloadService {
  constructor(@inject(TYPES.Logger) private readonly logger: Logger) {}

  downloadSingle({ name }: SingleDownload): void {
    this.logger.warn(`Saving files is not available yet: ${name}`);
  }
}
