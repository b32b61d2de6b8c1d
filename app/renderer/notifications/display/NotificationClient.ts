import type { LocalizationManager } from '../../core/i18n';
import { log } from '../../core/logging';
import type { NotificationData } from '../clientMessage';
import type { NotificationRecord } from '../content/NotificationBuilder';
import { NonPersistenceNotification } from './NonPersistenceNotification';
import type { NotificationStrategy } from './NotificationStrategy';

export class NotificationClient {
  strategy?: NotificationStrategy = 'serviceWorker' in navigator ? new NonPersistenceNotification() : undefined;

  private permission: NotificationPermission = 'default';

  constructor(readonly localizationManager: LocalizationManager) {}

  getPermission(): NotificationPermission {
    return this.permission;
  }

  /** The engine is asked only when its answer changes: the whole page waits for it for as long as the browser is busy. */
  followPermission(): () => void {
    const ask = () => {
      this.permission = Notification.permission;
    };
    ask();
    const controller = new AbortController();
    navigator.permissions
      .query({ name: 'notifications' })
      .then((status) => status.addEventListener('change', ask, { signal: controller.signal }))
      .catch((error) => log.error('The permission to notify is not followed', error));
    return () => controller.abort();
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
