export { AlertModal } from './AlertModal';
export { ConfirmationModal, confirmationModalTranslations } from './ConfirmationModal';
export {
  AlertModalController,
  CalendarDateRangeModalController,
  ConfirmationController,
  ModalInitializer,
} from './controllers';
export { MODAL_TYPE, ModalsStore, useModals } from './ModalsStore';
export { useModalModule } from './useModalModule';
