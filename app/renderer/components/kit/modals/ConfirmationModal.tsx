import clsx from 'clsx';
import { createI18nModule } from '../../../core/i18n';
import { BUTTON_TYPES, Button } from '../basics';
import { Modal } from '../frames';

export const confirmationModalTranslations = {
  'confirmation-title': { ru: 'Подтвердите действие', en: 'Confirm action' },
  'confirmation-description': { ru: 'Вы уверены, что хотите продолжить?', en: 'Are you sure you want to continue?' },
  'confirmation-close-text': { ru: 'Отмена', en: 'Cancel' },
  'confirmation-confirm-text': { ru: 'Подтвердить', en: 'OK' },
};

const confirmationTexts = createI18nModule(confirmationModalTranslations);

export interface ConfirmationOptions {
  title?: string;
  description?: string;
  confirmText?: string;
  closeText?: string;
  /** The answer that ends or removes something. */
  danger?: 'confirm' | 'close';
  onConfirm?: (isConfirmed: boolean) => void;
  onClose?: () => void;
}

/** No button has the focus at first: it may open while the user types, and a stray key must not answer it. */
export function ConfirmationModal({
  title,
  description,
  confirmText,
  closeText,
  danger,
  onClose,
  onConfirm,
}: ConfirmationOptions) {
  const { t } = confirmationTexts();
  return (
    <Modal isOpen onClose={onClose}>
      <Modal.Header>{title || t('confirmation-title')}</Modal.Header>
      <Modal.Body>{description || t('confirmation-description')}</Modal.Body>
      <Modal.Footer>
        <Button className={clsx(danger === 'confirm' && 'ui-button--danger')} onClick={() => onConfirm?.(true)}>
          {confirmText || t('confirmation-confirm-text')}
        </Button>
        <Button
          btnType={BUTTON_TYPES.SECONDARY}
          className={clsx(danger === 'close' && 'ui-button--danger')}
          onClick={() => onConfirm?.(false)}
        >
          {closeText || t('confirmation-close-text')}
        </Button>
      </Modal.Footer>
    </Modal>
  );
}
