import { loggable } from '../connection/logging';
import { tell } from '../core/alerts';
import { log } from '../core/logging';

/** A second alert takes the place of the first: all wait for the one that is shown. */
const waiting: (() => void)[] = [];
let shown: Promise<boolean> | undefined;

export function showFailure(error: Error, onClosed?: () => void): void {
  log.error('[MessageSearch]', loggable(error));
  if (onClosed) waiting.push(onClosed);
  const alert = tell();
  shown = alert;
  void alert.then(() => {
    if (shown === alert) for (const action of waiting.splice(0)) action();
  });
}
