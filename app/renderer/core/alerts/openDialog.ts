import { APP_EVENTS, channel } from '../bus';
import type { DialogChanges, DialogOptions } from './DialogOptions';
import type { Ending } from './Ending';

declare module '../bus' {
  interface AppChannel {
    [APP_EVENTS.APP_OPEN_CONFIRM_MODAL]: [options: DialogOptions];
    /** To the dialog that is open. */
    [APP_EVENTS.APP_CONFIRM_MODAL_CHANGE]: [changes: DialogChanges];
  }
}

/** Views stand above this floor, so whoever shows dialogs listens. */
export function openDialog(options: DialogOptions, endings: Ending[]): void {
  let stops: (() => void)[] = [];
  channel('app-channel').trigger(APP_EVENTS.APP_OPEN_CONFIRM_MODAL, {
    ...options,
    opened(close) {
      stops = endings.map((follow) => follow(close));
    },
    closed() {
      for (const stop of stops) stop();
      options.closed?.();
    },
  } satisfies DialogOptions);
}
