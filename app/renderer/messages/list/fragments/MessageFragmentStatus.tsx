/*
 * Draws the small line of facts at a message's end: pin, edited mark, time, read state, and marks
 * for sending and failure. Each part has its own condition, so several can stand side by side. The
 * message context tells the direction, which decides about the read state.
 */
import clsx from 'clsx';
import type { PropsWithChildren } from 'react';
import { Icon } from '../../../components/kit/icons';
import { useDateTimeFormat } from '../../../core/i18n';
import { MESSAGE_DIRECTION_TYPE, type MessageBase } from '../../../records/messages';
import { useMessageContext } from '../../entities/MessageContext';
import { statusLabels } from '../../footer/statusLabels';
import styles from './fragments.module.css';

/**
 * The icon has no text of its own, so role and label give the whole mark one name for screen
 * readers.
 */
function Mark({ label, className, children }: PropsWithChildren<{ label: string; className?: string }>) {
  return (
    <span role="img" aria-label={label} className={clsx('message__footer-status-icon', className)}>
      {children}
    </span>
  );
}

/**
 * There are two states only: unread shows a single check mark with the sent label, read a double
 * one with the read label.
 */
function ReadIcon({ isRead }: { isRead: boolean }) {
  const { read, sent } = statusLabels();
  return (
    <Mark label={isRead ? read : sent} className={clsx(isRead && styles.read)}>
      {isRead ? <Icon.DoubleCheckmark /> : <Icon.SingleCheckMark />}
    </Mark>
  );
}

interface StatusProps {
  /**
   * undefined or NaN leaves the time out, whereas 0 is a finite number and is still formatted.
   */
  created: number | undefined;
  /**
   * Without a status nothing but the time can appear.
   */
  messageStatus?: MessageBase['messageStatus'];
  /** It lies over a picture, or on the chat's ground. */
  isAbsolute?: boolean;
}

export function MessageFragmentStatus({ created, messageStatus, isAbsolute }: StatusProps) {
  const { formatTime } = useDateTimeFormat();
  // Read marks are for one's own messages; an incoming message gets none, even if its status has
  // isRead.
  const isOutgoing = useMessageContext().direction === MESSAGE_DIRECTION_TYPE.OUTGOING;
  const labels = statusLabels();
  // The read mark does not wait for the upload: an outgoing message with isUploading true and
  // isRead false shows the single check mark and the loader together.
  return (
    <span className={clsx('message__footer-status', isAbsolute && 'message__footer-status--wrapped')}>
      {messageStatus?.isPinned && (
        <Mark label={labels.pinned} className="message__footer-status-icon--pin">
          <Icon.Pin />
        </Mark>
      )}
      {messageStatus?.isEdited && <span>{labels.changed}</span>}
      {Number.isFinite(created) && <span>{formatTime(created as number)}</span>}
      {messageStatus && isOutgoing && <ReadIcon isRead={messageStatus.isRead} />}
      {messageStatus?.isUploading && (
        <Mark label={labels.sending} className="message__footer-status-icon--extra">
          <Icon.Loader />
        </Mark>
      )}
      {messageStatus?.isFailed && (
        <Mark label={labels.failed} className={styles.failed}>
          <Icon.ErrorTriangle />
        </Mark>
      )}
    </span>
  );
}
