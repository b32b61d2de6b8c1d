/*
 * Renders one toast record into the page's list for its position and runs its way out. The
 * time-out and the close button lead to the same close function, which starts the leaving
 * animation and, 310 ms later, takes the record out of the store and calls onClose. The record
 * stays in the store meanwhile, so that the element is still there to be animated.
 */
import clsx from 'clsx';
import { useEffect, useRef, useState } from 'react';
import { PrivatePortal, useEvent } from '../../islands';
import { Icon } from '../icons';
import { pressByKey } from '../keys';
import { kitTexts } from '../kitTexts';
import { pageElement } from '../pageElement';
import { removeToast, TOAST_POSITIONS, TOAST_TYPES, type ToastRecord } from './ToastStore';
import './Toast.css';

/** Just past the style sheet's leaving animation. */
const LEAVING_MS = 310;

const TYPE_ICONS = {
  [TOAST_TYPES.INFO]: Icon.Info,
  [TOAST_TYPES.SUCCESS]: Icon.Success,
  [TOAST_TYPES.ERROR]: Icon.ErrorTriangle,
  [TOAST_TYPES.WARNING]: Icon.ErrorTriangle,
};

function useClosing({ id, onClose, duration = 5000, isAutoCloseable = true }: ToastRecord) {
  const [isLeaving, setLeaving] = useState(false);
  // A ref, not the state: it changes at once, so a click and a time-out that meet before the next
  // render still close the toast once.
  const hasBegun = useRef(false);

  const finish = useEvent(() => {
    removeToast(id);
    onClose?.();
  });
  const close = useEvent(() => {
    if (hasBegun.current) return;
    hasBegun.current = true;
    setLeaving(true);
    setTimeout(finish, LEAVING_MS);
  });

  // A changed duration starts a full new wait: 4000 set after 3 s closes the toast at 7 s. Other
  // changes leave the timer running, so new text gains no time.
  useEffect(() => {
    if (!isAutoCloseable) return;
    const timer = setTimeout(close, duration);
    return () => clearTimeout(timer);
  }, [isAutoCloseable, duration, close]);

  return { isLeaving, close };
}

export function Toast(toast: ToastRecord) {
  const {
    id,
    children = '',
    className,
    type = TOAST_TYPES.INFO,
    position = TOAST_POSITIONS.BOTTOM_LEFT,
    isLoading,
  } = toast;
  const { t } = kitTexts();
  const { isLeaving, close } = useClosing(toast);
  // Throws when the page has no such list; the error boundary around the toast then removes its
  // record.
  const list = pageElement(`toast-list-${position}`, '[ToastList] Failed while trying to create toast');
  const TypeIcon = TYPE_ICONS[type];

  return (
    <PrivatePortal container={list}>
      <li
        data-id={`toast-${id}`}
        className={clsx('ui-kit-toast', className, `ui-kit-toast--${type}`, isLeaving && 'ui-kit-toast--removed')}
      >
        <span className="ui-kit-toast__icon">
          <TypeIcon />
        </span>
        <div className="ui-kit-toast__container" role={type === TOAST_TYPES.ERROR ? 'alert' : 'status'}>
          {children}
          {isLoading && (
            <span className="ui-kit-toast__loader">
              <Icon.Loader />
            </span>
          )}
        </div>
        {/* biome-ignore lint/a11y/useSemanticElements: the toast's markup is agreed; the keys are handled */}
        <span
          className="ui-icon-button ui-kit-toast__close"
          role="button"
          tabIndex={0}
          aria-label={t('close')}
          onClick={close}
          onKeyDown={pressByKey}
        >
          <Icon.Cross />
        </span>
      </li>
    </PrivatePortal>
  );
}
