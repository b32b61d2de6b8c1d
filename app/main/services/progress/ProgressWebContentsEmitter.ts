import type { Contents } from '../../../runtime/api';
import { IpcProgressEvent } from '../../../shared/channels';
import type { Logger } from '../../../shared/logging';
import { WebContentsEmitter } from '../../shell/channels';
import { inject, injectable, TYPES } from '../../shell/container';

@injectable()
export class ProgressWebContentsEmitter extends WebContentsEmitter {
  constructor(@inject(TYPES.Logger) logger: Logger) {
    super(logger);
  }

  progress(page: Contents, value: number): void {
    this.emit(page, IpcProgressEvent.applicationProgress, value);
  }
}
