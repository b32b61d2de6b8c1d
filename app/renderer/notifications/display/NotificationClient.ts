import type { LocalizationManager } from '../../core/i18n';
import type { NotificationData } from '../clientMessage';
import type { NotificationRecord } from '../content/NotificationBuilder';
import { NonPersistenceNotification } from './NonPersistenceNotification';
import type { NotificationStrategy } from './NotificationStrategy';

export class NotificationClient {
  strategy?: NotificationStrategy = 'serviceWorker' in navigator ? new NonPersistenceNotification() : undefined;

  constructor(readonly localizationManager: LocalizationManager) {}

  getPermission(): NotificationPermission {
    return Notification.permission;
  }

  /** An engine answers by promise or by callback. */
  requestPermission(): Promise<NotificationPermission> {
    return new Promise((resolve, reject) => Notification.requestPermission(resolve)?.then(resolve, reject));
  }

  showNotification(record: NotificationRecord): void {
    void this.strategy?.show(record);
  }

  closeNotification(tag?: string): void {
    this.strategy?.close(tag);
  }

  getData(): NotificationData | undefined {
    return this.strategy?.getData();
  }
}
