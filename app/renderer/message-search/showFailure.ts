import { MODAL_TYPE, ModalsStore } from '../components/kit/modals';
import { loggable } from '../connection/logging';
import { log } from '../core/logging';

/** A second alert takes the place of the first, whose promise never settles: all wait for the one that is shown. */
const waiting: (() => void)[] = [];

export function showFailure(error: Error, onClosed?: () => void): void {
  log.error('[MessageSearch]', loggable(error));
  if (onClosed) waiting.push(onClosed);
  const finish = () => {
    for (const action of waiting.splice(0)) action();
  };
  ModalsStore.getState().openModal(MODAL_TYPE.ALERT).then(finish, finish);
}
