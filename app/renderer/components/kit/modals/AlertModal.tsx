import { alertModalTranslations } from '../../../core/alerts';
import { createI18nModule } from '../../../core/i18n';
import { BUTTON_TYPES, Button } from '../basics';
import { Modal } from '../frames';

const alertTexts = createI18nModule(alertModalTranslations);

export interface AlertOptions {
  title?: string;
  description?: string;
  closeText?: string;
}

export function AlertModal({
  isOpen,
  title,
  description,
  closeText,
  onClose,
}: AlertOptions & { isOpen: boolean; onClose(): void }) {
  const { t } = alertTexts();
  return (
    <Modal role="alertdialog" isOpen={isOpen} onClose={onClose}>
      <Modal.Header>{title || t('alert-title')}</Modal.Header>
      <Modal.Body>{description || t('alert-description')}</Modal.Body>
      <Modal.Footer>
        <Button btnType={BUTTON_TYPES.SECONDARY} data-autofocus onClick={() => onClose()}>
          {closeText || t('alert-close-text')}
        </Button>
      </Modal.Footer>
    </Modal>
  );
}
