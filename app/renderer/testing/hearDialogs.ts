import type { DialogOptions } from '../core/alerts';
import { APP_EVENTS, channel } from '../core/bus';

/** Gets what is asked and told from now on, in place of the user: an open dialog would cover what the test goes on with. */
export function hearDialogs(listener: (dialog: DialogOptions) => unknown): void {
  const app = channel('app-channel');
  app.off(APP_EVENTS.APP_OPEN_CONFIRM_MODAL);
  app.on(APP_EVENTS.APP_OPEN_CONFIRM_MODAL, listener);
}
