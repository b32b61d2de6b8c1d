import { MODAL_TYPE, ModalsStore } from '../../components/kit/modals';

/** Something went wrong, and another try may help. */
export function showFailure(): void {
  const closed = ModalsStore.getState().openModal(MODAL_TYPE.ALERT);
  closed.catch(() => {});
}
