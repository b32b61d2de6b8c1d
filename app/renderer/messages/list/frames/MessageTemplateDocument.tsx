import type { PropsWithChildren } from 'react';
import styles from './frames.module.css';

/** An icon, and beside it a title over a line of facts. */
export function MessageTemplateDocument({ children }: PropsWithChildren) {
  return (
    <div className={`message-document ${styles.document}`} dir="ltr">
      {children}
    </div>
  );
}

MessageTemplateDocument.Content = ({ children }: PropsWithChildren) => (
  <div className="message-document__info">{children}</div>
);

MessageTemplateDocument.Title = ({ text }: { text?: string }) => (
  <div className="message-document__name" data-melbo-title={text}>
    {text}
  </div>
);
