/*
 * Draws a chat date label, either as a row of the list or as a floating copy that is hidden from
 * assistive technology.
 */
import clsx from 'clsx';
import { memo } from 'react';
import { useRedrawEachDay } from '../../components/view';
import { useDateTimeFormat } from '../../core/i18n';
import styles from './MessageList.module.css';

export function MessageListDay({ date, isFloating = false }: { date: number; isFloating?: boolean }) {
  const { formatChatDate } = useDateTimeFormat();
  // Item is memoised and its date does not change by itself, so the redraw for a new day has to
  // start in here.
  useRedrawEachDay();
  return (
    <div className={clsx(styles.messageListDay, isFloating && styles.floating)} aria-hidden={isFloating || undefined}>
      <span className={styles.date}>{formatChatDate(date)}</span>
    </div>
  );
}

MessageListDay.Item = memo(MessageListDay);

MessageListDay.Floating = ({ isVisible, date }: { isVisible: boolean; date: number }) =>
  isVisible && <MessageListDay.Item date={date} isFloating />;
