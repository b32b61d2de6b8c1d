/*
 * Registers the notification client and the two directors with the injector. Each is handed over
 * as a factory, and the one for calls asks the same container for the client it needs.
 */
import type { ServiceSet } from '../core/injector';
import { IncomeCallNotificationDirector } from './content/IncomeCallNotificationDirector';
import { IncomeMessageNotificationDirector } from './content/IncomeMessageNotificationDirector';
import { NotificationClient } from './display/NotificationClient';

/**
 * Merged into the injector's own interface: a key used in `register` has to be spelled the same
 * here.
 */
declare module '../core/injector' {
  interface PageServices {
    'notification.client': NotificationClient;
    'notification.income.message.director': IncomeMessageNotificationDirector;
    'notification.income.call.director': IncomeCallNotificationDirector;
  }
}

export const notificationServices: ServiceSet = {
  register(services) {
    services.set('notification.client', () => new NotificationClient(services.get('localization.manager')));
    services.set('notification.income.message.director', () => new IncomeMessageNotificationDirector());
    services.set(
      'notification.income.call.director',
      () => new IncomeCallNotificationDirector(services.get('notification.client')),
    );
  },
};
