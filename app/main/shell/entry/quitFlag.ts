import { TemporaryStorage } from '../../../shared/records';
import { container, TYPES } from '../container';

/** Without this flag, closing the main window only hides it. */
export function setQuitFlag(): void {
  container.get(TYPES.TemporaryStorage).set(TemporaryStorage.IS_APP_NEED_CLOSE, true);
}

export function getQuitFlag(): unknown {
  return container.get(TYPES.TemporaryStorage).get(TemporaryStorage.IS_APP_NEED_CLOSE);
}
