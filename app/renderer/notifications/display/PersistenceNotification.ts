import { channel } from '../../core/bus';
import { log } from '../../core/logging';
import { CLIENT_MESSAGE } from '../clientMessage';
import type { NotificationRecord } from '../content/NotificationBuilder';
import type { NotificationStrategy } from './NotificationStrategy';

/** Shows through the service worker. Whoever selects this strategy also registers "service-worker.js". */
export class PersistenceNotification implements NotificationStrategy {
  show({ title, options }: NotificationRecord): Promise<void> {
    return navigator.serviceWorker.ready
      .then((registration) => registration.showNotification(title, options))
      .catch((error) => log.error('The notification was not shown', error));
  }

  close(tag?: string): void {
    navigator.serviceWorker.ready
      .then(async (registration) => {
        for (const notification of await registration.getNotifications({ tag })) notification.close();
      })
      .catch((error) => log.error('The notification was not closed', error));
  }

  getData(): undefined {
    return undefined;
  }

  listen(): () => void {
    const relay = ({ data }: MessageEvent) => channel('sw-channel').trigger(CLIENT_MESSAGE, data);
    navigator.serviceWorker.addEventListener('message', relay);
    return () => navigator.serviceWorker.removeEventListener('message', relay);
  }
}
