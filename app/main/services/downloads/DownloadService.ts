/*
 * Asks the user for a target through a desktop dialog, then hands the transfer to a download
 * handler and shows a notification once it is done. A single file, a batch and a download that a
 * session's page starts all end in `whenChosen`, which waits for the answer and puts the transfer
 * in one shared queue. Dialogs may therefore overlap while transfers do not, and transfers run in
 * the order of the answers, not of the requests. What fails in a dialog or a transfer ends in the
 * log there.
 */
import { basename, dirname, join } from 'node:path';
import type { DesktopRuntime, FileDialog, Session } from '../../../runtime/api';
import type { Logger } from '../../../shared/logging';
import type { DownloadRequest } from '../../../shared/records';
import { inject, injectable, TYPES } from '../../shell/container';
import { namedFile } from '../../shell/entry/fileOfLink';
import type { I18nService } from '../../shell/i18n/I18nService';
import { loggable } from '../../shell/logging/loggable';
import type { ApplicationStateService } from '../../shell/state/ApplicationStateService';
import { JobQueue } from '../../shell/timing/JobQueue';
import type { NotificationService } from '../notifications/NotificationService';
import type { DownloadHandlerStrategy } from './DownloadHandlerStrategy';
import type { SingleDownload } from './downloadTypes';
import { fittingName } from './fittingName';

/** Asks where to save at once, and saves one job after the other. Nobody waits for an answer: a failure is logged. */
@injectable()
export class DownloadService {
  /**
   * Shared by single files and batches, so neither kind runs beside the other.
   */
  private readonly queue = new JobQueue();
  /**
   * Holds sessions weakly, so that an entry here does not keep a session alive.
   */
  private readonly followed = new WeakSet<Session>();

  constructor(
    @inject(TYPES.Logger) private readonly logger: Logger,
    @inject(TYPES.I18n) private readonly translations: I18nService,
    @inject(TYPES.ApplicationStateService) private readonly applicationState: ApplicationStateService,
    @inject(TYPES.DownloadHandlerStrategy) private readonly handlers: DownloadHandlerStrategy,
    @inject(TYPES.NotificationService) private readonly notifications: NotificationService,
    @inject(TYPES.Runtime) private readonly runtime: DesktopRuntime,
  ) {}

  @loggable({
    withArguments: true,
    // Only the logged copy loses its stream; the method still gets the file with its content.
    maskArguments: (file: SingleDownload) => [{ ...file, content: undefined }],
  })
  downloadSingle(file: SingleDownload): Promise<void> {
    const handler = this.handlers.getSingleFileDownloadHandler();
    const dialog = { ...this.dialogAt(this.getDefaultPath(file.name)), filters: this.filtersFor(file.extension) };
    const choice = this.runtime.dialogs.saveFile(dialog);
    const giveUp = () => file.content?.destroy();
    // Without a path nobody will read the stream, so it is destroyed, both after a cancelled
    // dialog and after a failed one. The second handler also keeps this side chain from rejecting;
    // the error itself is logged in `whenChosen`, which awaits the same promise.
    choice.then((path) => path || giveUp(), giveUp);
    return this.whenChosen(choice, async (path) => {
      // The user may have changed the name in the dialog: "/home/a/x.pdf" is saved in "/home/a" as
      // "x.pdf", whatever `file.name` was.
      const [folder, name] = [dirname(path), basename(path)];
      await handler.downloadSingle({ ...file, name }, folder);
      this.announce(this.notifications.notifyDownloadSingleFile(name, folder));
    });
  }

  @loggable({ withArguments: true })
  async downloadMultiple(batch: DownloadRequest): Promise<void> {
    // The second file is read only to tell a batch of one from a larger one. An empty batch
    // returns before a dialog opens.
    const [first, second] = batch.files;
    if (!first) return;
    const handler = this.handlers.getSuitableFileDownloadHandler(batch);
    const choice = this.runtime.dialogs.chooseFolder(this.dialogAt(this.getDefaultDirectory()));
    await this.whenChosen(choice, async (folder) => {
      await handler.downloadMultiple(batch, folder);
      // A batch of one is announced like a single file, under the name it had in the request.
      if (second) this.announce(this.notifications.notifyDownloadMultipleFiles(folder));
      else this.announce(this.notifications.notifyDownloadSingleFile(first.name, folder));
    });
  }

  /** Saves what the suite's pages offer for download: no link of theirs is marked, and the engine itself saves nothing. */
  followSession(session: Session): void {
    // A second listener on the same session would open two dialogs for one download.
    if (this.followed.has(session)) return;
    this.followed.add(session);
    // Without a file name the link takes its place, and `namedFile` gets it twice.
    session.onDownload(({ url, sizeBytes: size, fileName = url, content }) => {
      void this.downloadSingle({ ...namedFile(url, fileName), size, content });
    });
  }

  getDefaultDirectory(): string {
    return this.runtime.app.folder('downloads');
  }

  /**
   * The name is cut to what a file system takes before it is joined, so the folder's length does
   * not count towards the limit.
   */
  getDefaultPath(name: string): string {
    return join(this.getDefaultDirectory(), fittingName(name));
  }

  private async whenChosen(choice: Promise<string | undefined>, job: (path: string) => Promise<void>): Promise<void> {
    try {
      const path = await choice;
      // The job is added only now, so an open dialog does not hold up the queue. An undefined or
      // empty path means that nothing was chosen, and no job is added.
      await (path ? this.queue.add(() => job(path)) : this.queue.drain());
    } catch (error) {
      this.logger.error(error);
    }
  }

  /** The next job does not wait for a desktop that is slow to answer. */
  private announce(notification: Promise<void>): void {
    notification.catch((error) => this.logger.error(error));
  }

  private dialogAt(defaultPath: string): FileDialog {
    const { t } = this.translations.i18n;
    return {
      parent: this.applicationState.findMainWindow(),
      title: t('download-service-save-dialog-title'),
      buttonLabel: t('download-service-save-button-label'),
      labels: {
        cancel: t('cancel'),
        replace: t('download-service-keep-both'),
        parentFolder: t('download-service-parent-folder'),
        fileName: t('download-service-file-name'),
      },
      defaultPath,
    };
  }

  /**
   * "pdf" gives the filter for all files first and then one whose name begins with "PDF-"; without
   * an extension only the first is offered.
   */
  private filtersFor(extension: string | undefined): FileDialog['filters'] {
    const { t } = this.translations.i18n;
    const all = { name: t('download-service-all-files'), extensions: ['*'] };
    if (!extension) return [all];
    return [all, { name: `${extension.toUpperCase()}-${t('download-service-file')}`, extensions: [extension] }];
  }
}
