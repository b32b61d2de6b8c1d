import clsx from 'clsx';
import type { PropsWithChildren } from 'react';
import '../../footer/footer.css';
import styles from './frames.module.css';

export const MessageTemplateFooter = {
  /** At the end of the last line of text; with chips, on a line of its own. */
  Default: ({ hasReactions, children }: PropsWithChildren<{ hasReactions?: boolean }>) => (
    <div className={clsx('message__footer', styles.footer, hasReactions && 'message__footer--reactions')}>
      {children}
    </div>
  ),
  /** Over a picture. */
  Absolute: ({ children }: PropsWithChildren) => (
    <div className="message__footer message__footer--inside">{children}</div>
  ),
  /** Below the bubble. */
  Static: ({ children }: PropsWithChildren) => <div className={clsx(styles.footer, styles.static)}>{children}</div>,
};
