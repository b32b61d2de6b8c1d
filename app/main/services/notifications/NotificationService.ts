import type { DesktopRuntime, Notice, ShownNotice } from '../../../runtime/api';
import type { Logger } from '../../../shared/logging';
import type { PageNotice } from '../../../shared/records';
import { type HostServices, inject, injectable, TYPES } from '../../shell/container';
import type { I18nService } from '../../shell/i18n/I18nService';

enum NotificationButton {
  Show = 0,
}

/** The desktop's own notifications, for what host and page have to tell. */
@injectable()
export class NotificationService {
  constructor(
    @inject(TYPES.Logger) private readonly logger: Logger,
    @inject(TYPES.I18n) private readonly translations: I18nService,
    @inject(TYPES.IconStrategy) private readonly icons: HostServices['IconStrategy'],
    @inject(TYPES.Runtime) private readonly runtime: DesktopRuntime,
  ) {}

  /** The desktop is asked anew each time: at log-in its service may start later than we do. */
  notify(notice: Notice): Promise<ShownNotice> {
    return this.runtime.notify(notice).catch((cause) => {
      throw new Error('Notifications are not supported in this environment', { cause });
    });
  }

  /** The page plays its own sound. Without a picture of the chat, the product's stands in. */
  notifyForPage({ title, body, iconBase64 }: PageNotice): Promise<ShownNotice> {
    const icon = iconBase64 ? { png: Buffer.from(iconBase64, 'base64') } : this.icons.getDefaultIcon();
    const clickLabel = this.translations.i18n.t('notify-show-button-text');
    return this.notify({ title, body, icon, isSilent: true, clickLabel });
  }

  notifyDownloadSingleFile(fileName: string, folder: string): Promise<void> {
    return this.notifyDownload(this.translations.i18n.t('notify-single-file-download-title'), fileName, folder);
  }

  notifyDownloadMultipleFiles(folder: string): Promise<void> {
    const { t } = this.translations.i18n;
    return this.notifyDownload(
      t('notify-multiple-files-download-title'),
      t('notify-multiple-files-download-body'),
      folder,
    );
  }

  private async notifyDownload(title: string, body: string, folder: string): Promise<void> {
    const actions = [this.translations.i18n.t('notify-show-button-text')];
    const notice = await this.notify({ title, body, icon: this.icons.getDefaultIcon(), actions });
    const openFolder = () => this.runtime.app.openPath(folder).catch((error) => this.logger.error(error));
    notice.on('click', openFolder);
    notice.on('action', (index) => index === NotificationButton.Show && openFolder());
  }
}
