import { ErrorBoundary } from '../../islands';
import { CalendarDateRangeModal } from '../date-range';
import { AlertModal } from './AlertModal';
import { ConfirmationModal } from './ConfirmationModal';
import { MODAL_TYPE } from './ModalsStore';
import { useModalModule } from './useModalModule';

// Each boundary stands inside its controller: a failed opening is rejected, and the next one works again.

export function AlertModalController() {
  const { isOpen, modalProps, close, apply } = useModalModule(MODAL_TYPE.ALERT);
  if (!modalProps) return null;
  return (
    <ErrorBoundary name={MODAL_TYPE.ALERT} onError={close}>
      <AlertModal {...modalProps} isOpen={isOpen} onClose={() => apply(undefined)} />
    </ErrorBoundary>
  );
}

export function ConfirmationController() {
  const { modalProps, close, apply } = useModalModule(MODAL_TYPE.CONFIRMATION);
  if (!modalProps) return null;

  // Settled first, so that a callback may open the next confirmation. Whoever awaits still resumes after them.
  const answer = (isConfirmed: boolean) => {
    apply(isConfirmed);
    modalProps.onConfirm?.(isConfirmed);
    modalProps.onClose?.();
  };

  return (
    <ErrorBoundary name={MODAL_TYPE.CONFIRMATION} onError={close}>
      <ConfirmationModal {...modalProps} onConfirm={answer} onClose={() => answer(false)} />
    </ErrorBoundary>
  );
}

export function CalendarDateRangeModalController() {
  const { isOpen, modalProps, close, apply } = useModalModule(MODAL_TYPE.CALENDAR_DATE_RANGE);
  if (!modalProps) return null;
  return (
    <ErrorBoundary name={MODAL_TYPE.CALENDAR_DATE_RANGE} onError={close}>
      <CalendarDateRangeModal {...modalProps} isOpen={isOpen} onApply={apply} onClose={close} />
    </ErrorBoundary>
  );
}

export function ModalInitializer() {
  return (
    <>
      <AlertModalController />
      <ConfirmationController />
      <CalendarDateRangeModalController />
    </>
  );
}
