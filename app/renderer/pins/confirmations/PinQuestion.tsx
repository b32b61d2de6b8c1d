import type { PropsWithChildren } from 'react';
import { BUTTON_TYPES, Button } from '../../components/kit/basics';
import { Modal } from '../../components/kit/frames';
import './confirmations.css';

interface PinQuestionProps {
  isOpen?: boolean;
  title: string;
  cancelText: string;
  confirmText: string;
  onConfirm(): void;
  /** Also after a confirmation. */
  onClose(): void;
}

export function PinQuestion(props: PropsWithChildren<PinQuestionProps>) {
  const { isOpen = true, title, cancelText, confirmText, onConfirm, onClose, children } = props;
  const confirm = () => {
    onConfirm();
    onClose();
  };
  return (
    <Modal isOpen={isOpen} onClose={onClose}>
      <Modal.Header>{title}</Modal.Header>
      <Modal.Body className="pin-question">{children}</Modal.Body>
      <Modal.Footer>
        <Button btnType={BUTTON_TYPES.SECONDARY} onClick={onClose}>
          {cancelText}
        </Button>
        <Button data-autofocus onClick={confirm}>
          {confirmText}
        </Button>
      </Modal.Footer>
    </Modal>
  );
}
