/*
 * Asks a question in a modal and reports the answer through callbacks. Confirming calls onConfirm
 * and then onClose, while the cancel button and the modal's own closing call onClose alone. For as
 * long as it is mounted it also follows the given endings, each of which can close it.
 */
import { type PropsWithChildren, useEffect, useState } from 'react';
import { useEvent } from '../../components/islands';
import { BUTTON_TYPES, Button } from '../../components/kit/basics';
import { Modal } from '../../components/kit/frames';
import type { Ending } from '../../core/alerts';
import './confirmations.css';

interface PinQuestionProps {
  isOpen?: boolean;
  title: string;
  cancelText: string;
  confirmText: string;
  onConfirm(): void;
  /** As of its opening: it closes by itself as soon as one of these has gone. */
  until?: Ending[];
  /** Also after a confirmation. */
  onClose(): void;
}

export function PinQuestion(props: PropsWithChildren<PinQuestionProps>) {
  const { isOpen = true, title, cancelText, confirmText, until = [], onConfirm, onClose, children } = props;
  // Kept from the first render. The default [] is a new array at each render, and as a dependency
  // it would make the effect subscribe anew every time.
  const [endings] = useState(until);
  const close = useEvent(onClose);
  useEffect(() => {
    const stops = endings.map((follow) => follow(close));
    return () => {
      for (const stop of stops) stop();
    };
  }, [endings, close]);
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
