/*
 * Puts the message details into a modal with a title and a close button. The modal's own `onClose`
 * and the button call the same handler, and whether it is open is held by the parent.
 */
import { BUTTON_TYPES, Button } from '../../components/kit/basics';
import { Modal } from '../../components/kit/frames';
import { reactionTexts } from '../reactionTexts';
import { MessageDetails, type MessageDetailsProps } from './MessageDetails';
import './details.css';

/**
 * Everything except `isOpen` and `onClose` goes to `MessageDetails` untouched.
 */
export function MessageDetailsModal({
  isOpen,
  onClose,
  ...details
}: MessageDetailsProps & { isOpen: boolean; onClose(): void }) {
  const { t } = reactionTexts();
  return (
    <Modal isOpen={isOpen} onClose={onClose} className="message-details-modal">
      <Modal.Header>{t('reading-details')}</Modal.Header>
      <Modal.Body noOverflow>
        <MessageDetails {...details} />
      </Modal.Body>
      <Modal.Footer>
        <Button btnType={BUTTON_TYPES.SECONDARY} onClick={onClose}>
          {t('close')}
        </Button>
      </Modal.Footer>
    </Modal>
  );
}
