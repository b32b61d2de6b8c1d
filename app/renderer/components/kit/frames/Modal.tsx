import clsx from 'clsx';
import { type ComponentProps, createContext, type MouseEvent, useContext, useId, useRef } from 'react';
import { trapFocus } from '../../focus';
import { PrivatePortal } from '../../islands';
import { keepEnterInside, useEscapeKey } from '../keys';
import { pageElement } from '../pageElement';
import './Modal.css';

interface DialogProps extends ComponentProps<'div'> {
  onClose?: () => void;
}

interface ModalProps extends DialogProps {
  isOpen?: boolean;
  container?: Element;
}

const HeaderId = createContext<string | undefined>(undefined);

/** On the dialog's first child, so that the opener is noted before a field further down takes the focus itself. */
const trapFocusInParent = (marker: HTMLElement | null) => trapFocus(marker?.parentElement ?? null);

function Dialog({ onClose, className, children, ...rest }: DialogProps) {
  const headerId = useId();
  const isPressOnOverlay = useRef(false);
  useEscapeKey(() => onClose?.());

  const handleMouseDown = (event: MouseEvent) => {
    isPressOnOverlay.current = event.target === event.currentTarget;
  };
  const handleMouseUp = (event: MouseEvent) => {
    const isDismissed = isPressOnOverlay.current && event.target === event.currentTarget;
    isPressOnOverlay.current = false;
    if (isDismissed) onClose?.();
  };

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the backdrop is for the pointer; the keyboard has Escape
    <div
      className="ui-backdrop modal__overlay"
      onMouseDown={handleMouseDown}
      onMouseUp={handleMouseUp}
      onKeyDown={keepEnterInside}
    >
      <div
        role="dialog"
        aria-modal
        aria-labelledby={rest['aria-label'] ? undefined : headerId}
        data-id="modal"
        {...rest}
        className={clsx('ui-dialog modal__dialog', className)}
      >
        <span hidden ref={trapFocusInParent} />
        <HeaderId value={headerId}>{children}</HeaderId>
      </div>
    </div>
  );
}

export function Modal({ isOpen = false, container, ...dialog }: ModalProps) {
  const mainModal = pageElement('main-modal', '[Modal] Failed while trying to create modal');
  if (!isOpen) return null;
  return (
    <PrivatePortal container={container ?? mainModal}>
      <Dialog {...dialog} />
    </PrivatePortal>
  );
}

Modal.Header = function ModalHeader({ className, ...rest }: ComponentProps<'header'>) {
  return <header id={useContext(HeaderId)} {...rest} className={clsx('modal__header', className)} />;
};

Modal.Body = function ModalBody({
  noOverflow = false,
  className,
  ...rest
}: ComponentProps<'main'> & { noOverflow?: boolean }) {
  return <main {...rest} className={clsx('modal__body', noOverflow && 'modal__body--no-overflow', className)} />;
};

Modal.Footer = function ModalFooter({ className, ...rest }: ComponentProps<'footer'>) {
  return <footer {...rest} className={clsx('modal__footer', className)} />;
};
