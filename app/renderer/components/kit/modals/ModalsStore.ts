import { createSelectorsModule, createStoreModule, useStore } from '../../../../shared/stores';
import type { DateRangeOptions, DateRangeResult } from '../date-range';
import type { AlertOptions } from './AlertModal';
import type { ConfirmationOptions } from './ConfirmationModal';

export const MODAL_TYPE = {
  ALERT: 'AlertModal',
  CONFIRMATION: 'ConfirmationModal',
  CALENDAR_DATE_RANGE: 'CalendarDateRangeModal',
} as const;

/** What each modal takes and answers. A feature adds its own by merging into this interface. */
interface ModalContracts {
  AlertModal: { props: AlertOptions; result: undefined };
  ConfirmationModal: { props: ConfirmationOptions; result: boolean };
  CalendarDateRangeModal: { props: DateRangeOptions; result: DateRangeResult };
}

export type ModalName = keyof ModalContracts;
export type ModalOptions<Name extends ModalName> = Partial<ModalContracts[Name]['props']>;
export type ModalResult<Name extends ModalName> = ModalContracts[Name]['result'];

interface ModalHandlers {
  open(props?: object): Promise<unknown>;
  close(): void;
}

interface ModalsState {
  /** Changed in place: nobody renders again because a modal has registered. */
  modals: Map<string, ModalHandlers>;
  /** Returns the way to take the registration back. */
  registerModal(name: ModalName, handlers: ModalHandlers): () => void;
  /** Rejects, without a reason, when the modal is closed without an answer. */
  openModal<Name extends ModalName>(name: Name, props?: ModalOptions<Name>): Promise<ModalResult<Name>>;
  closeModal(name: ModalName): void;
}

export const ModalsStore = createSelectorsModule(
  createStoreModule<ModalsState>(
    () => {
      const modals = new Map<string, ModalHandlers>();
      return {
        modals,
        registerModal(name, handlers) {
          modals.set(name, handlers);
          return () => {
            if (modals.get(name) === handlers) modals.delete(name);
          };
        },
        openModal<Name extends ModalName>(name: Name, props?: ModalOptions<Name>) {
          const answer = modals.get(name)?.open(props) as Promise<ModalResult<Name>> | undefined;
          return answer ?? Promise.reject(new Error(`Modal ${name} is not registered or has no open handler`));
        },
        closeModal: (name) => modals.get(name)?.close(),
      };
    },
    { name: 'ModalStore' },
  ),
);

export const useModals = () => useStore(ModalsStore, (state) => state);
